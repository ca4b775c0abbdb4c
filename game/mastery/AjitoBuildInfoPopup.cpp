#include "mastery/AjitoBuildInfoPopup.h"
#include "displays/BuyItemSlot.h"
#include "displays/GainItemPopup.h"
#include "engine/Format.h"
#include "engine/Particles.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoLevelUp.h"
#include "player/ItemUtils.h"
#include <cmath>

COMPONENT(AjitoYieldRow)
COMPONENT(AjitoBuildPicture)
POPUP(AjitoBuildInfoPopup)

using namespace AjitoBuildUtils;

static std::string LevelText(int level) { return "Lv." + std::to_string(level); }

// Where only a few come in an hour, a level adds less than a whole one.
static std::string HourText(double amount) { return amount < 10 ? FormatNumber(amount, "0.#") : NumberUtils::ComputeNumberString(std::nearbyint(amount), 2); }

void AjitoBuildInfoPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAjitoBuildReward, { this, &AjitoBuildInfoPopup::Refresh });
    EachSecond().Forget();
}
void AjitoBuildInfoPopup::SetInfo(BuildType next)
{
    buildType = next;
    Refresh();
}

void AjitoBuildInfoPopup::Refresh()
{
    const Row* row = CurrentRow(buildType);
    if (!row)
        return;
    picture->SetInfo(buildType);
    const Row* next = FindMetaAjitoBuildInfo(buildType, row->level + 1);
    nowLevelText->SetText(LevelText(row->level));
    nextLevelText->SetText(next ? LevelText(next->level) : "");
    nextLevelText->Object().SetActive(next);
    const ItemAmounts now = ComputeHourRewards(*row), later = next ? ComputeHourRewards(*next) : ItemAmounts();
    const auto rows = yields->CreateSlots<AjitoYieldRow>(now.size());
    for (std::size_t i = 0; i < rows.size(); i++)
        rows[i]->SetInfo(now[i].itemId, HourText(now[i].amount), i < later.size() ? HourText(later[i].amount) : "");
    levelUp->SetInfo(buildType);
    RefreshRewardTimeDisplay();
}

void AjitoBuildInfoPopup::RefreshRewardTimeDisplay()
{
    const Building* building = GetAjitoBuildServerInfo(buildType);
    const Row* row = CurrentRow(buildType);
    if (!row)
        return;
    const auto minutes = [](int count) { return Format(Text("TIME_MM"), count); };
    const bool canCollect = CanReceiveReward(building);
    storeGauge->SetInfo(building ? GetRewardSecond(*building) : 0, row->maxRewardMinutes * 60);
    storeText->SetText(canCollect ? minutes(GetRewardMinutes(*building)) + "/" + minutes(row->maxRewardMinutes) : Text("ajito_reward_wait"));
    collectButton->SetRefusing(!canCollect);
    redDotObject->SetActive(canCollect);
    ItemAmounts stored = canCollect ? ComputeStoredRewards(*building) : ItemAmounts();
    std::erase_if(stored, [](const ItemAmount& item) { return item.amount <= 0; });
    BuyItemSlot::ShowAll(*storeSlots, stored);
}
LifeTask AjitoBuildInfoPopup::EachSecond()
{
    while (co_await GameTime::Delay(1) == Wait::Done)
        RefreshRewardTimeDisplay();
}

void AjitoBuildInfoPopup::OnClickRewardButton()
{
    if (CanReceiveReward(GetAjitoBuildServerInfo(buildType)))
        GetBuildingReward(buildType).Forget();
    else
        ToastPopup::CreatePopup("passCantReceiveReward", { ToastPlace::inHideout }).Forget();
}

// --- its parts --------------------------------------------------------------------------------------------------------

void AjitoYieldRow::SetInfo(Name itemId, const std::string& now, const std::string& next)
{
    icon->SetPicture(ItemUtils::FindImageInfo(itemId)->imgPath);
    nameText->SetText(ItemUtils::GetItemName(itemId));
    nowText->SetText(now);
    nextText->SetText(next);
    nextText->Object().SetActive(!next.empty());
    arrow->SetActive(!next.empty());
}

void AjitoBuildPicture::SetInfo(BuildType buildType)
{
    const int level = GetBuildingLevel(buildType);
    const bool hasRisen = buildType == shownType && shownLevel >= 0 && level > shownLevel;
    shownType = buildType;
    shownLevel = level;
    building->SetPicture(GetBuildingTypeImagePath(buildType));
    titleText->SetText(Text(CurrentRow(buildType)->localId) + "  " + LevelText(level));
    if (hasRisen)
        Celebrate().Forget();
}

// What the building had in store is shown first.
LifeTask AjitoBuildPicture::Celebrate()
{
    while (PopupManager::Instance()->IsOnPopup<GainItemPopup>())
        if (co_await GameTime::Delay(0.1) == Wait::Cancelled)
            co_return;
    dust->Restart();
    building->Object().SetLocalScale({ 0.9f, 0.9f, 1 });
    Tween::Start(Alive()).Append(To::Scale(building->Object(), 1.05f, 0.16f)).Append(To::Scale(building->Object(), 1, 0.12f)).Unscaled();
    success->Play(LevelText(shownLevel));
}
