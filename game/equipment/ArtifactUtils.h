#pragma once

namespace ArtifactUtils {
int GetReservedMakeCount();  // artifacts that will still be made; their tickets are as good as spent
int GetCompletedMakeCount(); // those that wait to be taken
float GetElapsedMakeTime();  // seconds, of the one in the making
}
