#pragma once
#include "engine/GameObject.h"
#include <functional>
#include <vector>

class LongList;
class RankSlot;
struct LeaderboardEntry;

// A ranking: its rows, what stands there without any, and the player's own row, which never scrolls away. The building blocks RankList
// and OwnRank.
//     Get<RankBoard>()->Show(&list, own, [](double score) { return NumberUtils::ComputeNumberString(score, 2); });
class RankBoard : public Component {
public:
    using ScoreText = std::function<std::string(double score)>;
    // Without ranks the server hasn't told yet; own null: he isn't on it. For the subject see LongList.
    void Show(const std::vector<LeaderboardEntry>* ranks, const LeaderboardEntry* own, ScoreText text, std::string_view subject = {});
    void ShowOwn(const std::string& score, int place); // where the list doesn't tell; 0: until the next counting
    void ShowOwnUntold();                              // the list has come, but not yet whether he is on it

    FIELDS(Component, ranks, emptyObject, untoldObject, myRankSlot)

private:
    Needed<LongList> ranks;
    Needed<GameObject> emptyObject, untoldObject;
    Needed<RankSlot> myRankSlot;
};
