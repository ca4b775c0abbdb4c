#include "engine/PictureFile.h"
#include <SDL_image.h>
#include <cstdio>
#include <cstdlib>
#include <memory>

namespace {
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The value of an attribute in a tag, with the place of the whole attribute.
std::string_view Attribute(std::string_view tag, std::string_view name, std::size_t* begin = nullptr, std::size_t* end = nullptr)
{
    const std::string start = " " + std::string(name) + "=\"";
    const std::size_t at = tag.find(start);
    if (at == std::string_view::npos)
        return {};
    const std::size_t value = at + start.size(), close = tag.find('"', value);
    if (close == std::string_view::npos)
        return {};
    if (begin)
        *begin = at, *end = close + 1;
    return tag.substr(value, close - value);
}

int Numbers(std::string_view text, float* numbers, int most)
{
    const std::string copy(text);
    const char* at = copy.c_str();
    int count = 0;
    for (; count < most; count++) {
        char* end;
        const float number = std::strtof(at, &end);
        if (end == at)
            break;
        numbers[count] = number;
        at = end;
        while (*at == ' ' || *at == ',')
            at++;
    }
    return count;
}

std::uint32_t Premultiplied(const std::uint8_t* c)
{
    const auto part = [&](int i) -> std::uint32_t { return (c[i] * c[3] + 127) / 255; };
    return part(0) | part(1) << 8 | part(2) << 16 | std::uint32_t(c[3]) << 24;
}

Surface AsRgba(SDL_Surface* loaded)
{
    Surface surface(loaded, &SDL_FreeSurface);
    if (!surface || surface->format->format == SDL_PIXELFORMAT_RGBA32)
        return surface;
    return Surface(SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0), &SDL_FreeSurface);
}
}

PictureFile::PictureFile(std::string text) : data(std::move(text)), isSvg(!std::string_view(data).starts_with("\x89PNG"))
{
    if (!isSvg) {
        mostScale = 1;
        // The size stands at a fixed place in each PNG.
        const auto number = [&](std::size_t at) {
            const auto byte = [&](std::size_t i) { return std::uint32_t(std::uint8_t(data[at + i])); };
            return static_cast<float>(byte(0) << 24 | byte(1) << 16 | byte(2) << 8 | byte(3));
        };
        if (data.size() > 24)
            view = { 0, 0, number(16), number(20) };
        return;
    }
    head = data.find("<svg");
    body = head == std::string::npos ? head : data.find('>', head);
    if (body == std::string::npos)
        return;
    const std::string_view tag = std::string_view(data).substr(head, body - head);
    if (float box[4]; Numbers(Attribute(tag, "viewBox"), box, 4) == 4)
        view = { box[0], box[1], box[2], box[3] };
    else {
        Numbers(Attribute(tag, "width"), &view.width, 1);
        Numbers(Attribute(tag, "height"), &view.height, 1);
    }
    if (float borders[4]; Numbers(Attribute(tag, "data-nine"), borders, 4) == 4)
        nine = { borders[0], borders[1], borders[2], borders[3] };
    Numbers(Attribute(tag, "data-most"), &mostScale, 1);
}

bool PictureFile::IsWhole() const
{
    const std::string_view end = std::string_view(data).substr(data.size() - std::min<std::size_t>(data.size(), 40));
    return Size().x > 0 && Size().y > 0 && end.find(isSvg ? "</svg>" : "IEND") != std::string_view::npos;
}

std::vector<std::uint32_t> PictureFile::Rows(int width, int height, int firstRow, int rows, bool isShape) const
{
    auto texels = isSvg ? SvgRows(width, height, firstRow, rows) : PngRows(width, height, firstRow, rows);
    if (isShape)
        for (std::uint32_t& texel : texels)
            texel = (texel >> 24) * 0x01010101u;
    return texels;
}

// The reader keeps a picture's proportions and draws it whole. With a first tag of our own it draws any part at any size.
std::vector<std::uint32_t> PictureFile::SvgRows(int width, int height, int firstRow, int rows) const
{
    std::string tag = data.substr(head, body - head);
    for (const char* name : { "width", "height", "viewBox", "preserveAspectRatio" }) {
        std::size_t begin = 0, end = 0;
        Attribute(tag, name, &begin, &end);
        tag.erase(begin, end - begin);
    }
    char frame[200];
    const int length = std::snprintf(frame, sizeof frame, " width=\"%d\" height=\"%d\" viewBox=\"%.6f %.6f %.6f %.6f\" preserveAspectRatio=\"none\"", width,
        rows, view.x, view.y + view.height * firstRow / height, view.width, view.height * rows / height);
    const std::string drawing = tag + std::string(frame, length) + data.substr(body);

    const Surface surface = AsRgba(IMG_LoadTyped_RW(SDL_RWFromConstMem(drawing.data(), static_cast<int>(drawing.size())), 1, "SVG"));
    if (!surface)
        return {};
    std::vector<std::uint32_t> texels(static_cast<std::size_t>(width) * rows);
    for (int row = 0; row < std::min(rows, surface->h); row++)
        for (int x = 0; x < std::min(width, surface->w); x++)
            texels[row * width + x] = Premultiplied(static_cast<const std::uint8_t*>(surface->pixels) + row * surface->pitch + x * 4);
    return texels;
}

// Each texel is the mean of what it covers.
std::vector<std::uint32_t> PictureFile::PngRows(int width, int height, int firstRow, int rows) const
{
    const Surface surface = AsRgba(IMG_LoadTyped_RW(SDL_RWFromConstMem(data.data(), static_cast<int>(data.size())), 1, "PNG"));
    if (!surface)
        return {};
    std::vector<std::uint32_t> texels(static_cast<std::size_t>(width) * rows);
    for (int row = 0; row < rows; row++)
        for (int x = 0; x < width; x++) {
            const int left = x * surface->w / width, right = std::max(left + 1, (x + 1) * surface->w / width);
            const int top = (firstRow + row) * surface->h / height, low = std::max(top + 1, (firstRow + row + 1) * surface->h / height);
            std::uint32_t sum[4] = {}, count = (right - left) * (low - top);
            for (int y = top; y < low; y++)
                for (int at = left; at < right; at++) {
                    const std::uint32_t texel = Premultiplied(static_cast<const std::uint8_t*>(surface->pixels) + y * surface->pitch + at * 4);
                    for (int part = 0; part < 4; part++)
                        sum[part] += texel >> part * 8 & 255;
                }
            for (int part = 0; part < 4; part++)
                texels[row * width + x] |= (sum[part] + count / 2) / count << part * 8;
        }
    return texels;
}
