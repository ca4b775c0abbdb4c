#pragma once
#include "engine/Input.h"
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// What can be seen of a widget. Areas are in units of a screen 1080 wide, from its upper left corner, y downwards.
struct Widget {
    std::string path;   // from the outermost element: "PopupRoot/ConfirmPopup/confirmButton"
    std::string kind;   // the class that makes it what it is
    std::string text;   // its own; of a button, and of whatever is read by name, the first inside it
    std::string markup; // the same with its colours
    Color color;
    bool isEnabled; // false for a handler that catches no touches now
    Box area;
};

// Uses the game as a player would, for scripts and tests: touches go through the real hit test, and time runs in frames of
// 1/60 s. A widget is named by its name or by the end of its path ("ConfirmPopup/confirmButton"; steps between may be left
// out); among several the topmost that can be touched is meant. What can't be done is thrown, with what would have helped.
class Robot {
public:
    explicit Robot(std::function<void()> runFrame) : runFrame(std::move(runFrame)) {}

    void Frames(int count);
    void Advance(double seconds);
    void WaitFor(std::string_view name, double seconds); // until it can be seen, at most so long

    // Each answers with the path of what took the touch.
    std::string Tap(std::string_view name);
    std::string Hold(std::string_view name, double seconds);
    std::string Drag(std::string_view name, Vec2 by, double holdSeconds = 0); // in units, y downwards
    std::string TapAt(Vec2 place, double holdSeconds = 0);
    void Type(std::string_view name, std::string_view text); // into a field, which is touched first
    void Press(Key key, double seconds = 0);

    Widget Read(std::string_view name) const;
    bool Sees(std::string_view name) const;
    std::vector<Widget> List(std::string_view pattern = {}) const; // those whose path or text contains it, back to front

private:
    std::string Touch(std::string_view name, Vec2& pixels);
    std::function<void()> runFrame;
};
