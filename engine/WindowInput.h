#pragma once

// Hands on what has happened to the window since the last call: fingers, mouse and keys to Input, the rest to Display.
// Waits at most so many seconds for something.
void PollWindow(double patience = 0);
