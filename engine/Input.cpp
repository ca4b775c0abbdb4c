#include "engine/Input.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Drawing.h"
#include "engine/Loop.h"
#include "engine/Task.h"
#include <algorithm>
#include <functional>
#include <map>

namespace {
using Handlers = std::vector<LifeRef<PointerHandler>>; // those of one object

struct Finger {
    Pointer pointer;
    Ref<Canvas> canvas;
    LifeRef<GameObject> pressed; // empty once its click is lost
    Handlers handlers;           // they are owed a leave
    LifeRef<PointerHandler> dragging;
    bool isDown = false, isMeant = true;
};

struct InputState {
    std::vector<std::function<void()>> reports; // since the last frame
    std::map<int, Finger> fingers;
    bool isUsed = false, isPointerDown = false, isBackDown = false;
    double usedAt = 0; // in real seconds
    Vec2 primary;
    bool isHeld[enumCount<Key>] = {};
    LifeRef<TextHandler> focused;
};

// The nearest object at or above a touched one that has a handler.
GameObject* HandlingObject(const Graphic* touched)
{
    for (GameObject* at = touched ? &touched->Object() : nullptr; at; at = at->Parent())
        for (Component* component : at->Components())
            if (component->IsActive() && dynamic_cast<PointerHandler*>(component))
                return at;
    return nullptr;
}

// A thumb that just misses a small widget means it, unless it meets another one.
Graphic* TouchedBy(Vec2 pixels)
{
    Graphic* touched = Drawing::Touched(pixels);
    Graphic* beside = Drawing::Beside(pixels, touched);
    const GameObject* handling = HandlingObject(touched);
    return beside && (!handling || beside->Object().IsBelow(*handling)) ? beside : touched;
}

Handlers HandlersOf(const GameObject& object)
{
    Handlers handlers;
    for (Component* component : object.Components())
        if (auto* handler = dynamic_cast<PointerHandler*>(component); handler && handler->IsActive())
            handlers.emplace_back(handler);
    return handlers;
}

// A handler may hide or destroy its own object and others; those hear nothing more.
void Tell(const Handlers& handlers, void (PointerHandler::*what)(const Pointer&), const Pointer& pointer)
{
    for (const auto& handler : handlers)
        if (handler)
            Loop::Guard(handler->Kind().name, [&] { (handler.Get()->*what)(pointer); });
}

void EndPress(Finger& finger, bool isLifted)
{
    const Handlers handlers = std::exchange(finger.handlers, {});
    if (isLifted)
        Tell(handlers, &PointerHandler::OnPointerUp, finger.pointer);
    Tell(handlers, &PointerHandler::OnPointerLeave, finger.pointer);
}

void MoveTo(Finger& finger, Vec2 pixels)
{
    const Vec2 before = finger.pointer.position;
    finger.pointer.pixels = pixels;
    finger.pointer.position = finger.canvas ? finger.canvas->FromPixels(pixels) : pixels;
    finger.pointer.moved = finger.pointer.position - before;
}

// Looks for somebody who takes the finger for the rest of its way.
void OfferDrag(Finger& finger)
{
    if (std::ranges::any_of(finger.handlers, [](const auto& handler) { return handler && handler->KeepsFinger(); }))
        return;
    for (GameObject* at = finger.pressed.Get(); at; at = at->Parent())
        for (const auto& handler : HandlersOf(*at)) {
            bool isTaken = false;
            Loop::Guard(handler->Kind().name, [&] { isTaken = handler->TakesDrag(finger.pointer); });
            if (!isTaken)
                continue;
            finger.dragging = handler;
            if (at != finger.pressed.Get()) {
                finger.pressed = {};
                EndPress(finger, true);
            }
            return;
        }
}

void HandlePress(Vec2 pixels, int number)
{
    InputState& input = State<InputState>();
    if (number == 0)
        input.isPointerDown = true, input.primary = pixels;
    Graphic* touched = TouchedBy(pixels);
    if (const auto focused = input.focused; focused && !(touched && touched->Object().IsBelow(focused->Object()))) {
        Input::Focus(nullptr);
        touched = TouchedBy(pixels); // what was typed may have enabled a button
    }

    Finger& finger = input.fingers[number] = {};
    finger.isDown = true;
    finger.pointer.finger = number;
    finger.canvas = touched ? touched->Object().GetInParents<Canvas>() : nullptr;
    MoveTo(finger, pixels);
    finger.pointer.start = finger.pointer.position;
    finger.pointer.moved = {};
    GameObject* object = HandlingObject(touched);
    finger.pressed = object;
    OfferDrag(finger);
    if (object && !finger.pressed)
        return;
    finger.isMeant = !canBeMeant || canBeMeant(object, pixels);
    if (object && finger.isMeant) {
        finger.handlers = HandlersOf(*object);
        Tell(Handlers(finger.handlers), &PointerHandler::OnPointerDown, finger.pointer);
    }
}

// A pressed button gives way under the finger: at its rim it is still the one that is touched.
const Graphic* TouchedBy(const Finger& finger)
{
    constexpr float given = 0.06f; // of the way to its middle
    const GameObject& pressed = *finger.pressed;
    const Vec2 at = finger.pointer.pixels;
    const Graphic* touched = TouchedBy(at);
    if (!finger.canvas || !pressed.Rect() || (touched && touched->Object().IsBelow(pressed)))
        return touched;
    const Graphic* inside = TouchedBy(Lerp(at, finger.canvas->ToPixels().Point(pressed.Rect()->World().Middle()), given));
    return inside && inside->Object().IsBelow(pressed) ? inside : touched;
}

void HandleMove(Vec2 pixels, int number)
{
    InputState& input = State<InputState>();
    if (number == 0)
        input.primary = pixels;
    Finger& finger = input.fingers[number];
    if (!finger.isDown)
        return;
    MoveTo(finger, pixels);
    if (!finger.dragging && finger.pressed)
        OfferDrag(finger);
    if (finger.dragging)
        Tell({ finger.dragging }, &PointerHandler::OnDrag, finger.pointer);
    else if (finger.pressed && !finger.handlers.empty()) {
        const Graphic* below = TouchedBy(finger);
        if (!below || !below->Object().IsBelow(*finger.pressed.Get()))
            Tell(std::exchange(finger.handlers, {}), &PointerHandler::OnPointerLeave, finger.pointer);
    }
}

void HandleLift(int number)
{
    Finger& finger = State<InputState>().fingers[number];
    if (!std::exchange(finger.isDown, false))
        return;
    finger.pointer.moved = {};
    if (const auto dragging = std::exchange(finger.dragging, {}))
        Tell({ dragging }, &PointerHandler::OnDragEnd, finger.pointer);
    if (!finger.pressed || !finger.isMeant)
        return;
    const auto pressed = finger.pressed;
    const Handlers owed = std::exchange(finger.handlers, {}), handlers = HandlersOf(*pressed.Get());
    Tell(handlers, &PointerHandler::OnPointerUp, finger.pointer);
    if (pressed && HandlingObject(TouchedBy(finger)) == pressed.Get())
        Tell(handlers, &PointerHandler::OnPointerClick, finger.pointer);
    finger.pressed = {};
    Tell(owed, &PointerHandler::OnPointerLeave, finger.pointer);
}

void HandleWheel(Vec2 pixels, float steps)
{
    const Graphic* touched = TouchedBy(pixels);
    const Canvas* canvas = touched ? touched->Object().GetInParents<Canvas>() : nullptr;
    const Vec2 position = canvas ? canvas->FromPixels(pixels) : pixels;
    const Pointer pointer{ .pixels = pixels, .position = position, .start = position };
    for (GameObject* at = touched ? &touched->Object() : nullptr; at; at = at->Parent())
        for (const auto& handler : HandlersOf(*at)) {
            bool isTaken = false;
            Loop::Guard(handler->Kind().name, [&] { isTaken = handler->TakesWheel(pointer, steps); });
            if (isTaken)
                return;
        }
}

void HandleKey(Key key, bool isDown)
{
    InputState& input = State<InputState>();
    input.isHeld[static_cast<int>(key)] = isDown;
    if (!isDown)
        return;
    if (const auto focused = input.focused)
        Loop::Guard(focused->Kind().name, [&] { focused->OnKey(key); });
    if (key == Key::Back)
        Input::Focused() ? Input::Focus(nullptr) : void(input.isBackDown = true);
}

void HandleAll()
{
    InputState& input = State<InputState>();
    const bool isHeld = std::ranges::any_of(input.fingers, [](const auto& finger) { return finger.second.isDown; });
    input.isUsed = isHeld || !input.reports.empty();
    if (input.isUsed)
        input.usedAt = GameTime::RealSeconds();
    input.isPointerDown = input.isBackDown = false;
    for (const auto& report : std::exchange(input.reports, {}))
        Loop::Guard("Input", report);
}

const Loop::Part inputPart{ Loop::Place::Input, &HandleAll };

void Report(std::function<void()> report) { State<InputState>().reports.push_back(std::move(report)); }
}

std::optional<Pointer> Input::HeldBeside(int finger)
{
    for (const auto& [number, other] : State<InputState>().fingers)
        if (number != finger && other.isDown)
            return other.pointer;
    return std::nullopt;
}

bool Input::IsUsed() { return State<InputState>().isUsed; }
double Input::IdleSeconds() { return GameTime::RealSeconds() - State<InputState>().usedAt; }
bool Input::IsPointerDown() { return State<InputState>().isPointerDown; }
Vec2 Input::PointerPixels() { return State<InputState>().primary; }
bool Input::IsBackDown() { return State<InputState>().isBackDown; }

Vec2 Input::Arrows()
{
    const auto held = [](Key key) { return State<InputState>().isHeld[static_cast<int>(key)] ? 1.0f : 0.0f; };
    return { held(Key::Right) - held(Key::Left), held(Key::Up) - held(Key::Down) };
}

TextHandler* Input::Focused() { return State<InputState>().focused.Get(); }

void Input::Focus(TextHandler* handler)
{
    if (handler == Focused())
        return;
    const auto before = std::exchange(State<InputState>().focused, handler);
    if (before)
        Loop::Guard(before->Kind().name, [&] { before->OnFocusEnded(); });
}

void Input::Press(Vec2 pixels, int finger)
{
    Report([=] { HandlePress(pixels, finger); });
}
void Input::Move(Vec2 pixels, int finger)
{
    Report([=] { HandleMove(pixels, finger); });
}
void Input::Lift(int finger)
{
    Report([=] { HandleLift(finger); });
}
void Input::Wheel(Vec2 pixels, float steps)
{
    Report([=] { HandleWheel(pixels, steps); });
}
void Input::KeyDown(Key key)
{
    Report([=] { HandleKey(key, true); });
}
void Input::KeyUp(Key key)
{
    Report([=] { HandleKey(key, false); });
}

static void ReportText(std::string_view text, void (TextHandler::*what)(std::string_view))
{
    Report([told = std::string(text), what] {
        if (const auto focused = State<InputState>().focused)
            (focused.Get()->*what)(told);
    });
}
void Input::Type(std::string_view text) { ReportText(text, &TextHandler::OnText); }
void Input::Compose(std::string_view unfinished) { ReportText(unfinished, &TextHandler::OnCompose); }

void Input::LiftAll()
{
    Report([] {
        for (auto& [number, finger] : State<InputState>().fingers)
            if (std::exchange(finger.isDown, false)) {
                if (const auto dragging = std::exchange(finger.dragging, {}))
                    Tell({ dragging }, &PointerHandler::OnDragEnd, finger.pointer);
                finger.pressed = {};
                EndPress(finger, true);
            }
        for (bool& isHeld : State<InputState>().isHeld)
            isHeld = false;
    });
}
