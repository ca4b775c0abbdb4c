/*
 * Checks two building blocks of pages, a track of rewards and a picture made of pieces. Each test
 * puts a template on the screen, fills it through SetInfo and reads back what a player would see
 * or tap.
 */
#include "data/MetaInfoManager.h"
#include "displays/RewardTrackDisplay.h"
#include "framework/ClaimDisplay.h"
#include "framework/GaugeDisplay.h"
#include "framework/PieceDisplay.h"
#include "player/PlayerUtils.h"
#include "tests/TestGame.h"

namespace {
struct Blocks : TestGame {
    Blocks()
    {
        MetaInfoManager::LoadContent();
        PlayerUtils::PlayWithoutAccount();
    }
};
}

TEST_CASE_FIXTURE(Blocks, "The gauge of a reward track reaches each reward when what it needs is there, however far apart the needs are")
{
    auto& track = Show<RewardTrackDisplay>("templates/parts/RewardTrack");
    const auto filled = [&](double reached) {
        track.SetInfo(reached, { { 10, "item_dia", 1 }, { 100, "item_dia", 1 } }, {});
        return track.Object().GetInChildren<Slider>()->Value();
    };
    // The two rewards stand at 0.25 and 0.75 of the bar, and between them the gauge follows the
    // share of the way: 55 is halfway from 10 to 100, so it shows 0.5. Reaching the last need
    // fills the bar.
    struct {
        double reached;
        float share;
    } cases[] = { { 0, 0 }, { 10, 0.25f }, { 55, 0.5f }, { 100, 1 }, { 1000, 1 } };
    for (const auto& [reached, share] : cases) {
        CAPTURE(reached);
        CHECK(filled(reached) == doctest::Approx(share));
    }
}

TEST_CASE_FIXTURE(Blocks, "Only a reward that can be claimed is claimed by a tap, and then it has its seal")
{
    auto& track = Show<RewardTrackDisplay>("templates/parts/RewardTrack");
    // Steps count from 0, so -1 stands for no claim.
    int claimed = -1;
    track.SetInfo(25, { { 10, "item_dia", 1, ClaimState::Claimed }, { 20, "item_dia", 1, ClaimState::Claimable }, { 30, "item_dia", 1 } },
        [&](int step) { claimed = step; });
    RunFrame();
    Tap("claimable");
    CHECK(claimed == 1);
    // The caller reports the claim back to the track, which then swaps the mark for the seal.
    track.ShowClaimed(1);
    RunFrame();
    CHECK_FALSE(robot.Sees("claimable"));
    CHECK(robot.List("claimed").size() >= 2);
}

TEST_CASE_FIXTURE(Blocks, "Missing pieces show their numbers, and the whole picture has no edges")
{
    auto& picture = Show<PieceDisplay>("templates/parts/PiecePicture");
    // Two pieces a side make four flags. The second is missing, and its number counts from 1.
    picture.SetInfo("pictures/title/backdrop", 2, { true, false, true, true });
    RunFrame();
    CHECK(Read("numberText") == "2");
    CHECK(robot.Sees("edge"));
    // The same picture is filled again, so edges from the first filling have to go.
    picture.SetInfo("pictures/title/backdrop", 2, { true, true, true, true });
    RunFrame();
    CHECK_FALSE(robot.Sees("edge"));
    CHECK_FALSE(robot.Sees("missing"));
}
