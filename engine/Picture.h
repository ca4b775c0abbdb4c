#pragma once
#include "engine/Asset.h"
#include "engine/Geometry.h"
#include "engine/Kind.h"

// A drawing from a file (SVG or PNG), by the path that tables and templates write. What is drawn together lies in shared
// textures; an SVG is rastered for the size at which it is drawn.
class Picture : public Asset {
public:
    static std::shared_ptr<Picture> Read(Name path);

    Name Path() const { return path; }
    Vec2 Size() const { return size; } // in the file's own units

    // Borders that keep their size when the picture is stretched, from the file; all 0 for most.
    struct Borders { float left = 0, top = 0, right = 0, bottom = 0; };
    const Borders& Nine() const { return nine; }

private:
    friend class Painter;
    friend class PictureStore;
    Name path;
    Vec2 size;
    Borders nine;
    int entry = -1; // in the store's atlas
};
using PictureRef = std::shared_ptr<Picture>;
bool FromText(std::string_view path, PictureRef& picture); // a field of templates
