#include "player/RankSlot.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/RankBadge.h"
#include "framework/UIButton.h"
#include "network/RankRequests.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ProfileDisplay.h"
#include "player/ProfileUtils.h"
#include "player/UserUtils.h"

COMPONENT(RankSlot)

void RankSlot::OnCreated() { slotButton->onClick.Add({ this, &RankSlot::ClickSlot }); }

void RankSlot::SetInfo(const LeaderboardEntry& entry, const std::string& score)
{
    nickname = entry.nickname;
    rank = entry.rank;
    switchRank->SetRank(rank);
    rankText->SetText(FormatNumber(rank, "N0"));
    profileDisplay->Object().SetActive(true);
    profileDisplay->SetInfo(entry.equipFrameId, entry.equipIconId);
    nicknameText->SetText(Label::Plain(nickname));
    guildNameText->SetText(Label::Plain(entry.guild_name));
    guildNameText->Object().SetActive(!entry.guild_name.empty());
    scoreText->SetText(score);
}

void RankSlot::SetEmptyInfo()
{
    nickname.clear();
    switchRank->SetRank(0);
    rankText->SetText("-");
    profileDisplay->Object().SetActive(false);
    nicknameText->SetText(LocalUtils::GetLocalText("record_empty"));
    guildNameText->Object().SetActive(false);
    scoreText->SetText("");
}

void RankSlot::SetWaitingInfo(const std::string& score)
{
    LeaderboardEntry own{ Json::EmptyObject() };
    own.nickname = UserUtils::GetUserNickname();
    if (const PlayerInfo* player = PlayerUtils::CurrServerInfo()) {
        own.equipFrameId = player->equipFrameId;
        own.equipIconId = player->equipIconId;
    }
    SetInfo(own, score);
    switchRank->SetCase("Aggregating");
}

void RankSlot::ClickSlot()
{
    if (!nickname.empty())
        openOtherProfile(nickname, rank);
}
