/*
 * Keeps what the player has reached in the abyss of each element, and works out what a new stage
 * pays. A record holds two numbers: stage is this week's best, with -1 for none, and
 * maxClearRecord outlives the week. ProcessClear pays the difference between the old and the new
 * stage and only then raises both.
 */
#include "data/ConstantTables.h"
#include "dungeons/ContentsRecords.h"
#include "dungeons/ContentsUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include <algorithm>

// The loops below walk through the numbers from first to last, so the elements have to stand side
// by side in the enum.
static constexpr int firstElement = static_cast<int>(ElementType::Physical), lastElement = static_cast<int>(ElementType::Earth);
static ContentsAbyssInfo& RecordOf(ElementType elementType) { return ContentsAbyssInfoManager::Instance()->FindOrAdd(elementType); }

int ContentsAbyssUtils::GetMaxStage(ElementType elementType)
{
    const auto stages = MetaInfoManager::metaContentsAbyssInfosList.Find(elementType);
    // The last row counts as the highest, which needs the rows of an element in rising order.
    return stages.IsEmpty() ? 0 : stages[stages.Count() - 1]->stage;
}
int ContentsAbyssUtils::GetCurrentStage(ElementType elementType) { return RecordOf(elementType).stage; }
int ContentsAbyssUtils::GetMaxClearRecord(ElementType elementType) { return RecordOf(elementType).maxClearRecord; }
int ContentsAbyssUtils::GetHighestRecord()
{
    int highest = -1;
    for (int element = firstElement; element <= lastElement; element++) {
        const ContentsAbyssInfo& record = RecordOf(static_cast<ElementType>(element));
        highest = std::max({ highest, record.stage.Get(), record.maxClearRecord > 0 ? record.maxClearRecord.Get() : -1 }); // 0 stands also for none
    }
    return highest;
}

int ContentsAbyssUtils::GetStartStage(ElementType elementType)
{
    // With a record of 30 and an offset of 5 he starts at 30 - 5 - 1 = 24. Small records would
    // fall below zero and start at 0.
    const int ahead = GetMaxClearRecord(elementType) - MetaInfoManager::metaGameConstantInfo->abyssStartStageOffset;
    return std::clamp(ahead - 1, 0, GetMaxStage(elementType));
}

void ContentsAbyssUtils::ResetServerInfos()
{
    // maxClearRecord stays, since GetStartStage builds on it in the new week.
    for (int element = firstElement; element <= lastElement; element++)
        RecordOf(static_cast<ElementType>(element)).stage = -1;
}
static const WeeklyResets::Fill newWeek{ WeeklyReset::Abyss, &ContentsAbyssUtils::ResetServerInfos };

// Each row lists all that was paid up to its stage.
ItemAmounts ContentsAbyssUtils::GetRewardItemInfos(ElementType elementType, int lastStage, int newStage)
{
    const MetaContentsAbyssInfo* reached = MetaInfoManager::metaContentsAbyssInfos.Find(elementType, newStage);
    if (lastStage >= newStage || !reached)
        return {};
    // If the row of stage 3 lists 50 of an item and that of stage 5 lists 90, going from 3 to 5
    // pays 40. Where lastStage has no row, the whole sum is due. Items without a gain stay in the
    // list with 0.
    ItemAmounts rewards = reached->rewardItemInfos;
    if (const MetaContentsAbyssInfo* paid = MetaInfoManager::metaContentsAbyssInfos.Find(elementType, lastStage))
        for (ItemAmount& reward : rewards)
            if (const auto before = std::ranges::find(paid->rewardItemInfos, reward.itemId, &ItemAmount::itemId); before != paid->rewardItemInfos.end())
                reward.amount = std::max(reward.amount - before->amount, 0.0);
    return rewards;
}

ItemAmounts ContentsAbyssUtils::ProcessClear(ElementType elementType, int stage)
{
    ContentsAbyssInfo& record = RecordOf(elementType);
    // This must be worked out before record.stage is raised below, or there would be no difference
    // left to pay.
    ItemAmounts rewards = GetRewardItemInfos(elementType, record.stage, stage);
    std::erase_if(rewards, [](const ItemAmount& reward) { return reward.amount <= 0; });
    // The list takes over what AddItemWithEvent returns, so the caller shows that amount and not
    // the one from the table.
    for (ItemAmount& reward : rewards)
        reward.amount = ItemUtils::AddItemWithEvent(reward.itemId, reward.amount);
    // A stage without a row changes nothing, and a lower one than before can't push the records
    // down.
    if (MetaInfoManager::metaContentsAbyssInfos.Find(elementType, stage)) {
        record.stage = std::max(record.stage.Get(), stage);
        record.maxClearRecord = std::max(record.maxClearRecord.Get(), stage);
    }
    return rewards;
}
