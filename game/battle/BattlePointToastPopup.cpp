#include "battle/BattlePointToastPopup.h"
#include "battle/PlayerStatUtils.h"
#include "engine/Label.h"
#include "framework/EndOfFrameManager.h"
#include "framework/NumberUtils.h"
#include "framework/PopupManager.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "framework/Windows.h"
#include "growth/CharacterTrainingPopup.h"
#include <algorithm>

POPUP(BattlePointToastPopup)

namespace {
struct BattlePoint {
    double cachedCombatPoint = 0;
    bool isSkipShow = false;
};

// Where it lies while a screen is open, perhaps with another one over it or on a certain tab. The first row that fits counts.
struct Place {
    std::string_view popup, over, tab;
    ToastPlace place;
    bool isBesidePassing = false; // while that only passes by at the edge
};
constexpr Place places[] = {
    { "ConfirmPopup", "", "", { 0.5f, 400 } }, // above what is told or asked
    { "YNPopup", "", "", { 0.5f, 400 } }, { "GainItemPopup", "", "", { 0.5f, 330 }, true },
    { "GainItemPopup", "", "", { 0.5f, 750 } },   // above the ribbon: where there are many things, they begin right below it
    { "OfflineRewardPopup", "", "", { 0, 130 } }, // all that was won while he was away is read there
    { "SummonResultPopup", "", "", { 0, 1840 } }, // its name says the least of all that is there
    { "NeidanOptionPopup", "", "", { 0.5f, 0 } },
    { "CharacterTrainingPopup", "", KeyOf(CharacterTrainingType::Blood), { 0, 1850 } }, // the blood's options begin higher than other rows
    { "CharacterTrainingPopup", "", "", { 0, 1400 } }, { "TacticsPopup", "ContentsOptionInfoPopup", "", { 0.5f, 650 } },
    { "TacticsPopup", "TacticsInfoPopup", "", { 0, 1680 } }, // what a held button says at its end is read in the window
    { "TacticsPopup", "", "Costume", { 0, 1570 } }, { "TacticsPopup", "", "", { 0, 1370 } }, { "EquipmentPopup", "ContentsOptionInfoPopup", "", { 0.5f, 650 } },
    { "EquipmentPopup", "", "", { 0, 930 } }, // what is raised or put on stands in the upper half, and so does the page's own message
    { "QuestLogPopup", "", "", { 0, 1470 } }, { "GuildPopup", "", "", { 0, 1630 } }, // in the picture: what a drum gives stands in the middle
};

const CommonPopup* FindOpen(std::string_view name)
{
    for (const auto& popup : PopupManager::Instance()->Popups())
        if (popup && popup->Object().IsActive() && popup->KindName() == name)
            return popup.Get();
    return nullptr;
}

bool Fits(const Place& place)
{
    const CommonPopup* popup = FindOpen(place.popup);
    if (!popup || (place.isBesidePassing && !passesBy(*popup)) || (!place.over.empty() && !FindOpen(place.over)))
        return false;
    const auto tabs = popup->Object().GetAllInChildren<UITabGroupBase>();
    return place.tab.empty() || std::ranges::any_of(tabs, [&](const auto& group) { return group->GetKey() == place.tab; });
}

std::string Text(double strength) { return NumberUtils::ComputeNumberString(strength, 2); }
}

static const Fill showToast{ showBattlePointToast, +[] { BattlePointToastPopup::CreatePopup().Forget(); } };
static const Fill resetToast{ resetCachedBattlePoint,
    +[] {
        if (State<BattlePoint>().cachedCombatPoint > 0) // else the game is still loading, and sets the first one when it has done
            BattlePointToastPopup::ResetCachedBattlePoint();
    } };

void BattlePointToastPopup::ResetCachedBattlePoint() { State<BattlePoint>().cachedCombatPoint = PlayerStatUtils::CombatPoint.ComputeValue(); }
void BattlePointToastPopup::SkipShow() { State<BattlePoint>().isSkipShow = true; }

Task<> BattlePointToastPopup::CreatePopup()
{
    const double before = State<BattlePoint>().cachedCombatPoint, now = PlayerStatUtils::CombatPoint.ComputeValue();
    const bool isLoading = before == 0; // his pieces come one after the other
    if (std::exchange(State<BattlePoint>().isSkipShow, false) || isLoading || Text(before) == Text(now))
        co_return;
    if (const Ref<BattlePointToastPopup> popup = co_await PopupManager::CreatePopup<BattlePointToastPopup>())
        popup->Show(before, now);
}

Task<> BattlePointToastPopup::OpenSample()
{
    if (const Ref<BattlePointToastPopup> popup = co_await PopupManager::CreatePopup<BattlePointToastPopup>())
        popup->Show(84200000, 91700000);
}

void BattlePointToastPopup::Hide(bool isForceNotSave)
{
    CommonPopup::Hide(isForceNotSave);
    seq.Kill();
}

// It stands above them, whichever came first: below, the player works with the page.
void BattlePointToastPopup::KeepOffToasts()
{
    constexpr float gap = 12;
    for (const auto& popup : PopupManager::Instance()->Popups()) {
        const auto* toast = dynamic_cast<const ToastBase*>(popup.Get());
        const Box own = panel->World();
        if (!toast || !toast->IsActive() || !own.Overlaps(toast->Place()))
            continue;
        panel->SetAnchoredPosition(panel->AnchoredPosition() + Vec2{ 0, toast->Place().Max().y + gap - own.y });
    }
}

void BattlePointToastPopup::Show(double before, double now)
{
    SoundManager::PlayUI("Sfx_UI_BattlePointToastPopup");
    const auto place = std::ranges::find_if(places, Fits);
    (place == std::end(places) ? ToastPlace{ 0.5f, 0 } : place->place).Put(*panel);
    const bool hasTurned = (now > before) != (now > first); // steps of one direction add up
    if (!seq.IsPlaying() || hasTurned || Text(first) == Text(now))
        first = shown = before;
    prevBattlePointText->SetText(Text(first));
    nextBattlePointText->color = now > first ? Color32{ 11, 225, 132 } : Color32{ 203, 63, 36 };
    GroupAlpha& group = *panel->Get<GroupAlpha>();
    GameObject& number = nextBattlePointText->Object();
    group.alpha = 1;
    number.SetLocalScale({ 1, 1, 1 });
    seq.Kill();
    seq =
        Tween::Start(Shown())
            .Unscaled() // it doesn't stand still above a guide who speaks
            .Append(To::Number(shown, now, 0.3f,
                [this, now](double strength) {
                    shown = strength;
                    nextBattlePointText->SetText(Text(Text(shown) == Text(first) ? now : shown)); // a small step has nothing in between
                }))
            .Join(To::Scale(number, 1.12f, 0.3f))
            .Append(To::Scale(number, 1, 0.3f))
            .Interval(0.3f)
            .Append(To::Alpha(group, 0, 0.7f))
            .OnComplete([this] { PopupManager::Instance()->HidePopup(this); });
}
