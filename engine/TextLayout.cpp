#include "engine/TextLayout.h"
#include "engine/Context.h"
#include "engine/Kind.h"
#include <algorithm>
#include <charconv>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace {
// Finds where lines may end. It knows the words of Thai and Japanese, and which signs can't begin or end a line.
struct LineBreaker {
    UBreakIterator* breaker = nullptr;
    std::string language;
    ~LineBreaker() { ubrk_close(breaker); }
};

UChar32 LetterAt(std::string_view text, std::int32_t at, bool before)
{
    UChar32 letter = 0;
    if (before)
        U8_PREV_OR_FFFD(text.data(), 0, at, letter);
    else if (at < static_cast<std::int32_t>(text.size()))
        U8_NEXT_OR_FFFD(text.data(), at, static_cast<std::int32_t>(text.size()), letter);
    return letter;
}
bool IsHangul(UChar32 letter) { return letter >= 0xAC00 && letter <= 0xD7A3; }
bool IsKatakana(UChar32 letter) { return letter >= 0x30A1 && letter <= 0x30FC && letter != 0x30FB; } // the dot between two words
bool IsHiragana(UChar32 letter) { return letter >= 0x3041 && letter <= 0x3096; }

// Korean has blanks. Japanese writes foreign words in letters of their own, and endings in others.
bool IsInsideWord(std::string_view text, std::int32_t at)
{
    const UChar32 before = LetterAt(text, at, true), after = LetterAt(text, at, false);
    return (IsHangul(before) && IsHangul(after)) || (IsKatakana(before) && IsKatakana(after)) || (u_isalnum(before) && IsHiragana(after));
}

bool IsNumber(std::string_view word)
{
    bool hasDigit = false;
    for (const char c : word) {
        if (c < 0)
            return false;
        hasDigit |= c >= '0' && c <= '9';
    }
    return hasDigit;
}
}

void TextLayout::TakeMarkup(std::string_view text)
{
    for (std::size_t at = 0; at < text.size(); at++) {
        if (text[at] == asTyped) {
            if (++at < text.size())
                typed += text[at];
            continue;
        }
        const std::string_view rest = text.substr(at);
        const std::size_t end = text[at] == '<' ? rest.find('>') : std::string_view::npos;
        if (end != std::string_view::npos) {
            const std::string_view tag = rest.substr(1, end - 1);
            Mark mark{ typed.size(), {}, false, -1 };
            bool isKnown = tag == "/color";
            if (tag.starts_with("color="))
                isKnown = mark.hasColor = FromText(tag.substr(6), mark.color);
            else if (tag.starts_with("sprite="))
                isKnown = std::from_chars(tag.data() + 7, tag.data() + tag.size(), mark.sprite).ptr == tag.data() + tag.size() && mark.sprite >= 0;
            if (isKnown) {
                marks.push_back(mark);
                at += end;
                continue;
            }
        }
        typed += text[at];
    }
}

void TextLayout::FindBreaks(std::string_view text, const std::string& language)
{
    breaks.clear();
    if (std::all_of(text.begin(), text.end(), [](char c) { return c >= 0 && c != '-' && c != '/'; }))
        return; // only blanks separate
    LineBreaker& state = State<LineBreaker>();
    UErrorCode error = U_ZERO_ERROR;
    if (!state.breaker || state.language != language) {
        ubrk_close(state.breaker);
        // Japanese has no blanks: a line would end anywhere in a word.
        state.breaker = ubrk_open(UBRK_LINE, language == "ja" ? "ja-u-lw-phrase" : language.c_str(), nullptr, 0, &error);
        state.language = language;
    }
    UText source = UTEXT_INITIALIZER;
    utext_openUTF8(&source, text.data(), static_cast<std::int64_t>(text.size()), &error);
    ubrk_setUText(state.breaker, &source, &error);
    if (U_FAILURE(error))
        return;
    for (std::int32_t at = ubrk_next(state.breaker); at != UBRK_DONE; at = ubrk_next(state.breaker))
        if (!IsInsideWord(text, at))
            breaks.push_back(at);
    utext_close(&source);
}

void TextLayout::Read(std::string_view text, bool hasMarkup, Font& font, TextFace face, bool canWrap)
{
    font.ForgetWords();
    typed.clear();
    marks.clear();
    tokens.clear();
    if (text.find(asTyped) != std::string_view::npos || (hasMarkup && text.find('<') != std::string_view::npos)) {
        if (hasMarkup)
            TakeMarkup(text);
        else
            std::copy_if(text.begin(), text.end(), std::back_inserter(typed), [](char c) { return c != asTyped; });
        text = typed;
    }
    breaks.clear();
    if (canWrap)
        FindBreaks(text, font.Language());
    Cut(text, font, face);
}

void TextLayout::Cut(std::string_view text, Font& font, TextFace face)
{
    Token next{ nullptr, 0, 0, 0, -1, false, false, {}, false }; // what the next token is like
    auto mark = marks.begin();
    auto lineBreak = breaks.begin();
    const auto add = [&](std::string_view piece) {
        next.word = &font.Shape(face, piece);
        next.start = piece.empty() ? 0 : static_cast<std::uint32_t>(piece.data() - text.data());
        next.width = next.word->width;
        next.blank = 0;
        const auto& shaped = next.word->letters;
        for (std::size_t i = 0; i < shaped.size() && i < piece.size() && piece[piece.size() - 1 - i] == ' '; i++)
            next.blank += shaped[shaped.size() - 1 - i].advance;
        tokens.push_back(next);
        next.startsLine = next.canBreak = false;
    };
    for (std::size_t at = 0; at <= text.size();) {
        for (; mark != marks.end() && mark->at == at; ++mark)
            if (mark->sprite < 0)
                next.color = mark->color, next.hasColor = mark->hasColor;
            else {
                Token sprite = next;
                sprite.word = nullptr;
                sprite.width = spriteSize;
                sprite.blank = 0;
                sprite.sprite = mark->sprite;
                tokens.push_back(sprite);
                next.startsLine = next.canBreak = false;
            }
        if (at == text.size())
            break;
        if (text[at] == '\n') {
            if (next.startsLine) // an empty line
                add("");
            next.startsLine = true;
            at++;
            continue;
        }
        while (lineBreak != breaks.end() && *lineBreak <= at)
            next.canBreak |= *lineBreak++ == at;
        const std::size_t nextMark = mark == marks.end() ? text.size() : mark->at;
        const std::size_t nextBreak = lineBreak == breaks.end() ? text.size() : *lineBreak;
        const std::size_t end = std::min({ text.size(), nextMark, nextBreak });
        std::size_t stop = at;
        while (stop < end && text[stop] != '\n' && text[stop] != ' ')
            stop++;
        while (stop < end && text[stop] == ' ')
            stop++;
        const std::string_view piece = text.substr(at, stop - at);
        // A number changes all the time and its letters don't join: each stands for itself.
        if (IsNumber(piece))
            for (std::size_t i = 0; i < piece.size(); i++)
                add(piece.substr(i, 1));
        else
            add(piece);
        next.canBreak = piece.back() == ' ' && breaks.empty();
        at = stop;
    }
    if (next.startsLine) // the text ends with a line break
        add("");
}

float TextLayout::Width() const
{
    float widest = 0, line = 0;
    for (const Token& token : tokens) {
        line = token.startsLine ? token.width : line + token.width;
        widest = std::max(widest, line);
    }
    return widest;
}

void TextLayout::EndLine()
{
    lines.push_back(x - blank);
    x = blank = 0;
}

void TextLayout::Put(const Token& token, float maxWidth, bool breaksInside)
{
    const int line = static_cast<int>(lines.size());
    if (!token.word)
        letters.push_back({ nullptr, static_cast<std::uint32_t>(token.sprite), x, 0, line, token.color, token.hasColor, token.start, token.width });
    else {
        const auto& shaped = token.word->letters;
        float start = x;
        for (std::size_t i = 0; i < shaped.size(); i++) {
            if (breaksInside && (i == 0 || shaped[i].start != shaped[i - 1].start)) {
                std::size_t last = i; // of the group of joined letters
                while (last + 1 < shaped.size() && shaped[last + 1].start == shaped[i].start)
                    last++;
                if (start + shaped[last].x + shaped[last].advance > maxWidth && start + shaped[i].x > 0) {
                    x = start + shaped[i].x;
                    EndLine();
                    start = -shaped[i].x;
                }
            }
            const FontFace::Letter& letter = shaped[i];
            letters.push_back({ letter.face, letter.glyph, start + letter.x, letter.y, static_cast<int>(lines.size()), token.color, token.hasColor,
                token.start + letter.start, letter.advance });
        }
        x = start;
    }
    x += token.width;
    blank = token.blank == token.width ? blank + token.blank : token.blank;
}

void TextLayout::Fill(float maxWidth)
{
    constexpr float tolerance = 0.002f; // a width that was measured holds what it was measured for
    maxWidth += tolerance;
    letters.clear();
    lines.clear();
    x = blank = widestPiece = 0;
    for (std::size_t i = 0; i < tokens.size();) {
        // What belongs together up to the next place for a break.
        std::size_t end = i;
        float width = 0, trailing = 0;
        do {
            width += tokens[end].width;
            trailing = tokens[end].blank == tokens[end].width ? trailing + tokens[end].blank : tokens[end].blank;
            end++;
        } while (end < tokens.size() && !tokens[end].canBreak && !tokens[end].startsLine);
        widestPiece = std::max(widestPiece, width - trailing);
        const bool isTooLong = width - trailing > maxWidth;
        if (tokens[i].startsLine || (x > 0 && x + width - trailing > maxWidth))
            EndLine();
        for (; i < end; i++)
            Put(tokens[i], maxWidth, isTooLong);
    }
    if (!tokens.empty())
        EndLine();
}

void TextLayout::FillEvenly(float maxWidth)
{
    Fill(maxWidth);
    const std::size_t count = lines.size();
    if (count < 2 || widestPiece >= maxWidth)
        return;
    float tooNarrow = widestPiece, enough = *std::max_element(lines.begin(), lines.end());
    for (int i = 0; i < 6; i++) {
        const float width = (tooNarrow + enough) / 2;
        Fill(width);
        (lines.size() > count ? tooNarrow : enough) = width;
    }
    Fill(enough);
}
