#include "tactics/TacticsPopup.h"
#include "displays/PresetPage.h"
#include "displays/Presets.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "player/ContentsLockUtils.h"
#include "player/PlayerUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/SpecialShopUtils.h"
#include "tactics/TacticsBuildInfoPopup.h"

POPUP(TacticsPopup)
COMPONENT(TacticsTabs)
COMPONENT(TacticsPresets)

namespace {
using enum TacticsTab;
struct TabInfo {
    TacticsTab tab;
    const char* lockId = ""; // of what a guide quest opens
    std::optional<EventName> shown{};
};
constexpr TabInfo tabInfos[] = {
    { Skill },
    { PassiveSkill, "Tactics_PassiveSkill", EventName::SelectedPassiveSkillTab },
    { Pet, "Tactics_Pet", EventName::SelectedPetTab },
    { Stele, "Tactics_Stele", EventName::SelectedSteleTab },
    { Guardian, "Tactics_Guardian", EventName::SelectedGuardianTab },
    { Costume },
};
static_assert(std::size(tabInfos) == enumCount<TacticsTab>);
const TabInfo* Find(const std::string& key)
{
    const auto tab = EnumFromName<TacticsTab>(key);
    return tab ? &tabInfos[static_cast<int>(*tab)] : nullptr;
}
}

void TacticsTabs::OnCreated()
{
    categoryTabGroup->SetOnSetTab({ this, &TacticsTabs::ClickCategoryTab });
    TutorialEffectGenerator::LeadToTabs(*categoryTabGroup, "TacticsPopup");
    categoryTabGroup->SetCallbackDisableTab(&TacticsTabs::TellLock);
    EventUtils::Listen(Alive(), EventName::RefreshGuideQuest, { this, &TacticsTabs::RefreshLockObject });
}

void TacticsTabs::SetInfo(const std::string& key, int nextPreset)
{
    presetId = nextPreset;
    RefreshLockObject();
    categoryTabGroup->InitAt(key);
}

void TacticsTabs::RefreshLockObject()
{
    for (const TabInfo& tab : tabInfos) {
        const std::string key = EnumName(tab.tab);
        categoryTabGroup->SetTabVisible(key, TacticsPages::At(tab.tab));
        categoryTabGroup->SetDisableKey(key, !IsOpen(key));
    }
}

bool TacticsTabs::IsOpen(const std::string& key)
{
    const TabInfo* tab = Find(key);
    return !tab || !*tab->lockId || ContentsLockUtils::CanEnterContents(tab->lockId);
}

void TacticsTabs::TellLock(const std::string& key)
{
    if (const TabInfo* tab = Find(key))
        ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(tab->lockId), { ToastPlace::overList }).Forget();
}

void TacticsTabs::ClickCategoryTab(const std::string& key)
{
    const TabInfo* tab = Find(key);
    const auto path = tab ? TacticsPages::At(tab->tab) : nullptr;
    if (!path)
        return;
    pages->Show(path(), key);
    if (auto* page = pages->Object().GetInChildren<PresetPage>(); page && presetId != -1)
        page->SetInfo(presetId);
    if (tab->shown)
        EventUtils::TriggerEventListener(*tab->shown);
}

const std::string& TacticsTabs::GetCategoryKey() const { return categoryTabGroup->GetKey(); }

void TacticsPopup::OnClickCancelButton()
{
    SpecialShopUtils::CheckConditionPopupCloseChance();
    CommonPopup::OnClickCancelButton();
}

// --- presets ----------------------------------------------------------------------------------------------------------

static std::string KeyOfPreset() { return std::to_string(PlayerUtils::GetCurrentStagePresetId() + 1); }

void TacticsPresets::OnCreated()
{
    presets->InitAt(KeyOfPreset());
    presets->SetOnSetTab({ this, &TacticsPresets::OnClickPresetTab }); // from now on it is the player who chooses
}

void TacticsPresets::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshStagePreset, { this, &TacticsPresets::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &TacticsPresets::RefreshBuilds });
    Refresh();
    RefreshBuilds();
}

void TacticsPresets::Refresh() { presets->SetTab(KeyOfPreset(), { .isForceRefresh = true, .isNotify = false }); }

void TacticsPresets::RefreshBuilds() { builds->Get<TutorialEffectGenerator>()->SetUsable(TacticsBuildUtils::CountRisingBuilds() > 0); }

void TacticsPresets::SetVisible(bool isVisible)
{
    presets->Object().SetActive(isVisible);
    builds->SetActive(isVisible);
}

void TacticsPresets::OnClickTacticsBuild() { TacticsBuildInfoPopup::CreatePopup().Forget(); }

void TacticsPresets::OnClickPresetTab(const std::string& key)
{
    int number = 1;
    ReadNumber(key, number);
    if (!Presets::Choose(PresetKind::Tactics, number, ToastPlace::underTitle))
        Refresh();
}
