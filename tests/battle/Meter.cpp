#include "battle/DpsDisplay.h"
#include "engine/Label.h"
#include "engine/Widgets.h"
#include "framework/EventUtils.h"
#include "hud/MainUIPopup.h"
#include "tests/TestGame.h"

TEST_CASE("The damage meter lists its sources by what they did, in all or for each use")
{
    TestGame game;
    game.Show<MainUIPopup>("templates/hud/MainUIPopup");
    DpsUtils::AddDps(AttackMethod::NormalAttack, "NormalAttack", 400);
    DpsUtils::AddCount(AttackMethod::NormalAttack, "NormalAttack", 1);
    DpsUtils::AddDps(AttackMethod::ActiveSkill, "activeSkill_1", 600);
    DpsUtils::AddCount(AttackMethod::ActiveSkill, "activeSkill_1", 6);
    DpsUtils::AddDps(AttackMethod::PetAttack, "null", 5000); // nobody's
    const auto rows = [&] {
        std::string list;
        for (DpsSlot* slot : State<Scene>().FindAll<DpsSlot>())
            list += slot->Object().FindChild("damageText")->Get<Label>()->Text() + " "
                  + std::to_string(static_cast<int>(slot->Object().GetInChildren<Slider>()->Value() * 100 + 0.5f)) + "%  ";
        return list;
    };

    game.Tap("dpsDisplayBtnSpriteChanger");
    game.Advance(0.3);
    CHECK(rows() == "600 60%  400 40%  ");
    game.Tap("perUseTab");
    CHECK(rows() == "400 80%  100 20%  ");
    DpsUtils::AddDps(AttackMethod::ActiveSkill, "activeSkill_1", 6000);
    game.Advance(1.1);
    CHECK(rows() == "1100 73%  400 27%  ");

    game.Tap("dpsRestButton");
    DpsUtils::AddDps(AttackMethod::ActiveSkill, "activeSkill_1", 300); // still burns from before
    DpsUtils::AddDps(AttackMethod::NormalAttack, "NormalAttack", 200);
    DpsUtils::AddCount(AttackMethod::NormalAttack, "NormalAttack", 2);
    game.Advance(1.1);
    CHECK(rows() == "300 75%  100 25%  ");

    EventUtils::TriggerEventListener(EventName::RefreshDps);
    game.Advance(0.3);
    CHECK(DpsUtils::Sources().empty());
    CHECK_FALSE(game.robot.Sees("perUseTab"));
}
