#include "dungeons/ContentsUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/MetaTableMake.h"
#include "dungeons/ContentsRecords.h"
#include "dungeons/PlayerPresetInfo.h"
#include "engine/Format.h"
#include "events/EventCollectionUtils.h"
#include "framework/SaveUtils.h"
#include "player/ItemUtils.h"
#include "player/QuestGoals.h"

namespace MetaInfoManager {
static const MetaMap contentsRowsById{ META_CONTENTS_INFO, &MetaContentsInfo::id, Repeats::KeepFirst };
static const MetaMap contentsRows{ META_CONTENTS_INFO, &MetaContentsInfo::dataId, Repeats::KeepFirst };
}

// --- which is which ---------------------------------------------------------------------------------------------------

// The number behind an id that begins so; 0: there is none.
static int NumberOf(Name dataId, std::string_view beginning)
{
    int number = 0;
    return dataId.Text().starts_with(beginning) && ReadNumber(std::string_view(dataId.Text()).substr(beginning.size()), number) ? number : 0;
}
static const MetaContentsInfo* FindOfElement(const char* beginning, ElementType element)
{
    return ContentsUtils::FindMetaInfo(Name(beginning + std::to_string(static_cast<int>(element))));
}

const MetaContentsInfo* ContentsUtils::FindMetaInfo(int id) { return MetaInfoManager::contentsRowsById.Find(id); }
const MetaContentsInfo* ContentsUtils::FindMetaInfo(Name dataId) { return MetaInfoManager::contentsRows.Find(dataId); }
const MetaContentsInfo* ContentsUtils::FindAbyssMetaInfo(ElementType element) { return FindOfElement("dungeon_abyss", element); }
const MetaContentsInfo* ContentsUtils::FindElementTowerMetaInfo(ElementType element) { return FindOfElement("dungeon_element", element); }
bool ContentsUtils::IsNormalDungeon(Name dataId) { return NumberOf(dataId, "dungeon_"); }
const MetaContentsInfo* ContentsUtils::FindAskedMetaInfo(const std::string& condition)
{
    int number = 0;
    return std::sscanf(condition.c_str(), "ReachDungeon%dLevel", &number) == 1 ? FindMetaInfo(Name("dungeon_" + std::to_string(number))) : nullptr;
}
ElementType ContentsUtils::GetElementTypeWithAbyssMetaInfo(const MetaContentsInfo& contents)
{
    return static_cast<ElementType>(NumberOf(contents.dataId, "dungeon_abyss"));
}
ContentsTowerType ContentsTowerUtils::GetContentsTowerTypeByContentsDataId(Name dataId)
{
    return static_cast<ContentsTowerType>(NumberOf(dataId, "dungeon_element"));
}

std::optional<GuideQuestType> ContentsUtils::FindGuideQuest(const MetaContentsInfo& contents)
{
    using enum GuideQuestType;
    static constexpr std::pair<const char*, GuideQuestType> quests[] = {
        { "dungeon_1", clear_dungeon1 },
        { "dungeon_2", clear_dungeon2 },
        { "dungeon_3", clear_dungeon3 },
        { "dungeon_4", clear_dungeon4 },
        { "dungeon_5", clear_dungeon5 },
        { "dungeon_tower", clear_tower },
        { "dungeon_Boss", clear_boss },
    };
    for (const auto& [dataId, quest] : quests)
        if (contents.dataId == dataId)
            return quest;
    return std::nullopt;
}

Name ContentsUtils::GetLockId(const MetaContentsInfo& contents)
{
    static constexpr std::pair<ContentsType, const char*> locks[] = {
        { ContentsType::NormalTower, "Contents_Challenge_Dungeon_Tower" },
        { ContentsType::NormalTower2, "Contents_Challenge_Dungeon_Tower2" },
        { ContentsType::DragonPlace, "Contents_Challenge_Dungeon_Boss" },
        { ContentsType::ElementTower, "Contents_Challenge_Dungeon_Element" },
        { ContentsType::Abyss, "Contents_Challenge_Dungeon_Abyss" },
        { ContentsType::WorldBoss, "Contents_Season_Dungeon_WorldBoss" },
    };
    for (const auto& [type, lockId] : locks)
        if (contents.contentsType == type)
            return lockId;
    const int number = NumberOf(contents.dataId, "dungeon_");
    return number > 1 ? Name("Contents_Common_Dungeon_" + std::to_string(number)) : Name();
}

// --- stages -----------------------------------------------------------------------------------------------------------

static const ContentsStageInfo* FindStages(int id) { return ContentsStageInfoManager::Instance()->Find(id); }
int ContentsUtils::GetContentsStage(int id) { return FindStages(id) ? FindStages(id)->stage.Get() : 1; }
int ContentsUtils::GetContentsClearStage(int id) { return FindStages(id) ? FindStages(id)->clear_stage.Get() : 0; }

// The last stage stays the next one, and is left to be won each time. Only the festival lets it be swept, too.
int ContentsUtils::GetSweptStage(const MetaContentsInfo& contents)
{
    const int before = GetContentsStage(contents.id) - 1;
    return contents.contentsType == ContentsType::EventCollectionDungeon ? std::max(before, GetContentsClearStage(contents.id)) : before;
}

void ContentsUtils::SetContentsStage(int id, int contentsStage)
{
    if (const MetaContentsInfo* row = FindMetaInfo(id); row && contentsStage >= GetContentsStage(id) && contentsStage <= row->maxStage)
        ContentsStageInfoManager::Instance()->FindOrAdd(id).stage = contentsStage;
}
void ContentsUtils::SetContentsClearStage(int id, int clearStage)
{
    if (const MetaContentsInfo* row = FindMetaInfo(id); row && clearStage > GetContentsClearStage(id) && clearStage <= row->maxStage)
        ContentsStageInfoManager::Instance()->FindOrAdd(id).clear_stage = clearStage;
}

template<int number>
static double CountClearedStages(const MetaGuideQuestInfo&)
{
    const MetaContentsInfo* row = ContentsUtils::FindMetaInfo(Name("dungeon_" + std::to_string(number)));
    return row ? ContentsUtils::GetContentsStage(row->id) - 1 : 0;
}
static const QuestGoals::Fill goals[] = {
    { GuideQuestType::clear_dungeon1, &CountClearedStages<1> },
    { GuideQuestType::clear_dungeon2, &CountClearedStages<2> },
    { GuideQuestType::clear_dungeon3, &CountClearedStages<3> },
    { GuideQuestType::clear_dungeon4, &CountClearedStages<4> },
    { GuideQuestType::clear_dungeon5, &CountClearedStages<5> },
};

// --- what they give ---------------------------------------------------------------------------------------------------

ItemAmounts ContentsUtils::GetRewardItemInfos(const MetaContentsInfo& contents, int contentsStage)
{
    ItemAmounts rewards;
    for (const ItemAmount& reward : contents.rewardItemInfos)
        rewards.push_back({ reward.itemId, reward.amount + reward.levelAddAmount * (contentsStage - 1) });
    return rewards;
}

ItemAmounts ContentsUtils::ProcessClear(const MetaContentsInfo& contents, int stage, int clearCount)
{
    ItemAmounts rewards = GetRewardItemInfos(contents, stage);
    for (ItemAmount& reward : rewards)
        reward.amount = ItemUtils::AddItemWithEvent(reward.itemId, reward.amount * clearCount);
    return rewards;
}

ItemAmounts ContentsUtils::ProcessEventCollectionDungeonClear(const MetaContentsInfo& contents, int stage, int clearCount)
{
    const bool isFestivalOn = EventCollectionUtils::isOnGoingEvent(); // if it ended during the fight, its points are kept for the next one
    ItemAmounts rewards = GetRewardItemInfos(contents, stage);
    for (ItemAmount& reward : rewards) {
        reward.amount *= clearCount;
        if (isFestivalOn && reward.itemId == "item_eventCollectionExp_000")
            EventCollectionUtils::AddExp(reward.amount);
        else
            reward.amount = ItemUtils::AddItemWithEvent(reward.itemId, reward.amount);
    }
    return rewards;
}

// --- the player's choices ---------------------------------------------------------------------------------------------

static std::string AutoChallengeKey(const MetaContentsInfo& contents) { return "ContentsUtils_AutoChallenge_" + std::to_string(contents.id); }
bool ContentsUtils::GetIsUseAutoChallenge(const MetaContentsInfo& contents) { return SaveUtils::Get(AutoChallengeKey(contents), false); }
void ContentsUtils::SetIsAutoChallenge(const MetaContentsInfo& contents, bool isOn) { SaveUtils::Set(AutoChallengeKey(contents), isOn); }

static constexpr int firstPreset = 10000; // numbers below are the road's
int ContentsUtils::GetPresetIndex(const MetaContentsInfo* contents) { return firstPreset + (contents ? contents->id : 0); }
int ContentsUtils::GetCurrentPresetId() { return firstPreset + GlobalValueUtils::CurContentsId(); }
static bool IsPresetOn(int preset)
{
    const PlayerPresetInfo* record = PlayerPresetInfoManager::Instance()->Find(preset);
    return record && record->is_on == 1;
}
bool ContentsUtils::GetIsUsePreset(const MetaContentsInfo* contents) { return contents && IsPresetOn(GetPresetIndex(contents)); }
void ContentsUtils::SetIsUsePreset(const MetaContentsInfo* contents, bool isOn)
{
    if (contents)
        PlayerPresetInfoManager::Instance()->GetOrCreateInfo(GetPresetIndex(contents)).is_on = isOn;
}
bool ContentsUtils::GetIsUseCurContentsPreset() { return GlobalValueUtils::CurContentsId() >= 0 && IsPresetOn(GetCurrentPresetId()); }
