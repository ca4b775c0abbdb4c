#pragma once
#include "engine/Asset.h"
#include "engine/Fields.h"
#include "engine/FontFace.h"
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// The faces in which texts are set: nearly everything, texts of several lines, titles.
NAMED_ENUM(TextFace, Bold, Regular, Serif)

// A list of font files to take letters from, and other fonts to ask for what they lack. content/fonts/README.md tells how
// one is written.
class Font : public Asset {
public:
    static std::shared_ptr<Font> Read(Name path); // "fonts/main"
    Name Path() const { return path; }

    // Replaces the fonts that are asked for missing letters, and the language that decides between the forms of a letter.
    // All texts in this font are laid out anew, hidden ones too; answers how many these are.
    int SetFallbacks(std::vector<std::shared_ptr<Font>> fonts, std::string_view language = {});
    const std::string& Language() const { return language; }
    float LineHeight() const;               // for each unit of the font size
    int Version() const { return version; } // rises when texts have to be laid out anew

    struct Word {
        std::vector<FontFace::Letter> letters;
        float width = 0; // in parts of the font size
    };
    // A word, or any other piece of text that isn't broken. It stays until ForgetWords.
    const Word& Shape(TextFace face, std::string_view text);
    // To be called between texts, not within one.
    void ForgetWords();

private:
    struct Line {
        TextFace face;
        std::string file, language;
    };
    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>{}(text); }
    };
    void Collect(TextFace face, std::string_view language, std::vector<FontFace*>& faces) const;
    Word MakeWord(TextFace face, std::string_view text);

    Name path;
    std::vector<Line> lines;
    std::vector<std::shared_ptr<Font>> fallbacks;
    std::string language;
    float lineHeight = 0;
    int version = 1;
    std::vector<FontFace*> faces[3]; // in the order in which they are asked
    std::unordered_map<std::string, Word, Hash, std::equal_to<>> words[3];
    std::array<Word, 128> single[3]; // letters that stand for themselves, as in numbers
};
using FontRef = std::shared_ptr<Font>;
bool FromText(std::string_view path, FontRef& font); // a field of templates
