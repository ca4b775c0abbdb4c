#pragma once
#include "engine/TextField.h"
#include "framework/PopupManager.h"
#include <optional>

class Label;
class LongList;
class ProfileDisplay;
struct ChatInfo;

// A line of the chat, in one of three ways: another player's, the own one, or what the game itself tells. The building block ChatLine.
class ChatSlot : public Component {
public:
    void SetInfo(const ChatInfo& line);
    void ClickReportButton(); // leads to whoever wrote it
    FIELDS(Component, otherLine, ownLine, noticeLine, profileDisplay, senderText, otherText, ownText, noticeText)
    OPERATIONS(ChatSlot, Component, ClickReportButton)

private:
    Needed<GameObject> otherLine, ownLine, noticeLine;
    Needed<ProfileDisplay> profileDisplay;
    Needed<Label> senderText, otherText, ownText, noticeText;
    std::string nickname;
    int chatId = -1, rank = 0;
};

// The world's chat over the fight.
class MainUIChatPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/MainUIChatPopup", .depthTag = UIUtils::DEPTH_30, .IsSaveWhenHidePopup = false };
    static constexpr std::size_t MAX_SHOW_CHAT_NUMBER = 30;

    void RefreshChats();
    void OnEndEditSendMessage();

    void OnCreated() override;
    void Show() override;
    void OnEnabled() override;
    void OnFrame() override;
    FIELDS(CommonPopup, chatIF, sendButton, chatSlots, emptyObject)
    OPERATIONS(MainUIChatPopup, CommonPopup, OnEndEditSendMessage)

private:
    static Task<> Send(Ref<MainUIChatPopup> self, std::string message);

    Needed<TextField> chatIF;
    Needed<LongList> chatSlots;
    Needed<GameObject> emptyObject, sendButton;
    std::optional<int> cameBackAfter; // the line in the field was sent then, and may have arrived after all
    std::optional<int> firstLine;     // of those in the window; none: the next ones begin at their end
};
