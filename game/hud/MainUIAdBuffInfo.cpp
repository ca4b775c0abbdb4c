#include "hud/MainUIAdBuffInfo.h"
#include "device/AdBuffPopup.h"
#include "engine/Image.h"
#include "framework/EventUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "framework/UIRoot.h"

COMPONENT(MainUIAdBuffInfo)
COMPONENT(MainUIAdBuffSlot)

Task<> MainUIAdBuffInfo::TellEnd(std::string localId)
{
    co_await GameTime::Until([] { return !UIRoot::IsSleepModeOn(); });
    co_await ToastPopup::CreatePopup(std::move(localId), { .place = ToastPlace::underStage, .isNews = true });
}

void MainUIAdBuffInfo::OnEnabled()
{
    for (const EventName change : { EventName::RefreshAdBuff, EventName::RefreshGuildBuff, EventName::RefreshBoostingBuff, EventName::RefreshContentLock })
        EventUtils::Listen(Shown(), change, { this, &MainUIAdBuffInfo::Refresh });
    Refresh();
}

void MainUIAdBuffInfo::Refresh()
{
    std::vector<HudBuff> buffs;
    HudBuffs::ForEach([&](HudBuffSource, auto tell) { std::ranges::move(tell(), std::back_inserter(buffs)); });
    slots->Show<MainUIAdBuffSlot>(buffs, [](MainUIAdBuffSlot& slot, const HudBuff& buff) { slot.SetInfo(buff); });
}

void MainUIAdBuffInfo::OnClick() { AdBuffPopup::CreatePopup().Forget(); }

void MainUIAdBuffSlot::SetInfo(const HudBuff& buff)
{
    constexpr Color32 lit{ 255, 255, 255, 255 }, dimmed{ 77, 77, 77, 255 };
    _iconImage->SetPicture(buff.picture);
    _iconImage->color = buff.isActive ? lit : dimmed;
    _effect->SetActive(buff.isActive);
    _redDotGbj->SetActive(buff.hasRedDot);
}
