#include "settings/NoticePopup.h"
#include "engine/Label.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SaveUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "settings/SupportUtils.h"

POPUP(NoticePopup)
COMPONENT(NoticeSlot)
static const RightMenu::Fill button{ RightMenuButton::Notice, +[] { NoticePopup::CreatePopup().Forget(); } };
static const RedDotSources::Fill dot{ RedDotSource::Notices, +[] { NoticeUtils::RefreshNoticeList(false).Forget(); } };

// --- the list ---------------------------------------------------------------------------------------------------------

namespace {
struct NoticeBoard {
    std::vector<NoticeInfo> notices;
};
}
const std::vector<NoticeInfo>& NoticeUtils::Notices() { return State<NoticeBoard>().notices; }

Task<bool> NoticeUtils::RefreshNoticeList(bool isShowIndicator)
{
    return NetworkAPI::GetNoticeInfo(
        [isShowIndicator](const NetworkReturnObject& reply) {
            if (!reply.isSuccess) {
                if (isShowIndicator) // he has asked for them
                    ConfirmPopup::CreatePopup(EnumName(LocalString::notice_refresh_error)).Forget();
                return;
            }
            auto& notices = State<NoticeBoard>().notices;
            notices.clear();
            for (const Json& row : reply.returnValue.Items())
                notices.emplace_back(row);
            RedDotUtils::ChangeValue(RedDotUtils::NOTICE_ANI, HasNewNotice());
        },
        isShowIndicator ? NetworkHelper::casual : NetworkHelper::unseen);
}

bool NoticeUtils::HasNewNotice()
{
    return !Notices().empty() && SaveUtils::GetPrefixPlayerId(SaveUtils::NEW_NOTICE_KEY, std::int64_t{ 0 }) != Notices().front().create_time.ticks;
}

void NoticeUtils::SaveNewNoticeKey()
{
    if (!Notices().empty())
        SaveUtils::SetPrefixPlayerId(SaveUtils::NEW_NOTICE_KEY, Notices().front().create_time.ticks);
    RedDotUtils::ChangeValue(RedDotUtils::NOTICE_ANI, false);
}

// --- the board --------------------------------------------------------------------------------------------------------

void NoticeSlot::SetInfo(const NoticeInfo& notice)
{
    titleText->SetText(notice.title);
    bodyText->SetText(notice.body);
}

Task<Ref<NoticePopup>> NoticePopup::CreatePopup()
{
    const bool isAnswered = co_await NoticeUtils::RefreshNoticeList(true);
    if (NoticeUtils::Notices().empty()) {
        if (isAnswered)
            ToastPopup::CreatePopup("ui_notice_empty").Forget();
        co_return nullptr;
    }
    NoticeUtils::SaveNewNoticeKey();
    co_return co_await PopupManager::CreatePopup<NoticePopup>();
}

void NoticePopup::OnCreated()
{
    CommonPopup::OnCreated();
    cafeButton->SetActive(SupportUtils::HasCommunity());
}
void NoticePopup::Show()
{
    CommonPopup::Show();
    slots->Show<NoticeSlot>(NoticeUtils::Notices(), [](NoticeSlot& slot, const NoticeInfo& notice) { slot.SetInfo(notice); });
    UIUtils::Refresh(Object());
}
void NoticePopup::Hide(bool isForceNotSave)
{
    EventUtils::TriggerEventListener(EventName::RefreshNotice);
    CommonPopup::Hide(isForceNotSave);
}
void NoticePopup::ClickCafeButton() { SupportUtils::OpenCommunity(); }
