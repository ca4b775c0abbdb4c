#include "engine/DrawnPictures.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Files.h"
#include "engine/StartOptions.h"
#include <doctest/doctest.h>
#include <filesystem>
#include <fstream>
#include <sstream>

TEST_CASE("What one run has drawn, later ones find, until the file is damaged")
{
    const std::string folder = std::filesystem::temp_directory_path() / "quorvane-test-drawn";
    std::filesystem::remove_all(folder);
    const Context context;
    State<StartOptions>().dataFolder = folder;
    const DrawnPictures::Key large{ 1, 700, 10 }, small{ 1, 70, 10 };
    const std::string packed(300'000, 'x');
    {
        DrawnPictures drawn;
        drawn.Add(large, { packed, nullptr });
        drawn.Add(small, { "s", nullptr });
        drawn.Save();
    }
    const struct { DrawnPictures::Key wanted; std::string_view found; } cases[] = {
        { large, packed }, { small, "s" },
        { { 1, 710, 10 }, packed }, // a large picture may be stretched a little
        { { 1, 71, 10 }, "" }, { { 2, 700, 10 }, "" },
    };
    {
        DrawnPictures drawn;
        for (auto [wanted, found] : cases) {
            CAPTURE(wanted.width);
            CHECK(drawn.Find(wanted).bytes == found);
        }
        drawn.Save(); // nothing new: the file stays as it is
    }
    const auto damage = [](int place, std::ios::seekdir from) {
        std::fstream(Files::Path("pictures.drawn"), std::ios::in | std::ios::out | std::ios::binary).seekp(place, from).put('y');
    };
    damage(-1000, std::ios::end);
    {
        DrawnPictures drawn;
        DrawnPictures::Key key = large;
        CHECK(drawn.Find(key).bytes.empty());
        CHECK(drawn.Find(key = small).bytes == "s");
    }
    damage(45, std::ios::beg); // the height of a picture
    {
        DrawnPictures drawn;
        DrawnPictures::Key key = small;
        CHECK(drawn.Find(key).bytes.empty());
    }
    for (const std::size_t size : { 100'000, 30, 0 }) { // cut
        std::filesystem::resize_file(Files::Path("pictures.drawn"), size);
        DrawnPictures drawn;
        DrawnPictures::Key key = large;
        CHECK(drawn.Find(key).bytes.empty());
    }
    std::filesystem::remove_all(folder);
}

TEST_CASE("All pictures that are drawn ahead exist; else run tools/pictures/ahead.py")
{
    const Context context;
    std::istringstream lines(Content::ReadText("pictures/ahead.txt").value_or(""));
    std::string name;
    int count = 0;
    for (float width; lines >> name >> width; count++) {
        CAPTURE(name);
        CHECK(std::filesystem::exists(Content::Path(name)));
    }
    CHECK(count > 500);
}
