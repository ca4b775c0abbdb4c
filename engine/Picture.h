#pragma once
#include "engine/Asset.h"
#include "engine/Atlas.h"
#include "engine/Geometry.h"
#include <string_view>
#include <vector>

// A drawing from a file (SVG or PNG), by the path that tables and templates write: "pictures/ui/window".
// "icon/fire" is an icon in white, to be tinted; "icon/fire#FF9A6E" has that tint, an ink shadow and a lighter upper half.
// Reading it only looks at its size; it is rastered when it is drawn, for the size at which it is drawn.
class Picture : public Asset, public std::enable_shared_from_this<Picture> {
public:
    static std::shared_ptr<Picture> Read(Name path);
    static std::shared_ptr<Picture> StandIn(Name path); // a box with the name

    Name Path() const { return path; }
    Vec2 Size() const { return size; } // in the file's own units

    // Borders that keep their size when the picture is stretched, from the file; all 0 for most.
    struct Borders {
        float left = 0, top = 0, right = 0, bottom = 0;
    };
    const Borders& Nine() const { return nine; }
    bool HasBorders() const { return hasBorders; }
    const Picture& Shape() const; // its outline filled with white, to be tinted

private:
    friend class Painter;
    struct Raster {
        float scale; // texels for each of the file's units, as wanted
        Atlas::Handle spot;
    };

    Name path;
    std::string file;
    std::uint64_t content = 0; // tells the file from others and from what it was before
    Vec2 size;
    Borders nine;
    bool hasBorders = false;
    bool isInlaid = false; // an icon with a tint of its own
    bool isShape = false;
    mutable std::shared_ptr<Picture> shape;
    Color32 tint;
    float mostScale = 8; // 1 for a picture made of pixels
    mutable std::vector<Raster> rasters;
    mutable std::uint32_t rasterFrame = 0; // of the latest one
};
using PictureRef = std::shared_ptr<Picture>;
bool FromText(std::string_view path, PictureRef& picture); // a field of templates
