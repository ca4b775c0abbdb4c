#pragma once
#include "engine/Font.h"
#include "engine/Geometry.h"
#include <string>
#include <string_view>
#include <vector>

// Breaks a text into lines. All lengths are parts of the font size. One of these is used again for text after text, so that
// a text that changes allocates nothing.
class TextLayout {
public:
    // `hasMarkup`: "<color=#RRGGBB>", "</color>" and "<sprite=2>" are obeyed; any other tag shows as typed.
    void Read(std::string_view text, bool hasMarkup, Font& font, TextFace face, bool canWrap);
    float Width() const; // of the longest line as written
    void Fill(float maxWidth);
    float WidestWord() const { return widestPiece; } // of what Fill found; a wider one than a line is cut
    void FillEvenly(float maxWidth);                 // no more lines than that needs, but of about the same length

    struct Letter {
        FontFace* face; // null: a picture of the sheet, whose number is `glyph`
        std::uint32_t glyph;
        float x, y; // from the line's start on its base line
        int line;
        Color32 color;
        bool hasColor;       // of its own
        std::uint32_t start; // the byte of the text without its markup with which its group begins
        float advance;       // to the next one
    };
    std::vector<Letter> letters;
    std::vector<float> lines; // their widths
    static constexpr float spriteSize = 1.1f;

    // What stands before a letter of a text that is shown as typed, also where markup is on.
    static constexpr char asTyped = '\x01';

private:
    struct Mark {
        std::size_t at;
        Color32 color;
        bool hasColor;
        int sprite; // sprite -1: a change of colour
    };
    struct Token {
        const Font::Word* word; // with the blanks that follow it; null: a sprite
        std::uint32_t start;    // its first byte
        float width, blank;     // all of it, and these blanks
        int sprite;
        bool startsLine, canBreak; // before it
        Color32 color;
        bool hasColor;
    };
    void TakeMarkup(std::string_view text);
    void FindBreaks(std::string_view text, const std::string& language);
    void Cut(std::string_view text, Font& font, TextFace face); // into tokens, at the marks, the breaks and behind blanks
    void Put(const Token& token, float maxWidth, bool breaksInside);
    void EndLine();

    std::string typed; // without the markup
    std::vector<Mark> marks;
    std::vector<std::size_t> breaks; // where a line may end
    std::vector<Token> tokens;
    float x = 0, blank = 0; // the blank at the line's end doesn't count
    float widestPiece = 0;  // that no line can break
};
