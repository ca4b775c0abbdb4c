#include "quests/NextDungeon.h"
#include "battle/EnemyGenerator.h"
#include "battle/StageManager.h"
#include "conquest/WorldBossUtils.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "engine/Task.h"
#include "events/EventCollectionUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/AlchemyRewardPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include "quests/Ways.h"
#include <algorithm>

static bool IsOpen(const MetaContentsInfo& dungeon)
{
    const Name lock = ContentsUtils::GetLockId(dungeon);
    const bool isUnlocked = ContentsLockUtils::CanEnterContents("MainUIButton_Dungeon") && (!lock || ContentsLockUtils::CanEnterContents(lock));
    return isUnlocked && !ContentsChallenge::IsDone(dungeon);
}

static bool IsOfElement(const MetaContentsInfo* row)
{
    return row->contentsType == ContentsType::ElementTower && ContentsChallenge::FindTower(*row) != ContentsTowerType::Normal;
}

static bool IsStrongEnough(const MetaContentsInfo& dungeon) { return Defeats::IsStrongerSince(&dungeon, dungeon.enterItemId ? 2 : 1.3); }

namespace {
struct MasterKeys {
    const MetaContentsInfo* dungeon = nullptr; // where they go: he doesn't change between two of them
};
}

// Those that open all dungeons are used once the others are, where they help most.
static bool HasKey(const MetaContentsInfo& dungeon)
{
    if (!dungeon.enterItemId || ItemUtils::HasItem(dungeon.enterItemId))
        return true;
    const auto takes = [](const MetaContentsInfo* row) { return row->category == ContentsCategory::Common && row->enterItemId && IsOpen(*row); };
    const auto& all = MetaInfoManager::metaContentsInfos;
    if (!takes(&dungeon) || !ItemUtils::HasItem(ItemUtils::ITEM_ID_ALL_ENTER_TICKET)
        || std::ranges::any_of(all, [=](const MetaContentsInfo* row) { return takes(row) && ItemUtils::HasItem(row->enterItemId) && IsStrongEnough(*row); }))
        return false;
    const MetaContentsInfo*& chosen = State<MasterKeys>().dungeon;
    if (!chosen || !IsStrongEnough(*chosen))
        chosen = BestOf(all, [=](const MetaContentsInfo* row) {
            return takes(row) && IsStrongEnough(*row) ? Ways::GainOfHaving(ContentsChallenge::GetRewards(*row)) : 0;
        }).value_or(nullptr);
    return chosen == &dungeon;
}

bool NextDungeon::AreKeysFirst()
{
    const auto isReady = [](const MetaContentsInfo* row) {
        return row->category == ContentsCategory::Common && row->enterItemId && ItemUtils::HasItem(row->enterItemId) && (IsToFight(*row) || IsToSweep(*row));
    };
    return !GuideQuestUtils::AreQuestsClose() && std::ranges::any_of(MetaInfoManager::metaContentsInfos, isReady);
}
static bool CanEnter(const MetaContentsInfo& dungeon) { return IsOpen(dungeon) && HasKey(dungeon) && (dungeon.enterItemId || !NextDungeon::AreKeysFirst()); }

namespace {
struct Victory {
    const MetaContentsInfo* easy = nullptr; // where he has just won without effort
};
}
void NextDungeon::RememberVictory(const MetaContentsInfo& dungeon)
{
    constexpr double easily = 0.9, narrowly = 0.65; // of his life left; with less he lost the next fight in 11 of 11 cases
    constexpr double slowly = 0.35;                 // of the time left: the next foe takes up to 1.7 times as long
    const double quickly = GuideQuestUtils::AreQuestsClose() ? 0.75 : 0.5;
    const EnemyGenerator* fight = StageManager::Instance()->CurEnemyGenerator();
    const double life = State<PlayerValues>().Hp / State<PlayerValues>().MaxHp, time = fight ? fight->ShareOfTimeLeft() : 1;
    State<Victory>().easy = life >= easily && time >= quickly ? &dungeon : nullptr;
    const bool isRace = dungeon.contentsType == ContentsType::DragonPlace || dungeon.contentsType == ContentsType::WorldBoss; // each try pays again
    if (isRace)
        return;
    if (dungeon.enterItemId ? life < narrowly : time < slowly)
        Defeats::Remember(&dungeon); // he comes back much stronger
}

static bool IsSweptForDrops(const MetaContentsInfo& dungeon)
{
    return dungeon.contentsType == ContentsType::NormalTower && AlchemyRewardPopup::IsOpen() && ItemUtils::HasItem(AlchemyRewardPopup::SWEEP_TICKET_KEY);
}
static bool CanSweep(const MetaContentsInfo& dungeon)
{
    const auto sweep = ContentsChallenge::FindSweep(dungeon);
    return sweep && ItemUtils::HasItem(sweep->ticket);
}

bool NextDungeon::HasJustWonEasily(const MetaContentsInfo& dungeon) { return State<Victory>().easy == &dungeon; }

bool NextDungeon::IsToFight(const MetaContentsInfo& dungeon)
{
    // Each floor more is swept, too. But whom the road's bosses stop the lords of the elements stop as well. Keys come each day, and a lost fight takes
    // none: who has time for that tries.
    const bool hasTime = !GuideQuestUtils::AreQuestsClose();
    const bool isTryFree =
        CanSweep(dungeon) || IsSweptForDrops(dungeon) || (hasTime && (dungeon.enterItemId || dungeon.contentsType == ContentsType::NormalTower));
    const bool isWorthATry = ContentsChallenge::IsEasy(dungeon) || (!IsOfElement(&dungeon) && (isTryFree || HasJustWonEasily(dungeon)));
    return CanEnter(dungeon) && isWorthATry && IsStrongEnough(dungeon);
}

bool NextDungeon::IsToSweep(const MetaContentsInfo& dungeon) { return CanSweep(dungeon) && CanEnter(dungeon) && !IsToFight(dungeon); }

const MetaContentsInfo* NextDungeon::FindFor(GuideQuestType quest)
{
    return FirstOf(MetaInfoManager::metaContentsInfos, [=](const MetaContentsInfo* row) { return ContentsUtils::FindGuideQuest(*row) == quest; });
}

static bool IsOther(const MetaContentsInfo& row)
{
    switch (row.contentsType) {
    case ContentsType::NormalTower2: return true;
    case ContentsType::ElementTower: return IsOfElement(&row);
    case ContentsType::Abyss: return ContentsUtils::GetElementTypeWithAbyssMetaInfo(row) != ElementType::None;
    case ContentsType::EventCollectionDungeon:
        return EventCollectionUtils::isOnGoingEvent() && &row == EventCollectionUtils::GetCurrEventCollectionDungeonMetaInfo();
    case ContentsType::WorldBoss: {
        const WorldBossUtils::Node* node = WorldBossUtils::FindNodeInfoByContentsMetaInfo(row);
        return node && WorldBossUtils::IsNodeOpen(*node);
    }
    default: return ContentsUtils::IsNormalDungeon(row.dataId) && !ContentsUtils::FindGuideQuest(row);
    }
}

const MetaContentsInfo* NextDungeon::FindOther(ContentsCategory category)
{
    const auto find = [=](auto isNext) {
        return FirstOf(
            MetaInfoManager::metaContentsInfos, [=](const MetaContentsInfo* row) { return row->category == category && IsOther(*row) && isNext(*row); });
    };
    const MetaContentsInfo* fight = find(IsToFight);
    return fight ? fight : find(IsToSweep); // a fight may raise what a sweep brings
}

void NextDungeon::LeadToCard(const MetaContentsInfo& card, GameObject& button)
{
    const bool isRewardFirst = card.category == ContentsCategory::Season && RedDotUtils::GetValue(RedDotUtils::CONQUEST_CLAIM_ANY);
    const MetaContentsInfo* next = isRewardFirst ? nullptr : FindOther(card.category);
    button.Get<TutorialEffectGenerator>()->LeadOnlyTo(next && next->contentsType == card.contentsType ? std::optional(makesStronger) : std::nullopt);
}

void NextDungeon::LeadInto(const MetaContentsInfo& dungeon, GameObject& sweep, GameObject& fight)
{
    auto quest = ContentsUtils::FindGuideQuest(dungeon);
    const bool isToSweep = IsToSweep(dungeon);
    if (!quest && (isToSweep || (IsOther(dungeon) && IsToFight(dungeon))))
        quest = makesStronger;
    sweep.GetOrAdd<TutorialEffectGenerator>().LeadOnlyTo(isToSweep ? quest : std::nullopt);
    fight.GetOrAdd<TutorialEffectGenerator>().LeadOnlyTo(isToSweep ? std::nullopt : quest);
}
