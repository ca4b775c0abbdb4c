#include "displays/RankBoard.h"
#include "displays/RankSlot.h"
#include "engine/LongList.h"
#include "network/RankRequests.h"

COMPONENT(RankBoard)

// Whoever has no score keeps his place without a name.
static void Show(RankSlot& slot, const LeaderboardEntry* entry, const RankBoard::ScoreText& text)
{
    if (entry && entry->score != 0)
        slot.SetInfo(*entry, text(entry->score));
    else
        slot.SetEmptyInfo();
}

void RankBoard::Show(const std::vector<LeaderboardEntry>& list, const LeaderboardEntry* own, ScoreText text, std::string_view subject)
{
    ::Show(*myRankSlot, own, text);
    emptyObject->SetActive(list.empty());
    ranks->Show<RankSlot>(list, [text = std::move(text)](RankSlot& slot, const LeaderboardEntry& entry) { ::Show(slot, &entry, text); }, subject);
}

void RankBoard::ShowOwnWaiting(const std::string& score) { myRankSlot->SetWaitingInfo(score); }
