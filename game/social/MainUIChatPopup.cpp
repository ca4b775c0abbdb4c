#include "social/MainUIChatPopup.h"
#include "displays/ProfileDisplay.h"
#include "engine/Format.h"
#include "engine/LongList.h"
#include "framework/EventUtils.h"
#include "player/Deeds.h"
#include "player/UserUtils.h"
#include "quests/TutorialEffect.h"
#include "social/BlockUtils.h"
#include "social/ChatUtils.h"
#include "social/OtherProfilePopup.h"
#include <algorithm>
#include <ranges>

POPUP(MainUIChatPopup)
COMPONENT(ChatSlot)

// --- a line -----------------------------------------------------------------------------------------------------------

void ChatSlot::SetInfo(const ChatInfo& line)
{
    const bool isNotice = line.isNotice > 0, isOwn = !isNotice && line.nickname == UserUtils::GetUserNickname();
    nickname = line.nickname;
    chatId = line.chatId;
    rank = line.rank;
    noticeLine->SetActive(isNotice);
    ownLine->SetActive(isOwn);
    otherLine->SetActive(!isNotice && !isOwn);
    if (isNotice)
        return noticeText->SetText(line.GetNotice(RarityGroup::ChatPopup, "FBE3A0"));
    if (isOwn)
        return ownText->SetText(line.chat);
    otherText->SetText(line.chat);
    profileDisplay->SetInfo(line.equipFrameId, line.equipIconId);
    const std::string title = line.GetTitleString();
    const std::string sender = Format("{0} {1}{2} Lv.{3:N0}", line.GetRankString(), line.GetGuildName(), Label::Plain(line.nickname), line.level);
    senderText->SetText(title.empty() ? sender : title + " " + sender);
}

void ChatSlot::ClickReportButton() { OtherProfilePopup::Open(nickname, chatId, rank).Forget(); }

// --- the window -------------------------------------------------------------------------------------------------------

void MainUIChatPopup::OnCreated()
{
    CommonPopup::OnCreated();
    chatIF->onEndEdit.Add([this](TextField::End end) {
        if (end == TextField::End::Enter)
            OnEndEditSendMessage();
    });
}

void MainUIChatPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshChat, { this, &MainUIChatPopup::RefreshChats });
}

// The pointer goes on from the field once something stands there.
void MainUIChatPopup::OnFrame() { sendButton->Get<TutorialEffectGenerator>()->SetUsable(!chatIF->Written().empty()); }

void MainUIChatPopup::Show()
{
    CommonPopup::Show();
    firstLine.reset();
    RefreshChats();
}

// The last ones that the player wants to read, the newest at the foot. Who reads further up keeps what he has before him.
void MainUIChatPopup::RefreshChats()
{
    const bool isReading = firstLine && !chatSlots->IsAtEnd();
    std::vector<ChatInfo> lines;
    for (const ChatInfo& line : ChatUtils::GetReceivedChatSlots() | std::views::reverse) {
        if (lines.size() >= MAX_SHOW_CHAT_NUMBER && !(isReading && line.chatId >= *firstLine))
            break;
        if (!BlockUtils::IsBlockUser(line.nickname))
            lines.push_back(line);
    }
    std::ranges::reverse(lines);
    const std::size_t count = lines.size();
    firstLine = count ? std::optional(lines.front().chatId) : std::nullopt;
    emptyObject->SetActive(count == 0 && ChatUtils::IsTold());
    if (cameBackAfter) {
        std::string sent = chatIF->Written();
        ChatUtils::TryFiltering(sent);
        const auto hasArrived = [&](const ChatInfo& line) {
            return line.chatId > *cameBackAfter && line.chat == sent && line.nickname == UserUtils::GetUserNickname();
        };
        if (std::ranges::any_of(lines, hasArrived)) { // only the answer was lost
            chatIF->SetText("");
            cameBackAfter.reset();
            Deeds::Report(Deed::ChatSent);
        }
    }
    chatSlots->Show<ChatSlot>(std::move(lines), [](ChatSlot& slot, const ChatInfo& line) { slot.SetInfo(line); });
    if (count && !isReading)
        chatSlots->JumpTo(count - 1);
}

void MainUIChatPopup::OnEndEditSendMessage()
{
    const std::string message = chatIF->Text();
    chatIF->SetText("");
    chatIF->Begin();       // he may go on writing
    cameBackAfter.reset(); // what he writes next is another line
    if (message.empty())
        return;
    firstLine.reset(); // he wants to see it stand there
    Send(this, message).Forget();
}

// The field is free for the next line at once. One that doesn't arrive comes back, once he has sent what he writes already. A field that was emptied
// just now doesn't mean that: he may have erased a letter to write another.
Task<> MainUIChatPopup::Send(Ref<MainUIChatPopup> self, std::string message)
{
    const auto& known = ChatUtils::GetReceivedChatSlots();
    const int last = known.empty() ? 0 : known.back().chatId;
    if (co_await ChatUtils::SendChat(message, 0))
        co_return;
    constexpr double pause = 1; // seconds
    co_await GameTime::Until([self] { return !self || (self->chatIF->Written().empty() && Input::IdleSeconds() >= pause); });
    if (!self)
        co_return;
    self->chatIF->SetText(message);
    self->cameBackAfter = last;
}
