#include "engine/Particles.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Json.h"
#include "engine/Painter.h"
#include "engine/Task.h"
#include <algorithm>
#include <numbers>

COMPONENT(Particles)

std::shared_ptr<ParticleEffect> ParticleEffect::Read(Name path)
{
    const Json from = Content::ReadJson(path.Text() + ".json");
    if (from.IsMissing())
        return nullptr;
    const auto effect = std::make_shared<ParticleEffect>();
    for (const Json& row : from["emitters"].Items()) {
        const auto pair = [&](std::string_view name, Vec2& both) { // one number stands for both ends
            if (const Json& given = row[name])
                both = given.IsArray() ? Vec2{ given[0].Float(), given[1].Float() } : Vec2{ given.Float(), given.Float() };
        };
        Emitter emitter;
        if (row["picture"])
            emitter.picture = Assets::Load<Picture>(row["picture"].String());
        emitter.isGlow = row["blend"].String() == "add";
        emitter.isLooping = row["loop"].Bool();
        emitter.follows = row["follows"].Bool();
        emitter.wait = row["wait"].Float();
        emitter.seconds = std::max(0.01f, row["seconds"].Float(1));
        emitter.rate = row["rate"].Float();
        emitter.burst = static_cast<int>(row["burst"].Integer());
        emitter.most = std::clamp(static_cast<int>(row["most"].Integer(200)), 1, 1000);
        emitter.drag = row["drag"].Float();
        pair("life", emitter.life), pair("area", emitter.area), pair("aim", emitter.aim), pair("speed", emitter.speed), pair("pull", emitter.pull);
        pair("size", emitter.size), pair("turn", emitter.turn), pair("spin", emitter.spin);
        if (const Json& grow = row["grow"]) {
            emitter.grow.clear();
            for (const Json& one : grow.Items())
                emitter.grow.push_back(one.Float());
        }
        if (const Json& colors = row["colors"]) {
            emitter.colors.clear();
            for (const Json& one : colors.Items())
                FromText(one.String(), emitter.colors.emplace_back());
        }
        if (emitter.grow.empty() || emitter.colors.empty())
            continue;
        effect->emitters.push_back(std::move(emitter));
    }
    return effect;
}

bool Particles::Load()
{
    if (!data && effect)
        data = Assets::Load<ParticleEffect>(effect);
    if (data)
        due.resize(data->emitters.size());
    return data != nullptr;
}

void Particles::SetEffect(Name path)
{
    auto next = Assets::Load<ParticleEffect>(path);
    if (!next)
        return;
    effect = path;
    data = std::move(next);
    Clear();
    Load();
}

void Particles::Play()
{
    if (!Load())
        return;
    isEmitting = true;
    time = 0;
    std::fill(due.begin(), due.end(), 0);
    random = Age() * 2654435761u + 1; // the same look each time, and no draw from anybody else's source
}

void Particles::Stop() { isEmitting = false; }

float Particles::Random(Vec2 range)
{
    random = random * 1664525 + 1013904223;
    return Lerp(range.x, range.y, static_cast<float>(random >> 8) / 16777216.0f);
}

void Particles::Emit(int place, int count)
{
    const ParticleEffect::Emitter& emitter = data->emitters[place];
    const auto living = std::count_if(particles.begin(), particles.end(), [&](const Particle& one) { return one.emitter == place; });
    count = std::min(count, emitter.most - static_cast<int>(living));
    // The files are in units of the drawings, with y downwards; what doesn't follow the object is left in the world.
    const float unit = Object().Rect() ? 1 : 0.01f;
    const Affine space = (emitter.follows ? Affine{} : Object().World()) * Affine::Scale({ unit, -unit });
    const float scale = std::sqrt(std::abs(space.Determinant()));
    for (; count > 0; count--) {
        const float direction = Random(emitter.aim) * (std::numbers::pi_v<float> / 180);
        const Vec2 from{ Random({ -emitter.area.x / 2, emitter.area.x / 2 }), Random({ -emitter.area.y / 2, emitter.area.y / 2 }) };
        const Vec2 speed = Vec2{ std::cos(direction), std::sin(direction) } * Random(emitter.speed);
        particles.push_back({ place, space.Point(from), space.Vector(speed), 0, std::max(0.01f, Random(emitter.life)), Random(emitter.size) * scale,
            Random(emitter.turn), Random(emitter.spin) });
    }
}

void Particles::OnLateFrame()
{
    const float seconds = static_cast<float>(GameTime::Delta());
    if (seconds <= 0 || !data)
        return;
    std::erase_if(particles, [&](Particle& one) { return (one.age += seconds) >= one.life; });
    const float unit = Object().Rect() ? 1 : 0.01f;
    for (Particle& one : particles) {
        const ParticleEffect::Emitter& emitter = data->emitters[one.emitter];
        one.speed += Vec2{ emitter.pull.x, -emitter.pull.y } * (unit * seconds);
        if (emitter.drag > 0)
            one.speed = one.speed * std::exp(-emitter.drag * seconds);
        one.at += one.speed * seconds;
        one.angle += one.spin * seconds;
    }

    if (!isEmitting)
        return;
    const float before = time;
    time += seconds;
    isEmitting = false;
    for (std::size_t i = 0; i < data->emitters.size(); i++) {
        const ParticleEffect::Emitter& emitter = data->emitters[i];
        const float from = std::max(0.0f, before - emitter.wait), to = time - emitter.wait;
        isEmitting |= emitter.isLooping || to < emitter.seconds;
        if (to <= 0)
            continue;
        // A burst at the beginning of each round, and the steady part of what lies within this frame.
        const int rounds = emitter.isLooping ? static_cast<int>(to / emitter.seconds) - static_cast<int>(from / emitter.seconds) : 0;
        const float steady = emitter.isLooping ? to - from : std::max(0.0f, std::min(to, emitter.seconds) - from);
        due[i] += steady * emitter.rate;
        const int whole = static_cast<int>(due[i]);
        due[i] -= static_cast<float>(whole);
        Emit(static_cast<int>(i), whole + emitter.burst * (rounds + (before <= emitter.wait)));
    }
}

void Particles::OnEnabled()
{
    Graphic::OnEnabled();
    if (playsWhenShown)
        Play();
}

void Particles::OnDisabled()
{
    Graphic::OnDisabled();
    Stop();
    Clear();
}

template<class T>
static T Along(const std::vector<T>& values, float share)
{
    const float at = share * static_cast<float>(values.size() - 1);
    const std::size_t first = std::min(static_cast<std::size_t>(at), values.size() - 1), next = std::min(first + 1, values.size() - 1);
    return Lerp(values[first], values[next], at - static_cast<float>(first));
}

void Particles::Draw(Painter& painter, const Affine& place, Color tint)
{
    if (particles.empty())
        return;
    struct Corners {
        std::vector<Painter::Vertex> list;
    };
    std::vector<Painter::Vertex>& corners = State<Corners>().list; // one working memory for all
    const float unit = Object().Rect() ? 1 : 0.01f;
    for (std::size_t i = 0; i < data->emitters.size(); i++) {
        const ParticleEffect::Emitter& emitter = data->emitters[i];
        const Vec2 picture = emitter.picture ? emitter.picture->Size() : Vec2{ 1, 1 };
        corners.clear();
        for (const Particle& one : particles) {
            if (one.emitter != static_cast<int>(i))
                continue;
            const float share = one.age / one.life, size = one.size * Along(emitter.grow, share), turn = -one.angle * (std::numbers::pi_v<float> / 180);
            const Vec2 across = Vec2{ std::cos(turn), std::sin(turn) } * (size / 2), up = Vec2{ -across.y, across.x } * (picture.y / picture.x);
            const Color32 color = Along(emitter.colors, share);
            const Vec2 a = one.at - across + up, b = one.at + across + up, c = one.at + across - up, d = one.at - across - up;
            corners.insert(corners.end(),
                { { a.x, a.y, color, 0, 0 }, { b.x, b.y, color, picture.x, 0 }, { c.x, c.y, color, picture.x, picture.y }, { d.x, d.y, color, 0, picture.y } });
        }
        if (!corners.empty())
            painter.Quads(emitter.picture.get(), corners, emitter.follows ? place : place * Object().World().Inverse(), tint,
                emitter.isGlow ? Blend::Add : Blend::Normal, emitter.size.y * unit / picture.x);
    }
}
