#pragma once
#include "data/MetaImageInfo.h"
#include "server/Request.h"

namespace GameServer {

// A letter with goods in it, to one player or to all. Its texts are ids of the client's own.
struct Letter {
    std::int64_t player = 0; // 0: all
    std::string title, body; // "mail_gift": both
    ItemAmounts goods;
    int days = 30;     // that it can be received
    DateTime opens{};  // empty: at once
    std::string cause; // two of the same cause are one: whoever sends again after a failure sends nothing twice
};
void Send(Database& database, DateTime now, const Letter& letter);

// "item_dia,item_goldBox" and "300,2", as replies and letters tell of them.
struct GoodsText {
    std::string items, amounts;
};
GoodsText Write(const ItemAmounts& goods);

}
