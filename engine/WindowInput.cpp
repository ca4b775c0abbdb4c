#include "engine/WindowInput.h"
#include "engine/Audio.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Input.h"
#include <SDL.h>
#include <algorithm>
#include <optional>
#include <vector>

namespace {
struct TouchState {
    std::vector<std::optional<SDL_FingerID>> fingers; // at their numbers
};

int NumberOf(SDL_FingerID id)
{
    auto& fingers = State<TouchState>().fingers;
    auto found = std::find(fingers.begin(), fingers.end(), id);
    if (found == fingers.end())
        found = std::find(fingers.begin(), fingers.end(), std::nullopt);
    if (found == fingers.end())
        found = fingers.insert(found, id);
    *found = id;
    return static_cast<int>(found - fingers.begin());
}

std::optional<Key> KeyOf(SDL_Keycode code)
{
    switch (code) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return Key::Enter;
    case SDLK_BACKSPACE: return Key::Erase;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_DELETE: return Key::Delete;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    default: return std::nullopt;
    }
}

// The keyboard, on a phone one on the screen, is there while a field wants it; what it offers appears beside that field.
void FollowFocus()
{
    const TextHandler* focused = Input::Focused();
    if (SDL_IsTextInputActive() != (focused ? SDL_TRUE : SDL_FALSE))
        focused ? SDL_StartTextInput() : SDL_StopTextInput();
    const Canvas* canvas = focused ? focused->Object().GetInParents<Canvas>() : nullptr;
    if (!canvas || !focused->Object().Rect())
        return;
    const Box field = focused->Object().Rect()->World();
    const Vec2 pixels = Display::ToPixels({ 1, 1 }); // of each of the window's units
    const Vec2 upperLeft = canvas->ToPixels().Point({ field.x, field.Max().y }), lowerRight = canvas->ToPixels().Point({ field.Max().x, field.y });
    const auto unit = [](float length, float each) { return static_cast<int>(length / each); };
    const SDL_Rect beside{ unit(upperLeft.x, pixels.x), unit(upperLeft.y, pixels.y), unit(lowerRight.x - upperLeft.x, pixels.x),
        unit(lowerRight.y - upperLeft.y, pixels.y) };
    SDL_SetTextInputRect(&beside);
}

void Paste()
{
    char* copied = SDL_GetClipboardText();
    Input::Type(copied);
    SDL_free(copied);
}

void Handle(const SDL_Event& event)
{
    const auto mouse = [](int x, int y) { return Display::ToPixels({ static_cast<float>(x), static_cast<float>(y) }); };
    const auto finger = [&] { return Vec2{ event.tfinger.x, event.tfinger.y } * Screen::Size(); };
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
            Input::Press(mouse(event.button.x, event.button.y));
        return;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT && event.button.which != SDL_TOUCH_MOUSEID)
            Input::Lift();
        return;
    case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK && event.motion.which != SDL_TOUCH_MOUSEID)
            Input::Move(mouse(event.motion.x, event.motion.y));
        return;
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        return Input::Wheel(mouse(x, y), event.wheel.preciseY);
    }
    case SDL_FINGERDOWN: return Input::Press(finger(), NumberOf(event.tfinger.fingerId));
    case SDL_FINGERMOTION: return Input::Move(finger(), NumberOf(event.tfinger.fingerId));
    case SDL_FINGERUP: {
        const int number = NumberOf(event.tfinger.fingerId);
        State<TouchState>().fingers[static_cast<std::size_t>(number)].reset();
        return Input::Lift(number);
    }
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_v && event.key.keysym.mod & KMOD_CTRL)
            return Paste();
        if (const auto key = KeyOf(event.key.keysym.sym); key && (!event.key.repeat || Input::Focused()))
            event.type == SDL_KEYDOWN ? Input::KeyDown(*key) : Input::KeyUp(*key);
        return;
    case SDL_TEXTINPUT: return Input::Type(event.text.text);
    case SDL_TEXTEDITING: return Input::Compose(event.edit.text);
    case SDL_TEXTEDITING_EXT: Input::Compose(event.editExt.text); return SDL_free(event.editExt.text);
    case SDL_AUDIODEVICEREMOVED: return Audio::HearRemoved(event.adevice.which);
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST || event.window.event == SDL_WINDOWEVENT_MINIMIZED)
            Input::LiftAll();
        [[fallthrough]];
    default: Display::Handle(event);
    }
}
}

void PollWindow(double patience)
{
    FollowFocus();
    SDL_Event event;
    if (patience > 0 && SDL_WaitEventTimeout(&event, static_cast<int>(patience * 1000)))
        Handle(event);
    while (SDL_PollEvent(&event))
        Handle(event);
}
