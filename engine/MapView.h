#pragma once
#include "engine/Graphic.h"
#include <memory>
#include <vector>

// A painted place, read from content/maps/<name>/map.json. Units are those of the drawings, with y downwards; the whole is
// 1920 high.
class MapData : public Asset {
public:
    static std::shared_ptr<MapData> Read(Name path); // "maps/road"

    struct Layer {
        PictureRef picture;
        float y = 0;
        float speed = 1;      // 0 stands still in front of the camera, 1 is the ground that the fighters stand on
        bool isFront = false; // over the fighters
    };
    float fieldTop = 900, fieldBottom = 1400; // where fighters can be
    Color light;                              // on all bodies
    Color shadow;                             // that lies under them
    std::vector<Layer> layers;                // from back to front
};

// The background of a fight: layers that move past the camera at their own speeds. The ground reaches as far as the field
// does, also where that is larger than the one that was painted.
class MapView : public Graphic {
public:
    void SetMap(Name path); // a missing one changes nothing
    const MapData* Map() const { return map.get(); }
    static Color Shadow(); // of the map that is shown

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    void OnCreated() override;
    FIELDS(Graphic, name, top, bottom)

private:
    friend class MapFront;
    void DrawLayers(Painter& painter, const Affine& place, Color tint, bool isFront) const;

    Name name;                      // of the template
    float top = 7.4f, bottom = -13; // of the field, in the world
    std::shared_ptr<MapData> map;
};

// The ellipse on the ground under a body, in the colour of the map.
class GroundShadow : public Graphic {
public:
    float width = 1; // in world units, as it is without a scale
    void Draw(Painter& painter, const Affine& place, Color tint) override;
    FIELDS(Graphic, width)
};
