#include "engine/DrawnPictures.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/StartOptions.h"
#include <doctest/doctest.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <numeric>
#include <sstream>

TEST_CASE("What one run has drawn, later ones find; what is damaged or can't be kept is drawn anew")
{
    const std::string folder = std::filesystem::temp_directory_path() / "quorvane-test-drawn";
    const Context context;
    Log::SetEcho(false);
    State<StartOptions>().dataFolder = folder;
    const std::string path = Files::Path("pictures.drawn"), packed(300'000, 'x');
    const DrawnPictures::Key large{ 1, 700, 10 }, small{ 1, 70, 10 };
    const auto damage = [&](int place, std::ios::seekdir from) {
        std::fstream(path, std::ios::in | std::ios::out | std::ios::binary).seekp(place, from).put('y');
    };
    const struct {
        const char* what;
        std::function<void()> spoil;
        bool isLargeThere, isSmallThere;
    } cases[] = {
        { "nothing", [] {}, true, true },
        { "a byte of a picture", [&] { damage(-1000, std::ios::end); }, false, true },
        { "the size in a row", [&] { damage(74, std::ios::beg); }, true, false },
        { "its end", [&] { std::filesystem::resize_file(path, std::filesystem::file_size(path) - 10); }, false, false },
        { "most of it", [&] { std::filesystem::resize_file(path, 30); }, false, false },
        { "all of it", [&] { std::filesystem::resize_file(path, 0); }, false, false },
    };
    for (const auto& [what, spoil, isLargeThere, isSmallThere] : cases) {
        CAPTURE(what);
        std::filesystem::remove_all(folder);
        {
            DrawnPictures drawn, other; // two windows
            drawn.Add(large, { packed, nullptr });
            drawn.Add(small, { "s", nullptr });
            CHECK(drawn.Find(large).bytes == packed);
            other.Add(small, { "t", nullptr });
        }
        spoil();
        DrawnPictures drawn;
        CHECK(drawn.Find(large).bytes == (isLargeThere ? packed : ""));
        CHECK(drawn.Find(small).bytes == (isSmallThere ? "s" : ""));
        drawn.Add(large, { packed, nullptr });
        drawn.Add(small, { "s", nullptr });
        CHECK(drawn.Find(large).bytes == packed);
    }
    std::filesystem::remove_all(folder);
}

TEST_CASE("What is drawn while the frames go on comes out whole; what can't be read comes out empty")
{
    const Context context;
    const DrawnPictures::Key good{ 1, 700, 900 }, bad{ 2, 700, 900 };
    std::vector<std::uint32_t> texels(700 * 900);
    std::iota(texels.begin(), texels.end(), 0);
    DrawnPictures drawn;
    for (const bool isHurried : { false, true }) {
        CAPTURE(isHurried);
        drawn.SetHurried(isHurried);
        std::optional<Atlas::Packed> whole, empty;
        for (int frame = 0; (!whole || !empty) && frame < 10'000; frame++) {
            if (!whole)
                drawn.Begin(
                    good, [&](int firstRow, int rows) { return std::vector(texels.begin() + firstRow * 700, texels.begin() + (firstRow + rows) * 700); });
            if (!empty)
                drawn.Begin(bad, [](int firstRow, int rows) { return std::vector<std::uint32_t>(firstRow ? 0 : 700 * rows); });
            drawn.WaitForDrawings();
            CHECK((isHurried || frame == 0));
            if (!whole)
                whole = drawn.Take(good);
            if (!empty)
                empty = drawn.Take(bad);
        }
        REQUIRE((whole && empty));
        CHECK(whole->bytes == Atlas::Pack(texels, 700, 900, Atlas::Edge::Repeated).bytes);
        CHECK(empty->bytes.empty());
    }
}

TEST_CASE("All pictures that are drawn ahead exist; else run tools/pictures/ahead.py")
{
    const Context context;
    std::istringstream lines(Content::ReadText("pictures/ahead.txt").value_or(""));
    std::string name;
    int count = 0;
    std::string place;
    for (float width; lines >> name >> width >> place; count++) {
        CAPTURE(name);
        CHECK(std::filesystem::exists(Content::Path(name)));
    }
    CHECK(count > 500);
}
