#pragma once

namespace ArtifactUtils {
int GetReservedMakeCount(); // artifacts that will still be made; their tickets are as good as spent
}
