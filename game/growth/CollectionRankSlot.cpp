#include "growth/CollectionRankSlot.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/RankBadge.h"
#include "network/RankRequests.h"
#include "player/ProfileDisplay.h"

COMPONENT(CollectionRankSlot)

void CollectionRankSlot::SetInfo(const LeaderboardEntry& entry, Handler<const LeaderboardEntry&> onClick)
{
    const bool isShown = entry.score > 0;
    rankInfo = &entry;
    onClickSlot = isShown ? std::move(onClick) : Handler<const LeaderboardEntry&>();
    switchRank->SetRank(entry.rank);
    profileDisplay->Object().SetActive(isShown);
    profileDisplay->SetInfo(entry.equipFrameId, entry.equipIconId);
    nicknameText->SetText(isShown ? entry.nickname : "");
    guildNameText->SetText(isShown ? entry.guild_name : "");
    scoreText->SetText(isShown ? FormatNumber(entry.score, "N0") : "");
}
