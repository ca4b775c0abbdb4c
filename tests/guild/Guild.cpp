#include "battle/PlayerStatUtils.h"
#include "data/ConstantTables.h"
#include "data/GuildRules.h"
#include "data/MetaInfoManager.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "framework/SwitchComponent.h"
#include "framework/UITabGroup.h"
#include "guild/GuildBuffUtils.h"
#include "guild/GuildJoinPopup.h"
#include "guild/GuildMemberInfoPopup.h"
#include "guild/GuildMissionUtils.h"
#include "guild/GuildPopup.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildSettingPopup.h"
#include "guild/GuildShopUtils.h"
#include "guild/GuildUtils.h"
#include "player/ContentsTimerUtils.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/UserUtils.h"
#include "quests/Gains.h"
#include "quests/Ways.h"
#include "social/NameRules.h"
#include "tests/network/TestServer.h"

namespace {
struct Hall : TestServer {
    GuildState& state = State<GuildState>();
    Hall()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
        DeveloperCommand::Run("clock 2026-01-01 12:00:00");
        std::tie(state.myGuildInfo.emplace(), state.myGuildMemberInfos) = GuildUtils::Sample();
    }
    void Lead() const
    {
        UserAccountInfo account;
        account.user_account_id = state.myGuildInfo->master_uid.Text();
        UserUtils::SetAccountInfo(account);
    }
    static void Join(int guild) // one that has done much this week
    {
        NetworkReturnObject reply;
        reply.isSuccess = true;
        reply.returnValue = Json::Array{ Json::Object{ { "guild_uid", guild }, { "weekly_point", 100'000 } } };
        GuildUtils::TakeMyGuildInfo(reply);
    }
};
}

TEST_CASE_FIXTURE(Hall, "A guild's level, room and the way to its next level follow from its experience")
{
    struct {
        int exp, level, members, reached, required;
    } cases[] = { { 0, 1, 21, 0, 100 }, { 99, 1, 21, 99, 100 }, { 100, 2, 22, 0, 300 }, { 450, 3, 23, 50, 500 }, { 36'100, 20, 40, 0, 0 } };
    for (const auto& [exp, level, members, reached, required] : cases) {
        CAPTURE(exp);
        ServerGuildInfo guild;
        guild.guild_exp = exp;
        const auto found = GuildUtils::ComputeGuildExp(guild);
        CHECK(GuildRules::ComputeLevel(exp) == level);
        CHECK(GuildRules::ComputeMaxMembers(exp) == members);
        CHECK(found.reached == reached);
        CHECK(found.required == required);
    }
}

TEST_CASE_FIXTURE(Hall, "Members stand by their rank, then by their strength")
{
    auto& members = state.myGuildMemberInfos;
    std::ranges::reverse(members);
    members[0].combat_point = 1e18;
    GuildUtils::SortGuildMembers(*state.myGuildInfo, members);
    std::string order;
    for (const ServerGuildMemberInfo& member : members)
        order += member.playerId.Text();
    CHECK(order == "12534");
    struct {
        double minutes;
        const char* text;
        int number;
    } times[] = { { 30, "guildDayNow", 0 }, { 31, "guildPrevMinuteText", 31 }, { 60, "guildPrevHourText", 1 }, { 1439, "guildPrevHourText", 23 },
        { 1440, "guildPrevDayText", 1 } };
    for (const auto& [minutes, text, number] : times)
        CHECK(GuildUtils::GetLastSaveTimeString(GameUtils::GetTime() - TimeSpan::Seconds(minutes * 60)) == Format(LocalUtils::GetLocalText(text), number));
}

TEST_CASE_FIXTURE(Hall, "The hall's page outlives the guild that it shows")
{
    auto& page = Show<CaseInitializer>("templates/guild/GuildInfoPage");
    page.Init({});
    RunFrame();
    CHECK(Read("nameText") == "The Reed Guild");
    GuildUtils::LeaveMyGuild();
    EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
    RunFrame();
    CHECK(Read("nameText") == "The Reed Guild");
}

TEST_CASE_FIXTURE(Hall, "A raid that the server doesn't tell of leads back to the page that shows")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    answer = [&] {
        const bool isTold = requests.back().url.ends_with("GetMyGuildInfo.php");
        return Reply({ { "isSuccess", isTold }, { "returnValue", isTold ? Json(Json::Array{ Json::Object{ { "guild_uid", 1 } } }) : Json::EmptyObject() } });
    };
    GuildPopup::CreatePopup("GuildRaid").Forget();
    Advance(1);
    CHECK(PopupManager::Instance()->FindPopup<GuildPopup>()->Object().GetAllInChildren<UITabGroupBase>().back()->GetKey() == "GuildInfo"); // at its foot
    CHECK(robot.Sees("memberList"));
    const std::size_t asked = requests.size();
    Advance(2);
    CHECK(requests.size() < asked + 5); // a refusal that is read up and refused again is left at that
}

TEST_CASE_FIXTURE(Hall, "What the master is writing stays, also when the words below it change, as they do once an earlier text is sent, or a new day begins")
{
    Lead();
    auto& page = Show<CaseInitializer>("templates/guild/GuildInfoPage");
    page.Init({});
    const auto change = [this](const char* notice) {
        state.myGuildInfo->guild_notice = notice;
        EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
    };
    change("No raid today.");
    robot.Type("textField", " Bring soup.");
    change("Raid at eight.");
    page.Init({});
    CHECK(Read("textField") == "No raid today. Bring soup.");
}

TEST_CASE_FIXTURE(Hall, "Who clears what he searches for sees the tab's list again, and without an answer no other list stands there")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    const Json guilds = Json::Array{ Json::Object{ { "guild_uid", 1 } } };
    answer = [&] { return Reply({ { "isSuccess", true }, { "returnValue", guilds } }); };
    GuildJoinPopup::CreatePopup().Forget();
    Advance(0.5);
    robot.Type("searchField", "Reed");
    Tap("clearButton");
    Advance(0.5);
    REQUIRE(requests.size() == 2);
    CHECK(requests.back().url.ends_with("GetGuildInfos.php"));
    CHECK(robot.Sees("guildNameText"));
    answer = [] { return Status(500); };
    PopupManager::Instance()->FindPopup<GuildJoinPopup>()->SetTabGuildList("Ranking");
    Advance(30);
    CHECK_FALSE(robot.Sees("guildNameText"));
}

TEST_CASE_FIXTURE(Hall, "One press writes a line into the guests' book, and the next one again what was refused")
{
    Show<CaseInitializer>("templates/guild/GuildVisitorPage");
    const auto isLine = [](const Request& request) { return request.url.ends_with("SetGuildVisitorInfo.php"); };
    answer = [&] { return Reply({ { "isSuccess", !isLine(requests.back()) }, { "returnValue", Json::Array{ Json::Object{ { "guild_uid", 1 } } } } }); };
    robot.Type("visitorField", "Hello");
    for (const int lines : { 1, 2 }) {
        Tap("writeButton");
        Advance(0.5);
        CHECK(std::ranges::count_if(requests, isLine) == lines);
    }
}

TEST_CASE_FIXTURE(Hall, "Any refusal shows whether he still belongs to his guild, and he hears once that he doesn't")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    answer = [] { return Reply({ { "isSuccess", false }, { "errorCode", 428 } }); };
    GuildUtils::GetTodayGuildAttendanceInfos().Forget();
    Advance(0.5);
    CHECK_FALSE(GuildUtils::IsMyGuildExist());
    NetworkReturnObject late; // of a member's question that was under way
    late.errorCode = 442;
    GuildUtils::ProcessErrorGuildAPI(late);
    Advance(0.5);
    CHECK(std::ranges::count(PopupManager::Instance()->Popups(), "ConfirmPopup", [](const auto& popup) { return popup->KindName(); }) == 1);
}

TEST_CASE_FIXTURE(Hall, "A raid's result that was refused without a reason can be sent again")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    answer = [] { return Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "season_id", 7 } } } }); };
    GuildRaidUtils::GetGuildRaidInfo(true).Forget();
    Advance(0.2);
    answer = [] { return Reply({ { "isSuccess", false }, { "errorCode", 475 } }); };
    const auto sent = GuildRaidUtils::SubmitResult(5e9);
    Advance(0.5);
    CHECK_FALSE(sent.await_resume());
    answer = [] { return Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "season_id", 7 }, { "player_dealAmount", 5e9 } } } }); };
    Tap("yesText");
    Advance(0.2);
    CHECK(GuildRaidUtils::GetMyRecord() == 5e9);
}

TEST_CASE_FIXTURE(Hall, "Who joined after the raid had begun sees it before he presses, and his guild's answer is asked for once")
{
    answer = [] { return Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "season_id", 7 } } } }); };
    GuildRaidUtils::GetGuildRaidInfo(true).Forget();
    Advance(0.2);
    answer = [] { return Reply({ { "isSuccess", false }, { "errorCode", 480 } }); };
    for (const std::size_t asked : { 2, 2 }) {
        GuildRaidUtils::FindOutIfNew().Forget();
        Advance(0.2);
        CHECK(GuildRaidUtils::IsTooNew());
        CHECK(requests.size() == asked);
    }
    GuildUtils::LeaveMyGuild();
    CHECK_FALSE(GuildRaidUtils::IsTooNew());
}

TEST_CASE_FIXTURE(Hall, "A new day leaves him at the raid's ranking, which counts down only while it runs")
{
    auto& page = Show<CaseInitializer>("templates/guild/GuildRankPage");
    page.Init({});
    CHECK(robot.Sees("remainTimer"));
    auto& tabs = *page.Object().GetInChildren<UITabGroupBase>();
    tabs.SetTab("RaidRank");
    CHECK_FALSE(robot.Sees("remainTimer"));
    DeveloperCommand::Run("clock 2026-01-02 00:00:01"); // Friday
    page.Init({});
    CHECK(tabs.GetKey() == "RaidRank");
    CHECK(robot.Sees("remainTimer"));
}

TEST_CASE_FIXTURE(Hall, "What is known of the raid's fights shows also when the server refuses to tell more")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    const auto tell = [this](bool isSuccess) {
        answer = [this, isSuccess] {
            const std::string& url = requests.back().url;
            if (url.ends_with("GetMyGuildInfo.php"))
                return Reply({ { "isSuccess", true }, { "returnValue", Json::Array{ Json::Object{ { "guild_uid", state.myGuildInfo->guild_uid.Text() } } } } });
            const Json fights = Json::Array{ Json::Object{ { "nickname", "Mina" }, { "dealAmount", 5e9 } } };
            return Reply({ { "isSuccess", isSuccess }, { "returnValue", Json::Object{ { "season_id", 7 }, { "guild_raid_history_infos", fights } } } });
        };
    };
    tell(true);
    GuildRaidUtils::GetGuildRaidInfo(true).Forget();
    Advance(0.2);
    GuildRaidUtils::RefreshHistory().Forget();
    Advance(0.2);
    DeveloperCommand::Run("clock 2026-01-01 13:00:00");
    tell(false);
    Show<CaseInitializer>("templates/guild/GuildRaidPage");
    Tap("RoundButton");
    Advance(0.5);
    CHECK(PopupManager::Instance()->IsOnPopup("GuildRaidHistoryPopup"));
    const std::size_t asked = requests.size();
    Advance(2);
    CHECK(requests.size() == asked); // a refusal isn't asked about over and over
}

TEST_CASE_FIXTURE(Hall, "Who was let in while he looks at another guild, as in the ranking, comes into his hall, and that guild's page is gone")
{
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    state.myGuildInfo.reset();
    answer = [this] {
        const bool isRefused = requests.back().url.ends_with("JoinGuild.php");
        return Reply(
            { { "isSuccess", !isRefused }, { "errorCode", isRefused ? 410 : 0 }, { "returnValue", Json::Array{ Json::Object{ { "guild_uid", 1 } } } } });
    };
    GuildJoinConfirmPopup::OpenSample().Forget();
    Advance(0.5);
    PopupManager::Instance()->FindPopup<GuildJoinConfirmPopup>()->OnClickJoin();
    Advance(1);
    CHECK(PopupManager::Instance()->IsOnPopup("GuildPopup"));
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup("GuildJoinConfirmPopup"));
}

TEST_CASE_FIXTURE(Hall, "Once anybody may join, nobody who was let in by that stands among the applicants")
{
    Lead();
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    answer = [this, isOpen = false]() mutable {
        const std::string& url = requests.back().url;
        isOpen |= url.ends_with("ChangeGuildJoinCondition.php");
        Json told = Json::EmptyArray();
        if (url.ends_with("GetGuildMemberInfos.php"))
            told = Json::Object{ { "guild_history_info", Json::EmptyObject() } };
        else if (!isOpen || !url.ends_with("GetGuildWaitMemberInfos.php"))
            told.Add(Json::Object{ { "guild_uid", 1 }, { "master_uid", 1 }, { "is_auto_join", isOpen }, { "nickname", "Mina" } });
        return Reply({ { "isSuccess", true }, { "returnValue", std::move(told) } });
    };
    GuildSettingPopup::CreatePopup().Forget();
    Advance(0.5);
    CHECK(Read("nameText") == "Mina");
    PopupManager::Instance()->FindPopup<GuildSettingPopup>()->Object().GetInChildren<UITabGroupBase>()->SetTab("FreeJoin");
    Advance(0.5);
    Tap("yesText");
    Advance(0.5);
    CHECK(robot.Sees("emptyObject"));
}

TEST_CASE_FIXTURE(Hall, "A member's card shows the role that he has by now, and closes when nobody can tell")
{
    Lead();
    Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
    PopupManager::ShowPopup<GuildMemberInfoPopup>(state.myGuildMemberInfos[2], *state.myGuildInfo).Forget();
    Advance(0.5);
    state.myGuildInfo->sub_master2_uid = state.myGuildMemberInfos[2].playerId;
    EventUtils::TriggerEventListener(EventName::RefreshGuildInfo);
    Advance(0.5);
    CHECK(robot.Sees("masterGiveBtn"));
    answer = [this] { return requests.back().url.ends_with("GetMyGuildInfo.php") ? Status(500) : Reply({ { "isSuccess", true } }); };
    Tap("subMasterFireBtn");
    Advance(0.5);
    Tap("yesText");
    Advance(5);
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup("GuildMemberInfoPopup"));
}

TEST_CASE_FIXTURE(Hall, "What the guild has earned for each member lights its dot until it is claimed, he is in another one, or the server counts anew")
{
    state.myGuildHistoryInfo.emplace();
    GuildUtils::RefreshRedDots();
    CHECK(RedDotUtils::GetValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT));
    state.myGuildHistoryInfo->guild_mission_reward_id = 100;
    GuildUtils::RefreshRedDots();
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT));
    state.myGuildHistoryInfo->guild_mission_reward_id = 0;
    GuildUtils::RefreshRedDots();
    Join(7);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT));
    state.myGuildHistoryInfo.emplace();
    GuildUtils::RefreshRedDots();
    CHECK(RedDotUtils::GetValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT));
    GuildMissionUtils::InitGuildMissionInfos(); // at New Year, too, when the guild counts on
    CHECK(RedDotUtils::GetValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT));
    answer = [this] {
        const bool isGuild = requests.back().url.ends_with("GetMyGuildInfo.php");
        return Reply({ { "isSuccess", true },
            { "returnValue", isGuild ? Json(Json::Array{ Json::Object{ { "guild_uid", 7 }, { "weekly_point", 0 } } })
                                     : Json(Json::Object{ { "guild_history_info", Json::EmptyObject() } }) } });
    };
    DailyResets::At(DailyReset::Guild)();
    Advance(1);
    CHECK(GuildUtils::IsMyGuildExist());
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT));

    Lead();
    state.myGuildMemberInfos.emplace_back(); // himself
    const MetaGuildAttendanceRewardInfo& first = *MetaInfoManager::metaGuildAttendanceRewardInfos[0];
    state.yesterdayGuildAttendanceInfos.resize(static_cast<std::size_t>(first.attendance_count) - 1);
    CHECK_FALSE(GuildUtils::CanReceiveGuildAttendanceReward(first));
    state.yesterdayGuildAttendanceInfos.emplace_back();
    CHECK(GuildUtils::CanReceiveGuildAttendanceReward(first));
}

TEST_CASE_FIXTURE(Hall, "Last week's reward no longer calls him once the server has refused it")
{
    RedDotUtils::ChangeValue(RedDotUtils::GUILD_RANK_REWARD_RED_DOT, true);
    answer = [] { return Reply({ { "isSuccess", false } }); };
    GuildUtils::ReceiveWeeklyRankReward().Forget();
    Advance(1);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::GUILD_RANK_REWARD_RED_DOT));
}

TEST_CASE_FIXTURE(Hall, "A drum plays on from its end, strengthens its player while he has a guild, and stops on time")
{
    const MetaGuildBuffInfo& drum = *MetaInfoManager::metaGuildBuffInfos[0];
    const auto strength = [&] {
        PlayerStatUtils::ApplyTotalStats();
        return PlayerStatUtils::GetStat(drum.statId);
    };
    const double usual = strength();
    GuildBuffUtils::SetGuildBuffInfo(drum);
    GuildBuffUtils::SetGuildBuffInfo(drum);
    CHECK(GuildBuffUtils::GetBuffEndDateTime(drum.id) - GameUtils::GetTime() == TimeSpan::Seconds(2 * drum.durationSecond));
    CHECK(strength() > usual);
    for (int i = 0; i < 7; i++)
        GuildBuffUtils::SetGuildBuffInfo(drum);
    CHECK(GuildBuffUtils::IsMaxTimeGuildBuff(drum.id));
    const auto guild = std::exchange(state.myGuildInfo, std::nullopt);
    CHECK(strength() == usual);
    state.myGuildInfo = guild;
    DeveloperCommand::Run("clock 2026-02-01 12:00:00");
    CHECK(strength() == usual);
}

TEST_CASE_FIXTURE(Hall, "What the server does for the guild is paid without the page that asked, and a refusal costs nothing")
{
    Lead();
    const auto flag = std::ranges::find(MetaInfoManager::metaGuildFlagInfos, PriceType::ITEM, &MetaGuildFlagInfo::priceType);
    REQUIRE(flag != MetaInfoManager::metaGuildFlagInfos.end());
    ItemUtils::AddItemWithEvent("item_dia", 1e6);
    const auto costs = [](Task<bool> (*ask)(const MetaGuildFlagInfo*), const MetaGuildFlagInfo* row, TestGame& game) {
        const double held = ItemUtils::GetItemAmount("item_dia");
        ask(row).Forget();
        CHECK(ItemUtils::GetItemAmount("item_dia") == held);
        game.Advance(0.2);
        return held - ItemUtils::GetItemAmount("item_dia");
    };
    const auto reset = [](const MetaGuildFlagInfo*) { return GuildBuffUtils::ResetGuildBuffMasterLevel(); };
    CHECK(costs(&GuildUtils::BuyFlag, *flag, *this) == 0); // it may be the guild's already
    state.guildFlagInfos.emplace();
    CHECK(costs(&GuildUtils::BuyFlag, *flag, *this) == (*flag)->priceAmount);
    CHECK(costs(reset, nullptr, *this) == MetaInfoManager::metaGuildConstantInfo->guildBuffResetPriceAmount);
    answer = [] { return Reply({ { "isSuccess", false } }); };
    CHECK(costs(&GuildUtils::BuyFlag, *flag, *this) == 0);
    CHECK(costs(reset, nullptr, *this) == 0);
}

TEST_CASE_FIXTURE(Hall, "Missions count for all their completions of a week, and the shop sells so much of each")
{
    const auto& missions = MetaInfoManager::metaGuildMissionInfos;
    const MetaGuildMissionInfo &once = *missions[4], &again = *missions[7]; // kills
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::GUILD_ANI));
    Deeds::Report(Deed::EnemyKilled, "fox", 2.5 * again.requireAmount);
    CHECK(RedDotUtils::GetValue(RedDotUtils::GUILD_ANI));
    CHECK(GuildMissionUtils::GetCanReceiveCount(again) == 2);
    CHECK(GuildMissionUtils::GetCanReceiveCount(once) == 1);
    Deeds::Report(Deed::EnemyKilled, "fox", 1e9);
    CHECK(GuildMissionUtils::GetCanReceiveCount(again) == again.maxClearAmount);

    // They wait for a guild, too: at the next start it is known only after them.
    GuildUtils::LeaveMyGuild();
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::GUILD_ANI));
    Join(7);
    CHECK(RedDotUtils::GetValue(RedDotUtils::GUILD_ANI));

    GuildMissionUtils::InitGuildMissionInfos();
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::GUILD_ANI));

    const MetaGuildShopInfo& product = *MetaInfoManager::metaGuildShopInfos[0];
    CHECK_FALSE(GuildShopUtils::BuyProduct(product, 1)); // no coins
    ItemUtils::AddItemWithEvent(product.priceId, 100 * product.priceAmount);
    const double held = ItemUtils::GetItemAmount(product.itemId);
    CHECK(GuildShopUtils::BuyProduct(product, product.maxBuyAmount));
    CHECK_FALSE(GuildShopUtils::BuyProduct(product, 1));
    CHECK(ItemUtils::GetItemAmount(product.itemId) == held + product.maxBuyAmount * product.itemAmount);
    GuildShopUtils::InitGuildShopBuyInfos();
    CHECK(GuildShopUtils::BuyProduct(product, 1));

    // The pointer leads to a rare good as soon as it can be paid, and there at all once coins have gathered.
    const auto hold = [&](double coins) { ItemUtils::AddItemWithEvent(product.priceId, coins - ItemUtils::GetItemAmount(product.priceId)); };
    hold(100);
    CHECK(Gains::BuyInGuildShop({}) == Gains::nothing);
    hold(600);
    CHECK(Gains::BuyInGuildShop({}) > Gains::nothing);
    const MetaGuildShopInfo* rare = GuildShopUtils::FindNext();
    CHECK(rare->itemId == ItemUtils::ITEM_ID_SKILL_SELECT_TICKET);
    CHECK(GuildShopUtils::BuyProduct(*rare, 1));
    CHECK(GuildShopUtils::FindNext()->priceAmount <= 100);
    hold(1);
    CHECK_FALSE(GuildShopUtils::FindNext());

    Deeds::Report(Deed::EnemyKilled, "fox", 1e9);
    KeptRead& place = GuildUtils::RankingOf(GuildRanking::Points).ownRead;
    place.Keep();
    GuildMissionUtils::ReceiveReward(&again).Forget();
    Advance(0.2);
    CHECK(GuildMissionUtils::IsCompleteMission(again)); // and pays no more this week
    CHECK_FALSE(place.IsFresh());                       // the guild may have risen
}

TEST_CASE_FIXTURE(Hall, "Founding and renaming a guild refuse other letters and words")
{
    using enum NameFault;
    struct {
        const char* name;
        NameFault founding, renaming;
    } cases[] = { { "Lanterns", None, None }, { "LanternX", None, None }, { "LanternⅩ", Signs, Signs }, { "привет", Signs, None }, { "why?", None, Signs },
        { "gms", None, Words }, { "GMs", Words, Words }, { "a", None, TooShort }, { "a b", Signs, Signs },
        { "a\xE3\x80\x80"
          "b",
            Signs, Signs } };
    for (const auto& [name, founding, renaming] : cases) {
        CAPTURE(name);
        CHECK(NameRules::Check(name, NameRules::guildFounding) == founding);
        CHECK(NameRules::Check(name, NameRules::guildRename) == renaming);
    }
}
