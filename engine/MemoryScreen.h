#pragma once
#include "engine/Atlas.h"
#include "engine/Painter.h"
#include <cstdint>

// Draws a frame into memory, the way a graphics card would.
void DrawInMemory(const Painter& painter, const Atlas& atlas, std::uint32_t* pixels, int width, int height);
