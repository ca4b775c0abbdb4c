#include "engine/Asset.h"
#include "engine/Canvas.h"
#include "engine/DeveloperCommand.h"
#include "engine/Loop.h"
#include "engine/Task.h"
#include <stdexcept>

// What can happen to a program from outside, brought up on purpose.
static bool IsOn(const Arguments& arguments)
{
    const std::string text = arguments.Text(0);
    if (text != "on" && text != "off")
        throw std::invalid_argument('"' + text + "\" is neither on nor off");
    return text == "on";
}

static const DeveloperCommand simulations[] = {
    { "pause", "on|off: as when the window is hidden", [](const Arguments& a) { Loop::SetPaused(IsOn(a)); } },
    { "focus", "on|off: as when another window comes to the front", [](const Arguments& a) { Loop::SetFocus(IsOn(a)); } },
    { "timescale", "FACTOR: 0 stands still", [](const Arguments& a) { GameTime::SetScale(static_cast<float>(a.Number(0))); } },
    { "size", "WIDTH HEIGHT: of the screen in pixels, without a window",
        [](const Arguments& a) { Screen::SetSize({ static_cast<float>(a.Number(0)), static_cast<float>(a.Number(1)) }); } },
    { "slowassets", "SECONDS: that every awaited load takes", [](const Arguments& a) { Assets::SetDelay(a.Number(0)); } },
    { "failasset", "PATH on|off: it can't be loaded", [](const Arguments& a) { Assets::SetFailing(a.Text(0), IsOn(Arguments(a.Rest(1)))); } },
    { "standins", "on|off: missing pictures that are loaded from now on show their names", [](const Arguments& a) { Assets::SetStandIns(IsOn(a)); } },
};
