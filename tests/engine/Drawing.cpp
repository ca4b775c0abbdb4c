#include "engine/Drawing.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Painter.h"
#include "engine/Sheet.h"
#include <doctest/doctest.h>
#include <random>

namespace {
constexpr Color32 red{ 255, 0, 0 }, green{ 0, 255, 0 }, blue{ 0, 0, 255 }, ground{ 11, 17, 23 };

// A screen of 100 x 100 pixels, each as large as a unit, with its origin in the middle.
struct Fixture {
    Context context;
    GameObject& screen = GameObject::Create("screen", nullptr, true);
    Fixture()
    {
        Log::SetEcho(false);
        Screen::SetSize({ 100, 100 });
        screen.Add<Canvas>().referenceSize = { 100, 100 };
        screen.Get<Canvas>()->Fit();
    }
    static GameObject& Place(GameObject& parent, Box area)
    {
        GameObject& made = GameObject::Create("element", &parent, true);
        made.Rect()->SetAnchoredPosition(area.Middle());
        made.Rect()->SetSizeDelta(area.Size());
        return made;
    }
    static Image& Plain(GameObject& parent, Box area, Color color)
    {
        Image& image = Place(parent, area).Add<Image>();
        image.color = color;
        return image;
    }
    static SpriteRenderer& Sprite(Vec3 place, Color color)
    {
        Content::Replace("square.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><path d="M0 0H100V100H0Z" fill="#FFFFFF"/></svg>)");
        GameObject& object = GameObject::Create("sprite");
        object.SetLocalPosition(place);
        SpriteRenderer& sprite = object.Add<SpriteRenderer>();
        sprite.SetPicture("square");
        sprite.color = color;
        return sprite;
    }
    static Color32 At(float x, float y) { return Display::TakePicture().At(static_cast<int>(50 + x), static_cast<int>(50 - y)); }
};
struct Counted : Graphic {
    int drawn = 0;
    void Draw(Painter&, const Affine&, Color) override { drawn++; }
    FIELDS(Graphic)
};
}

TEST_CASE_FIXTURE(Fixture, "Screens are drawn in the order of canvases and of the tree, faded by groups and cut by masks")
{
    Image& under = Plain(screen, { -40, -40, 80, 80 }, red);
    under.Object().Add<Mask>();
    Image& inner = Plain(under.Object(), { 0, 0, 90, 20 }, green); // reaches over the mask's right edge at 40
    CHECK(At(10, 10) == green);
    CHECK(At(39, 10) == green);
    CHECK(At(41, 10) == ground);
    CHECK(Drawing::Touched({ 50 + 39, 40 }) == &inner);
    CHECK(Drawing::Touched({ 50 + 41, 40 }) == nullptr);

    Plain(screen, { -10, -10, 20, 20 }, blue);
    CHECK(At(5, 5) == blue);
    inner.Object().Add<Canvas>().order = 1;
    CHECK(At(5, 5) == green);
    inner.Object().Get<Canvas>()->SetOn(false);
    CHECK(At(5, 5) == blue);

    GameObject& other = GameObject::Create("other", nullptr, true);
    other.Add<Canvas>();
    Plain(other, { -500, -500, 1000, 1000 }, green); // of the same order, but later in the tree
    CHECK(At(5, 5) == green);
    other.MoveToFirst();
    CHECK(At(5, 5) == blue);
    other.Destroy();

    under.Object().Add<GroupAlpha>().alpha = 0;
    CHECK(At(-30, -30) == ground);
    CHECK(Drawing::Touched({ 20, 80 }) == &under); // what can't be seen still catches
    under.catchesTouches = false;
    CHECK(Drawing::Touched({ 20, 80 }) == nullptr);
}

TEST_CASE_FIXTURE(Fixture, "What hides all behind it saves drawing that once it fills the screen, and only then")
{
    Counted& behind = Place(screen, { -10, -10, 20, 20 }).Add<Counted>();
    Image& front = Plain(screen, { -50, -50, 100, 100 }, blue);
    front.hidesAllBehind = true;
    const auto isDrawn = [&] { return behind.drawn = 0, At(0, 0), behind.drawn > 0; };
    CHECK_FALSE(isDrawn());
    front.color.a = 0.99f;
    CHECK(isDrawn());
    front.color.a = 1;
    front.Object().Rect()->SetSizeDelta({ 98, 100 });
    CHECK(isDrawn());
}

TEST_CASE_FIXTURE(Fixture, "The world is drawn by layer, order, depth and age, below all canvases")
{
    GameObject& eye = GameObject::Create("eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>().halfHeight = 5; // 10 pixels to a unit
    SpriteRenderer& first = Sprite({ 0, 0, 0 }, red);
    SpriteRenderer& second = Sprite({ 0, 0, 0 }, green);
    CHECK(At(0, 0) == green);
    CHECK(At(6, 0) == ground);
    second.Object().SetLocalPosition({ 0, 0, 1 }); // further away
    CHECK(At(0, 0) == red);
    second.sortingOrder = 1;
    CHECK(At(0, 0) == green);
    first.sortingLayer = "Ground";
    CHECK(At(0, 0) == red);
    second.sortingLayer = "Hero";
    CHECK(At(0, 0) == green);
    second.sortingLayer = {};
    CHECK(At(0, 0) == red);
    first.Object().SetActive(false);
    CHECK(At(0, 0) == green);
    Image& cover = Plain(screen, { -50, -50, 100, 100 }, blue);
    CHECK(At(0, 0) == blue);
    second.Object().SetParent(&cover.Object()); // now it is part of the screen, a hundred times smaller
    CHECK(At(10, 0) == blue);
    CHECK(Drawing::Items().size() == 2);
}

TEST_CASE_FIXTURE(Fixture, "A picture's borders keep their size, and a fill cuts what isn't there")
{
    Content::Replace("frame.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="30" height="30" data-nine="10 10 10 10"><path d="M0 0H30V30H0Z" fill="#FF0000"/><path d="M10 10H20V20H10Z" fill="#00FF00"/></svg>)");
    Image& image = Plain(screen, { -40, -20, 80, 40 }, {});
    image.SetPicture("frame");
    CHECK(At(-31, 0) == red);
    CHECK(At(-29, 0) == green);
    CHECK(At(29, 9) == green);
    CHECK(At(31, 0) == red);
    image.borderScale = 0.5f;
    CHECK(At(-34, 0) == green);

    image.picture = nullptr;
    image.color = blue;
    image.fillKind = FillKind::Radial; // clockwise from the top
    image.fillAmount = 0.25f;
    CHECK(At(20, 10) == blue);
    CHECK(At(20, -10) == ground);
    CHECK(At(-20, 10) == ground);
    image.fillKind = FillKind::Vertical;
    CHECK(At(0, -12) == blue);
    CHECK(At(0, -8) == ground);
}

TEST_CASE_FIXTURE(Fixture, "More pictures than the textures hold are drawn coarser, and all of them are there")
{
    constexpr int count = 9, side = 2000;
    Atlas atlas;
    Painter painter;
    std::vector<PictureRef> pictures;
    for (int i = 0; i < count; i++) {
        const std::string name = "large" + std::to_string(i);
        Content::Replace(
            name + ".svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="2000" height="2000"><path d="M0 0H2000V9H0Z" fill="#FFFFFF"/></svg>)");
        pictures.push_back(Assets::Load<Picture>(name));
    }
    for (const int first : { 0, count - 2 }) { // then only the last two, which get finer
        for (int frames = 0; frames == 0 || !atlas.IsWhole(); frames++) {
            REQUIRE(frames < 10);
            painter.Begin(atlas, { side, side }, false);
            for (int i = first; i < count; i++)
                painter.Draw(*pictures[i], {}, { 0, 0, side, side }, {});
        }
        painter.End();
        CHECK(painter.VertexCount() == 4 * (count - first));
        CHECK(atlas.Bytes() <= 64u << 20);
    }
    atlas.NextFrame();
    CHECK(atlas.MostSide() >= side);
}

TEST_CASE("What had to leave the textures comes back from memory, until nobody has seen it for long")
{
    Atlas atlas;
    const std::vector<std::uint32_t> texels(1000 * 1000, 0xFF00FF00);
    std::vector<Atlas::Handle> pictures;
    const auto show = [&](std::size_t i) { // as a frame of its own
        do
            atlas.NextFrame();
        while (!atlas.Find(pictures[i]));
        atlas.FinishFills();
        const Atlas::Entry& place = *atlas.Find(pictures[i]);
        return atlas.At(place.page).texels[static_cast<std::size_t>(place.y) * Atlas::pageSize + place.x];
    };
    for (std::size_t i = 0; i < 20; i++) { // more than the textures hold
        pictures.push_back(atlas.Add(1000, 1000));
        atlas.Fill(pictures[i], texels.data(), Atlas::Edge::Repeated);
        CHECK(show(i) == 0xFF00FF00);
    }
    for (std::size_t i = 0; i < 20; i++)
        CHECK(show(i) == 0xFF00FF00);
    std::vector<std::uint32_t> noise(texels.size());
    std::ranges::generate(noise, std::mt19937(1));
    Atlas::Handle latest;
    for (int i = 0; i < 50; i++) { // 200 MB that can't be packed
        atlas.NextFrame();
        atlas.Fill(latest = atlas.Add(1000, 1000), noise.data(), Atlas::Edge::Repeated);
    }
    CHECK_FALSE(atlas.Has(pictures[0]));
    CHECK(atlas.Has(latest));
}

TEST_CASE_FIXTURE(Fixture, "A missing picture shows its name when somebody wants to see what is missing")
{
    CHECK(Assets::Load<Picture>("pictures/none") == nullptr);
    Assets::SetStandIns(true);
    Plain(screen, { -50, -50, 100, 100 }, {}).SetPicture("pictures/none");
    CHECK(At(30, 30) != ground);
    CHECK(Log::Count(Log::Level::Error) == 1);
}

TEST_CASE_FIXTURE(Fixture, "An empty picture file, or one that was cut, is named and counts as missing")
{
    const std::string whole = R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path d="M0 0H9V9H0Z"/></svg>)";
    for (const std::string& text : { std::string(), whole.substr(0, 80), std::string("\x89PNG\r\n") }) {
        Content::Replace("pictures/cut.svg", text);
        CHECK(Assets::Load<Picture>("pictures/cut") == nullptr);
        CHECK(Log::Lines().front().text == "[Picture] The file is empty or cut: pictures/cut.svg");
    }
    Content::Replace("pictures/cut.svg", whole);
    CHECK(Assets::Load<Picture>("pictures/cut") != nullptr);
}

TEST_CASE("What the frame shows stays where it is while others come and go, as long as there is room for all")
{
    Atlas atlas;
    std::mt19937 random(1);
    const auto add = [&](int most) { return atlas.Add(20 + int(random() % most), 20 + int(random() % most)); };
    std::vector<Atlas::Handle> staying;
    for (int i = 0; i < 100; i++)
        staying.push_back(add(300));
    std::vector<std::pair<int, int>> places;
    int moves = 0;
    for (int frame = 0; frame < 300; frame++) {
        std::vector<Atlas::Handle> shown = staying;
        for (int i = 0; i < 20; i++)
            shown.push_back(add(900));
        int tries = 0;
        do {
            REQUIRE(tries++ < 3);
            atlas.NextFrame();
            for (const Atlas::Handle one : shown)
                atlas.Find(one);
        } while (!atlas.IsWhole());
        std::vector<std::pair<int, int>> now;
        for (const Atlas::Handle one : staying)
            now.emplace_back(atlas.Find(one)->x, atlas.Find(one)->y);
        for (std::size_t i = 0; i < places.size(); i++)
            moves += now[i] != places[i];
        places = now;
    }
    CHECK(moves < 1000); // of thirty thousand that there would be
}

TEST_CASE("In a texture no two things overlap, little of it stays empty, and what is emptied is whole again")
{
    constexpr int side = 1024;
    Sheet sheet(side, side);
    std::mt19937 random(1);
    std::vector<int> taken(side * side, -1), areas; // by whom; of each
    const auto add = [&](int width, int height) {
        const int picture = static_cast<int>(areas.size());
        const Sheet* spot = sheet.Add(picture, width, height);
        if (!spot)
            return false;
        areas.push_back(width * height);
        REQUIRE((spot->X() + width <= side && spot->Y() + height <= side));
        for (int y = spot->Y(); y < spot->Y() + height; y++)
            for (int x = spot->X(); x < spot->X() + width; x++)
                REQUIRE(std::exchange(taken[y * side + x], picture) == -1);
        return true;
    };
    for (int round = 0; round < 20; round++) {
        for (int failures = 0; failures < 20;)
            failures += !add(20 + static_cast<int>(random() % 180), 20 + static_cast<int>(random() % 180));
        CHECK(std::ranges::count(taken, -1) < side * side / 4);
        // Half of them are seen. Those that make room are the ones that were asked about.
        const auto lossOf = [&](int picture) { return Sheet::Loss{ picture % 2 ? 0u : areas[picture], static_cast<std::uint32_t>(picture) }; };
        const Sheet::Choice choice = sheet.Cheapest(300, 300, lossOf);
        REQUIRE(choice.area);
        Sheet::Loss lost;
        for (const int gone : choice.area->Empty()) {
            lost = { lost.seen + lossOf(gone).seen, std::max(lost.lastFrame, lossOf(gone).lastFrame) };
            std::ranges::replace(taken, gone, -1);
        }
        CHECK(lost == choice.loss);
        CHECK(add(300, 300));
    }
    sheet.Empty();
    CHECK(sheet.Add(0, side, side));
}
