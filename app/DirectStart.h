#pragma once

// The first stage with a player that nobody knows, out of the tables that the build has made.
void StartDirectly();
