#pragma once
#include "engine/GameObject.h"
#include "engine/Handler.h"

class Label;
class ProfileDisplay;
class RankBadge;
struct LeaderboardEntry;

// A player in the ranking of a collection, by the number of his pieces: a RankRow.
class CollectionRankSlot : public Component {
public:
    // One without a score stays empty, and nothing happens when it is touched.
    void SetInfo(const LeaderboardEntry& entry, Handler<const LeaderboardEntry&> onClickSlot);
    void ClickSlot() { onClickSlot(*rankInfo); }
    FIELDS(Component, switchRank, profileDisplay, nicknameText, guildNameText, scoreText)
    OPERATIONS(CollectionRankSlot, Component, ClickSlot)

private:
    Needed<RankBadge> switchRank;
    Needed<ProfileDisplay> profileDisplay;
    Needed<Label> nicknameText, guildNameText, scoreText;
    const LeaderboardEntry* rankInfo = nullptr;
    Handler<const LeaderboardEntry&> onClickSlot;
};
