#include "hud/MainUI_LeftMenuPopup.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/RedDotActive.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "player/ContentsLockUtils.h"
#include "start/GameStart.h"

POPUP(MainUI_LeftMenuPopup)
COMPONENT(LeftMenuSlot)
static const StartSteps::Fill menu{ StartStep::LeftMenu, +[]() -> Task<> { co_await MainUI_LeftMenuPopup::CreatePopup(); } };

// What opens each, by LeftMenuButton; nothing has to for the daily tickets that were bought.
static constexpr const char* lockIds[] = {
    "MainUI_LeftMenu_FirstCashAttendanceEvent",
    "MainUI_LeftMenu_TotalChargeEvent",
    "MainUI_LeftMenu_SpecialShop",
    "MainUI_Payback",
    "MainUI_LeftMenu_NewbieSpecialShop",
    "",
};
static_assert(std::size(lockIds) == static_cast<std::size_t>(LeftMenuButton::Count));

void MainUI_LeftMenuPopup::OnEnabled()
{
    for (const EventName change : { EventName::RefreshContentLock, EventName::RefreshSpecialShop, EventName::BuyProduct, EventName::RefreshEventCashBack,
             EventName::RefreshRefundAttendance, EventName::RefreshDailyTicketPackage, EventName::RefrechChangeLanguage })
        EventUtils::Listen(Shown(), change, { this, &MainUI_LeftMenuPopup::Refresh });
    Refresh();
}

void MainUI_LeftMenuPopup::SetCovered(bool isCovered) { buttons->Object().SetActive(!isCovered); }

void MainUI_LeftMenuPopup::Refresh()
{
    std::vector<LeftMenuInfo> open;
    LeftMenu::ForEach([&](LeftMenuButton place, auto tell) {
        const char* lockId = lockIds[static_cast<int>(place)];
        if (LeftMenuInfo info = tell(); info.isOpen && (!*lockId || ContentsLockUtils::CanEnterContents(lockId)))
            open.push_back(std::move(info));
    });
    buttons->Show<LeftMenuSlot>(open, [this](LeftMenuSlot& slot, const LeftMenuInfo& info) { slot.SetInfo(info, { this, &MainUI_LeftMenuPopup::Refresh }); });
}

void LeftMenuSlot::SetInfo(const LeftMenuInfo& info, Handler<> onEnd)
{
    constexpr Color32 lit{ 255, 255, 255, 255 }, dimmed{ 90, 90, 90, 255 };
    const bool isCounting = !info.endTime.IsEmpty();
    open = info.open;
    icon->SetPicture(info.picture);
    icon->color = info.isDimmed ? dimmed : lit;
    nameText->SetText(info.name);
    timeText->Object().SetActive(isCounting);
    auto* timer = Get<RemainTimer>();
    timer->SetOn(isCounting);
    if (isCounting)
        timer->SetInfo(info.endTime.ticks, std::move(onEnd));
    number->SetActive(info.count > 0);
    count->SetText(std::to_string(info.count));
    Get<RedDotActive>()->ChangeTag(info.redDot);
}
