#include "growth/CharacterTrainingPopup.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "network/GrowthRequests.h"
#include "player/ContentsLockUtils.h"
#include "player/ServerRefusal.h"
#include "quests/TutorialEffect.h"
#include "shop/SpecialShopUtils.h"

POPUP(CharacterTrainingPopup)

namespace {
using enum CharacterTrainingType;
struct TabInfo {
    CharacterTrainingType type;
    const char* lockId = "";         // of what a guide quest opens
    const char* gateId = "";         // the server says whether it is open
    CharacterTrainingType instead{}; // where a refusal leads
    std::optional<EventName> shown{};
};
constexpr TabInfo tabInfos[] = {
    { .type = Training, .shown = EventName::SelectedTrainingTab },
    { .type = Tempering, .shown = EventName::SelectedTemperingTab },
    { .type = Altar, .lockId = "CharacterTraining_Altar" },
    { .type = Blood, .lockId = "CharacterTraining_Blood", .shown = EventName::SelectedBloodTab },
    { .type = Promotion },
    { .type = Neidan, .lockId = "CharacterTraining_Neidan", .shown = EventName::SelectedNeidanTab },
    { .type = Offering, .lockId = "CharacterTraining_Offering" },
    { .type = Perk, .gateId = "Contents_Perk", .instead = Promotion, .shown = EventName::SelectedPerkTab },
    { .type = Alchemy, .lockId = "CharacterTraining_PurifyBlood" },
    { .type = Origins, .lockId = "CharacterTraining_Origins", .gateId = "Contents_Origins", .instead = Promotion },
    { .type = Spirit, .lockId = "CharacterTraining_Spirits", .gateId = "Contents_Spirit", .instead = Alchemy },
};
static_assert(std::size(tabInfos) == enumCount<CharacterTrainingType>);
const TabInfo& InfoOf(CharacterTrainingType type) { return tabInfos[static_cast<int>(type)]; }
}

Task<Ref<CharacterTrainingPopup>> CharacterTrainingPopup::CreatePopup(std::string key)
{
    return PopupManager::ShowPopup<CharacterTrainingPopup>(std::move(key));
}

void CharacterTrainingPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabs->SetOnSetTab({ this, &CharacterTrainingPopup::OnClickTab });
    TutorialEffectGenerator::LeadToTabs(*tabs, "CharacterTrainingPopup");
    tabs->SetCallbackDisableTab([](const std::string& key) {
        int type = 0;
        if (ReadNumber(key, type))
            ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(tabInfos[type].lockId), { ToastPlace::overGrowth }).Forget();
    });
    EventUtils::Listen(Alive(), EventName::RefreshGuideQuest, { this, &CharacterTrainingPopup::RefreshLockObject });
}

void CharacterTrainingPopup::SetInfo(const std::string& key)
{
    RefreshLockObject();
    tabs->InitAt(key);
}

void CharacterTrainingPopup::RefreshLockObject()
{
    for (const TabInfo& tab : tabInfos) {
        const bool isOpen = !*tab.lockId || ContentsLockUtils::CanEnterContents(tab.lockId);
        const bool isShown = GrowthPages::At(tab.type) && (isOpen || !ContentsLockUtils::IsLockTypeHide(tab.lockId));
        tabs->SetTabVisible(KeyOf(tab.type), isShown);
        tabs->SetDisableKey(KeyOf(tab.type), !isOpen);
    }
}

void CharacterTrainingPopup::OnClickTab(const std::string& key)
{
    int type = 0;
    if (!ReadNumber(key, type) || type < 0 || type >= enumCount<CharacterTrainingType>)
        return;
    const auto asked = static_cast<CharacterTrainingType>(type);
    questions++;
    if (*InfoOf(asked).gateId)
        AskServer(asked);
    else
        ShowPage(asked);
}

// He may have chosen another tab or left before the answer comes.
LifeTask CharacterTrainingPopup::AskServer(CharacterTrainingType type)
{
    const int question = questions;
    bool isRefused = false;
    const bool isOpen = co_await NetworkAPI::CanEnterContents(
        InfoOf(type).gateId, [&isRefused](const NetworkReturnObject& reply) { isRefused = !EndsGame(reply) && !reply.isSuccess; });
    if (question != questions)
        co_return;
    if (isOpen)
        co_return ShowPage(type);
    if (isRefused) {
        ToastPopup::CreatePopup("openYet").Forget();
        co_return tabs->SetTab(KeyOf(InfoOf(type).instead), { .isForceRefresh = true });
    }
    tabs->SetTab(KeyOf(currentTrainingType), { .isNotify = false }); // nobody answers, which he was told: he stays where he was
    ShowPage(currentTrainingType);
}

void CharacterTrainingPopup::ShowPage(CharacterTrainingType type)
{
    currentTrainingType = type;
    if (const auto path = GrowthPages::At(type))
        pages->Show(path(), std::string(EnumName(type)));
    if (const auto event = InfoOf(type).shown)
        EventUtils::TriggerEventListener(*event);
}

void CharacterTrainingPopup::OnClickCancelButton()
{
    SpecialShopUtils::CheckConditionPopupCloseChance();
    CommonPopup::OnClickCancelButton();
}
