#pragma once
#include "data/MetaImageInfo.h"
#include "engine/DateTime.h"
#include "engine/Task.h"
#include "network/NetworkHelper.h"
#include "player/ServerManager.h"

// A letter that was received; there is one table for letters to all players and one for those to this player alone.
class PostPublicInfo : public ServerInfo {
public:
    int receiveMailId = 0;
    FIELDS(ServerInfo, receiveMailId)
};
class PostPrivateInfo : public PostPublicInfo {};

struct PostInfo {
    PostInfo() = default;
    PostInfo(const Json& row, bool isPrivate);
    ItemAmounts Goods() const { return JoinAmounts(itemIds, itemAmounts); }
    DateTime NextChange() const; // when it opens, then when it expires

    int id = 0;
    std::string title, body; // text ids or finished texts
    std::vector<Name> itemIds;
    std::vector<double> itemAmounts; // below 0: taken away
    DateTime expiration_time, possible_receive_time;
    bool isPrivate = false; // letters to all have ids of their own
    FIELDS_ROOT(id, title, body, itemIds, itemAmounts, expiration_time, possible_receive_time)
};

// The player's letters, as far as they can still be received. A letter's goods and the note that it was received go with the same save.
namespace PostManager {
inline constexpr const char* SHUT_DOWN_POST = "ShutDown"; // a letter with this ends the program once it was read

Task<> RefreshPostInfos(RequestOptions options);    // asks the server
const std::vector<PostInfo>& Posts();               // to all, then to this player
bool IsUpToDate();                                  // the server answered the last time; else there may be more
bool CanReceivePostCondition(const PostInfo& post); // its time has come
ItemAmounts ReceivePost(const PostInfo& post);      // what came of it; nothing for one that expired or was received
ItemAmounts ReceiveAllPost();
void RefreshRedDots();
void RefreshCanReceivePosts(); // what has expired or was received meanwhile leaves the box
}
