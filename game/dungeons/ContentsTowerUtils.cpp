/*
 * Keeps the player's way up the towers: it joins the floors of the meta table with the saved
 * record of each tower. A victory goes through ProcessLastFloorClear, which hands out the rewards
 * and moves the record on. Two quest goals are measured here as well.
 */
#include "data/MetaTableMake.h"
#include "dungeons/ContentsRecords.h"
#include "dungeons/ContentsUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/QuestGoals.h"
#include <algorithm>

namespace MetaInfoManager {
// Sorted by floor, because the first and last entry are taken as the tower's start and end.
static const MetaGroups towerFloors{ META_CONTENTS_TOWER_INFO, &MetaContentsTowerInfo::towerType, { .sortBy = &MetaContentsTowerInfo::floor } };
}

// Adds a record if there is none, so even GetCurFloor can create one; GetClearFloor only looks.
static ContentsTowerInfo& RecordOf(ContentsTowerType towerType) { return ContentsTowerInfoManager::Instance()->FindOrAdd(towerType); }

const MetaContentsTowerInfo* ContentsTowerUtils::GetMetaInfo(ContentsTowerType towerType, int floor)
{
    return MetaInfoManager::metaContentsTowerInfos.Find(towerType, floor);
}
int ContentsTowerUtils::GetStartFloor(ContentsTowerType towerType)
{
    const auto floors = MetaInfoManager::towerFloors.Find(towerType);
    return floors.IsEmpty() ? 1 : floors[0]->floor;
}
int ContentsTowerUtils::GetMaxFloor(ContentsTowerType towerType)
{
    const auto floors = MetaInfoManager::towerFloors.Find(towerType);
    // A tower without floors ends at 0 but starts at 1, so SetCurFloor accepts no floor from 1 up.
    return floors.IsEmpty() ? 0 : floors[floors.Count() - 1]->floor;
}

// A new record says floor 1; in a tower that starts at 101 this gives 101.
int ContentsTowerUtils::GetCurFloor(ContentsTowerType towerType) { return std::max(RecordOf(towerType).floor.Get(), GetStartFloor(towerType)); }
int ContentsTowerUtils::GetClearFloor(ContentsTowerType towerType)
{
    const ContentsTowerInfo* record = ContentsTowerInfoManager::Instance()->Find(towerType);
    return record ? record->clear_floor.Get() : 0;
}
void ContentsTowerUtils::SetCurFloor(ContentsTowerType towerType, int floor)
{
    // Floors past the end are ignored: with 50 floors, 51 leaves the record at 50. Whether the
    // last one is won shows in clear_floor alone.
    if (floor <= GetMaxFloor(towerType))
        RecordOf(towerType).floor = floor;
}
bool ContentsTowerUtils::IsAllFloorCleared(ContentsTowerType towerType)
{
    const int last = GetMaxFloor(towerType);
    // Without the first test a tower with no floors would count as cleared, since 0 >= 0.
    return last > 0 && GetClearFloor(towerType) >= last;
}

ItemAmounts ContentsTowerUtils::ProcessLastFloorClear(ContentsTowerType towerType)
{
    // Read once, before SetCurFloor moves on, as clear_floor needs the floor just won.
    const int floor = GetCurFloor(towerType);
    const MetaContentsTowerInfo* row = GetMetaInfo(towerType, floor);
    if (!row)
        return {};
    ItemAmounts rewards = row->rewardItemInfos;
    // Each amount is replaced by what AddItemWithEvent returns, and that is what the caller gets.
    for (ItemAmount& reward : rewards)
        reward.amount = ItemUtils::AddItemWithEvent(reward.itemId, reward.amount);
    SetCurFloor(towerType, floor + 1);
    RecordOf(towerType).clear_floor = floor;
    return rewards;
}

// The tower goal counts floors below the next one, so 11 gives 10. The boss goal is 1 once there
// is a high score, else 0.
static const QuestGoals::Fill goals[] = {
    { GuideQuestType::clear_tower, +[](const MetaGuideQuestInfo&) -> double { return ContentsTowerUtils::GetCurFloor(ContentsTowerType::Normal) - 1; } },
    { GuideQuestType::clear_boss,
        +[](const MetaGuideQuestInfo&) -> double { // in the dragon's lake
            const PlayerInfo* player = PlayerUtils::CurrServerInfo();
            return player && player->dealRankHighScore > 0;
        } },
};
