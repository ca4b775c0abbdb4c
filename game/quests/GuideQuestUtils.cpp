#include "quests/GuideQuestUtils.h"
#include "battle/StageUtils.h"
#include "data/ContentsTables.h"
#include "data/GlobalValueUtils.h"
#include "device/AdBuffUtils.h"
#include "device/ReviewUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Task.h"
#include "equipment/ArtifactUtils.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "growth/AltarUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "hud/MainUIButtonPopup.h"
#include "player/AutoPlay.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/QuestGoals.h"
#include "player/RewardUtils.h"
#include "player/UserUtils.h"
#include "quests/Advice.h"
#include "quests/GuideQuestInfo.h"
#include "quests/TutorialDialogUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/SpecialShopUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>
#include <array>
#include <utility>

using Quest = MetaGuideQuestInfo;
using enum GuideQuestType;

SERVER_TABLE(GuideQuestProgressInfoManager)
SERVER_TABLE(GuideQuestReceiveInfoManager)

namespace {
struct GuideQuests {
    const Quest* current = nullptr;
    double since = 0; // in real seconds
};
}
static const LoadSteps::Fill load{ LoadStep::GuideQuest,
    +[]() -> Task<> {
        GuideQuestUtils::RefreshCurrentQuestInfo();
        co_return;
    } };

// --- the chain --------------------------------------------------------------------------------------------------------

const Quest* GuideQuestUtils::FindMetaGuideQuestInfo(int id)
{
    const auto& rows = MetaInfoManager::metaGuideQuestInfos;
    return id >= 1 && static_cast<std::size_t>(id) <= rows.Count() ? rows[static_cast<std::size_t>(id) - 1] : nullptr;
}
const Quest* GuideQuestUtils::GetCurrentQuestInfo() { return State<GuideQuests>().current; }
bool GuideQuestUtils::IsReceivedGuideQuest(int id) { return GuideQuestReceiveInfoManager::Instance()->Find(id); }
bool GuideQuestUtils::AreQuestsClose()
{
    constexpr int last = 140;
    constexpr double patience = 60; // who doesn't want to be heard has no next one
    const auto [quest, since] = State<GuideQuests>();
    return quest && quest->id <= last && (quest->questType != useChat || GameTime::RealSeconds() - since < patience);
}

void GuideQuestUtils::RefreshCurrentQuestInfo()
{
    const Quest* next = FirstOf(MetaInfoManager::metaGuideQuestInfos, [](const Quest* quest) { return !IsReceivedGuideQuest(quest->id); });
    if (std::exchange(State<GuideQuests>().current, next) != next)
        State<GuideQuests>().since = GameTime::RealSeconds();
}

// --- how far the player is --------------------------------------------------------------------------------------------

static const Fill counted{ countedSinceQuest,
    +[](const Quest& quest) {
        const GuideQuestProgressInfo* record = GuideQuestProgressInfoManager::Instance()->Find(quest.id);
        return record ? record->progress.Get() : 0;
    } };
static const QuestGoals::Fill goals[] = {
    { monsterKill, &CountedSinceQuest },
    { useChat, &CountedSinceQuest },
    { changeNickname, &CountedSinceQuest },
    { visitRanking, &CountedSinceQuest },
    { change_blood, &CountedSinceQuest },
    { levelUp, +[](const Quest&) -> double { return PlayerUtils::ComputeLevel(); } },
    { stageClear, +[](const Quest& quest) -> double { return StageUtils::GetCurrentStageHighLevel() > quest.clearAmount; } },
    { clickOvercome, &CountedSinceQuest },
    { adBuff, &CountedSinceQuest },
};

// The number of a stage isn't an amount: it is cleared or not.
static double AmountOf(const Quest& quest) { return quest.questType == stageClear ? 1 : quest.clearAmount; }

double GuideQuestUtils::GetGuideQuestProgress(const Quest* quest)
{
    if (!quest)
        return 0;
    const auto progress = QuestGoals::At(quest->questType);
    return progress ? std::min(progress(*quest), AmountOf(*quest)) : AmountOf(*quest);
}

bool GuideQuestUtils::CanReceiveGuideQuestReward(const Quest* quest)
{
    return quest && !IsReceivedGuideQuest(quest->id) && GetGuideQuestProgress(quest) >= AmountOf(*quest);
}

bool GuideQuestUtils::IsAskedFor(std::optional<GuideQuestType> questType)
{
    const Quest* quest = GetCurrentQuestInfo();
    return quest && quest->questType == questType && !CanReceiveGuideQuestReward(quest);
}

void GuideQuestUtils::AddGuideQuestProgress(GuideQuestType questType, double amount)
{
    const Quest* quest = GetCurrentQuestInfo();
    if (!quest || quest->questType != questType)
        return;
    GuideQuestProgressInfo& record = GuideQuestProgressInfoManager::Instance()->FindOrAdd(quest->id);
    const double before = record.progress;
    record.progress = std::min(before + amount, quest->clearAmount);
    if (record.progress != before)
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshGuideQuest);
}

static bool HasNothingToDo(GuideQuestType questType)
{
    switch (questType) {
    case levelUp_altar:
    case summon_altar: return AltarUtils::GetCanSummonAltarMaterialNumber() <= 0;
    case clickOvercome: return GlobalValueUtils::IsStageBreak();
    case adBuff: return AdBuffUtils::IsBuffAnyOn();
    case disassemble_artifact: return !ArtifactUtils::IsAnyToComeApart(); // he has done it before he was asked
    default: return false;
    }
}

void GuideQuestUtils::CheckGuideQuestException()
{
    if (const Quest* quest = GetCurrentQuestInfo(); quest && HasNothingToDo(quest->questType))
        AddGuideQuestProgress(quest->questType, quest->clearAmount);
}

static void Count(int goal, Name, double amount)
{
    GuideQuestUtils::AddGuideQuestProgress(static_cast<GuideQuestType>(goal), amount);
    if (goal == static_cast<int>(levelUp_altar) || goal == static_cast<int>(summon_altar))
        GuideQuestUtils::CheckGuideQuestException(); // that may have been the last of it
}
static constexpr CountedDeed On(Deed deed, const char* what, GuideQuestType goal) { return { deed, what, static_cast<int>(goal) }; }
static const DeedTable deeds{ DeedCounter::GuideQuest, &Count,
    { On(Deed::EnemyKilled, "", monsterKill), On(Deed::Summoned, "weapon", summon_weapon), On(Deed::Summoned, "armor", summon_armor),
        On(Deed::Summoned, "accessory", summon_ring), On(Deed::Summoned, "wallet", summon_wallet), On(Deed::Summoned, "bell", summon_bell),
        On(Deed::Summoned, "sword", summon_sword), On(Deed::Summoned, "skill", summon_activeSkill), On(Deed::Summoned, "passiveSkill", summon_passiveSkill),
        On(Deed::Summoned, "pet", summon_pet), On(Deed::Summoned, "altar", summon_altar), On(Deed::Equipped, "weapon", autoEquip_weapon),
        On(Deed::Equipped, "armor", autoEquip_armor), On(Deed::Equipped, "accessory", autoEquip_ring), On(Deed::Equipped, "wallet", autoEquip_wallet),
        On(Deed::Equipped, "bell", autoEquip_bell), On(Deed::Equipped, "skill", autoEquip_activeSkill),
        On(Deed::Equipped, "passiveSkill", autoEquip_passiveSkill), On(Deed::Equipped, "pet", autoEquip_pet), On(Deed::LevelRaised, "weapon", levelUp_weapon),
        On(Deed::LevelRaised, "armor", levelUp_armor), On(Deed::LevelRaised, "accessory", levelUp_ring), On(Deed::LevelRaised, "wallet", levelUp_wallet),
        On(Deed::LevelRaised, "bell", levelUp_bell), On(Deed::LevelRaised, "altar", levelUp_altar), On(Deed::LevelRaised, "artifact", levelUp_artifact),
        On(Deed::ArtifactReserved, "", summon_artifact), On(Deed::ArtifactTakenApart, "", disassemble_artifact), On(Deed::BloodChanged, "", change_blood),
        On(Deed::HideoutRewarded, "", getItem_building), On(Deed::ChatSent, "", useChat), On(Deed::NameChanged, "", changeNickname),
        On(Deed::RanksVisited, "", visitRanking) } };

std::string GuideQuestUtils::GetGuideQuestDescText(const Quest* quest)
{
    if (!quest)
        return "";
    const std::string text = Text(quest->localId);
    if (quest->questType != stageClear)
        return Format(text, FormatNumber(quest->clearAmount, "N0"), FormatNumber(GetGuideQuestProgress(quest), "N0"));
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(static_cast<int>(quest->clearAmount));
    return stage ? Format(text, stage->_chapter, stage->_stage) : text;
}

// --- rewards ----------------------------------------------------------------------------------------------------------

// What this quest opens may have something to do at once.
static void OpenContents(int questId)
{
    bool isAnyOpened = false, areSteles = false;
    for (const MetaContentsLockInfo* lock : MetaInfoManager::metaContentsLockInfoDic)
        if (lock->openCondition_guideQuest == questId) {
            isAnyOpened = true;
            areSteles |= lock->dataId.Text().starts_with("Tactics_Stele");
        }
    if (isAnyOpened)
        RedDotSources::ForEach([](RedDotSource, auto refresh) { refresh(); });
    if (areSteles)
        EventUtils::TriggerEventListener(EventName::RefreshSteleEquip);
}

void GuideQuestUtils::AddGuideQuestReceive(int id)
{
    GuideQuestReceiveInfoManager::Instance()->FindOrAdd(id);
    RefreshCurrentQuestInfo();
    OpenContents(id);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshGuideQuest);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshContentLock);
}

static Task<> ShowFirstContents(int first, int last)
{
    {
        const WindowsInTurn inTurn;
        for (int step = 0; step < static_cast<int>(QuestRewardStep::Count); step++)
            for (int id = first; id <= last; id++)
                if (const auto show = QuestRewardSteps::At(static_cast<QuestRewardStep>(step)); show && !co_await show(id))
                    co_return;
    }
    co_await GameTime::DelayReal(0.1); // until what has just opened is in its place
    TutorialDialogManager::StartGuideQuestTutorialDialog();
    SpecialShopUtils::CheckFirstAcquisitionShop();
}

static bool IsNewsAfter(int questId) // that he is to see before the next one
{
    return !MetaInfoManager::metaTutorialDialogInfosDicForGuideQuestId.Find(questId).IsEmpty()
        || std::ranges::any_of(MetaInfoManager::metaContentsLockInfoDic, [=](const auto* lock) { return lock->openCondition_guideQuest == questId; });
}

// Who was busy elsewhere has done several: he gets them together, and then has one to aim for.
void GuideQuestUtils::ReceiveReward()
{
    const Quest* quest = GetCurrentQuestInfo();
    if (!CanReceiveGuideQuestReward(quest))
        return;
    const int first = quest->id;
    int last = first;
    ItemAmounts rewards;
    do {
        AddAmount(rewards, { quest->rewardItemId, quest->rewardItemAmount });
        AddGuideQuestReceive(last = quest->id);
        CheckGuideQuestException();
        quest = GetCurrentQuestInfo();
    } while (CanReceiveGuideQuestReward(quest) && !IsNewsAfter(last));
    RewardUtils::Give(rewards, "GuideQuest", { .depthTag = UIUtils::DEPTH_50 });
    ShowFirstContents(first, last).Forget(); // at once, beside the reward: later it would come up under his finger
    using enum SpecialShopCondition;
    for (const SpecialShopCondition condition : { GuideQusetOpen_Tutorial, GuideQusetOpen_JumpProduct, GuideQusetOpen })
        SpecialShopUtils::CheckConditionInfo(condition);
}

static const Habits::Fill claim{ Habit::Quests, &GuideQuestUtils::ReceiveReward };

static const QuestRewardSteps::Fill review{ QuestRewardStep::Review,
    +[](int receivedQuestId) -> Task<bool> {
        constexpr int quests[] = { 30, 68, 100, 300, 500, 800 };
        const auto& account = UserUtils::AccountInfo();
        if (account && !account->isReview && std::ranges::find(quests, receivedQuestId) != std::end(quests))
            YNPopupForReview::CreatePopup("reviewAsk", [] { ReviewUtils::RequestReview().Forget(); }).Forget();
        co_return true;
    } };

// --- where a quest is done --------------------------------------------------------------------------------------------

static constexpr std::array<GuideQuestLinkInfo, enumCount<GuideQuestLink>> links = { {
    {}, // None
    { "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Training) },
    { "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Tempering) },
    { "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Altar) },
    { "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Blood) },
    { "TacticsPopup", "Skill" },
    { "TacticsPopup", "PassiveSkill" },
    { "TacticsPopup", "Pet" },
    { "EquipmentPopup", "Weapon" },
    { "EquipmentPopup", "Armor" },
    { "EquipmentPopup", "Accessory" },
    { "EquipmentPopup", "Artifact" },
    { "EquipmentPopup", "Artifact", "", "ArtifactInventoryPopup" },
    { "ContentsPopup", "Common" },
    { "ContentsPopup", "Challenge" },
    { "QuestLogPopup", "Book" },
    { "ShopPopup", "Summon", "Common" },
    { "ShopPopup", "Summon", "Tactics" },
    { "AjitoPopup" },
    { "SettingPopup" },
    { "AdBuffPopup" },
} };
const GuideQuestLinkInfo& GuideQuestUtils::GetLink(const Quest& quest) { return links[static_cast<std::size_t>(quest.questLink)]; }

std::string GuideQuestUtils::TellBest(const GuideStep& step)
{
    const std::string menu = Text(MainUIButtonPopup::TitleOf(step.popup)), place = Text(step.title);
    return Format(Text("advice_best"), menu.empty() || menu == place ? place : menu + " › " + place);
}

// What is done without a screen of its own.
static std::string TextFor(const Quest& quest)
{
    if (quest.questType != monsterKill && quest.questType != stageClear && quest.questType != levelUp)
        return "guideQuest_arrow";
    const bool getsOn = quest.questType == monsterKill || GlobalValueUtils::IsStageBreak();
    const auto shown = Advice::FindNextStep();
    const auto step = getsOn || (shown && shown->quest == clickOvercome) ? shown : Advice::Ask();
    const std::string best = step ? GuideQuestUtils::TellBest(*step) : Text(getsOn ? "guideQuest_fightOn" : "contentsFail_desc");
    return quest.questType == levelUp ? Text("guideQuest_levels") + "\n" + best : best;
}

Task<> GuideQuestUtils::MoveGuideQuestLink(const Quest* quest)
{
    const GuideQuestLinkInfo& link = GetLink(*quest);
    if (link.popup == "ContentsPopup" && !PlayerUtils::IsOnRoad()) {
        ToastPopup::CreatePopup("dungeon_stage").Forget();
        co_return;
    }
    if (link.popup.empty() && !TutorialEffectGenerator::Press(quest->questType))
        ToastPopup::CreatePopup(TextFor(*quest), { .place = ToastPlace::underStage, .isDone = true }).Forget();
    if (const PopupRegistration* popup = PopupRegistration::Find(link.popup))
        co_await popup->openAt(link.tab, link.subTab);
    if (const PopupRegistration* above = PopupRegistration::Find(link.above))
        co_await above->open();
}

static const DeveloperCommand quest{ "quest", "N: the rewards of all guide quests up to N are taken, and what they open is open",
    [](const Arguments& arguments) {
        for (int id = 1; id <= arguments.Number(0); id++)
            if (const Quest* taken = GuideQuestUtils::FindMetaGuideQuestInfo(id); taken && !GuideQuestUtils::IsReceivedGuideQuest(id)) {
                ItemUtils::AddItemWithEvent(taken->rewardItemId, taken->rewardItemAmount);
                GuideQuestUtils::AddGuideQuestReceive(id);
            }
        GuideQuestUtils::CheckGuideQuestException();
    } };
