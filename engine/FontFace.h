#pragma once
#include "engine/Atlas.h"
#include "engine/Geometry.h"
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct FT_FaceRec_;
struct hb_blob_t;
struct hb_font_t;

// One font file: which letters it has, how they join, and their pictures.
class FontFace {
public:
    // Among the fonts of the game and of the machine; null, with a line in the log, when there is none. Kept for the run.
    static FontFace* Find(const std::string& file);
    explicit FontFace(const std::string& path);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    bool Has(char32_t letter) const;

    // A letter or a group of joined ones, in parts of the font size.
    struct Letter {
        FontFace* face;
        std::uint32_t glyph;
        std::uint32_t start; // the byte of the text with which its group begins
        float x, y;          // of its origin, from the text's start on the base line
        float advance;       // to the next one
    };
    // Adds the letters of a text to a list. `language` picks between the forms that a letter has in different countries.
    void Shape(std::string_view text, std::string_view language, std::vector<Letter>& letters);

    // The letters' outlines as the path of an SVG.
    std::string SvgPath(const std::vector<Letter>& letters, Vec2 start, float size) const;

    struct Glyph {
        Atlas::Handle spot;             // none: nothing to be seen, as with a blank
        std::int16_t left = 0, top = 0; // of the picture, in pixels right of and above the origin
        bool isMade = false;
    };
    // One size of the letters, or of their edges.
    class Strike {
    public:
        static constexpr int phases = 4; // places between two pixels for which small letters are drawn apart
        // A glyph, and its picture in the atlas. What the atlas gave away is drawn again.
        const Glyph& At(std::uint32_t index, int phase)
        {
            const std::size_t place = index * phases + phase, page = place / 64;
            return page < pages.size() && pages[page] ? (*pages[page])[place % 64] : Make(place);
        }
        const Atlas::Entry* Draw(Atlas& atlas, const Glyph& glyph, std::uint32_t index, int phase)
        {
            if (!glyph.isMade || (glyph.spot.index >= 0 && !atlas.Has(glyph.spot))) [[unlikely]]
                face->Draw(atlas, *this, const_cast<Glyph&>(glyph), index, phase);
            return atlas.Find(glyph.spot);
        }

    private:
        friend class FontFace;
        Glyph& Make(std::size_t place);
        FontFace* face;
        int quarters, edge;
        std::vector<std::unique_ptr<std::array<Glyph, 64>>> pages;
    };
    // `quarters`: the font size in quarters of a pixel. `edge`: how many quarters the letters are thicker all around; 0 for
    // the letters themselves.
    Strike& At(int quarters, int edge);

private:
    void Draw(Atlas& atlas, const Strike& strike, Glyph& glyph, std::uint32_t index, int phase);

    hb_blob_t* data;
    hb_font_t* shapes;
    FT_FaceRec_* outlines = nullptr; // opened for the first picture
    std::vector<std::unique_ptr<Strike>> strikes;
};
