#include "framework/RedDotUtils.h"
#include "framework/SaveUtils.h"
#include "framework/SettingUtils.h"
#include "tests/TestGame.h"

TEST_CASE("A menu shows a red dot as long as one below it does")
{
    TestGame game;
    int changes = 0;
    const Subscription marker = RedDotUtils::Find("equipmentAni")->SubscribeSkippingFirst([&](bool) { changes++; });

    RedDotUtils::ChangeValue("SwordMythMake", true);
    RedDotUtils::ChangeValue("BellAni", true);
    CHECK(RedDotUtils::GetValue("equipmentAni"));
    RedDotUtils::ChangeValue("SwordMythMake", false);
    CHECK(RedDotUtils::GetValue("equipmentAni"));
    RedDotUtils::ChangeValue("BellAni", false);
    CHECK(!RedDotUtils::GetValue("equipmentAni"));
    CHECK(changes == 2);

    RedDotUtils::ChangeValue("swordMythMake", true); // there is none of this name
    CHECK(!RedDotUtils::GetValue("swordMythMake"));
}

TEST_CASE("What an event showed for a day is gone when the game starts again, its markers stay")
{
    TestGame game;
    const Name tag = RedDotUtils::DayTag(RedDotUtils::EVENT_PASS_MISSION_DAY, 3);
    bool isShown = false;
    const Subscription marker = RedDotUtils::Find(tag)->Subscribe([&](bool isOn) { isShown = isOn; });
    RedDotUtils::ChangeValue(tag, true);
    CHECK(isShown);
    RedDotUtils::InitRedDots();
    CHECK(!isShown);
    RedDotUtils::ChangeValue(tag, true);
    CHECK(isShown);
}

TEST_CASE("Options are kept on the device for each player apart")
{
    TestGame game;
    SettingUtils& options = State<SettingUtils>();
    SaveUtils::Set(SaveUtils::PUSH_KEY, false); // declined before anybody signed in
    SettingUtils::Init();
    CHECK(!options.pushAlarmOn);
    CHECK(options.stageDownOn);
    CHECK(!SaveUtils::GetPrefixPlayerId(SaveUtils::PUSH_KEY, true));

    options.damageTextOn = false;
    CHECK(!SaveUtils::GetPrefixPlayerId(SaveUtils::DAMAGE_TEXT_ON_KEY, true));
    options.damageTextOn = true;
    SaveUtils::SetPrefixPlayerId(SaveUtils::DAMAGE_TEXT_ON_KEY, false);
    SettingUtils::Init();
    CHECK(!options.damageTextOn);
}
