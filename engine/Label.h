#pragma once
#include "engine/Font.h"
#include "engine/Graphic.h"
#include "engine/Layout.h"
#include "engine/Picture.h"

// How a text fits into its rectangle. Shrink: one line, at worst 85 % as large, then several. Wrap: lines as long as the
// rectangle is wide. Either gets smaller when its lines are too many, so nothing is ever cut. Free: as written.
NAMED_ENUM(TextFit, Shrink, Wrap, Free)

// A text, on screens and in the world. Markup: "<color=#RRGGBB>", "<color=#RRGGBBAA>", "</color>" and "<sprite=2>". Names and
// lines that players wrote go through Plain() first, or stand in a label without markup.
class Label : public Graphic {
public:
    FontRef font; // none: "fonts/main"
    TextFace face = TextFace::Bold;
    Align align = Align::MiddleCenter; // around the object's place where it has no rectangle
    TextFit fit = TextFit::Shrink;
    float lineHeight = 0; // for each unit of the font size; 0: the font's own
    float outline = 0;    // units wide, drawn under all letters
    Color outlineColor{ 0.043f, 0.067f, 0.09f };
    Color lowColor{ 0, 0, 0, 0 }; // of the letters' feet; without alpha there is one colour only
    float lean = 0;               // degrees to the right
    bool hasMarkup = true;
    PictureRef sprites; // squares side by side, numbered from 0

    const std::string& Text() const { return text; }
    void SetText(std::string_view next);
    float FontSize() const { return fontSize; }
    void SetFontSize(float size);
    int LineCount(); // as it is shown
    struct Fitted {
        Box lines;
        float fontSize;
    };
    Fitted HowItFits();                              // where its lines lie, in the label's own space, and how large the letters came out
    static std::string Plain(std::string_view text); // shown as typed among markup
    // For a text that is being typed, in the label's own space: where the mark before this byte stands, as high as its line,
    // and the byte before which a touch means to put it; npos: behind the last letter.
    Box MarkAt(std::size_t byte);
    std::size_t ByteAt(Vec2 place);

    Font& UsedFont() const;
    void Refresh(); // lays the text out anew; for a change of the fields above once it was seen

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    Vec2 PreferredSize(float maxWidth = unlimited) override;
    FIELDS(Graphic, text, font, face, fontSize, align, fit, lineHeight, outline, outlineColor, lowColor, lean, hasMarkup, sprites)

private:
    struct Letter {
        FontFace* face; // null: a sprite
        std::uint32_t glyph;
        float x, y; // of its origin, in the label's own space
        Color32 color;
        bool hasColor;
        std::uint16_t line;
        std::uint32_t start; // the byte with which its group begins
        float advance;
    };
    struct Size {
        Vec2 size;
        int version = 0;
    };
    Box Area() const;
    bool IsCentred() const { return static_cast<int>(align) % 3 == 1; } // its lines are then of about the same length
    void Arrange();
    void DrawLetters(Painter& painter, const Affine& place, Color tint, float edge);
    float LineHeight(const Font& used) const { return lineHeight > 0 ? lineHeight : used.LineHeight(); }

    std::string text;
    float fontSize = 32;

    std::vector<Letter> letters;
    float drawnSize = 0; // of the font, after shrinking
    int lineCount = 0;
    Box lineArea;
    Size arranged; // for which rectangle and version of the font the letters stand
    struct Measured {
        float maxWidth = -1;
        Vec2 size;
        int version = 0;
    } measured;
};
