/*
 * Puts small templates on a test screen and checks which rows a long list keeps, where they stand
 * after jumps, moves and refills, and how a scroll view and a zoomed map hold to their edges. A
 * template is replaced in Content before Assets loads it, and its model is then copied under the
 * screen. Open and Fill run a frame themselves, so the rows stand in their places when they
 * return.
 */
#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/LongList.h"
#include "engine/ZoomView.h"
#include "tests/TestGame.h"
#include <numeric>

namespace {
struct ListFixture : TestGame {
    LongList* list = nullptr;
    void Open(const char* row)
    {
        Content::Replace(
            "templates/Test.xml", "<Area><LongSlotList name=\"list\" left=\"0\" top=\"0\" size=\"400 500\">" + std::string(row) + "</LongSlotList></Area>");
        const auto page = Assets::Load<Template>("templates/Test");
        list = page->Model().Copy(&screen).GetInChildren<LongList>();
        RunFrame();
    }
    // Entry n has n % 3 further lines, so rows with a fitted height differ from each other, while
    // a fixed height evens them out. Repeating the subject keeps the place in the list, another
    // subject starts over.
    void Fill(int count, std::string_view subject = {})
    {
        std::vector<int> entries(count);
        std::iota(entries.begin(), entries.end(), 0);
        list->Show<Label>(
            entries,
            [](Label& label, int entry) {
                std::string lines = std::to_string(entry);
                for (int i = 0; i < entry % 3; i++)
                    lines += "\n...";
                label.SetText(lines);
            },
            subject);
        RunFrame();
    }
    // The rows in sight from the top, with the distance of the first one from the list's upper edge.
    std::string InSight()
    {
        std::vector<std::pair<float, std::string>> rows;
        // The order of the children needn't be the order on the screen. The distance comes first
        // in the pair, so it decides the sorting.
        for (const Label* label : list->Object().GetAllInChildren<Label>())
            rows.emplace_back(list->viewport->World().Max().y - label->Object().Rect()->World().Max().y, label->Text().substr(0, label->Text().find('\n')));
        std::ranges::sort(rows);
        std::string text = rows.empty() ? "" : std::to_string(std::lround(rows.front().first)) + ":";
        for (const auto& [top, number] : rows)
            text += ' ' + number;
        return text;
    }
};
}

TEST_CASE_FIXTURE(ListFixture, "A list of ten thousand makes the rows in sight only, and fills them anew on the way")
{
    Open("<Label height=\"92\"/>"); // with the room between them 100
    Fill(10'000);
    CHECK(InSight() == "10: 0 1 2 3 4");
    list->JumpTo(5000);
    // Entry 5000 stands 10 below the edge as the first one did; 4999 begins at -90, so the last 2
    // of its 92 still show.
    CHECK(InSight() == "-90: 4999 5000 5001 5002 5003 5004");
    list->JumpTo(9999, 0.5f); // the end stays at the end
    CHECK(InSight() == "-82: 9994 9995 9996 9997 9998 9999");
    CHECK(list->RowAt(9999)->Get<Label>()->Text() == "9999");
    // An entry away from the view has no row at all.
    CHECK(list->RowAt(5000) == nullptr);
    CHECK(list->content->Object().Children().size() < 15);

    // The same place after a reload, as far as there still is one. Something else begins at its start, and so does what was sent back there.
    list->JumpTo(5000);
    // The subject is the empty one again, as in the first Fill, so the place stays although there
    // are 1000 entries fewer.
    Fill(9000);
    CHECK(InSight() == "-90: 4999 5000 5001 5002 5003 5004");
    Fill(9000, "another tab");
    CHECK(InSight() == "10: 0 1 2 3 4");
    list->JumpTo(5000);
    // Takes back the jump; without it the next Fill with the same subject would keep 5000 in its
    // place.
    list->ReturnToStart();
    Fill(9000, "another tab");
    CHECK(InSight() == "10: 0 1 2 3 4");
    Fill(3, "another tab");
    CHECK(InSight() == "10: 0 1 2");
    Fill(0);
    CHECK(InSight() == "");
}

TEST_CASE_FIXTURE(ListFixture, "A row that is filled anew is still the one that was tapped")
{
    Open("<Label height=\"92\"/>");
    Fill(20);
    // Objects are compared, not texts: if a refill gave the row to another entry, a tap on it
    // would change its meaning halfway.
    const GameObject* rows[] = { list->RowAt(0), list->RowAt(3) };
    list->Refresh();
    CHECK(rows[1] == list->RowAt(3));
    Fill(20);
    CHECK(rows[0] == list->RowAt(0));
    CHECK(rows[1] == list->RowAt(3));
}

TEST_CASE_FIXTURE(ListFixture, "Rows of different heights stand close together, and none jumps when others come into sight above")
{
    Open("<Label fontSize=\"30\" fit=\"Wrap\" height=\"fit\"/>");
    Fill(1000);
    list->JumpTo(500);
    // The content moves against this: first down by 40 a step, which brings earlier entries in
    // from above, then up again.
    for (const Vec2 way : { Vec2{ 0, 40 }, Vec2{ 0, -40 } }) {
        for (int i = 0; i < 100; i++) {
            const auto rows = list->Object().GetAllInChildren<Label>();
            // The number is the first line of the text, and stoul stops at the line break.
            const Ref<Label> middle = list->RowAt(std::stoul(rows[rows.size() / 2]->Text()))->Get<Label>();
            const float before = middle->Object().Rect()->World().y;
            const std::string text = middle->Text();
            list->content->SetAnchoredPosition(list->content->AnchoredPosition() - way);
            RunFrame();
            // A row that left the view may already show another entry, so it's measured only while
            // it has kept its text.
            if (middle->Text() == text && middle->Object().IsActive())
                REQUIRE(middle->Object().Rect()->World().y == doctest::Approx(before - way.y).epsilon(0.001));
        }
        std::vector<Box> places;
        for (const Label* label : list->Object().GetAllInChildren<Label>())
            places.push_back(label->Object().Rect()->World());
        // Sorted from the lowest up, so the lower edge of each row is compared with the upper edge
        // of the one below it, 8 apart.
        std::ranges::sort(places, {}, &Box::y);
        for (std::size_t i = 1; i < places.size(); i++)
            CHECK(places[i].y - places[i - 1].Max().y == doctest::Approx(8).epsilon(0.01));
    }
}

TEST_CASE_FIXTURE(ListFixture, "A jump to the last row shows it whole, however high the rows turn out to be")
{
    Open("<Label fontSize=\"120\" height=\"fit\"/>");
    Fill(60);
    // Entry 59 has three lines (59 % 3 = 2 further ones). Fitted heights depend on the text, so
    // where the list ends can't be told from the number of entries alone.
    list->JumpTo(59);
    RunFrame();
    // Ends the case if there is no such row, as the next line reads through it.
    REQUIRE(list->RowAt(59));
    CHECK(list->RowAt(59)->Rect()->World().y >= list->viewport->World().y - 0.1f);
}

TEST_CASE_FIXTURE(ListFixture, "A list that has just been opened can jump as far as one that stands there")
{
    Content::Replace("templates/Test.xml",
        R"(<Area size="400 500"><ColumnLayout><Area height="300"/><LongSlotList name="list"><Label height="92"/></LongSlotList></ColumnLayout></Area>)");
    list = Assets::Load<Template>("templates/Test")->Model().Copy(&screen).GetInChildren<LongList>();
    // No frame has run since the copy, and the template gives the list no height: it has to live
    // with what the 300 above it leaves of 500.
    list->Show(60, [](GameObject& row, std::size_t place) { row.Get<Label>()->SetText(std::to_string(place)); });
    list->JumpTo(59);
    RunFrame();
    CHECK(InSight() == "-82: 57 58 59");
}

TEST_CASE_FIXTURE(TestGame, "In a larger window a list that was pushed up comes back to where it begins")
{
    Content::Replace("templates/Test.xml", R"(<Area><List name="list"><Area height="300"/><Area height="300"/><Area height="300"/></List></Area>)");
    Screen::SetSize({ 1080, 600 });
    auto& list = *Assets::Load<Template>("templates/Test")->Model().Copy(&screen).GetInChildren<ScrollView>();
    RunFrame();
    // Falls when the content is pushed up past the upper edge of the view.
    const auto room = [&] { return list.viewport->World().Max().y - list.content->World().Max().y; };
    const float usual = room();
    list.SetNormalizedPosition({ 0, 0 });
    CHECK(room() < usual - 200);
    Screen::SetSize({ 1080, 1920 });
    for (int i = 0; i < 2; i++)
        RunFrame();
    CHECK(room() == doctest::Approx(usual));
}

TEST_CASE_FIXTURE(TestGame, "A map is pushed by a finger and zoomed by two or the wheel, and always fills its view")
{
    Content::Replace("templates/Test.xml",
        R"(<Area><Surface name="map" left="0" top="0" size="1000 1000" content.size="2000 2000"><Image name="lake" pos="500 500" size="100"/></Surface></Area>)");
    auto& map = *Assets::Load<Template>("templates/Test")->Model().Copy(&screen).GetInChildren<ZoomView>();
    const GameObject& lake = *map.Object().FindChild("lake");
    RunFrame();
    const auto pixels = [&] { return screen.Get<Canvas>()->ToPixels().Point(lake.World().Point({})); };
    // The lake lies 500 to the right of the content's middle and 500 above it, and pixels count
    // downwards: 500 + 500 and 500 - 500.
    CHECK(pixels() == Vec2{ 1000, 0 });
    map.ShowPlace(lake);
    CHECK(pixels() == Vec2{ 500, 500 });

    // Both fingers keep what they hold.
    Input::Press({ 500, 500 }, 0);
    Input::Press({ 600, 500 }, 1);
    Input::Move({ 650, 500 }, 1);
    RunFrame();
    // The distance between the fingers grew from 100 to 150, and the lake stays under the finger
    // that didn't move.
    CHECK(map.Zoom() == doctest::Approx(1.5));
    CHECK(pixels().x == doctest::Approx(500));
    Input::Lift(1);
    // The finger that is left goes on pushing, here 40 pixels down.
    Input::Move({ 500, 540 }, 0);
    RunFrame();
    CHECK(pixels().y == doctest::Approx(540));
    Input::Lift(0);
    RunFrame();

    for (int i = 0; i < 20; i++)
        Input::Wheel({ 900, 900 }, -1);
    RunFrame();
    // 1000 / 2000 is the smallest zoom at which the content still covers the view, so twenty turns
    // of the wheel end there.
    CHECK(map.Zoom() == 0.5f);
    CHECK(map.content->World() == map.viewport->World());
}
