#include "battle/StageMovePopup.h"
#include "battle/EnemyUtils.h"
#include "battle/EnemyWorth.h"
#include "battle/MapUtils.h"
#include "battle/RewardItemSlot.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/CountSelector.h"
#include "framework/EventUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>

COMPONENT(StageEnemySlot)
POPUP(StageMovePopup)

void StageEnemySlot::SetInfo(const MetaEnemyThemeInfo* look)
{
    if (look)
        icon->SetPicture(look->imgPath);
}

Task<> StageMovePopup::CreatePopup(int level)
{
    const Ref<StageMovePopup> popup = co_await PopupManager::CreatePopup<StageMovePopup>();
    if (popup)
        popup->SetInfo(level);
}

void StageMovePopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &StageMovePopup::RefreshRewardInfoSlots });
    EventUtils::Listen(Shown(), EventName::RefreshStage, [this] { // he fights on meanwhile
        if (CurrStageInfo)
            SetInfo(CurrStageInfo->_level);
    });
}

void StageMovePopup::SetInfo(int level)
{
    const MetaStageInfo *stage = StageUtils::GetMetaStageInfo(level), *highest = StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageHighLevel());
    if (!stage)
        return;
    currStageInfos = StageUtils::GetMetaStageInfos(stage->_chapter);
    chapterSelector->SetInfo(stage->_chapter, 1, highest->_chapter, { this, &StageMovePopup::ClickSectionSelector });
    RefreshUI(stage);
    RefreshSaveStageText();
}

void StageMovePopup::ClickSectionSelector(double value)
{
    currStageInfos = StageUtils::GetMetaStageInfos(static_cast<int>(value));
    RefreshUI(&currStageInfos.front());
}

// Of the shown chapter, as far as he has come.
int StageMovePopup::LastLevel() const
{
    return std::min(currStageInfos.back()._level, std::max(StageUtils::GetCurrentStageHighLevel(), currStageInfos.front()._level));
}

void StageMovePopup::SetStage(int addLevel)
{
    if (!CurrStageInfo)
        return;
    RefreshUI(StageUtils::GetMetaStageInfo(std::clamp(CurrStageInfo->_level + addLevel, currStageInfos.front()._level, LastLevel())));
}

void StageMovePopup::RefreshUI(const MetaStageInfo* stage)
{
    CurrStageInfo = stage;
    const int level = stage->_level;
    const MetaMapInfo* map = MapUtils::FindMapInfo(EnemyUtils::ComputeEnemyMapId(level));
    chapterText->SetText(StageUtils::GetChapterString(stage->_chapter));
    chapterNameText->SetText(MapUtils::GetMapName(EnemyUtils::ComputeEnemyMapId(level)));
    stageText->SetText(std::to_string(stage->_stage));
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(level);
    atkText->SetText(NumberUtils::ComputeNumberString(enemy.atk, 2));
    hpText->SetText(NumberUtils::ComputeNumberString(enemy.hp, 2));
    if (map)
        mapSprite->ChangeSprite(map->bannerImgPath);
    enemySlotGenerator->Show<StageEnemySlot>(EnemyUtils::FindNormalStageEnemyThemeInfos(EnemyUtils::ComputeEnemyMapId(level)),
        [](StageEnemySlot& slot, const MetaEnemyThemeInfo* look) { slot.SetInfo(look); });
    for (const auto& [button, isOn] : { std::pair(fastPrevButton, level > currStageInfos.front()._level), { prevButton, level > currStageInfos.front()._level },
             { nextButton, level < LastLevel() }, { fastNextButton, level < LastLevel() } })
        button->SetEnable(isOn);
    RefreshRewardInfoSlots();
}

void StageMovePopup::RefreshRewardInfoSlots()
{
    if (!CurrStageInfo)
        return;
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(CurrStageInfo->_level);
    struct Shown {
        Name itemId;
        double amount;
        float ratio;
    };
    std::vector<Shown> rewards;
    for (const EnemyWorth::Drop& drop : EnemyWorth::DropsOf(enemy))
        if (std::ranges::find(rewards, drop.itemId, &Shown::itemId) == rewards.end())
            rewards.push_back({ drop.itemId, drop.Least(), drop.chance });
    rewards.insert(
        rewards.begin() + std::min<std::ptrdiff_t>(1, std::ssize(rewards)), { ItemUtils::ITEM_ID_EXP, EnemyWorth::ExpOf(enemy), 0 }); // beside the gold

    rewardInfoSlotGenerator->Show<RewardItemSlot>(rewards,
        [](RewardItemSlot& slot, const Shown& reward) { slot.SetInfo(reward.itemId, ItemUtils::WithGainRate(reward.itemId, reward.amount), reward.ratio); });
}

void StageMovePopup::OnClickEnterStage()
{
    if (!StageUtils::CanEnterStage(CurrStageInfo)) {
        ToastPopup::CreatePopup(LocalString::cantEnterStage).Forget();
        return;
    }
    StageManager::Instance()->ChangeStage(CurrStageInfo->_level);
    PopupManager::Instance()->HidePopup(this, { .isForceNotSave = true });
    ServerSaveUtils::UpdateServerInfos("StageMove");
}

// --- the bookmark -----------------------------------------------------------------------------------------------------

static int SavedLevel()
{
    const PlayerInfo* player = PlayerUtils::CurrServerInfo();
    return player ? std::max(player->savedStageLevel.Get(), 1) : 1;
}

void StageMovePopup::OnClickSaveStage()
{
    PlayerInfo* player = PlayerUtils::CurrServerInfo();
    if (!CurrStageInfo || !player)
        return;
    player->savedStageLevel = CurrStageInfo->_level;
    RefreshSaveStageText();
    ServerSaveUtils::UpdateServerInfos("StageMove");
    ToastPopup::CreatePopup("stage_save", { .isDone = true }).Forget();
}

void StageMovePopup::OnClickLoadStage()
{
    SetInfo(SavedLevel());
    ToastPopup::CreatePopup("stage_load", { .isDone = true }).Forget();
}

void StageMovePopup::RefreshSaveStageText() { savedStageText->SetText(StageUtils::GetStageMoveString(SavedLevel())); }
