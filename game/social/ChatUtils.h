#pragma once
#include "data/ItemTables.h"
#include "engine/Json.h"
#include "engine/Task.h"
#include "network/NetworkHelper.h"
#include <deque>

// A line of the world's chat. What players wrote is shown as they typed it; only what stands around it is markup.
struct ChatInfo {
    explicit ChatInfo(const Json& row);

    int chatId = 0; // rises with time
    std::string nickname, chat;
    int rank = 0;     // 0: none
    int isNotice = 0; // from 1 on the game itself speaks: 10 for each rarity of what it tells of
    std::string guild_name;
    int equipTitleId = 0, equipIconId = 0, equipFrameId = 0, level = 0;
    FIELDS_ROOT(chatId, nickname, chat, rank, isNotice, guild_name, equipTitleId, equipIconId, equipFrameId, level)

    std::string GetRankString(float paleness = 0) const; // "[#596]", in the rank's colour
    std::string GetGuildName() const;
    std::string GetTitleString() const;
    std::string GetLocalizedChat() const; // "_activeSkill_1_name_" in the player's language
    std::string GetNotice(RarityGroup group, std::string_view nameColor) const;
    std::string GetMiniChat() const; // in one line, for dark ground
};

namespace ChatUtils {
inline constexpr std::size_t MAX_CHAT_NUMBER = 200;

Task<> StartPoll();
Task<bool> SendChat(std::string message, int isNotice); // whether it stands there now
void ProcessSuccessReceiveChat(const NetworkReturnObject& reply, bool showNotice);
const std::deque<ChatInfo>& GetReceivedChatSlots();             // the oldest first
bool IsTold();                                                  // the server has answered once
const ChatInfo* GetLastReceivedChatInfo();                      // of somebody who isn't blocked
void Rename(const std::string& before, const std::string& now); // what the player has said stays his under another name
bool TryFiltering(std::string& text);                           // true: it was not fit for everybody, and has changed
}
