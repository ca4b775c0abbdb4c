#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Display.h"
#include "engine/Label.h"
#include "engine/Log.h"
#include "engine/TextLayout.h"
#include <doctest/doctest.h>

namespace {
struct Fixture {
    Context context;
    GameObject& screen = GameObject::Create("screen", nullptr, true);
    Fixture()
    {
        Log::SetEcho(false);
        Screen::SetSize({ 400, 100 });
        screen.Add<Canvas>().referenceSize = { 400, 100 };
        screen.Get<Canvas>()->Fit();
    }
    Label& Make(std::string_view text, Vec2 size = { 400, 100 })
    {
        GameObject& made = GameObject::Create("label", &screen, true);
        made.Rect()->SetSizeDelta(size);
        Label& label = made.Add<Label>();
        label.SetText(text);
        return label;
    }
};
}

TEST_CASE_FIXTURE(Fixture, "Lines end where readers of each script expect it")
{
    struct {
        std::string language, text;
        float width;
        std::vector<const char*> lines;
    } cases[] = {
        { "en", "Send off 300 bamboo imps", 6.9f, { "Send off 300", "bamboo imps" } },
        { "vi", "Kiếm khách lang thang trở về", 9, { "Kiếm khách lang", "thang trở về" } },
        { "ko", "방랑 검객이 대나무숲으로 돌아왔다", 6, { "방랑 검객이", "대나무숲으로", "돌아왔다" } }, // words stay whole
        { "zh-Hans", "浪人剑客回来了。「竹林」", 7.1f, { "浪人剑客回来", "了。「竹林」" } },             // no line begins with a full stop
        { "ja", "風の剣士が竹林に帰った", 5, { "風の剣士が", "竹林に", "帰った" } },
        { "ja", "毎日試合を達成しましょう。", 8.2f, { "毎日試合を", "達成しましょう。" } },
        { "th", "นักดาบพเนจรกลับมาแล้ว", 6, { "นักดาบพเนจร", "กลับมาแล้ว" } },           // between words that no blank separates
        { "en", "Donaudampfschifffahrt", 6, { "Donaudam", "pfschifffahr", "t" } }, // longer than a line: nothing is cut
        { "en", "one\n\ntwo  \n", 20, { "one", "", "two", "" } },
    };
    TextLayout layout;
    for (const auto& [language, text, width, lines] : cases) {
        CAPTURE(text);
        const auto font = Assets::Load<Font>("fonts/main");
        font->SetFallbacks({ Assets::Load<Font>("fonts/latin") }, language);
        layout.Read(text, true, *font, TextFace::Bold, true);
        layout.Fill(width);
        REQUIRE(layout.lines.size() == lines.size());
        for (std::size_t i = 0; i < lines.size(); i++)
            CHECK(layout.lines[i] == doctest::Approx(font->Shape(TextFace::Bold, lines[i]).width).epsilon(0.02));
    }
    CHECK(Log::Count(Log::Level::Error) == 0); // every letter was there
}

TEST_CASE_FIXTURE(Fixture, "Markup colours what follows, unknown tags show as typed, and what players wrote has none")
{
    struct {
        std::string text;
        bool hasMarkup;
        const char* shown;
        int coloured;
    } cases[] = {
        { "a<color=#FF0000>bc</color>d", true, "abcd", 2 },
        { "<color=#FF0000>bc", false, "<color=#FF0000>bc", 0 },
        { "<color=red>a<b></color>", true, "<color=red>a<b>", 0 },
        { "<color=#FF0000>" + Label::Plain("<color=#00FF00>x") + "</color>y<", true, "<color=#00FF00>xy<", 17 - 1 },
        { Label::Plain("\x01<color=#00FF00>x"), true, "<color=#00FF00>x", 0 },
    };
    const auto font = Assets::Load<Font>("fonts/main");
    TextLayout layout, plain;
    for (const auto& [text, hasMarkup, shown, coloured] : cases) {
        CAPTURE(text);
        layout.Read(text, hasMarkup, *font, TextFace::Bold, false);
        layout.Fill(1000);
        plain.Read(shown, false, *font, TextFace::Bold, false);
        CHECK(layout.Width() == doctest::Approx(plain.Width()).epsilon(0.02));
        CHECK(std::count_if(layout.letters.begin(), layout.letters.end(), [](const auto& letter) { return letter.hasColor; }) == coloured);
    }
}

TEST_CASE_FIXTURE(Fixture, "A text that is too long first gets smaller, then wraps, and never leaves its rectangle")
{
    Label& label = Make("Whispering Bamboo", { 400, 90 });
    const float width = label.PreferredSize().x;
    const auto linesAt = [&](float share) {
        label.Object().Rect()->SetSizeDelta({ width * share, 90 });
        return label.LineCount();
    };
    CHECK(linesAt(1) == 1);
    CHECK(linesAt(0.87f) == 1);
    CHECK(linesAt(0.8f) == 2);
    label.fit = TextFit::Wrap;
    label.Refresh();
    CHECK(linesAt(1) == 1);
    CHECK(linesAt(0.99f) == 2);
    CHECK(label.PreferredSize(width * 0.8f).y == doctest::Approx(2 * 1.22 * 32));

    label.SetText("Whispering Bamboo and a few words more than this place can hold at its full size");
    const Display::Shot shot = Display::TakePicture();
    const Vec2 half = label.Object().Rect()->Size() / 2;
    for (int y = 0; y < shot.height; y++)
        for (int x = 0; x < shot.width; x++)
            if (std::abs(x - 200) > half.x + 2 || std::abs(y - 50) > half.y + 2)
                REQUIRE(shot.At(x, y) == shot.At(0, 0));

    label.SetText("Whispering"); // a word is cut only where it could no longer be read
    const float word = label.PreferredSize().x;
    CHECK(linesAt(word * 0.7f / width) == 1);
    CHECK(linesAt(word * 0.5f / width) == 2);
}

TEST_CASE("A centred text leaves no single word for its last line")
{
    Context context;
    TextLayout layout;
    const char* text = "Somebody has to put them back to bed, and you happened to be passing by";
    layout.Read(text, false, *Assets::Load<Font>("fonts/main"), TextFace::Bold, true);
    const float whole = layout.Width();
    for (const float share : { 0.99f, 0.9f, 0.7f, 0.45f, 0.3f }) {
        layout.Fill(whole * share);
        const std::size_t count = layout.lines.size();
        layout.FillEvenly(whole * share);
        CHECK(layout.lines.size() == count);
        CHECK(layout.lines.back() > 0.6f * *std::max_element(layout.lines.begin(), layout.lines.end()));
    }
}

TEST_CASE("Lines break between the words of Korean and the foreign ones of Japanese, not inside them")
{
    Context context;
    const auto font = Assets::Load<Font>("fonts/main");
    TextLayout layout;
    const std::pair<std::string, std::string> texts[] = { { "스킬전문가", " 모집" }, { "スキルダメージ", " +4%" }, { "スキルダメージ", "増加" } };
    for (const auto& [word, rest] : texts) {
        CAPTURE(word);
        layout.Read(word, false, *font, TextFace::Bold, true);
        const float width = layout.Width();
        layout.Read(word + rest, false, *font, TextFace::Bold, true);
        layout.FillEvenly(width * 1.05f);
        CHECK(layout.lines.size() == 2);
        CHECK(layout.lines.front() == doctest::Approx(width));
    }
}

TEST_CASE_FIXTURE(Fixture, "A new list of fonts lays out all texts anew, hidden ones too")
{
    Label& label = Make("Kiếm khách");
    label.Object().SetActive(false);
    const Vec2 before = label.PreferredSize();
    const auto font = Assets::Load<Font>("fonts/main");
    CHECK(font->SetFallbacks({ Assets::Load<Font>("fonts/thai") }, "th") == 1);
    CHECK(label.PreferredSize().y == doctest::Approx(1.45 * 32));
    font->SetFallbacks({ Assets::Load<Font>("fonts/latin") }, "vi");
    CHECK(label.PreferredSize().x > before.x + 1); // another face
}

TEST_CASE_FIXTURE(Fixture, "A picture joined to a word leaves the word's letters as they are")
{
    const auto font = Assets::Load<Font>("fonts/main");
    font->SetFallbacks({ Assets::Load<Font>("fonts/signs") });
    const auto width = [&](std::string_view text) { return font->Shape(TextFace::Bold, text).width; };
    CHECK(width("\U0001F600good") == doctest::Approx(width("\U0001F600") + width("good")));
}

TEST_CASE_FIXTURE(Fixture, "A missing letter is a box and one line in the log")
{
    Label& label = Make("\xEE\x80\x80\xEE\x80\x80"); // two that no font has
    CHECK(label.PreferredSize().x > 32);
    CHECK(Log::Count(Log::Level::Error) == 1);
}
