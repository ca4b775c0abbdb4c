#pragma once
#include "engine/GameObject.h"
#include "engine/Handler.h"
#include <functional>
#include <string>
#include <vector>

class Label;
class ProfileDisplay;
class RankBadge;
class UIButton;
struct LeaderboardEntry;

// A player in a ranking: the building block RankRow, or a step of a RankPodium. A tap shows who he is.
class RankSlot : public Component {
public:
    void SetInfo(const LeaderboardEntry& entry, const std::string& score); // a second line is small
    void SetEmptyInfo();                                                   // he isn't on the board
    void SetOwnInfo(const std::string& score, int place);                  // the player himself; 0: his place is still to be counted
    void SetUnrankedInfo(const std::string& note);                         // himself, without a record
    void ClickSlot();

    void OnCreated() override;
    FIELDS(Component, switchRank, rankText, nicknameText, scoreText, scoreNote, profileDisplay, guildNameText, slotButton, isPlaceTold)

private:
    void ShowPlayer(const std::string& score, int place = 0);

    Needed<RankBadge> switchRank;
    Needed<Label> nicknameText, scoreText;
    Ref<Label> rankText, guildNameText, scoreNote; // only in rows
    Needed<ProfileDisplay> profileDisplay;
    Needed<UIButton> slotButton;
    std::string nickname;
    int rank = 0;
    bool isPlaceTold = true; // in his profile, too
};

// The first three of a ranking, with room for their faces. The list below goes on with the fourth.
class RankPodium : public Component {
public:
    void SetInfo(const std::vector<LeaderboardEntry>& ranks, const std::function<std::string(const LeaderboardEntry&)>& score);
    FIELDS(Component, steps)

private:
    std::vector<Ref<RankSlot>> steps;
};
