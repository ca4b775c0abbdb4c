/*
 * Sends reports about other players and shows the list of blocked ones. A report is first checked
 * against the player's own name and the lines already reported, then sent, and its line is
 * remembered only after the server took it. The block list is rebuilt from the saved records when
 * the popup is shown and whenever the chat refreshes.
 */
#include "social/UserReportPopup.h"
#include "engine/Context.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/ToastPopup.h"
#include "network/SocialRequests.h"
#include "player/UserUtils.h"
#include "social/BlockUtils.h"
#include <set>

POPUP(UserReportPopup)
POPUP(BlockUserPopup)
COMPONENT(BlockUserSlot)

namespace {
struct Reports {
    std::set<int> lines; // of the chat, in this run
};
}

void UserReportPopup::SetInfo(const std::string& whom, int line)
{
    nickname = whom;
    chatId = line;
    nicknameText->SetText(nickname);
    reasonIF->SetText("");
}

void UserReportPopup::OnClickReport()
{
    if (nickname == UserUtils::GetUserNickname())
        return ToastPopup::CreatePopup("cantReportMe").Forget();
    // Reports without a chat line carry -1, which is never stored, so they are not held back as
    // duplicates.
    if (State<Reports>().lines.contains(chatId))
        return ToastPopup::CreatePopup("DuplicateReport").Forget();
    Report(*this).Forget();
}

// One that was refused can be sent again.
Task<> UserReportPopup::Report(Ref<UserReportPopup> popup)
{
    // Copied before waiting, because the popup may be gone, or set to another line, when the
    // answer comes.
    const int line = popup->chatId;
    if (!co_await NetworkAPI::ReportUser(line, popup->reasonIF->Text(), popup->nickname))
        co_return;
    if (line != -1)
        State<Reports>().lines.insert(line);
    co_await ConfirmPopup::CreatePopup("reportUserComplete");
    // The popup can have disappeared while the confirmation was open, so the reference is tested
    // again.
    if (popup)
        PopupManager::Instance()->HidePopup(popup.Get());
}

// --- who is blocked ---------------------------------------------------------------------------------------------------

void BlockUserSlot::SetInfo(const std::string& whom)
{
    nickname = whom;
    nicknameText->SetText(nickname);
}
void BlockUserSlot::OnClickUnblock() { BlockUtils::RemoveBlockUser(nickname).Forget(); }

void BlockUserPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshChat, { this, &BlockUserPopup::Refresh });
}
void BlockUserPopup::Show()
{
    CommonPopup::Show();
    Refresh();
}
void BlockUserPopup::Refresh()
{
    // The slots get nicknames only, which is all that unblocking needs.
    std::vector<std::string> blocked;
    for (const auto& [key, record] : BlockInfoManager::Instance()->CurrServerInfos())
        blocked.push_back(record->blockUserNickname);
    slots->Show<BlockUserSlot>(blocked, [](BlockUserSlot& slot, const std::string& nickname) { slot.SetInfo(nickname); });
    emptyObject->SetActive(blocked.empty());
}
