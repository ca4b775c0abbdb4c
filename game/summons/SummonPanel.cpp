#include "summons/SummonPanel.h"
#include "engine/ScrollView.h"
#include "framework/EventUtils.h"
#include "framework/ScrollRectUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "framework/UIUtils.h"
#include "player/ContentsLockUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/ShopPopup.h"
#include "summons/SummonPickupSlot.h"
#include "summons/SummonSlot.h"
#include <algorithm>

COMPONENT(SummonPanel)
TAB_PAGE(ShopPages, ShopCategory::Summon, SummonPanel, "templates/summons/SummonPanel")

void SummonPanel::OnCreated()
{
    _categoryTabGroup->SetOnSetTab({ this, &SummonPanel::OnClickCategoryTab });
    TutorialEffectGenerator::LeadToTabs(*_categoryTabGroup, "ShopPopup", EnumName(ShopCategory::Summon));
}

void SummonPanel::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshEvent, [this] { // some have ended, others begin
        if (_categoryTabGroup->GetKey() == CASE_KEY_EVENT)
            ShowPickups();
    });
}

void SummonPanel::Init(std::string place)
{
    const auto isMeant = [&](const AnySummon& summon) {
        return place.empty() ? ContentsLockUtils::CanEnterContents(summon->kind.lockId) : place == summon->kind.deed;
    };
    std::string tab = place;
    if (std::ranges::any_of(Summons::Common(), isMeant))
        tab = CASE_KEY_COMMON;
    else if (place.empty() || std::ranges::any_of(Summons::Tactics(), isMeant))
        tab = CASE_KEY_TACTICS;
    _touchLockGbj->SetActive(!place.empty());
    _categoryTabGroup->InitAt(tab);
    if (tab == place)
        return;
    UIUtils::Refresh(cards->Object());
    for (const auto& slot : cardList->GetSlots())
        if (slot->Get<SummonSlot>()->IsOf(place)) {
            ScrollRectUtils::ScrollToCenter_Vertical(cards.Get(), slot->Rect());
            TutorialEffectGenerator::KeepInPlace(cards.Get());
        }
}

void SummonPanel::ShowPickups()
{
    const std::vector<SummonPickup> pickups = SummonTacticsUtils::FindPickups();
    nothingObject->SetActive(pickups.empty());
    pickupList->Show<SummonPickupSlot>(pickups, [](SummonPickupSlot& slot, const SummonPickup& pickup) { slot.SetInfo(pickup); });
}

void SummonPanel::OnClickCategoryTab(const std::string& key)
{
    const bool isEvent = key == CASE_KEY_EVENT;
    cards->Object().SetActive(!isEvent);
    pickupCards->Object().SetActive(isEvent);
    nothingObject->SetActive(false);
    ScrollView& list = isEvent ? *pickupCards : *cards; // each tab begins at its start
    list.SetNormalizedPosition({ 0, 1 });
    TutorialEffectGenerator::KeepInPlace(nullptr);
    if (isEvent)
        return ShowPickups();

    const bool isCommon = key == CASE_KEY_COMMON;
    cardList->Show<SummonSlot>(isCommon ? Summons::Common() : Summons::Tactics(), [](SummonSlot& slot, const AnySummon& summon) { slot.SetInfo(summon); });
    EventUtils::TriggerEventListener(isCommon ? EventName::SelectedSummonCommonTab : EventName::SelectedSummonSkillTab);
}
