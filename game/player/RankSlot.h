#pragma once
#include "engine/Handler.h"
#include "engine/GameObject.h"

class Label;
class ProfileDisplay;
class RankBadge;
class UIButton;
struct LeaderboardEntry;

// A player in a ranking: the building block RankRow. A tap shows who he is.
class RankSlot : public Component {
public:
    void SetInfo(const LeaderboardEntry& entry, const std::string& score);
    void SetEmptyInfo(); // he isn't on the board
    void SetWaitingInfo(const std::string& score); // the player himself, whose rank is still to be counted
    void ClickSlot();

    void OnCreated() override;
    FIELDS(Component, switchRank, rankText, nicknameText, scoreText, profileDisplay, guildNameText, slotButton)

private:
    Needed<RankBadge> switchRank;
    Needed<Label> rankText, nicknameText, scoreText, guildNameText;
    Needed<ProfileDisplay> profileDisplay;
    Needed<UIButton> slotButton;
    std::string nickname;
    int rank = 0;
};
