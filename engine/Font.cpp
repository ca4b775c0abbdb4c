#include "engine/Font.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Label.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Utf8.h"
#include <cstdio>
#include <sstream>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace {
// Kept for the run: the fonts are few, and one that was given other fallbacks must not be read afresh.
struct KeptFonts {
    std::vector<std::shared_ptr<Font>> fonts;
};

struct Piece {
    char32_t letter;
    std::size_t start;
};

std::vector<Piece> Decode(std::string_view text)
{
    std::vector<Piece> pieces;
    for (std::int32_t at = 0, size = static_cast<std::int32_t>(text.size()); at < size;) {
        const std::size_t start = at;
        UChar32 letter;
        U8_NEXT_OR_FFFD(text.data(), at, size, letter);
        pieces.push_back({ static_cast<char32_t>(letter), start });
    }
    return pieces;
}

// What only steers its neighbours needs no letter of its own.
bool IsSilent(char32_t letter) { return letter > 127 && u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT); }
bool IsMark(char32_t letter) { return letter > 127 && U_GET_GC_MASK(static_cast<UChar32>(letter)) & U_GC_M_MASK; }
}

std::shared_ptr<Font> Font::Read(Name path)
{
    const auto text = Content::ReadText(path.Text() + ".txt");
    if (!text)
        return nullptr;
    auto made = std::make_shared<Font>();
    made->path = path;
    std::istringstream stream(*text);
    for (std::string line; std::getline(stream, line);) {
        std::istringstream words(line.substr(0, line.find('#')));
        std::string kind, value, language;
        words >> kind >> value >> language;
        if (kind == "line-height")
            std::istringstream(value) >> made->lineHeight;
        else if (kind == "fallback") {
            if (auto font = Assets::Load<Font>(value))
                made->fallbacks.push_back(std::move(font));
        } else if (const auto face = EnumFromName<TextFace>(kind))
            made->lines.push_back({ *face, value, language });
        else if (!kind.empty())
            Log::Error("[Font] " + path.Text() + ": what is \"" + kind + "\"?");
    }
    State<KeptFonts>().fonts.push_back(made);
    return made;
}

bool FromText(std::string_view path, FontRef& font)
{
    font = Assets::Load<Font>(path);
    return true; // a missing one has its line in the log
}

int Font::SetFallbacks(std::vector<std::shared_ptr<Font>> fonts, std::string_view next)
{
    fallbacks = std::move(fonts);
    language = next;
    version++;
    for (auto& face : faces)
        face.clear();
    for (auto& face : words)
        face.clear();
    for (auto& face : single)
        face.fill({});
    int count = 0;
    for (Label* label : State<Scene>().FindAll<Label>(GameObject::Hidden::Include))
        if (&label->UsedFont() == this) {
            label->Refresh();
            count++;
        }
    return count;
}

float Font::LineHeight() const { return lineHeight > 0 || fallbacks.empty() ? lineHeight : fallbacks.front()->LineHeight(); }

void Font::ForgetWords()
{
    constexpr std::size_t most = 10'000; // numbers that change come and never return
    for (auto& face : words)
        if (face.size() > most)
            face.clear();
}

void Font::Collect(TextFace face, std::string_view of, std::vector<FontFace*>& found) const
{
    for (const Line& line : lines)
        if (line.face == face && (line.language.empty() || line.language == of))
            if (FontFace* file = FontFace::Find(line.file); file && std::find(found.begin(), found.end(), file) == found.end())
                found.push_back(file);
    for (const auto& font : fallbacks)
        font->Collect(face, of, found);
}

const Font::Word& Font::Shape(TextFace face, std::string_view text)
{
    if (text.size() == 1 && text[0] >= 0) {
        Word& letter = single[static_cast<int>(face)][text[0]];
        if (letter.letters.empty())
            letter = MakeWord(face, text);
        return letter;
    }
    auto& known = words[static_cast<int>(face)];
    if (const auto found = known.find(text); found != known.end())
        return found->second;
    return known.emplace(text, MakeWord(face, text)).first->second;
}

Font::Word Font::MakeWord(TextFace face, std::string_view text)
{
    auto& asked = faces[static_cast<int>(face)];
    if (asked.empty())
        Collect(face, language, asked);
    Word word;
    if (asked.empty())
        return word;

    // One face for the whole word, so that its letters fit together, or else for each letter the first that has it. A face that is only
    // asked for a picture beside the letters doesn't take them, too: it has plain ones.
    const auto pieces = Decode(text);
    const auto has = [](const FontFace* font, char32_t letter) { return IsSilent(letter) || font->Has(letter); };
    const auto firstWith = [&](char32_t letter) { return std::find_if(asked.begin(), asked.end(), [&](const FontFace* font) { return has(font, letter); }); };
    const auto isLetter = [](const Piece& piece) { return Utf8::IsWordLetter(piece.letter); };
    const bool hasLetters = std::any_of(pieces.begin(), pieces.end(), isLetter);
    const auto whole = std::find_if(asked.begin(), asked.end(), [&](FontFace* const& font) {
        return std::all_of(pieces.begin(), pieces.end(), [&](const Piece& piece) { return has(font, piece.letter); })
            && (!hasLetters
                || std::any_of(pieces.begin(), pieces.end(), [&](const Piece& piece) { return isLetter(piece) && &*firstWith(piece.letter) == &font; }));
    });
    if (whole != asked.end())
        (*whole)->Shape(text, language, word.letters);
    else {
        FontFace* current = nullptr;
        std::size_t start = 0;
        const auto take = [&](std::size_t end) {
            const std::size_t first = word.letters.size();
            if (current)
                current->Shape(text.substr(start, end - start), language, word.letters);
            for (std::size_t i = first; i < word.letters.size(); i++)
                word.letters[i].start += static_cast<std::uint32_t>(start);
            start = end;
        };
        for (const Piece& piece : pieces) {
            const auto first = firstWith(piece.letter);
            if (first == asked.end()) {
                char code[16];
                std::snprintf(code, sizeof code, "U+%04X", static_cast<unsigned>(piece.letter));
                Log::ErrorOnce("[Font] No font has the letter " + std::string(code));
            }
            FontFace* wanted = first == asked.end() ? asked.front() : *first; // which shows a box
            if (current && (IsMark(piece.letter) || IsSilent(piece.letter)) && has(current, piece.letter))
                wanted = current;
            if (wanted != current) {
                take(piece.start);
                current = wanted;
            }
        }
        take(text.size());
    }
    if (!word.letters.empty())
        word.width = word.letters.back().x + word.letters.back().advance;
    return word;
}
