#pragma once
#include "engine/Asset.h"
#include "engine/Geometry.h"
#include "engine/Picture.h"
#include <memory>
#include <unordered_map>
#include <vector>

// What all figures of one kind share, read from content/figures/<path>/figure.json: bones, slots, parts and clips. Names
// have become numbers here; only a clip, a skin or an event is still asked for by name. Units are those of the drawings,
// with y downwards.
class FigureData : public Asset {
public:
    static std::shared_ptr<FigureData> Read(Name path);

    struct Bone {
        int parent = -1; // stands before it
        Vec2 place;
        float angle = 0; // degrees, clockwise
    };
    struct Slot {
        int bone = 0, part = 0;
        Color tint;
        bool isGlow = false;
    };

    enum class Ease : std::uint8_t { Both, Linear, In, Out, Over, Hold };
    struct Key {
        float time;
        Ease ease; // to the next key
        Vec2 value;
    };
    struct Track {
        enum Kind : std::uint8_t { Angle, Move, Scale, Alpha } kind;
        int of; // bone or slot
        int first, count;
    };
    struct Exchange {
        float time;
        int slot, part; // part -1 shows nothing
    };
    struct Event {
        float time;
        Name name, argument;
    };
    struct Clip {
        Name name;
        float length = 0;
        bool isLooping = false;
        std::vector<Track> bones, alphas;
        std::vector<Exchange> parts; // by slot, then time
        std::vector<Event> events;   // by time
    };

    // A part as the worn sheets show it; a null picture: there is none.
    struct Part {
        const Picture* picture = nullptr;
        Box cell;   // in the sheet, y downwards
        Vec2 pivot; // in the cell
    };
    // What a figure looks like that wears certain skins. Figures that wear the same share it.
    struct Look {
        std::vector<Part> parts;
        std::vector<std::pair<Name, const Clip*>> clips; // a skin may bring its own: with the style "long", run_long plays as run

        const Clip* FindClip(Name name) const;
    };

    bool HasSkin(Name skin) const { return skins.contains(skin); }
    const std::vector<Name>& DefaultSkins() const { return wear; }
    std::shared_ptr<const Look> Wear(const std::vector<Name>& skins) const; // a later one wins
    Vec2 Value(const Track& track, float time) const;

    static constexpr int most = 64; // bones, and slots

    Name path;
    float scale = 1;
    bool isLit = true; // takes the light of the map; effects shine by themselves
    std::vector<Bone> bones;
    int head = -1;           // the bone of this name; all fighters have it
    std::vector<Slot> slots; // from back to front
    std::vector<Key> keys;   // of all tracks

private:
    friend class FigureReader;
    struct Sheet {
        PictureRef picture;
        std::vector<std::pair<int, Part>> parts;
    };
    struct Skin {
        int sheet;
        Name style;
    };
    struct Worn {
        std::vector<Name> skins;
        std::weak_ptr<const Look> look;
    };
    std::vector<Sheet> sheets;
    int ownSheets = 0; // the first ones; the others are skins
    std::unordered_map<Name, Skin> skins;
    std::vector<Name> wear;
    std::unordered_map<Name, Clip> clips;
    int partCount = 0;
    mutable std::vector<Worn> looks;
};
