#pragma once
#include "engine/FeatureCalls.h"
#include "engine/GameObject.h"
#include <optional>
#include <string_view>

// A finger on the screen. The left mouse button counts as the first one; there is no hovering.
struct Pointer {
    int finger = 0;
    Vec2 pixels;   // on the screen
    Vec2 position; // in units of the touched canvas, whose origin is the middle of the screen
    Vec2 start;    // where it went down
    Vec2 moved;    // since this was last told
    Vec2 In(const GameObject& element) const { return element.ToLocal(position); }
};

// Gets the touches on its object, and on graphics below it that have no handler of their own. A press is followed by what
// happens to this finger, wherever it goes, until the handler is hidden.
class PointerHandler : public Component {
public:
    virtual void OnPointerDown(const Pointer&) {}
    virtual void OnPointerUp(const Pointer&) {}
    virtual void OnPointerClick(const Pointer&) {} // lifted where it was pressed
    virtual void OnPointerLeave(const Pointer&) {} // the end of each press, once: lifted, slid off or dragged away

    // A finger is offered to the handlers from the touched one upwards, as it comes down and whenever it moves, until one takes
    // it for the rest of its way. When that isn't the pressed one, the press ends without a click.
    virtual bool TakesDrag(const Pointer&) { return false; }
    virtual bool KeepsFinger() const { return false; } // pressed, it isn't offered to others
    virtual void OnDrag(const Pointer&) {}
    virtual void OnDragEnd(const Pointer&) {}

    virtual bool TakesWheel(const Pointer&, float /*steps*/) { return false; } // upwards is positive
};

// Erase takes the letter before the mark, Delete the one behind it.
NAMED_ENUM(Key, Back, Enter, Erase, Delete, Left, Right, Up, Down, Home, End)

// Whether a player who presses there can mean this object; null: nothing answers there. Asked once at each press. What he can't mean
// hears neither press nor click, but a list around it still scrolls.
inline FeatureCall<bool(const GameObject* pressed, Vec2 pixels)> canBeMeant{ "canBeMeant" };

// A handler that can have the keyboard. A touch elsewhere takes it away, and so does the back key.
class TextHandler : public PointerHandler {
public:
    virtual void OnText(std::string_view /*typed*/) {}
    // Letters that are still being put together, as Korean, Japanese and Chinese are. Each call tells all of them anew; they
    // end with the finished text, or with an empty call.
    virtual void OnCompose(std::string_view /*unfinished*/) {}
    virtual void OnKey(Key) {}
    virtual void OnFocusEnded() {}
};

namespace Input {
std::optional<Pointer> HeldBeside(int finger); // another finger on the screen
bool IsUsed();                                 // a finger lies on the screen, or a key or the wheel did something in this frame
double IdleSeconds();                          // since then
bool IsPointerDown();                          // the first finger went down in this frame, also when a widget took it
Vec2 PointerPixels();                          // where it is or was
bool IsBackDown();                             // the back key went down in this frame
Vec2 Arrows();                                 // the arrow keys held now, 1 to the right and up
TextHandler* Focused();
void Focus(TextHandler* handler); // null: nobody has the keyboard

// What a window, a script or a test reports. It happens in the next frame, in this order.
void Press(Vec2 pixels, int finger = 0);
void Move(Vec2 pixels, int finger = 0);
void Lift(int finger = 0);
void Wheel(Vec2 pixels, float steps);
void KeyDown(Key key);
void KeyUp(Key key);
void Type(std::string_view text);
void Compose(std::string_view unfinished);
void LiftAll(); // the window was left: presses end without clicks
}
