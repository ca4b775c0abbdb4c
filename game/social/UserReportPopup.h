/*
 * Declares the popup for reporting a player and the popup that lists the blocked ones with a slot
 * for each. The report popup keeps whom and which chat line it is about from SetInfo until
 * OnClickReport sends them; a block slot likewise keeps its nickname for OnClickUnblock.
 */
#pragma once
#include "engine/TextField.h"
#include "framework/PopupManager.h"

class SlotGenerator;

// Tells those who run the game what somebody has done.
class UserReportPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/UserReportPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<UserReportPopup>> CreatePopup(std::string nickname, int chatId)
    {
        return PopupManager::ShowPopup<UserReportPopup>(std::move(nickname), chatId);
    }
    // Opened with -1, so it belongs to no chat line.
    static Task<> OpenSample() { co_await CreatePopup("Old Shan", -1); }

    void SetInfo(const std::string& nickname, int chatId); // -1: no line of the chat
    void OnClickReport();
    FIELDS(CommonPopup, nicknameText, reasonIF)
    OPERATIONS(UserReportPopup, CommonPopup, OnClickReport)

private:
    // Static and given a Ref, not this, because the popup may vanish while the task waits.
    static Task<> Report(Ref<UserReportPopup> popup);

    Needed<Label> nicknameText;
    Needed<TextField> reasonIF;
    std::string nickname;
    // Also the key by which a repeated report is recognised.
    int chatId = -1;
};

class BlockUserSlot : public Component {
public:
    void SetInfo(const std::string& nickname);
    void OnClickUnblock();
    FIELDS(Component, nicknameText)
    OPERATIONS(BlockUserSlot, Component, OnClickUnblock)

private:
    Needed<Label> nicknameText;
    // Kept beside the label, so that unblocking does not depend on the text shown.
    std::string nickname;
};

// Whom the player has blocked.
class BlockUserPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/social/BlockUserPopup", .IsSaveWhenHidePopup = false };
    void Refresh();
    void Show() override;
    void OnEnabled() override;
    FIELDS(CommonPopup, slots, emptyObject)

private:
    Needed<SlotGenerator> slots;
    Needed<GameObject> emptyObject;
};
