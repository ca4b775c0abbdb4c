#pragma once
#include "engine/Geometry.h"
#include <string>
#include <vector>

union SDL_Event;

// What the player sees: a window or, without one, a picture that is drawn when somebody asks for it. Its size is
// Screen::Size() in Canvas.h.
namespace Display {
// False, with a line in the log, where there is no screen.
bool Open(const std::string& title, Vec2 pixels);
void Close();
void Resize(Vec2 pixels); // by a script, as a player does it with the window's edge
bool IsOpen();

// Follows what happens to the window: a new size, hidden and back (the program pauses meanwhile), focus, its closing.
// All other events are left to others.
void Handle(const SDL_Event& event);
Vec2 ToPixels(Vec2 point); // of an event, from the window's own units, which are coarser on fine screens

// Draws the scene into the window and waits for the next sixtieth of a second. A picture that is the same as the last one
// isn't drawn again. Without a window it does nothing.
void Present();
// Does the same work without showing anything, to see what it costs.
enum class NewPictures { Left, Rastered };
void Rehearse(NewPictures pictures = NewPictures::Left);
void TakeTextureMemory(); // all of it, so that none of the frames to come has to: a graphics card has it ready

// The scene as it is now, whether there is a window or not.
struct Shot {
    int width = 0, height = 0;
    std::vector<Color32> pixels;
    Color32 At(int x, int y) const { return pixels[static_cast<std::size_t>(y) * width + x]; } // from the upper left
};
Shot TakePicture();
bool Save(const std::string& file); // as a PNG; false, with a line in the log, when it can't be written
std::size_t TextureBytes();
}
