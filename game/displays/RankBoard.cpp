#include "displays/RankBoard.h"
#include "displays/RankSlot.h"
#include "engine/LongList.h"
#include "framework/LocalUtils.h"
#include "network/RankRequests.h"

COMPONENT(RankBoard)

void RankBoard::Show(const std::vector<LeaderboardEntry>* list, const LeaderboardEntry* own, ScoreText text, std::string_view subject)
{
    if (own && own->score != 0)
        myRankSlot->SetInfo(*own, text(own->score));
    else
        myRankSlot->SetUnrankedInfo(list ? Text("record_empty") : "");
    emptyObject->SetActive(list && list->empty());
    untoldObject->SetActive(!list);
    ranks->Show<RankSlot>(
        list ? *list : std::vector<LeaderboardEntry>(),
        [text = std::move(text)](RankSlot& slot, const LeaderboardEntry& entry) {
            if (entry.score != 0)
                slot.SetInfo(entry, text(entry.score));
            else // he keeps his place without a name
                slot.SetEmptyInfo();
        },
        subject);
}

void RankBoard::ShowOwn(const std::string& score, int place) { myRankSlot->SetOwnInfo(score, place); }
void RankBoard::ShowOwnUntold() { myRankSlot->SetUnrankedInfo(""); }
