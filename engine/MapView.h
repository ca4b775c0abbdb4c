#pragma once
#include "engine/Graphic.h"
#include "engine/Picture.h"
#include <memory>
#include <vector>

// A painted place, read from content/maps/<name>/map.json. Units are those of the drawings, with y downwards; the whole is
// 1920 high.
class MapData : public Asset {
public:
    static std::shared_ptr<MapData> Read(Name path); // "maps/road"

    // What the fields mean, says content/maps/README.md.
    struct Swarm {
        int count = 0;
        Vec2 size{ 1, 1 }, band, move, waver{ 0, 1 };
        float spin = 0, flutter = 0, blink = 0, alpha = 1;
        int frames = 1;
        float cycle = 1;
    };
    struct Spread {
        int pieces = 0;
        Vec2 cell, size{ 1, 1 };
        float share = 1;
    };
    struct Layer {
        PictureRef picture;
        float y = 0;
        float speed = 1;      // 0 stands still in front of the camera, 1 is the ground that the fighters stand on
        bool isFront = false; // over the fighters
        bool isGlow = false;
        float drift = 0, sway = 0;
        float pulseLeast = 1, pulseSeconds = 1, pulseBegun = 0;
        Swarm swarm;   // has a count in a swarm
        Spread spread; // has pieces in a spread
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
    void SetMap(Name path); // a missing one changes nothing, and neither does the present one
    const MapData* Data() const { return data.get(); }
    static Color Shadow(); // of the map that is shown
    static Color Mist();   // into which a crowd steps back

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    void OnCreated() override;
    void OnFrame() override;
    FIELDS(Graphic, map, top, bottom)

private:
    friend class MapFront;
    struct Sight {
        Vec2 upperLeft, lowerRight; // what the camera sees of the world
    };
    void DrawLayers(Painter& painter, const Affine& place, Color tint, bool isFront) const;
    void DrawLayer(const MapData::Layer& layer, Painter& painter, const Affine& place, Color tint, const Sight& sight) const;
    void DrawSwarm(const MapData::Layer& layer, Painter& painter, const Affine& place, Color tint, const Sight& sight) const;
    void DrawSpread(const MapData::Layer& layer, Painter& painter, const Affine& place, Color tint, const Sight& sight) const;

    Name map;                       // of the template: "maps/road"
    float top = 7.4f, bottom = -13; // of the field, in the world
    std::shared_ptr<MapData> data;
    double seconds = 0; // since it came up
};

// The ellipse on the ground under a body, in the colour of the map. A ring around it marks the hero, so that he is found at
// once among sixty fighters.
class GroundShadow : public Graphic {
public:
    float width = 1; // in world units, as it is without a scale
    bool hasRing = false;
    void Draw(Painter& painter, const Affine& place, Color tint) override;
    FIELDS(Graphic, width, hasRing)
};
