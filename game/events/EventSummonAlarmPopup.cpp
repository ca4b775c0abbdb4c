#include "events/EventSummonAlarmPopup.h"
#include "data/SummonRules.h"
#include "displays/BuyItemSlot.h"
#include "displays/GainItemPopup.h"
#include "engine/Context.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SaveUtils.h"
#include "framework/UIToggle.h"
#include "player/ContentsLockUtils.h"
#include "shop/ShopPopup.h"
#include "shop/SpecialShopUtils.h"
#include "start/LoadingLayer.h"
#include "summons/SummonPanel.h"
#include <algorithm>

POPUP(EventSummonAlarmPopup)

// Another event has other dates or another piece, and so tells again.
static std::string SwitchOf(const EventContentInfo& entry)
{
    return Format("{0}_{1}_{2}_{3}_{4}_{5}", SaveUtils::EVENT_SUMMON_ALARM_KEY, currentPlayerId(), entry.start_time.Text("yyyy-MM-dd"),
        entry.end_time.Text("yyyy-MM-dd"), static_cast<int>(entry.value_1), static_cast<int>(entry.value_2));
}

// --- when it comes ----------------------------------------------------------------------------------------------------

namespace {
struct Notices {
    bool isWaiting = false;
    Notices()
    {
        EventUtils::AddEventListener(EventName::PopupHide, Handler<CommonPopup&>([this](CommonPopup& popup) {
            if (isWaiting && dynamic_cast<GainItemPopup*>(&popup))
                EventSummonAlarmManager::ShowAlarm().Forget();
        }));
    }
};
const WelcomeSteps::Fill welcome{ WelcomeStep::SummonAlarm, &EventSummonAlarmManager::ShowAlarm };
}

static std::string ToldKey(const EventContentInfo& entry) { return SwitchOf(entry) + "_told"; }
static bool IsNew(const EventContentInfo* entry) { return !SaveUtils::Get(ToldKey(*entry), false); }
static std::vector<const EventContentInfo*> FindRunning() // but for those that he has switched off
{
    std::vector<const EventContentInfo*> running;
    for (const EventContentInfo* entry : EventContentUtils::FindEventContentInfos(EventContentType::SummonTacticsPickup))
        if (EventContentUtils::IsEventOngoing(entry->event_key) && !SaveUtils::Get(SwitchOf(*entry), false))
            running.push_back(entry);
    return running;
}

bool EventSummonAlarmManager::HasNews()
{
    return ContentsLockUtils::CanEnterContents("MainUI_PickupSummonAnnounce") && std::ranges::any_of(FindRunning(), &IsNew);
}

Task<> EventSummonAlarmManager::ShowAlarm()
{
    Notices& notices = State<Notices>();
    notices.isWaiting = !ContentsLockUtils::CanEnterContents("MainUI_PickupSummonAnnounce");
    // What greeted him before it may have led him to a page.
    if (notices.isWaiting || PopupManager::Instance()->IsPageOpen() || !SpecialShopUtils::CanComeUnasked())
        co_return;
    const auto running = FindRunning();
    if (running.empty())
        co_return;
    const auto news = std::ranges::find_if(running, &IsNew);
    const EventContentInfo& entry = news == running.end() ? *running.front() : **news;
    SpecialShopUtils::NoteUnasked();
    SaveUtils::Set(ToldKey(entry), true);
    const Ref<EventSummonAlarmPopup> popup = co_await EventSummonAlarmPopup::CreatePopup(entry);
    co_await PopupManager::UntilHidden(popup);
}

// --- the notice -------------------------------------------------------------------------------------------------------

Task<> EventSummonAlarmPopup::OpenSample()
{
    const MetaSummonTacticsInfo* row = nullptr;
    for (const MetaSummonTacticsInfo* each : MetaInfoManager::metaSummonTacticsInfos)
        if (each->pickupItemId >= 0 && !row)
            row = each;
    co_await CreatePopup(EventContentInfo(Json::Object{ { "value_1", row->tactics_type }, { "value_2", row->pickupItemId }, { "end_time", "2099-12-31" } }));
}

void EventSummonAlarmPopup::OnCreated()
{
    CommonPopup::OnCreated();
    dontShowToggle->Init(0, { this, &EventSummonAlarmPopup::OnDontShowToggle });
}

void EventSummonAlarmPopup::SetInfo(const EventContentInfo& entry)
{
    const auto type = static_cast<TacticsType>(static_cast<int>(entry.value_1));
    const MetaImageInfo* piece = SummonRules::FindPiece(type, static_cast<int>(entry.value_2));
    if (!piece)
        return PopupManager::Instance()->HidePopup(this);
    switchKey = SwitchOf(entry);
    const std::string name = Text(piece->localId);
    nameText->SetText(type == TacticsType::Skill ? name : "[" + name + "]");
    itemSlot->SetInfo(piece->dataId);
    remainTimer->SetInfo(entry.end_time.ticks, [this] { PopupManager::Instance()->HidePopup(this); });
    dontShowToggle->SetIsOn(false);
}

void EventSummonAlarmPopup::OnDontShowToggle(UIToggle& toggle)
{
    SaveUtils::Set(switchKey, toggle.IsOn());
    PopupManager::Instance()->HidePopup(this);
}

void EventSummonAlarmPopup::OnShortcutBtn() { PopupManager::Instance()->LeadTo("ShopPopup", EnumName(ShopCategory::Summon), SummonPanel::CASE_KEY_EVENT); }
