#include "framework/SaveUtils.h"
#include "tests/TestGame.h"

TEST_CASE("The players of one device keep their own options")
{
    const TestGame game;
    static std::string player;
    const Fill signedIn{ currentPlayerId, +[] { return player; } };
    for (const char* name : { "anna", "ben" }) {
        player = name;
        CHECK(SaveUtils::GetPrefixPlayerId(SaveUtils::CAM_SHAKE_ON_KEY, true));
        SaveUtils::SetPrefixPlayerId(SaveUtils::CAM_SHAKE_ON_KEY, false);
    }
    CHECK_FALSE(SaveUtils::Get("annaCamShakeOnKey", true));
    SaveUtils::DeleteAll();
    CHECK_FALSE(SaveUtils::HasKey("benCamShakeOnKey"));
    player.clear();
}
