#include "displays/RankSlot.h"
#include "displays/ProfileDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/RankBadge.h"
#include "framework/UIButton.h"
#include "guild/GuildUtils.h"
#include "network/RankRequests.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/UserUtils.h"
#include "social/OtherProfilePopup.h"

COMPONENT(RankSlot)
COMPONENT(RankPodium)

static void SetText(const Ref<Label>& label, const std::string& text)
{
    if (!label)
        return;
    label->SetText(text);
    label->Object().SetActive(!text.empty());
}

void RankSlot::OnCreated() { slotButton->onClick.Add({ this, &RankSlot::ClickSlot }); }

void RankSlot::SetInfo(const LeaderboardEntry& entry, const std::string& score)
{
    nickname = entry.nickname;
    rank = entry.rank;
    slotButton->SetEnable(!nickname.empty());
    switchRank->SetRank(rank);
    SetText(rankText, FormatNumber(rank, "N0"));
    profileDisplay->Object().SetActive(true);
    profileDisplay->SetInfo(entry.equipFrameId, entry.equipIconId);
    nicknameText->SetText(Label::Plain(nickname));
    SetText(guildNameText, Label::Plain(entry.guild_name));
    const std::size_t end = score.find('\n');
    scoreText->SetText(score.substr(0, end));
    SetText(scoreNote, end == std::string::npos ? "" : score.substr(end + 1));
}

void RankSlot::SetEmptyInfo()
{
    nickname.clear();
    slotButton->SetEnable(false);
    switchRank->SetRank(0);
    SetText(rankText, "-");
    profileDisplay->Object().SetActive(false);
    nicknameText->SetText(Text("record_empty"));
    SetText(guildNameText, "");
    scoreText->SetText("");
    SetText(scoreNote, "");
}

void RankSlot::ShowPlayer(const std::string& score, int place)
{
    LeaderboardEntry own{ Json::EmptyObject() };
    own.rank = place;
    own.nickname = UserUtils::GetUserNickname();
    if (const PlayerInfo* player = PlayerUtils::CurrServerInfo()) {
        own.equipFrameId = player->equipFrameId;
        own.equipIconId = player->equipIconId;
    }
    if (const ServerGuildInfo* guild = GuildUtils::MyGuildInfo())
        own.guild_name = guild->guild_name;
    SetInfo(own, score);
}

void RankSlot::SetOwnInfo(const std::string& score, int place)
{
    ShowPlayer(score, place);
    if (!place)
        switchRank->SetCase("Aggregating");
}

void RankSlot::SetUnrankedInfo(const std::string& note)
{
    ShowPlayer(note);
    SetText(rankText, "-");
}

void RankSlot::ClickSlot()
{
    if (!nickname.empty())
        OtherProfilePopup::Open(nickname, -1, isPlaceTold ? rank : -1).Forget();
}

void RankPodium::SetInfo(const std::vector<LeaderboardEntry>& ranks, const std::function<std::string(const LeaderboardEntry&)>& score)
{
    Object().SetActive(!ranks.empty());
    for (std::size_t place = 0; place < steps.size(); place++) {
        steps[place]->Object().SetActive(place < ranks.size());
        if (place < ranks.size())
            steps[place]->SetInfo(ranks[place], score(ranks[place]));
    }
}
