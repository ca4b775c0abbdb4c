#pragma once
#include "engine/Picture.h"
#include <cstdint>
#include <string>
#include <vector>

// An SVG or PNG file, and its texels at any size. Copies can be used on several threads at once.
class PictureFile {
public:
    explicit PictureFile(std::string data);
    bool IsWhole() const; // neither empty nor cut
    Vec2 Size() const { return { view.width, view.height }; }
    Picture::Borders Borders() const { return nine; }
    float MostScale() const { return mostScale; } // rastered no larger than its own size times this, and stretched from there

    // Some rows of the whole picture drawn `width` x `height` large, with the alpha multiplied in; none when the
    // file can't be read. As a shape all of it is white.
    std::vector<std::uint32_t> Rows(int width, int height, int firstRow, int rows, bool isShape = false) const;

private:
    std::vector<std::uint32_t> SvgRows(int width, int height, int firstRow, int rows) const;
    std::vector<std::uint32_t> PngRows(int width, int height, int firstRow, int rows) const;

    std::string data;
    bool isSvg;
    Box view; // the part of its own space that an SVG shows; y downwards
    Picture::Borders nine;
    float mostScale = 8;
    std::size_t head = 0, body = 0; // of an SVG: where its first tag begins and ends
};
