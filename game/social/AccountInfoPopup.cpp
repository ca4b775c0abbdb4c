#include "social/AccountInfoPopup.h"
#include "battle/PlayerStatUtils.h"
#include "conquest/RankUtils.h"
#include "displays/ProfileDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/UITabGroup.h"
#include "guild/GuildUtils.h"
#include "network/GlobalSettingUtils.h"
#include "network/RankRequests.h"
#include "player/PlayerUtils.h"
#include "player/ProfileUtils.h"
#include "player/UserUtils.h"
#include "quests/TutorialEffect.h"

POPUP(AccountInfoPopup)

// All are asked at the same time: the player waits for the slowest answer, not for one after the other.
static Task<> RefreshStanding()
{
    const Task<> ranks[] = { RankUtils::RefreshMyRank(RankUtils::RankWeeklyStageName), RankUtils::RefreshMyRank(RankUtils::RankDailyDealName),
        RankUtils::RefreshMyRank(RankUtils::RankWeeklyNormalTowerName) };
    co_await GuildUtils::RefreshMyGuildInfo();
    for (const Task<>& rank : ranks)
        co_await rank;
}

Task<Ref<AccountInfoPopup>> AccountInfoPopup::CreatePopup(std::string key)
{
    co_await Behind(&IndicatorUtils::Create, &IndicatorUtils::HideIndicator, &RefreshStanding);
    co_return co_await PopupManager::ShowPopup<AccountInfoPopup>(std::move(key));
}

void AccountInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    TutorialEffectGenerator::LeadToTabs(*tabs, "AccountInfoPopup");
    EventUtils::Listen(Alive(), EventName::RefreshProfile, { this, &AccountInfoPopup::RefreshProfile });
    EventUtils::Listen(Alive(), EventName::RefreshNickname, { this, &AccountInfoPopup::RefreshProfile });
    EventUtils::Listen(Alive(), EventName::LevelUp, { this, &AccountInfoPopup::RefreshLevel });
    EventUtils::Listen(Alive(), EventName::RefreshStat, { this, &AccountInfoPopup::RefreshCombatPoint });
}

static std::string RankText(const char* board)
{
    const LeaderboardEntry* own = RankUtils::GetMyRank(board);
    return own ? Format(Text("guildRankId"), FormatNumber(own->rank, "N0")) : RankUtils::IsMyRankKnown(board) ? Text("guildRankOther") : "-";
}

void AccountInfoPopup::SetInfo(const std::string& key)
{
    tabs->InitAt(key);
    shownFrameId = PlayerUtils::GetEquipFrameId();
    RefreshProfile();
    RefreshLevel();
    RefreshCombatPoint();
    const ServerGuildInfo* guild = GuildUtils::MyGuildInfo();
    guildText->SetText(guild ? Label::Plain(guild->guild_name) : Text("empty"));
    stageRankText->SetText(RankText(RankUtils::RankWeeklyStageName));
    dragonRankText->SetText(RankText(RankUtils::RankDailyDealName));
    towerRankText->SetText(RankText(RankUtils::RankWeeklyNormalTowerName));
}

void AccountInfoPopup::RefreshProfile()
{
    profileDisplay->SetInfo(PlayerUtils::GetEquipFrameId(), PlayerUtils::GetEquipIconId());
    if (const int worn = PlayerUtils::GetEquipFrameId(); std::exchange(shownFrameId, worn) != worn)
        profileDisplay->TurnFrame();
    const MetaProfileInfo* title = ProfileUtils::FindProfileInfo(ProfileType::Title, PlayerUtils::GetEquipTitleId());
    titleText->SetText(title ? title->GetProfileLocalText_1() : "");
    nicknameText->SetText(UserUtils::GetUserNickname());
}
void AccountInfoPopup::RefreshLevel()
{
    levelText->SetText(Format("Lv.{0:N0}   {1}", PlayerUtils::ComputeLevel(), GlobalSettingUtils::GetCurrentServerDisplayName()));
}
void AccountInfoPopup::RefreshCombatPoint() { combatText->SetText(NumberUtils::ComputeNumberString(PlayerStatUtils::CombatPoint.ComputeValue(), 2)); }
