/*
 * Breaks a text into lines that fit the label's rectangle, keeps the placed letters and draws
 * them. Setters only mark the cached results as stale; Arrange() lays out anew when Draw(),
 * LineCount(), MarkAt() or another question next needs the letters. PreferredSize() keeps a cache
 * of its own, since layouts ask it before the rectangle has its final size. Both fill one
 * TextLayout that all labels share, so whatever is needed later has to be copied out of it at
 * once. Heights grow upwards, while lines are counted from the top.
 */
#include "engine/Label.h"
#include "engine/Context.h"
#include "engine/Painter.h"
#include "engine/TextLayout.h"
#include <numbers>

COMPONENT(Label)

namespace {
constexpr float leastShrink = 0.85f; // of a text that is to stay on one line
constexpr float leastWhole = 0.65f;  // of one with a word that is to stay whole
constexpr float leastSize = 0.5f;    // of one that has too many lines
constexpr float baseLine = 0.42f;    // parts of the font size below the middle of a line

struct TextState {
    FontRef mainFont = Assets::Load<Font>("fonts/main");
    TextLayout layout;
};
}

Font& Label::UsedFont() const
{
    static Font none;
    TextState& state = State<TextState>();
    return font ? *font : state.mainFont ? *state.mainFont : none;
}

void Label::SetText(std::string_view next)
{
    if (text == next)
        return;
    text = next;
    Refresh();
}

void Label::SetFontSize(float size)
{
    if (fontSize == size)
        return;
    fontSize = size;
    Refresh();
}

void Label::Refresh()
{
    // Version 0 stands for no layout at all, so both caches miss next time; this needs fonts in
    // use to report another version.
    arranged.version = measured.version = 0;
    if (Object().Rect() && IsActive())
        Layout::Changed(Object());
}

std::string Label::Plain(std::string_view text)
{
    std::string plain;
    for (const char c : text) {
        // A mark already in the text is dropped, so the only ones in the result are those set here
        // before each '<'.
        if (c == '<')
            plain += TextLayout::asTyped;
        if (c != TextLayout::asTyped)
            plain += c;
    }
    return plain;
}

Label::Fitted Label::HowItFits()
{
    Arrange();
    return { lineArea, drawnSize };
}

int Label::LineCount()
{
    Arrange();
    return lineCount;
}

Box Label::Area() const
{
    const RectTransform* rect = Object().Rect();
    return rect ? rect->Local() : Box{};
}

Vec2 Label::PreferredSize(float maxWidth)
{
    Font& used = UsedFont();
    if (fit == TextFit::Free)
        maxWidth = unlimited;
    if (measured.version == used.Version() && measured.maxWidth == maxWidth)
        return measured.size;
    TextLayout& layout = State<TextState>().layout;
    // The layout counts in font sizes: 320 units at size 32 go in as 10, and what comes out is
    // multiplied by the size again.
    layout.Read(text, hasMarkup, used, face, maxWidth < unlimited);
    IsCentred() ? layout.FillEvenly(maxWidth / fontSize) : layout.Fill(maxWidth / fontSize);
    const float widest = layout.lines.empty() ? 0 : *std::max_element(layout.lines.begin(), layout.lines.end());
    measured = { maxWidth, Vec2{ widest, layout.lines.size() * LineHeight(used) } * fontSize, used.Version() };
    return measured.size;
}

void Label::Arrange()
{
    Font& used = UsedFont();
    const Box area = Area();
    if (arranged.version == used.Version() && arranged.size == area.Size())
        return;
    arranged = { area.Size(), used.Version() };
    const bool isFree = fit == TextFit::Free || area.width <= 0;
    const float spacing = LineHeight(used);
    TextLayout& layout = State<TextState>().layout;
    layout.Read(text, hasMarkup, used, face, !isFree);

    drawnSize = fontSize;
    // A text 400 wide in 360 gets 0.9 of its size and stays on one line; one 500 wide would need
    // 0.72, stops at 0.85 and is broken by Fill().
    if (fit == TextFit::Shrink && !isFree)
        drawnSize *= std::clamp(area.width / std::max(layout.Width() * fontSize, 0.001f), leastShrink, 1.0f);
    layout.Fill(isFree ? unlimited : area.width / drawnSize);
    // At size 32 the limit is 20.8: a longest word of 12 font sizes in 300 units brings the size
    // down to 25, while one of 16 would need 18.75 and leaves it alone.
    const float whole = area.width / std::max(layout.WidestWord(), 0.001f);
    if (!isFree && whole < drawnSize && whole >= fontSize * leastWhole) {
        drawnSize = whole;
        layout.Fill(area.width / drawnSize);
    }
    // Smaller letters can also need fewer lines, so each step of 4 % fills them again. From full
    // size it ends after 17 steps at most, just under half; a single line is left as it is.
    while (!isFree && layout.lines.size() > 1 && layout.lines.size() * spacing * drawnSize > area.height + 1 && drawnSize > fontSize * leastSize) {
        drawnSize *= 0.96f;
        layout.Fill(area.width / drawnSize);
    }
    if (!isFree && IsCentred() && layout.lines.size() > 1)
        layout.FillEvenly(area.width / drawnSize);

    const int row = static_cast<int>(align) / 3, column = static_cast<int>(align) % 3;
    lineCount = static_cast<int>(layout.lines.size());
    const float height = lineCount * spacing * drawnSize;
    // Row 0, 1 or 2 leaves none, half or all of the free height above: 40 in 100, in the middle,
    // begins 30 below the upper side.
    const float top = area.y + area.height - (area.height - height) * row / 2;
    const float widest = layout.lines.empty() ? 0 : *std::max_element(layout.lines.begin(), layout.lines.end()) * drawnSize;
    lineArea = { area.x + (area.width - widest) * column / 2, top - height, widest, height };
    letters.clear();
    for (const TextLayout::Letter& letter : layout.letters) {
        const float start = area.x + (area.width - layout.lines[letter.line] * drawnSize) * column / 2;
        const float base = top - ((letter.line + 0.5f) * spacing + baseLine) * drawnSize;
        letters.push_back({ letter.face, letter.glyph, start + letter.x * drawnSize, base + letter.y * drawnSize, letter.color, letter.hasColor,
            static_cast<std::uint16_t>(letter.line), letter.start, letter.advance * drawnSize });
    }
}

Box Label::MarkAt(std::size_t byte)
{
    Arrange();
    const float height = LineHeight(UsedFont()) * drawnSize;
    const auto at = [&](float x, int line) { return Box{ x, lineArea.y + lineArea.height - (line + 1) * height, 0, height }; };
    if (letters.empty()) // before the first one
        return { lineArea.x, Area().Middle().y - height / 2, 0, height };
    // A byte inside a group counts as the beginning of the next one, since only the first byte of
    // each group is known.
    for (const Letter& letter : letters)
        if (letter.start >= byte)
            return at(letter.x, letter.line);
    float end = letters.back().x;
    for (const Letter& letter : letters)
        if (letter.start == letters.back().start)
            end = std::max(end, letter.x + letter.advance);
    return at(end, letters.back().line);
}

std::size_t Label::ByteAt(Vec2 place)
{
    Arrange();
    const float below = lineArea.y + lineArea.height - place.y;
    const int line = std::clamp(static_cast<int>(below / (LineHeight(UsedFont()) * drawnSize)), 0, std::max(lineCount - 1, 0));
    const Letter* last = nullptr;
    for (const Letter& letter : letters) {
        const bool isNew = !last || letter.start != last->start; // accents lie over the letter before them
        // A letter at 100 with advance 20 takes touches up to 110. Behind a line's last letter the
        // first of the next line answers, so the mark goes before that.
        if (isNew && (letter.line > line || (letter.line == line && letter.x + letter.advance / 2 >= place.x)))
            return letter.start;
        last = &letter;
    }
    return std::string::npos;
}

void Label::Draw(Painter& painter, const Affine& place, Color tint)
{
    Arrange();
    if (letters.empty())
        return;
    Affine leaning = place;
    if (lean != 0)
        leaning = place * Affine{ 1, 0, std::tan(lean * std::numbers::pi_v<float> / 180), 1, 0, 0 };
    // Outlines go first for the whole text, or they would cover parts of the letters beside them.
    // Their alpha follows the tint so that both fade together.
    if (outline > 0)
        DrawLetters(painter, leaning, outlineColor.WithAlpha(outlineColor.a * tint.a), outline);
    DrawLetters(painter, leaning, tint, 0);
}

void Label::DrawLetters(Painter& painter, const Affine& place, Color tint, float edge)
{
    const float sharpness = painter.Sharpness(place); // pixels for each unit
    // Sizes are asked for in quarter pixels: 10.3 pixels become 41. Letters get at least one pixel
    // and an outline half of one, so that a thin edge does not round to nothing.
    const int quarters = std::max(4, static_cast<int>(std::lround(drawnSize * sharpness * 4)));
    const int edgeQuarters = edge > 0 ? std::max(2, static_cast<int>(std::lround(edge * sharpness * 4))) : 0;
    const bool isOnPixels = painter.IsOnPixels(place), hasPhases = isOnPixels && quarters < 32 * 4;
    // On pixels, places are counted in pixels with y negated, and drawnIn turns it back; elsewhere
    // `place` does the transforming and a picture's pixel is 1 / sharpness units wide.
    const float unit = isOnPixels ? 1 : 1 / sharpness; // of the pictures' pixels, in the space they are drawn in
    const Affine drawnIn = isOnPixels ? Affine{ 1, 0, 0, -1, 0, 0 } : place;
    const bool isTwoTone = lowColor.a > 0 && edge == 0;
    const Color32 plain = painter.Ink(tint);

    FontFace* face = nullptr;
    FontFace::Strike* strike = nullptr;
    for (const Letter& letter : letters) {
        if (!letter.face) {
            if (edge == 0 && sprites) {
                const float cell = sprites->Size().y / sprites->Size().x, size = TextLayout::spriteSize * drawnSize;
                painter.DrawPart(
                    *sprites, { letter.glyph * cell, 0, cell, 1 }, place, { letter.x, letter.y - size * 0.15f, size, size }, Color().WithAlpha(tint.a));
            }
            continue;
        }
        if (letter.face != face) {
            face = letter.face;
            strike = &face->At(quarters, edgeQuarters);
        }
        Vec2 origin{ letter.x, letter.y };
        int phase = 0;
        if (isOnPixels) {
            const Vec2 pixel = place.Point(origin);
            // Rounds to the nearest phase: with 4 of them 10.3 would become 10.25, which is pixel
            // 10 and phase 1.
            float x = hasPhases ? std::floor(pixel.x * FontFace::Strike::phases + 0.5f) / FontFace::Strike::phases : static_cast<float>(std::lrint(pixel.x));
            phase = static_cast<int>((x - std::floor(x)) * FontFace::Strike::phases);
            origin = { std::floor(x), -static_cast<float>(std::lrint(pixel.y)) };
        }
        const FontFace::Glyph& glyph = strike->At(letter.glyph, phase);
        const Atlas::Entry* spot = strike->Draw(painter.Textures(), glyph, letter.glyph, phase);
        if (!spot)
            continue;
        const Box area{ origin.x + glyph.left * unit, origin.y + (glyph.top - spot->height) * unit, spot->width * unit, spot->height * unit };
        Color32 upper = plain, lower = plain;
        if (letter.hasColor && edge == 0) {
            const Color own = letter.color;
            upper = lower = painter.Ink(own.WithAlpha(own.a * tint.a));
        } else if (isTwoTone) {
            // The colour changes between the letters' shoulders and their feet.
            const Color low = lowColor.WithAlpha(lowColor.a * tint.a);
            const auto at = [&](float y) {
                // Height above the base line in parts of the font size: from 0.6 upwards the tint
                // is pure, from 0.11 downwards the low colour, and 0.355 gives half of each.
                const float height = (y - origin.y) / (unit * quarters / 4);
                return painter.Ink(Lerp(tint, low, std::clamp((0.6f - height) / 0.49f, 0.0f, 1.0f)));
            };
            upper = at(area.y + area.height);
            lower = at(area.y);
        }
        painter.DrawSpot(*spot, drawnIn, area, upper, lower);
    }
}
