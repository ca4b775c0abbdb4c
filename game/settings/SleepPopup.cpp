#include "settings/SleepPopup.h"
#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "battle/StageUtils.h"
#include "displays/BuyItemSlot.h"
#include "engine/DeviceInfo.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/PlayersTime.h"
#include "framework/RandomUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SettingUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "hud/TouchEffectUpdate.h"
#include "player/Deeds.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "shop/SpecialShopUtils.h"
#include <algorithm>

POPUP(SleepPopup)

namespace {
struct Sleep {
    bool isOn = false; // from the moment when it's asked for
    double killCount = 0, stageClearCount = 0;
};

enum { Kill, Clear };
const DeedTable counted{ DeedCounter::SleepScreen,
    +[](int goal, Name, double amount) { (goal == Kill ? State<Sleep>().killCount : State<Sleep>().stageClearCount) += amount; },
    { { Deed::EnemyBeaten, "", Kill }, { Deed::StageCleared, "", Clear } } };

// Whoever waits for it asks again in each frame.
const RightMenu::Fill button{ RightMenuButton::Sleep,
    +[] {
        if (std::exchange(State<Sleep>().isOn, true))
            return;
        if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
            player->isChangedValue = true;
        ServerSaveUtils::UpdateServerInfos();
        SleepPopup::CreatePopup().Forget();
    } };

std::string RestText(std::int64_t seconds)
{
    constexpr int minute = 60, hour = 3600;
    return seconds < hour ? Format(Text("sleep_popup_duration_time_m_s"), seconds / minute, seconds % minute)
                          : Format(Text("sleep_popup_duration_time_h_m"), seconds / hour, seconds % hour / minute);
}
}

// --- falling asleep and waking up -------------------------------------------------------------------------------------

void SleepPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    gainItemAmounts = {};
    hasNewItems = isPointerDown = false;
    EventUtils::Listen(Shown(), EventName::RefreshStage, { this, &SleepPopup::RefreshStageUI });
    EventUtils::Listen(Shown(), EventName::ItemGain, { this, &SleepPopup::AddItemGainAmount });
}

void SleepPopup::SetInfo()
{
    State<Sleep>() = { .isOn = true };
    SoundManager::Instance()->SetOnlyUIOn(true);
    SoundManager::Instance()->SetBGMVolume(0, false);
    openDateTime = GameUtils::GetKstTime();
    RefreshItemUI();
    RefreshStageUI();
    CloseBurnInMode();
    KeepUpToDate().Forget();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::SleepModeStart);
}

void SleepPopup::Hide(bool isForceNotSave)
{
    CommonPopup::Hide(isForceNotSave);
    if (!std::exchange(State<Sleep>().isOn, false))
        return;
    TouchEffectUpdate::CurrSleepTime() = 0; // also when it wasn't a touch that woke it
    SoundManager::Instance()->SetOnlyUIOn(false);
    SoundManager::Instance()->SetBGMVolume(State<SettingUtils>().bgmSound, false);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::SleepModeEnd);
}

void SleepPopup::OnFrame()
{
    constexpr float fillsInSecond = 2;
    float& fill = quitGaugeFillImg->fillAmount;
    fill = isPointerDown ? fill + fillsInSecond * static_cast<float>(GameTime::RealDelta()) : 0;
    if (fill < 1)
        return;
    PopupManager::Instance()->HidePopup(this);
    SpecialShopUtils::CheckFirstAcquisitionShop();
    RedDotUtils::Refresh(RedDotSource::Quests);
}

// --- what it shows ----------------------------------------------------------------------------------------------------

void SleepPopup::AddItemGainAmount(Name itemId, double amount)
{
    static const Name viewsOfAdverts[] = { "item_exp_atk_ad", "item_exp_hp_ad", "item_exp_gold_ad", "item_exp_exp_ad", "item_exp_heal_ad" };
    if (amount < 0 || std::ranges::find(viewsOfAdverts, itemId) != std::end(viewsOfAdverts))
        return;
    gainItemAmounts[itemId] += amount;
    hasNewItems = true;
}

LifeTask SleepPopup::KeepUpToDate()
{
    for (;;) {
        RefreshNumbers();
        if (std::exchange(hasNewItems, false))
            RefreshItemUI();
        co_await GameTime::DelayReal(0.25);
    }
}

void SleepPopup::RefreshNumbers()
{
    const Device::Battery battery = Device::GetBattery();
    batteryLevelImg->fillAmount = battery.level;
    batteryStatusImg->SetActive(battery.isCharging);
    batteryPerText->SetText(FormatNumber(battery.level * 100, "F0") + "%");
    currTimeText->SetText(PlayersTime::Of(GameUtils::GetTime()).Text("HH:mm"));
    durationTimeText->SetText(RestText((GameUtils::GetKstTime() - openDateTime).WholeSeconds()));
    enemyKillCountText->SetText(Format(Text("ui_killCount"), FormatNumber(State<Sleep>().killCount, "N0")));
    stageClearCountText->SetText(Format(Text("ui_stageCount"), FormatNumber(State<Sleep>().stageClearCount, "N0")));
}

void SleepPopup::RefreshItemUI()
{
    std::vector<ItemAmount> items;
    for (const auto& [itemId, amount] : gainItemAmounts)
        items.push_back({ itemId, amount });
    BuyItemSlot::ShowAll(*itemSlots, items);
}

void SleepPopup::RefreshStageUI()
{
    const int level = StageUtils::GetCurrentStageLevel();
    stageText->SetText(StageUtils::GetStageMoveString(level) + " " + MapUtils::GetMapName(EnemyUtils::ComputeEnemyMapId(level)));
}

// --- against marks that stay on the glass -----------------------------------------------------------------------------

void SleepPopup::OpenBurnInMode()
{
    burnInModeGbj->SetActive(true);
    MoveBurnInText().Forget();
}
void SleepPopup::CloseBurnInMode()
{
    burnInCTS.Renew();
    burnInModeGbj->SetActive(false);
}

LifeTask SleepPopup::MoveBurnInText()
{
    constexpr int sideways = 200, upwards = 500;
    const CancelToken token = burnInCTS.Token();
    while (!token.IsCancelled()) {
        burnInModeTextRT->SetAnchoredPosition(
            { static_cast<float>(RandomUtils::Index(2 * sideways) - sideways), static_cast<float>(RandomUtils::Index(2 * upwards) - upwards) });
        co_await GameTime::DelayReal(3, token);
    }
}
