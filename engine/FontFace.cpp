#include "engine/FontFace.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include <cstdlib>
#include <filesystem>
#include <ft2build.h>
#include <hb.h>
#include <map>
#include <sys/mman.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace {
struct FontFiles {
    std::map<std::string, std::unique_ptr<FontFace>> faces;
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;

    FontFiles()
    {
        FT_Init_FreeType(&library);
        FT_Stroker_New(library, &stroker);
    }
    ~FontFiles()
    {
        faces.clear();
        FT_Stroker_Done(stroker);
        FT_Done_FreeType(library);
    }
};

// Font files by name, from the game's own folder and those where the machine keeps its fonts.
const std::map<std::string, std::string>& Installed()
{
    static const auto found = [] {
        std::map<std::string, std::string> files;
        std::vector<std::filesystem::path> folders{ Content::Path("fonts") };
        const char* home = std::getenv("XDG_DATA_HOME");
        const char* shared = std::getenv("XDG_DATA_DIRS");
        std::string list = (home ? home : std::string(std::getenv("HOME") ? std::getenv("HOME") : "") + "/.local/share") + std::string(":")
                         + (shared && *shared ? shared : "/usr/local/share:/usr/share");
        for (std::size_t colon; !list.empty(); list.erase(0, colon == std::string::npos ? colon : colon + 1))
            folders.push_back(std::filesystem::path(list.substr(0, colon = list.find(':'))) / "fonts");
        for (const auto& folder : folders) {
            std::error_code error;
            for (auto at = std::filesystem::recursive_directory_iterator(folder, std::filesystem::directory_options::skip_permission_denied, error);
                !error && at != std::filesystem::recursive_directory_iterator(); at.increment(error))
                files.emplace(at->path().filename().string(), at->path().string());
        }
        return files;
    }();
    return found;
}
}

FontFace* FontFace::Find(const std::string& file)
{
    auto& faces = State<FontFiles>().faces;
    if (const auto known = faces.find(file); known != faces.end())
        return known->second.get();
    const auto installed = Installed().find(file);
    if (installed == Installed().end()) {
        Log::Error("[Font] Not installed: " + file);
        return (faces[file] = nullptr).get();
    }
    return (faces[file] = std::make_unique<FontFace>(installed->second)).get();
}

FontFace::FontFace(const std::string& path) : data(hb_blob_create_from_file(path.c_str()))
{
    hb_face_t* face = hb_face_create(data, 0);
    shapes = hb_font_create(face);
    hb_face_destroy(face);
}

FontFace::~FontFace()
{
    if (outlines)
        FT_Done_Face(outlines);
    hb_font_destroy(shapes);
    hb_blob_destroy(data);
}

bool FontFace::Has(char32_t letter) const
{
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(shapes, letter, &glyph);
}

void FontFace::Shape(std::string_view text, std::string_view language, std::vector<Letter>& letters)
{
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), 0, static_cast<int>(text.size()));
    hb_buffer_guess_segment_properties(buffer);
    if (!language.empty())
        hb_buffer_set_language(buffer, hb_language_from_string(language.data(), static_cast<int>(language.size())));
    hb_shape(shapes, buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    const float scale = 1.0f / hb_face_get_upem(hb_font_get_face(shapes));
    float x = letters.empty() ? 0 : letters.back().x + letters.back().advance;
    for (unsigned i = 0; i < count; i++) {
        const float moved = places[i].x_offset * scale, advance = places[i].x_advance * scale;
        letters.push_back({ this, infos[i].codepoint, infos[i].cluster, x + moved, places[i].y_offset * scale, advance - moved });
        x += advance;
    }
    hb_buffer_destroy(buffer);
}

std::string FontFace::SvgPath(const std::vector<Letter>& letters, Vec2 start, float size) const
{
    struct Pen {
        std::string path;
        Vec2 origin;
        float scale;
        void Add(char command, std::initializer_list<Vec2> points)
        {
            path += command;
            for (const Vec2 point : points)
                path += std::to_string(origin.x + point.x * scale) + ' ' + std::to_string(origin.y - point.y * scale) + ' ';
        }
    } pen{ {}, {}, size / hb_face_get_upem(hb_font_get_face(shapes)) };
    hb_draw_funcs_t* commands = hb_draw_funcs_create();
    hb_draw_funcs_set_move_to_func(
        commands, [](auto*, void* to, auto*, float x, float y, void*) { static_cast<Pen*>(to)->Add('M', { { x, y } }); }, nullptr, nullptr);
    hb_draw_funcs_set_line_to_func(
        commands, [](auto*, void* to, auto*, float x, float y, void*) { static_cast<Pen*>(to)->Add('L', { { x, y } }); }, nullptr, nullptr);
    hb_draw_funcs_set_quadratic_to_func(
        commands, [](auto*, void* to, auto*, float a, float b, float x, float y, void*) { static_cast<Pen*>(to)->Add('Q', { { a, b }, { x, y } }); }, nullptr,
        nullptr);
    hb_draw_funcs_set_cubic_to_func(
        commands,
        [](auto*, void* to, auto*, float a, float b, float c, float d, float x, float y, void*) {
            static_cast<Pen*>(to)->Add('C', { { a, b }, { c, d }, { x, y } });
        },
        nullptr, nullptr);
    hb_draw_funcs_set_close_path_func(commands, [](auto*, void* to, auto*, void*) { static_cast<Pen*>(to)->path += 'Z'; }, nullptr, nullptr);
    for (const Letter& letter : letters) {
        pen.origin = { start.x + letter.x * size, start.y - letter.y * size };
        hb_font_get_glyph_shape(shapes, letter.glyph, commands, &pen);
    }
    hb_draw_funcs_destroy(commands);
    return pen.path;
}

FontFace::Strike& FontFace::At(int quarters, int edge)
{
    for (const auto& strike : strikes)
        if (strike->quarters == quarters && strike->edge == edge)
            return *strike;
    Strike& made = *strikes.emplace_back(std::make_unique<Strike>());
    made.face = this;
    made.quarters = quarters;
    made.edge = edge;
    return made;
}

FontFace::Glyph& FontFace::Strike::Make(std::size_t place)
{
    if (place / 64 >= pages.size())
        pages.resize(place / 64 + 1);
    pages[place / 64] = std::make_unique<std::array<Glyph, 64>>();
    return (*pages[place / 64])[place % 64];
}

void FontFace::Draw(Atlas& atlas, const Strike& strike, Glyph& glyph, std::uint32_t index, int phase)
{
    FontFiles& files = State<FontFiles>();
    glyph = { {}, 0, 0, true };
    if (!outlines) {
        unsigned size = 0;
        const char* bytes = hb_blob_get_data(data, &size);
        if (FT_New_Memory_Face(files.library, reinterpret_cast<const FT_Byte*>(bytes), size, 0, &outlines))
            return;
        if (reinterpret_cast<std::uintptr_t>(bytes) % 4096 == 0) // it is the mapped file: opening has read through all of it, and letters need little
            madvise(const_cast<char*>(bytes), size, MADV_DONTNEED);
    }
    FT_Set_Char_Size(outlines, 0, strike.quarters * 16, 72, 72);
    FT_Glyph drawn = nullptr;
    if (FT_Load_Glyph(outlines, index, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) || FT_Get_Glyph(outlines->glyph, &drawn))
        return;
    if (strike.edge) {
        FT_Stroker_Set(files.stroker, strike.edge * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&drawn, files.stroker, false, true);
    }
    FT_Vector shift{ phase * 64 / Strike::phases, 0 };
    if (!FT_Glyph_To_Bitmap(&drawn, FT_RENDER_MODE_NORMAL, &shift, true)) {
        const auto* picture = reinterpret_cast<FT_BitmapGlyph>(drawn);
        const FT_Bitmap& bitmap = picture->bitmap;
        if (bitmap.width && bitmap.rows) {
            glyph.left = static_cast<std::int16_t>(picture->left);
            glyph.top = static_cast<std::int16_t>(picture->top);
            glyph.spot = atlas.Add(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
            std::vector<std::uint32_t> texels(bitmap.width * bitmap.rows);
            for (unsigned row = 0; row < bitmap.rows; row++)
                for (unsigned x = 0; x < bitmap.width; x++)
                    texels[row * bitmap.width + x] = bitmap.buffer[static_cast<int>(row) * bitmap.pitch + static_cast<int>(x)] * 0x01010101u;
            atlas.Fill(glyph.spot, texels.data(), Atlas::Edge::Clear);
        }
    }
    FT_Done_Glyph(drawn);
}
