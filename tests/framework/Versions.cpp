#include "framework/Build.h"
#include "tests/TestGame.h"

TEST_CASE("Versions are compared part by part, and a broken one stops nothing")
{
    const TestGame game;
    State<BuildInfo>().BUILD_VER = "1.2.3";
    struct {
        const char* version;
        bool isLow, isHigh, isHighAndEqual;
    } cases[] = {
        { "1.2.4", true, false, true },
        { "1.3.0", true, false, false },
        { "1.2.3", false, false, true },
        { "1.1.9", false, true, false },
        { "1.2.10", true, false, true },
        { "1.2", false, false, true },
        { "1.2.3.1", true, false, true },
        { "1.2.3.0", false, false, true },
        { "", false, false, false },
        { "2.x", false, false, false },
        { "2.", false, false, false },
    };
    for (const auto& [version, isLow, isHigh, isHighAndEqual] : cases) {
        CAPTURE(version);
        CHECK(Build::IsClientVersionLow(version) == isLow);
        CHECK(Build::IsClientVersionHigh(version) == isHigh);
        CHECK(Build::IsVersionHighAndEqual(version) == isHighAndEqual);
    }
    CHECK(Log::Count(Log::Level::Warning) == 6);
}
