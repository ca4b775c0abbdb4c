#include "engine/Figure.h"
#include "engine/AnimationController.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Task.h"
#include <algorithm>
#include <numbers>

COMPONENT(Figure)
COMPONENT(Afterimage)
COMPONENT(FigureRim)

// The figures that are shown.
class FigureStage {
public:
    Color light;

    void Add(Figure& figure) { figures.push_back(&figure); }
    void Remove(Figure& figure)
    {
        const auto found = std::find(figures.begin(), figures.end(), &figure);
        if (found == figures.end())
            return;
        if (isRunning)
            *found = nullptr;
        else
            figures.erase(found);
    }
    void Run()
    {
        const float scaled = static_cast<float>(GameTime::Delta()), real = static_cast<float>(GameTime::RealDelta());
        isRunning = true;
        for (std::size_t i = 0; i < figures.size(); i++) { // handlers may show and hide any of them
            const float seconds = figures[i] && figures[i]->isUnscaled ? real : scaled;
            const auto control = [&] {
                if (figures[i] && figures[i]->controller && figures[i]->controller->IsActive())
                    figures[i]->controller->Run();
            };
            control();
            if (figures[i] && figures[i]->Advance(seconds))
                control(); // what follows on a clip that has ended is in this frame's picture
            if (figures[i] && figures[i]->afterimage)
                figures[i]->afterimage->Advance(*figures[i], seconds);
        }
        isRunning = false;
        std::erase(figures, nullptr);
    }

private:
    std::vector<Figure*> figures;
    bool isRunning = false;
};

static const Loop::Part figures{ Loop::Place::Figures, [] { State<FigureStage>().Run(); } };

void Figure::SetLight(Color light) { State<FigureStage>().light = light; }

// --- what it looks like ----------------------------------------------------------------------------------------------

bool Figure::Load() const
{
    if (!data && figure != missing) {
        data = Assets::Load<FigureData>(figure);
        missing = data ? Name{} : figure;
        if (data)
            look = data->Wear(skins.empty() ? data->DefaultSkins() : skins);
    }
    return data != nullptr;
}

void Figure::SetFigure(Name path)
{
    while (!tracks.empty()) {
        Clear(static_cast<int>(tracks.size()) - 1);
        tracks.pop_back();
    }
    figure = path;
    skins.clear();
    data = nullptr;
    look = nullptr;
    isMeshCurrent = false;
    if (Load() && IsActive() && look->FindClip(clip))
        Play(clip);
}

bool Figure::SetSkins(std::vector<Name> worn)
{
    if (!Load())
        return false;
    for (const Name skin : worn)
        if (!data->HasSkin(skin)) {
            Log::ErrorOnce("[Figure] " + figure.Text() + " has no skin " + skin.Text());
            return false;
        }
    skins = std::move(worn);
    look = data->Wear(skins);
    isMeshCurrent = false;
    // What plays goes on, the way in which it is done with the new things.
    for (Playback& track : tracks)
        if (track.clip)
            if (const FigureData::Clip* same = look->FindClip(track.clip->name); same && same->length == track.clip->length)
                track.clip = same;
    return true;
}

// --- clips -----------------------------------------------------------------------------------------------------------

bool Figure::Play(Name wanted, PlayOptions options)
{
    const FigureData::Clip* next = Load() ? look->FindClip(wanted) : nullptr;
    if (!next) {
        if (data)
            Log::ErrorOnce("[Figure] " + figure.Text() + " has no clip " + wanted.Text());
        return false;
    }
    const std::size_t place = std::max(0, options.track);
    if (place >= tracks.size())
        tracks.resize(place + 1);
    const Playback last = tracks[place];
    tracks[place] = { next, std::clamp(options.share, 0.0f, 1.0f) * next->length, options.speed,
        options.loop == PlayOptions::AsDrawn ? next->isLooping : options.loop == PlayOptions::Looping, false, options.share <= 0, ++nextNumber };
    isMeshCurrent = false;
    if (last.clip && !last.isOver)
        Report(onEnd, place, *last.clip, {});
    return true;
}

void Figure::Clear(int track)
{
    if (track < 0 || track >= static_cast<int>(tracks.size()))
        return;
    const Playback last = std::exchange(tracks[track], {});
    isMeshCurrent = false;
    if (last.clip && !last.isOver)
        Report(onEnd, track, *last.clip, {});
}

Name Figure::Playing(int track) const
{
    return track >= 0 && track < static_cast<int>(tracks.size()) && tracks[track].clip ? tracks[track].clip->name : Name{};
}

float Figure::Share(int track) const { return Playing(track) ? tracks[track].time / tracks[track].clip->length : 0; }

// False when the same clip doesn't go on afterwards.
bool Figure::Report(const HandlerList<const Happening&>& listeners, std::size_t track, const FigureData::Clip& played, const FigureData::Event& event)
{
    if (listeners.IsEmpty())
        return true;
    const std::uint32_t number = tracks[track].number;
    const LifeRef<Figure> self = *this;
    const auto kept = data; // a handler may give the figure other data
    Loop::Guard("Figure", [&] { listeners({ *this, played.name, event.name, event.argument }); });
    return self && track < tracks.size() && tracks[track].number == number;
}

// True when a clip has come to its end.
bool Figure::Advance(float seconds)
{
    if (seconds <= 0 || speed <= 0)
        return false;
    bool hasEnded = false;
    const std::uint32_t life = Slot()->life;
    for (std::size_t i = 0; i < tracks.size() && Slot()->life == life; i++)
        if (tracks[i].clip && !tracks[i].isOver) {
            Advance(i, seconds * speed);
            hasEnded |= i < tracks.size() && tracks[i].isOver;
        }
    return hasEnded;
}

void Figure::Advance(std::size_t place, float seconds)
{
    const FigureData::Clip& playing = *tracks[place].clip;
    float rest = seconds * tracks[place].speed;
    if (rest < 0) { // backwards, and without a word about what happens on the way
        Playback& track = tracks[place];
        track.time = std::max(track.time + rest, 0.0f);
        isMeshCurrent = false;
        if (track.time > 0)
            return;
        track.isOver = true;
        Report(onEnd, place, playing, {});
        return;
    }
    while (rest > 0) {
        Playback& track = tracks[place];
        const float from = track.isFresh ? -1 : track.time, to = std::min(track.time + rest, playing.length);
        rest -= to - track.time;
        track.time = to;
        track.isFresh = false;
        isMeshCurrent = false;
        for (const FigureData::Event& event : playing.events)
            if (event.time > from && event.time <= to && !Report(onEvent, place, playing, event))
                return;
        if (to < playing.length)
            return;
        if (!tracks[place].isLooping) {
            tracks[place].isOver = true;
            Report(onEnd, place, playing, {});
            return;
        }
        tracks[place].time = 0;
        tracks[place].isFresh = true;
    }
}

// --- drawing ---------------------------------------------------------------------------------------------------------

namespace {
// How everything stands: at rest, and then as the clips lead it, one after the other.
struct Posture {
    struct Bone {
        float angle;
        Vec2 place, scale;
    } bones[FigureData::most];
    float alphas[FigureData::most];
    int parts[FigureData::most];

    explicit Posture(const FigureData& data)
    {
        for (std::size_t i = 0; i < data.bones.size(); i++)
            bones[i] = { data.bones[i].angle, data.bones[i].place, { 1, 1 } };
        for (std::size_t i = 0; i < data.slots.size(); i++)
            alphas[i] = 1, parts[i] = data.slots[i].part;
    }
    void Follow(const FigureData& data, const FigureData::Clip& clip, float time)
    {
        for (const FigureData::Track& track : clip.bones) {
            const Vec2 value = data.Value(track, time);
            switch (track.kind) {
            case FigureData::Track::Angle: bones[track.of].angle = data.bones[track.of].angle + value.x; break;
            case FigureData::Track::Move: bones[track.of].place = data.bones[track.of].place + value; break;
            default: bones[track.of].scale = value;
            }
        }
        for (const FigureData::Track& track : clip.alphas)
            alphas[track.of] = data.Value(track, time).x;
        for (const FigureData::Exchange& exchange : clip.parts)
            if (exchange.time <= time)
                parts[exchange.slot] = exchange.part;
    }
    // Of the bones, in the element's units; parents stand before their children.
    void FindPlaces(const FigureData& data, float unit, Affine* places) const
    {
        for (std::size_t i = 0; i < data.bones.size(); i++) {
            const auto& [angle, place, scale] = bones[i];
            const float turn = angle * (std::numbers::pi_v<float> / 180), cosine = std::cos(turn), sine = std::sin(turn);
            const int parent = data.bones[i].parent;
            places[i] = (parent < 0 ? Affine::Scale({ unit, -unit }) : places[parent])
                      * Affine{ cosine * scale.x, sine * scale.x, -sine * scale.y, cosine * scale.y, place.x, place.y };
        }
    }
};
}

const Figure::Mesh& Figure::CurrentMesh()
{
    const bool isOnScreen = Object().Rect();
    const Color light = data->isLit && !isOnScreen ? State<FigureStage>().light : Color{};
    if (isMeshCurrent && light == meshLight)
        return mesh;
    isMeshCurrent = true;
    meshLight = light;

    Posture posture(*data);
    for (const Playback& playing : tracks)
        if (playing.clip)
            posture.Follow(*data, *playing.clip, playing.time);
    Affine places[FigureData::most];
    const float unit = data->scale * (isOnScreen ? 1 : 0.01f);
    posture.FindPlaces(*data, unit, places);
    if (data->head >= 0)
        head = places[data->head] * Affine::Scale({ 1 / unit, -1 / unit });

    const std::size_t slotCount = data->slots.size();
    mesh.corners.resize(slotCount * 4); // the runs say how many of them there are
    mesh.runs.clear();
    Painter::Vertex* corners = mesh.corners.data();
    for (std::size_t i = 0; i < slotCount; i++) {
        if (posture.parts[i] < 0 || posture.alphas[i] <= 0)
            continue;
        const FigureData::Slot& slot = data->slots[i];
        const FigureData::Part* part = &look->parts[posture.parts[i]];
        if (!part->picture && slot.part >= 0)
            part = &look->parts[slot.part]; // it lacks the exchanged one
        if (!part->picture)
            continue;
        const Box& cell = part->cell;
        const Affine& bone = places[slot.bone];
        const Vec2 corner = bone.Point(-part->pivot), across = bone.Vector({ cell.width, 0 }), down = bone.Vector({ 0, cell.height });
        const Color color = slot.isGlow ? slot.tint : slot.tint * light;
        const Color32 tint = color.WithAlpha(color.a * posture.alphas[i]);
        const Vec2 right = corner + across, end = right + down, low = corner + down;
        const float u = cell.x + cell.width, v = cell.y + cell.height;
        *corners++ = { corner.x, corner.y, tint, cell.x, cell.y };
        *corners++ = { right.x, right.y, tint, u, cell.y };
        *corners++ = { end.x, end.y, tint, u, v };
        *corners++ = { low.x, low.y, tint, cell.x, v };
        if (mesh.runs.empty() || mesh.runs.back().picture != part->picture || mesh.runs.back().isGlow != slot.isGlow)
            mesh.runs.push_back({ part->picture, 0, slot.isGlow });
        mesh.runs.back().corners += 4;
    }
    return mesh;
}

const Affine& Figure::Head()
{
    if (Load())
        CurrentMesh();
    return head;
}

void Figure::DrawMesh(const Mesh& drawn, Painter& painter, const Affine& place, Color tint) const
{
    const Painter::Vertex* corners = drawn.corners.data();
    const float scale = data->scale * (Object().Rect() ? 1 : 0.01f);
    for (const Mesh::Run& run : drawn.runs) {
        const Blend blend = run.isGlow ? Blend::Add : Blend::Normal;
        painter.Quads(run.picture, { corners, static_cast<std::size_t>(run.corners) }, place, tint, blend, scale);
        corners += run.corners;
    }
}

void Figure::Draw(Painter& painter, const Affine& place, Color tint)
{
    if (!Load())
        return;
    if (afterimage)
        afterimage->Draw(*this, painter, place, tint);
    const Mesh& drawn = CurrentMesh();
    if (rim && rim->IsActive() && !painter.IsBright() && tint.a >= 1) // it would show through a body that fades
        rim->Draw(drawn, data->scale * 0.01f, painter, place);
    DrawMesh(drawn, painter, place, tint);
}

void Figure::OnEnabled()
{
    Graphic::OnEnabled();
    State<FigureStage>().Add(*this);
    if (clip)
        Play(clip);
}

void Figure::OnDisabled()
{
    Graphic::OnDisabled();
    State<FigureStage>().Remove(*this);
    if (afterimage)
        afterimage->shown = 0;
}

// --- afterimages -----------------------------------------------------------------------------------------------------

void Afterimage::OnCreated()
{
    if (Figure* figure = Get<Figure>())
        figure->afterimage = this;
}

void Afterimage::Advance(Figure& figure, float passed)
{
    std::size_t gone = 0;
    for (std::size_t i = 0; i < shown; i++)
        gone += (copies[i].left -= passed) <= 0;
    std::rotate(copies.begin(), copies.begin() + gone, copies.end());
    shown -= gone;

    wait -= passed;
    if (!IsActive() || wait > 0 || passed <= 0 || !figure.Load())
        return;
    wait = interval;
    if (shown == copies.size())
        copies.emplace_back();
    Copy& latest = copies[shown++];
    latest.mesh = figure.CurrentMesh(); // into the memory of an old one
    latest.world = figure.Object().World();
    latest.left = seconds;
}

void Afterimage::Draw(const Figure& figure, Painter& painter, const Affine& place, Color tint) const
{
    if (!shown)
        return;
    const Affine fromWorld = place * figure.Object().World().Inverse();
    for (std::size_t i = 0; i < shown; i++)
        figure.DrawMesh(copies[i].mesh, painter, fromWorld * copies[i].world, tint * color * Color{ 1, 1, 1, copies[i].left / seconds });
}

void FigureRim::OnCreated()
{
    if (Figure* figure = Get<Figure>())
        figure->rim = this;
}

void FigureRim::Draw(const Figure::Mesh& mesh, float scale, Painter& painter, const Affine& place) const
{
    constexpr int mostWays = 8;
    Painter::Vertex bare[FigureData::most * 4]; // the rim is as light around a limb in the shade
    std::ranges::transform(mesh.corners, bare, [](Painter::Vertex corner) {
        corner.color = { 255, 255, 255, corner.color.a };
        return corner;
    });
    const auto draw = [&](Color ink, std::span<const Vec2> ways) {
        const std::size_t first = painter.VertexCount();
        const Affine moved = place * Affine::Move(ways.front());
        const Painter::Vertex* corners = bare;
        for (const Figure::Mesh::Run& run : mesh.runs) {
            if (!run.isGlow)
                painter.Quads(&run.picture->Shape(), { corners, static_cast<std::size_t>(run.corners) }, moved, ink, Blend::Normal, scale);
            corners += run.corners;
        }
        Vec2 steps[mostWays];
        std::ranges::transform(ways, steps, [&](Vec2 way) { return place.Vector(way - ways.front()); });
        painter.Repeat(first, { steps + 1, ways.size() - 1 });
    };
    const auto drawAround = [&](Color ink, float reach) {
        Vec2 ways[mostWays];
        for (int i = 0; i < mostWays; i++) {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / mostWays;
            ways[i] = Vec2{ std::cos(angle), std::sin(angle) } * reach;
        }
        draw(ink, ways);
    };
    if (isSlight)
        return draw(color, std::array{ Vec2{ -0.87f, 0.5f } * line, Vec2{ 0, 1 } * line, Vec2{ 0.87f, 0.5f } * line });
    drawAround({ 0.13f, 0.12f, 0.12f, 0.8f }, line * 1.55f);
    drawAround(color, line);
    draw({ 1, 0.98f, 0.9f }, std::array{ Vec2{} }); // behind ice and veils, which else would have the rim's colour
}
