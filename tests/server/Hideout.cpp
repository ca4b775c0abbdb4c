#include "displays/GainItemPopup.h"
#include "engine/Asset.h"
#include "engine/DeveloperCommand.h"
#include "engine/Template.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/UITabGroup.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoPopup.h"
#include "mastery/AjitoResearchInfoPopup.h"
#include "mastery/AjitoResearchUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "start/LoadingLayer.h"
#include "tests/server/TestPlayer.h"
#include <sstream>

namespace {
struct Owner : TestPlayer {
    Owner()
    {
        REQUIRE(Load());
        SetPurse("item_research_point", 50);
        SetPurse("item_dia", 50);
    }
    NetworkReturnObject Do(const char* path, int buildType, bool isFast = false)
    {
        return Ask(std::string("GameDB/AjitoBuildInfo/") + path + ".php", { { "buildType", buildType }, { "isFastLevelUp", isFast ? 1 : 0 } });
    }
    double Collect(const char* item) { return Do("GetBuildingReward", smithy).returnValue["rewardAmounts"][item].Number(); }
    void Wait(int seconds) { utc += seconds * 1000; }
    void Enter(int stage)
    {
        Assets::Load<Template>("templates/scene/Game")->Model().Copy(nullptr);
        LoadingLayer::RefreshServerInfo();
        ServerSaveUtils::SetSaveable(true);
        PlayerUtils::CurrServerInfo()->currentHighLevel = stage;
        GameUtils::SetServerTime(DateTime::Of(2026, 1, 1, 9));
    }
    void AskFor(GuideQuestType quest)
    {
        GuideQuestUtils::RefreshCurrentQuestInfo();
        while (!ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Ajito") || GuideQuestUtils::GetCurrentQuestInfo()->questType != quest)
            GuideQuestUtils::AddGuideQuestReceive(GuideQuestUtils::GetCurrentQuestInfo()->id);
    }
    std::string FollowPointer()
    {
        Advance(1.2);
        std::istringstream answer(DeveloperCommand::Run("pointer"));
        Vec2 place;
        std::string window, name;
        if (answer >> place.x >> place.y >> window >> name)
            robot.TapAt(place);
        return window + " " + name;
    }
    static constexpr int smithy = 1, hall = 6, firstBuilding = 15, aMinute = 60; // seconds
};
}

TEST_CASE_FIXTURE(Owner, "A building pays the same whether it is emptied each minute or once an hour, and no more than it can store")
{
    CHECK_FALSE(Do("GetBuildingReward", smithy).isSuccess); // it doesn't stand yet
    CHECK(Do("AddBuildingLevel", smithy).returnValue["buildInfos"].Count() == 1);
    double boxes = 0, stones = 0; // 0.1 and 2 a minute
    for (int minute = 0; minute < 60; minute++) {
        Wait(minute % 2 ? 50 : 70);
        const Json amounts = Do("GetBuildingReward", smithy).returnValue["rewardAmounts"];
        boxes += amounts["item_stoneBox"].Number();
        stones += amounts["item_enhanceStone"].Number();
    }
    CHECK(boxes == 6);
    CHECK(stones == 120);
    Wait(3600);
    CHECK(Collect("item_stoneBox") == 6);
    Wait(86400 * 3);
    CHECK(Collect("item_stoneBox") == 72);
    CHECK(Collect("item_stoneBox") == 0);

    Wait(3600);
    const Json all = Ask("GameDB/AjitoBuildInfo/GetAllBuildingReward.php").returnValue;
    CHECK(all["rewardIds"].String() == "item_stoneBox,item_enhanceStone");
    CHECK(all["rewardAmounts"].String() == "6,120");
}

TEST_CASE_FIXTURE(Owner, "A level comes once its time is over or paid for, and only once")
{
    Do("AddBuildingLevel", smithy);
    CHECK_FALSE(Do("AddBuildingLevel", smithy, true).isSuccess);
    CHECK(Do("SetBuildingLevelUp", smithy).isSuccess);
    CHECK_FALSE(Do("SetBuildingLevelUp", smithy).isSuccess); // it rises already
    Wait(firstBuilding - 1);
    CHECK_FALSE(Do("AddBuildingLevel", smithy).isSuccess);
    Restart();
    Wait(1 + aMinute - firstBuilding);
    const Json raised = Do("AddBuildingLevel", smithy).returnValue;
    CHECK(raised["buildInfos"][0]["level"].Integer() == 1);
    CHECK(raised["rewardAmounts"]["item_enhanceStone"].Number() == 2);
    CHECK_FALSE(Do("AddBuildingLevel", smithy).isSuccess);
    Do("SetBuildingLevelUp", smithy);
    CHECK(Do("AddBuildingLevel", smithy, true).returnValue["buildInfos"][0]["level"].Integer() == 2);
    CHECK_FALSE(Do("SetBuildingLevelUp", smithy).isSuccess); // he has spent his research points
    CHECK_FALSE(Do("AddBuildingLevel", 7).isSuccess);
}

TEST_CASE_FIXTURE(Owner, "A stage that falls while the hideout is open opens its building there")
{
    Enter(81);
    AjitoPopup::CreatePopup().Forget();
    Advance(0.5);
    CHECK(AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::Research));
    CHECK_FALSE(AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::ArtifactMine));
    PlayerUtils::CurrServerInfo()->currentHighLevel = 95;
    EventUtils::TriggerEventListener(EventName::RefreshStage);
    Advance(0.5);
    CHECK(AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::ArtifactMine));
}

TEST_CASE_FIXTURE(Owner, "What has burst is collected, also when the player leaves before it has arrived")
{
    Enter(81);
    AjitoPopup::CreatePopup().Forget();
    Advance(0.5);
    Wait(3600);
    GameUtils::SetServerTime(DateTime::Of(2026, 1, 1, 10));
    Advance(1.1); // the bubbles come
    auto* hideout = PopupManager::Instance()->FindPopup<AjitoPopup>();
    hideout->OnClickAllRewardButton();
    PopupManager::Instance()->HidePopup(hideout);
    Advance(1);
    CHECK(ItemUtils::GetItemAmount("item_enhanceStone") == 120);
}

TEST_CASE_FIXTURE(Owner, "What a level-up brings and costs is saved at once, also where nothing was in store")
{
    using namespace AjitoBuildUtils;
    Enter(81);
    ItemUtils::AddItemWithoutEvent("item_research_point", 100);
    CreateUnlockedBuildings().Forget();
    Advance(0.2);
    CHECK(ServerAjitoBuildInfos().size() == 3);

    const auto isDone = [&](const Task<bool>& task) {
        Advance(0.2); // each waits for the save of what the one before has brought
        return task.IsDone() && task.await_resume();
    };
    for (const BuildType type : { BuildType::Research, BuildType::BlackSmith }) {
        CHECK(isDone(StartLevelUp(type)));
        Wait(aMinute);
        CHECK(isDone(AddBuildingLevel(type, Finish::Due)));
        CHECK(GetBuildingLevel(type) == 1);
    }
    const auto saved = [&](Name item) {
        const int id = ItemUtils::FindItemInfo(item)->id;
        for (const Json& row : Rows("User_ItemInfo").Items())
            if (row["itemId"].Integer() == id)
                return row["itemAmount"].Number();
        return 0.0;
    };
    CHECK(saved("item_research_point") == 80);
    CHECK(saved("item_enhanceStone") == 4); // of two minutes

    const double diamonds = ItemUtils::GetItemAmount("item_dia");
    CHECK(isDone(StartLevelUp(BuildType::Research)));
    Wait(aMinute); // his own clock is behind
    CHECK(isDone(AddBuildingLevel(BuildType::Research, Finish::Paid)));
    CHECK(ItemUtils::GetItemAmount("item_dia") == diamonds); // it was due
}

TEST_CASE_FIXTURE(Owner, "The pointer leads through the hideout: to a research, to a building that he can pay, and out")
{
    Do("AddBuildingLevel", hall);
    Do("SetBuildingLevelUp", hall);
    Wait(firstBuilding);
    Do("AddBuildingLevel", hall);
    Enter(81);
    AskFor(GuideQuestType::stageClear);
    ItemUtils::AddItemWithEvent("item_research_point", 20 - ItemUtils::GetItemAmount("item_research_point"));
    AjitoPopup::CreatePopup().Forget();
    AjitoResearchInfoPopup::CreatePopup().Forget();
    Advance(1);
    PopupManager::Instance()->FindPopup<AjitoResearchInfoPopup>()->Object().GetInChildren<UITabGroupBase>()->SetTab("repeat"); // he had looked there
    for (const char* next : { "AjitoResearchInfoPopup ChoiceTab", "AjitoResearchInfoPopup startButton", "AjitoResearchInfoPopup close", "AjitoPopup Building",
             "AjitoBuildInfoPopup startButton", "AjitoBuildInfoPopup close", "AjitoPopup CloseButton" })
        CHECK(FollowPointer() == next);
    CHECK(AjitoResearchUtils::FindSlotIndexByResearch(1) == 0); // damage
    CHECK(AjitoBuildUtils::ComputeBuildingState(AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::CommandCenter)) == std::string("Leveling"));
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<AjitoPopup>());

    Wait(7200);
    GameUtils::SetServerTime(DateTime::Of(2026, 1, 1, 11));
    AjitoPopup::CreatePopup().Forget();
    CHECK(FollowPointer() == "AjitoPopup collectButton"); // first what he has come for
    PopupManager::Instance()->HidePopup<GainItemPopup>();
    for (const char* next : { "AjitoPopup Building", "AjitoBuildInfoPopup Button" })
        CHECK(FollowPointer() == next);
    Advance(1);
    CHECK(AjitoBuildUtils::GetBuildingLevel(BuildType::CommandCenter) == 1);
}

TEST_CASE_FIXTURE(Owner, "Whoever is asked to collect sees when there will be something")
{
    Enter(81);
    AskFor(GuideQuestType::getItem_building);
    ItemUtils::AddItemWithEvent("item_research_point", -ItemUtils::GetItemAmount("item_research_point"));
    AjitoPopup::CreatePopup().Forget();
    Advance(1.2);
    CHECK(Read("waitTimer").starts_with(Text("ui_readyIn")));
    Wait(aMinute);
    GameUtils::SetServerTime(DateTime::Of(2026, 1, 1, 9, 1));
    CHECK(FollowPointer() == "AjitoPopup collectButton");
    CHECK_THROWS(Read("waitTimer"));
}
