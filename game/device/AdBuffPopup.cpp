#include "device/AdBuffPopup.h"
#include "device/AdBuffUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "framework/ChosenFrame.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "hud/MainUIButtonPopup.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/ShopUtils.h"
#include <algorithm>

POPUP(AdBuffPopup)
COMPONENT(AdBuffSlot)

void AdBuffPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAdBuff, { this, &AdBuffPopup::Refresh });
    Refresh();
}

void AdBuffPopup::Refresh()
{
    neverAgain->SetActive(!ShopUtils::IsAdRemove() && !MainUIButtonPopup::IsLocked("ShopPopup")); // which sells it
    slots->Show<AdBuffSlot>(MetaInfoManager::metaAdBuffInfos, [](AdBuffSlot& slot, const MetaAdBuffInfo* row) { slot.SetInfo(row); });
}

void AdBuffSlot::SetInfo(const MetaAdBuffInfo* shown)
{
    row = shown;
    const int level = AdBuffUtils::GetLevel(row);
    const bool isActive = AdBuffUtils::IsBuffActive(row), isFull = AdBuffUtils::IsMaxLevel(row);
    icon->ChangeSprite(row);
    nameText->SetText(Text(row->localId));
    valueText->SetText("+" + row->buffValueReinforceData.GetDisplayValue(level));
    levelText->SetText("Lv." + std::to_string(level));
    expGauge->SetInfo(ItemUtils::GetItemAmount(row->priceId), isFull ? 0 : AdBuffUtils::GetLevelUpPrice(row));
    levelUpButton->SetRefusing(!AdBuffUtils::CanLevelUp(row));
    levelUpRedDot->SetActive(AdBuffUtils::CanLevelUp(row));
    Get<ChosenFrame>()->SetChosen(isActive);
    advertPlace->SetActive(!ShopUtils::IsAdRemove());
    watchButton->SetActive(!isActive);
    const bool isAnyMissed = std::ranges::any_of(MetaInfoManager::metaAdBuffInfos, &AdBuffUtils::IsMissed);
    watchButton->Get<TutorialEffectGenerator>()->SetUsable(!isAnyMissed || AdBuffUtils::IsMissed(row));
    remainTimer->Object().SetActive(isActive);
    remainTimer->SetInfo(AdBuffUtils::GetEndTime(row).ticks);
}

void AdBuffSlot::OnClickWatch() { AdBuffUtils::WatchAd(row); }

void AdBuffSlot::OnClickLevelUp()
{
    if (AdBuffUtils::CanLevelUp(row))
        AdBuffUtils::LevelUp(row);
    else if (AdBuffUtils::IsMaxLevel(row))
        ToastPopup::CreatePopup(LocalString::ThisIsMaxLevel).Forget();
    else
        ToastPopupWithImage::CreatePopupWithLackMsg(row->priceId).Forget();
}
