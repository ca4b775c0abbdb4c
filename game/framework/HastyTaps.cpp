#include "framework/HastyTaps.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Drawing.h"
#include "engine/Graphic.h"
#include "engine/Joystick.h"
#include "engine/Task.h"
#include "framework/ClaimDisplay.h"
#include "framework/CommonPopup.h"
#include "framework/CountSelector.h"
#include "framework/UIButton.h"
#include "framework/UIToggle.h"

// Whoever taps twice, or taps on, means what lay there when he began. What has come below his finger since is answered, closed or bought
// only after a pause in which he can have seen it. Elsewhere on the screen he is as fast as he likes; so he is at the next entry of a list that
// closes up, and at the way out of a window that was there before this one.
namespace {
struct LastTap {
    Vec2 pixels;
    LifeRef<Graphic> touched; // when something was meant
    std::string name;         // of what was meant
    bool isClaim = false, isRefusing = false;
    double count = 0;            // that was set there: a use may set it anew, and a second tap meant as many
    Ref<CommonPopup> popup;      // around it
    double meantAt = 0, at = -1; // in real seconds
};

bool CanBeMeant(const GameObject* pressed, Vec2 pixels)
{
    constexpr double longest = 1.2; // seconds: by then he has seen it, however fast he taps on
    constexpr float scatter = 80;   // units between two taps at one place
    LastTap& last = State<LastTap>();
    const double now = GameTime::RealSeconds();
    if (const UIToggle* toggle = pressed ? pressed->GetInParents<UIToggle>() : nullptr)
        pressed = &toggle->Object(); // on and off are two buttons
    CommonPopup* popup = pressed ? pressed->GetInParents<CommonPopup>() : nullptr;
    const double cameAt = popup ? popup->CameAt() : -1;
    const ClaimDisplay* reward = pressed ? pressed->GetInParents<ClaimDisplay>() : nullptr;
    const CountSelector* selector = popup && !pressed->GetInParents<CountSelector>() ? popup->Object().GetInChildren<CountSelector>() : nullptr;
    const double count = selector ? selector->Value() : 0;
    const UIButton* button = pressed ? pressed->Get<UIButton>() : nullptr;
    const bool isClaim = reward && reward->IsClaimable(), isRefusing = button && button->IsRefusing() && !pressed->Get<ConsecutiveButton>();
    // Once claimed, the same button does something else; one that has just taken all would only complain, unless it is there to be tapped on and on.
    const bool isSameDeed = isClaim == last.isClaim && count == last.count && (!isRefusing || last.isRefusing);

    const bool isElsewhere =
        (pixels - last.pixels).Length() > scatter * Screen::Size().x / 1080
        || (isSameDeed && last.touched && Drawing::Touched(last.pixels) == last.touched.Get()); // nothing has come there: he aims beside it
    const bool isSame =
        pressed && pressed->name == last.name && isSameDeed && cameAt < last.meantAt && (last.popup.Get() == popup || pressed->Get<ClosesPopup>());
    const bool isMeant =
        isElsewhere || isSame || now - std::max(last.at, cameAt) >= secondsToSee || now - std::max(last.meantAt, cameAt) >= longest
        || (pressed && pressed->Get<Joystick>()); // it follows a finger that stays
    last.pixels = pixels;
    last.at = now;
    if (isMeant) {
        last.touched = Drawing::Touched(pixels);
        last.name = pressed ? pressed->name : "";
        last.isClaim = isClaim;
        last.isRefusing = isRefusing;
        last.count = count;
        last.popup = popup;
        last.meantAt = now;
    }
    return isMeant;
}
const Fill answer{ canBeMeant, &CanBeMeant };
}
