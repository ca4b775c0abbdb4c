#include "battle/PlayerStatUtils.h"
#include "data/EquipmentTables.h"
#include "equipment/ArtifactEquipInfoPopup.h"
#include "equipment/ArtifactInventoryPopup.h"
#include "equipment/ArtifactUtils.h"
#include "equipment/GainArtifactPopup.h"
#include "framework/EventUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "hud/MainUIButtonPopup.h"
#include "network/NetworkAPI.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "start/LoadingLayer.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"

using namespace ArtifactUtils;

namespace {
struct Crafter : TestGame {
    Crafter() { BeginAsGuest(); }
    static ServerArtifactInfo& Make(int uid, int part, int rarity, bool isTaken = true)
    {
        return AddArtifact(Json::Object{ { "uid", uid }, { "artifactId", part }, { "rarity", rarity }, { "sub_stat_id_0", 10 * part + 1 },
            { "sub_stat_id_1", 10 * part + 2 }, { "sub_stat_id_2", -1 }, { "isTaken", isTaken } });
    }
    static void Give(Name item, double amount) { ItemUtils::AddItemWithEvent(item, amount); }
};
}

TEST_CASE_FIXTURE(Crafter, "As many artifacts can be ordered as there are tickets and room for")
{
    struct {
        int tickets, queued, owned, ordered, makeable;
        MakeCheck check;
    } cases[] = {
        { 3, 2, 0, 1, 1, MakeCheck::Allowed },
        { 3, 2, 0, 2, 1, MakeCheck::Lacking },
        { 100, 5, 2000, 2, 2, MakeCheck::Allowed },
        { 100, 5, 2000, 3, 2, MakeCheck::BagFull },
        { 10, 3, 2000, 1, 4, MakeCheck::Allowed },
    };
    for (const auto& [tickets, queued, owned, ordered, makeable, check] : cases) {
        CAPTURE(tickets);
        CAPTURE(ordered);
        for (int uid = static_cast<int>(ServerArtifactInfos().Count()); uid < owned; uid++)
            Make(uid, 0, 0);
        Give("item_ticket_artifact", tickets - ItemUtils::GetItemAmount("item_ticket_artifact"));
        ArtifactMakeInfoManager::Instance()->FindOrAdd().reservedMakeCount = queued;
        CHECK(GetMakeableCount() == makeable);
        CHECK(CanMake(ordered) == check);
    }
    CHECK(ReserveMakeArtifact(10)); // what can't be made is left out
    CHECK(GetReservedMakeCount() == 7);
}

TEST_CASE_FIXTURE(Crafter, "Each artifact made is experience, and the level ends where the table says")
{
    const auto& levels = MetaInfoManager::metaArtifactLevelInfos;
    const int first = levels[0]->require_exp, last = levels[levels.Count() - 1]->level;
    CHECK(ComputeMakeLevel(first - 1) == 1);
    CHECK(ComputeMakeLevel(first) == 2);
    CHECK(ComputeMakeLevel(1 << 30) == last);
    ArtifactLevelInfoManager::Instance()->FindOrAdd().makeLevelExp = first + 5;
    CHECK((GetMakeProgress().gained == 5 && GetMakeProgress().needed == levels[1]->require_exp - first && !GetMakeProgress().isMax));
}

TEST_CASE_FIXTURE(FakeServer, "What was made and collected counts as soon as the screens hear of it")
{
    BeginAsGuest();
    for (const char* opens : { "MainUIButton_Equipment", "Equipment_Artifact" })
        GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition(opens));
    int uid = 0, told = 0;
    answer = [&uid] {
        return Reply({ { "isSuccess", true }, { "returnValue", Json::Object{ { "artifactInfo", Json::Object{ { "uid", ++uid }, { "artifactId", 1 } } } } } });
    };
    Listen(EventName::RefreshArtifact, [&told] { told = GetCurrentMakeLevelExp(); });
    ItemUtils::AddItemWithEvent("item_ticket_artifact", 3);
    MainUIButtonPopup::CreatePopup().Forget();
    UpdateMake().Forget();
    REQUIRE(ReserveMakeArtifact(2));
    Advance(5);
    CHECK(told == 2);
    CHECK(Read("_artifactRedDotNumText") == "2");

    RequestTakeArtifacts([](bool, const ArtifactList&) {}).Forget();
    AddArtifact(Json::Object{ { "uid", 9 }, { "artifactId", 1 } }); // one more, before the answer
    Advance(1);
    CHECK(Read("_artifactRedDotNumText") == "1");
}

TEST_CASE_FIXTURE(FakeServer, "Without a connection the ordered artifacts wait, which is told once, and are made when it is back")
{
    BeginAsGuest();
    State<NetworkSession>().playerId = "p7";
    ServerSaveUtils::SetSaveable(true);
    answer = [] { return Status(503); };
    ItemUtils::AddItemWithEvent("item_ticket_artifact", 3);
    UpdateMake().Forget();
    REQUIRE(ReserveMakeArtifact(2));
    Advance(4);
    CHECK(robot.Sees("ToastPopup"));
    Advance(6);
    CHECK_FALSE(robot.Sees("ToastPopup"));
    CHECK(GetReservedMakeCount() == 2);
    answer = [uid = 0]() mutable {
        return Reply({ { "isSuccess", true }, { "code", 201 },
            { "returnValue", Json::Object{ { "artifactInfo", Json::Object{ { "uid", ++uid }, { "artifactId", 1 } } } } } });
    };
    Advance(8);
    CHECK(GetReservedMakeCount() == 0);
    CHECK(GetCompletedMakeCount() == 2);
    answer = [] { return Status(503); };
    RequestTakeArtifacts([](bool, const ArtifactList&) {}).Forget();
    Advance(1);
    CHECK(IndicatorUtils::GetIndicatorCount() == 0); // told, and plays on
    CHECK(GetCompletedMakeCount() == 2);
}

TEST_CASE_FIXTURE(FakeServer, "A collected artifact that beats the worn one is known at once")
{
    BeginAsGuest();
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("Equipment_Artifact"));
    AllDataReaders::At(AllDataReader::Artifacts)(Json::Parse(R"({
        "artifactInfos": [{ "uid": 1, "artifactId": 1, "rarity": 0, "isTaken": 1 }, { "uid": 2, "artifactId": 1, "rarity": 33, "isTaken": 0 }],
        "artifactEquipInfo": [{ "part": 1, "artifact_uid": 1 }] })"));
    ItemUtils::AddItemWithEvent("Item_artifactShard", 1000);
    REQUIRE(AddLevelUpArtifactPart(1, true));
    PlayerStatUtils::ApplyTotalStats();
    answer = [] { return Reply({ { "isSuccess", true } }); };
    CHECK_FALSE(HasBoostArtifact());
    RequestTakeArtifacts([](bool, const ArtifactList&) {}).Forget();
    Advance(1);
    CHECK(HasBoostArtifact());
}

TEST_CASE_FIXTURE(Crafter, "Swapped levels count at once, and tell that another artifact is the better one by now")
{
    // Attack and health multiply: whichever the rest brings less of is worth more.
    AllDataReaders::At(AllDataReader::Artifacts)(Json::Parse(R"({
        "artifactInfos": [{ "uid": 1, "artifactId": 0, "sub_stat_id_0": -1, "sub_stat_id_1": -1, "sub_stat_id_2": -1, "isTaken": 1 },
                          { "uid": 2, "artifactId": 3, "sub_stat_id_0": -1, "sub_stat_id_1": -1, "sub_stat_id_2": -1, "isTaken": 1 },
                          { "uid": 3, "artifactId": 1, "sub_stat_id_0": 11, "sub_stat_id_1": 212, "sub_stat_id_2": 113, "isTaken": 1 },
                          { "uid": 4, "artifactId": 1, "sub_stat_id_0": 111, "sub_stat_id_1": 12, "sub_stat_id_2": 213, "isTaken": 1 }],
        "artifactEquipInfo": [{ "part": 0, "artifact_uid": 1 }, { "part": 3, "artifact_uid": 2 }, { "part": 1, "artifact_uid": 3 }] })"));
    ArtifactLevelInfoManager::Instance()->FindOrAdd().partLevel_3 = 10;
    TableSteps::At(TableStep::ArtifactStats)();
    RefreshCombatPoints();
    CHECK_FALSE(HasBoostArtifact());
    Give("item_altarLevelChangeTicket", 1);
    ChangeArtifactPartLevel(0, 3);
    CHECK(HasBoostArtifact());
    const auto strength = [] {
        PlayerStatUtils::ApplyTotalStats();
        return PlayerStatUtils::CombatPoint.ComputeValue();
    };
    const double swapped = strength();
    TableSteps::At(TableStep::ArtifactStats)(); // of both parts, and no others
    CHECK(swapped == strength());
}

TEST_CASE_FIXTURE(Crafter, "Shards that come light the dot when they pay a level, but only of a part that is worn")
{
    GuideQuestUtils::AddGuideQuestReceive(ContentsLockUtils::GetCondition("Equipment_Artifact"));
    Give("Item_artifactShard", 1000);
    CHECK_FALSE(RedDotUtils::GetValue(RedDotUtils::ARTIFACT_LEVEL_UP));
    AllDataReaders::At(AllDataReader::Artifacts)(Json::Parse(R"({
        "artifactInfos": [{ "uid": 1, "artifactId": 1, "rarity": 0, "isTaken": 1 }], "artifactEquipInfo": [{ "part": 1, "artifact_uid": 1 }] })"));
    Give("Item_artifactShard", 1);
    CHECK(RedDotUtils::GetValue(RedDotUtils::ARTIFACT_LEVEL_UP));
}

TEST_CASE_FIXTURE(Crafter, "The back key closes the window where levels are swapped, and what is worn stays")
{
    ArtifactEquipInfoPopup::CreatePopup().Forget();
    auto* worn = PopupManager::Instance()->FindPopup<ArtifactEquipInfoPopup>();
    worn->ShowLevelChange(0);
    PopupManager::Instance()->ClickBackButton();
    CHECK(worn->Object().IsActive());
    CHECK_FALSE(worn->CanHideUseBackButton()); // the next press is for the page below
}

TEST_CASE_FIXTURE(Crafter, "An artifact counts with all its lines, and the best of each part has the arrow")
{
    ServerArtifactInfo &weak = Make(1, 0, 0), &good = Make(2, 0, 20), &best = Make(3, 0, 33), &other = Make(4, 3, 1);
    Make(5, 6, 39, false);            // still at the maker
    Make(6, 99, 39);                  // of a kind that the game no longer has
    AddLevelUpArtifactPart(0, false); // refused without shards
    Give("Item_artifactShard", 1000);
    CHECK(AddLevelUpArtifactPart(0, true));
    CHECK(AddLevelUpArtifactPart(3, true));
    CHECK(ComputeEquipLevelSum() == 2);

    double shown = 0;
    for (const auto& [stat, value] : ComputeStatInfos(best))
        if (stat == StatId("atkRate_artifact"))
            shown += value;
    CHECK(shown > ComputeStatInfos(best).front().value); // its main line and another one
    CHECK(best.statInfoDic.at(StatId("atkRate_artifact")) == shown);

    PlayerStatUtils::ApplyTotalStats();
    RefreshCombatPoints();
    const ArtifactList better = GetBoostArtifacts();
    CHECK(better == ArtifactList{ &best, &other });
    PopupManager::ShowPopup<ArtifactInventoryPopup>().Forget();
    CHECK((best.isShowArrow && !good.isShowArrow && !weak.isShowArrow));
    CHECK(GetHeightestRarityNotTakeServerArtifactInfo()->uid == 5);
}

TEST_CASE_FIXTURE(Crafter, "Collected artifacts are all seen before a touch closes them, the best of its rarity last and by its full name")
{
    GainArtifactPopup::CreatePopup({ &Make(1, 1, 23), &Make(2, 3, 20), &Make(3, 1, 20) }, {}).Forget();
    RunFrame();
    Tap("slotGenerator");
    Advance(0.1);
    CHECK(Read("nameText") == GetRarityText({ 23 }) + " " + Text(FindMetaArtifactInfo(1)->localId));
    Tap("slotGenerator");
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<GainArtifactPopup>());
}

TEST_CASE_FIXTURE(FakeServer, "The best are put on once, also where two help alone but not together, and then the screens show none as better")
{
    BeginAsGuest();
    // Worn are health and health; each of the others would bring recovery in its place.
    AllDataReaders::At(AllDataReader::Artifacts)(Json::Parse(R"({
        "artifactInfos": [{ "uid": 1, "artifactId": 4, "sub_stat_id_0": 141, "sub_stat_id_1": 42, "sub_stat_id_2": 243, "isTaken": 1 },
                          { "uid": 2, "artifactId": 6, "sub_stat_id_0": 161, "sub_stat_id_1": 62, "sub_stat_id_2": 263, "isTaken": 1 },
                          { "uid": 3, "artifactId": 4, "sub_stat_id_0": 241, "sub_stat_id_1": 142, "sub_stat_id_2": 43, "isTaken": 1 },
                          { "uid": 4, "artifactId": 6, "sub_stat_id_0": 261, "sub_stat_id_1": 162, "sub_stat_id_2": 63, "isTaken": 1 }],
        "artifactEquipInfo": [{ "part": 4, "artifact_uid": 1 }, { "part": 6, "artifact_uid": 2 }] })"));
    ItemUtils::AddItemWithEvent("Item_artifactShard", 1000);
    for (const int part : { 4, 6 })
        CHECK(AddLevelUpArtifactPart(part, true));
    PlayerStatUtils::ApplyTotalStats();
    RefreshCombatPoints();
    for (const ServerArtifactInfo* other : GetUnwornArtifacts())
        CHECK(CompareEquippedCombatPoint(*other) > 0);
    CHECK(GetBoostArtifacts().size() == 1);

    answer = [] { return Reply({ { "isSuccess", true } }); };
    std::optional<bool> told;
    EventUtils::AddEventListener(EventName::RefreshArtifact, [&told] { told = HasBoostArtifact(); });
    RequestEquipArtifacts(GetBoostArtifacts()).Forget();
    Advance(1);
    CHECK(told == false);
}
