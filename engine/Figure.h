#pragma once
#include "engine/FigureData.h"
#include "engine/Graphic.h"
#include "engine/Handler.h"
#include "engine/Painter.h"
#include <memory>
#include <vector>

class Afterimage;
class AnimationController;
class FigureRim;

// A cut-out figure that plays clips: a fighter or an effect, in the world or on a screen. Its feet stand on the object (on
// a screen, on the pivot of the rectangle), and it looks to the right.
//
// It can be used as soon as it is made. Clips run in scaled time, while the figure is shown; a new one starts at once, and
// the one that the template names starts at each showing. Slots always show what the playing clips say, so there is nothing
// to reset after a change of skins. A clip or skin that doesn't exist is logged and changes nothing.
class Figure : public Graphic {
public:
    // --- what it looks like
    void SetFigure(Name path); // "figures/hero": other data, and everything afresh
    const FigureData* Data() const { return Load() ? data.get() : nullptr; }
    bool SetSkins(std::vector<Name> skins);                  // over the body; where two have the same part, the later one
    const std::vector<Name>& Skins() const { return skins; } // those set; none: what the figure wears by itself

    // --- clips
    struct PlayOptions {
        int track = 0; // a higher one lies over the lower ones, where its clip moves something
        float speed = 1;
        float share = 0; // of the clip, to start from
        enum { AsDrawn, Once, Looping } loop = AsDrawn;
    };
    bool Play(Name clip, PlayOptions options);
    bool Play(Name clip) { return Play(clip, {}); }
    void Clear(int track = 0);
    float speed = 1;         // of everything; 0 stands still
    bool isUnscaled = false; // moves on while the game stands still
    bool HasClip(Name clip) const { return Load() && look->FindClip(clip); }
    Name Playing(int track = 0) const; // the clip's name; it stays when the clip has ended
    float Share(int track = 0) const;  // of the clip, 0 to 1
    bool HasEnded(int track = 0) const { return Playing(track) && tracks[track].isOver; }

    // A clip's event comes once for each time it is passed, however long the frame. The end comes once for each clip started:
    // when it has played once, or earlier when another takes its place. Handlers may do anything, also destroy the object.
    struct Happening {
        Figure& figure;
        Name clip, name, argument;
    };
    HandlerList<const Happening&> onEvent; // "hit"; "effect" with a folder and clip
    HandlerList<const Happening&> onEnd;   // without a name

    static void SetLight(Color light); // of the map, on all bodies in the world
    const Affine& Head();              // the place of this bone, from the object's own: what hangs on the head goes there

    void Draw(Painter& painter, const Affine& place, Color tint) override;
    void OnCreated() override { Load(); }
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Graphic, figure, skins, clip, speed, isUnscaled)

private:
    friend class FigureStage;
    friend class AnimationController;
    friend class Afterimage;
    friend class FigureRim;
    struct Playback {
        const FigureData::Clip* clip = nullptr;
        float time = 0, speed = 1;
        bool isLooping = false, isOver = false;
        bool isFresh = true;      // what happens at its very beginning is still to come
        std::uint32_t number = 0; // another one for each clip started
    };
    // What is drawn: corners in the drawing's own units, and runs of them that share a picture.
    struct Mesh {
        struct Run {
            const Picture* picture;
            int corners;
            bool isGlow;
        };
        std::vector<Painter::Vertex> corners;
        std::vector<Run> runs;
    };

    bool Load() const;
    bool Advance(float seconds);
    void Advance(std::size_t track, float seconds);
    bool Report(const HandlerList<const Happening&>& listeners, std::size_t track, const FigureData::Clip& clip, const FigureData::Event& event);
    const Mesh& CurrentMesh();
    void DrawMesh(const Mesh& mesh, Painter& painter, const Affine& place, Color tint) const;

    Name figure, clip; // of the template: what it is, and the clip that it begins with
    std::vector<Name> skins;
    mutable Name missing; // the figure that couldn't be loaded: it isn't tried again in each frame
    mutable std::shared_ptr<FigureData> data;
    mutable std::shared_ptr<const FigureData::Look> look;
    std::vector<Playback> tracks;
    std::uint32_t nextNumber = 0;
    Mesh mesh;
    Affine head; // as the mesh shows it
    Color meshLight;
    bool isMeshCurrent = false;
    AnimationController* controller = nullptr; // on the same object, like the next
    Afterimage* afterimage = nullptr;
    FigureRim* rim = nullptr;
};

// Leaves fading copies of the figure on its object behind, while it is on.
class Afterimage : public Component {
public:
    float interval = 0.05f; // seconds from one to the next
    float seconds = 0.35f;  // until one has faded
    Color color{ 0.54f, 0.94f, 0.8f, 0.5f };

    void OnCreated() override;
    FIELDS(Component, interval, seconds, color)

private:
    friend class Figure;
    friend class FigureStage;
    struct Copy {
        Figure::Mesh mesh;
        Affine world;
        float left = 0;
    };
    void Advance(Figure& figure, float passed);
    void Draw(const Figure& figure, Painter& painter, const Affine& place, Color tint) const;

    std::vector<Copy> copies; // from the oldest to the latest; those behind `shown` only lend their memory
    std::size_t shown = 0;
    float wait = 0;
};

// A light line around the figure on its object and a dark one around that, as a sticker has them: it is found at once on any
// ground and in any crowd.
class FigureRim : public Component {
public:
    Color color{ 1, 0.98f, 0.9f };
    float line = 0.055f;   // width of the light one, in units
    bool isSlight = false; // above and beside the figure alone, and without the dark one: it parts those who stand in a heap

    void OnCreated() override;
    FIELDS(Component, color, line, isSlight)

private:
    friend class Figure;
    void Draw(const Figure::Mesh& mesh, float scale, Painter& painter, const Affine& place) const;
};
