// A frame as busy as a fight: 40 fighters of 8 parts, 200 effects, 60 numbers that change every frame, 12 panels of 15
// elements, 200 overlap queries. Once as the game does it, and once written straight on SDL with one texture and one list of
// triangles: the least that such a frame can cost. Both draw the same into a hidden window.
#include "engine/Canvas.h"
#include "engine/Collider.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Drawing.h"
#include "engine/Figure.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Painter.h"
#include "engine/Task.h"
#include <SDL.h>
#include <benchmark/benchmark.h>
#include <charconv>
#include <cstdlib>

namespace {
constexpr int fighters = 40, parts = 8, effects = 200, numbers = 60, panels = 12, elements = 15, queries = 200;
constexpr Vec2 screen{ 1080, 1920 };

// Where things are at a time; both versions move alike.
Vec2 FighterPlace(int i, float time) { return { (i % 8 - 3.5f) * 1.2f + std::sin(time + i) * 0.3f, (i / 8 - 2.5f) * 1.5f }; }
Vec2 EffectPlace(int i, float time) { return { std::sin(time * 0.7f + i * 0.61f) * 5, std::cos(time * 0.9f + i * 0.37f) * 8 }; }
Affine PartPlace(int part, float time)
{
    const float angle = std::sin(time * 3 + part) * 0.5f, c = std::cos(angle), s = std::sin(angle);
    return { c, s, -s, c, std::cos(part * 0.8f) * 0.3f, part * 0.2f };
}
constexpr Box partArea{ -0.25f, -0.25f, 0.5f, 0.5f };

// --- as the game does it

class Mover : public Component {
public:
    int number = 0;
    void OnFrame() override { Object().SetLocalPosition(FighterPlace(number, GameTime::RealSeconds())); }
};

// A body with seven limbs, all of which turn.
void WritePuppet()
{
    std::string bones = R"({"name": "limb0", "x": 0, "y": -60})", order = R"({"slot": "limb0", "bone": "limb0", "part": "limb"})", turns;
    for (int i = 0; i < parts; i++) {
        const std::string name = '"' + ("limb" + std::to_string(i)) + '"';
        if (i > 0) {
            bones += R"(, {"name": )" + name + R"(, "parent": "limb0", "x": )" + std::to_string(i * 9 - 36) + R"(, "y": -20})";
            order += R"(, {"slot": )" + name + R"(, "bone": )" + name + R"(, "part": "limb"})";
        }
        turns += (i ? ", " : "") + name + R"(: {"angle": [[0, -20], [0.3, 20], [0.6, -20]]})";
    }
    Content::Replace(
        "figures/puppet/body.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64"><path d="M4 4H60V60H4Z" fill="#FF0000"/></svg>)");
    Content::Replace("figures/puppet/body.json", R"({"limb": {"cell": [0, 0, 50, 50], "pivot": [25, 10]}})");
    Content::Replace("figures/puppet/figure.json",
        R"({"sheets": ["body"], "bones": [)" + bones + R"(], "order": [)" + order + R"(], "clips": {"run": {"length": 0.6, "loop": true, "bones": {)" + turns
            + "}}}}");
}

class Effect : public SpriteRenderer {
public:
    int number = 0;
    void OnFrame() override { Object().SetLocalPosition(EffectPlace(number, GameTime::RealSeconds())); }
};

class Number : public Label {
public:
    int number = 0;
    void OnFrame() override
    {
        char digits[16];
        const int value = 100'000 + static_cast<int>(GameTime::FrameCount()) * 37 % 800'000 + number;
        SetText({ digits, std::to_chars(digits, digits + 16, value).ptr });
        Object().SetLocalPosition(EffectPlace(number * 3, GameTime::RealSeconds()));
    }
};

// A window that nobody sees. It is tiny, because this machine's graphics card may be a program that takes the processor's
// caches for itself.
struct Window {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    Window()
    {
        if (!std::getenv("DISPLAY"))
            setenv("SDL_VIDEODRIVER", "offscreen", 0);
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        window = SDL_CreateWindow("benchmark", 0, 0, 16, 16, SDL_WINDOW_HIDDEN);
        renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    }
    ~Window()
    {
        SDL_DestroyRenderer(renderer);
        SDL_DestroyWindow(window);
    }
    void Send(SDL_Texture* texture, const Painter::Vertex* vertices, std::size_t vertexCount, const std::uint32_t* indices) const
    {
        SDL_RenderGeometryRaw(renderer, texture, &vertices->x, sizeof *vertices, reinterpret_cast<const SDL_Color*>(&vertices->color), sizeof *vertices,
            &vertices->u, sizeof *vertices, static_cast<int>(vertexCount), indices, static_cast<int>(vertexCount / 4 * 6), 4);
    }
    void Show() const
    {
        SDL_RenderPresent(renderer);
        SDL_RenderClear(renderer);
    }
};

struct Battle {
    Context context;
    Window window;
    Atlas atlas;
    Painter painter;
    Battle()
    {
        Log::SetEcho(false);
        atlas.SetRenderer(window.renderer);
        WritePuppet();
        GameObject& eye = GameObject::Create("eye");
        eye.tag = "MainCamera";
        eye.Add<Camera>();
        for (int i = 0; i < fighters; i++) {
            GameObject& object = GameObject::Create("fighter");
            object.layer = "Enemy";
            object.Add<Mover>().number = i;
            Figure& figure = object.Add<Figure>();
            figure.SetFigure("figures/puppet");
            figure.Play("run", { .share = i / 60.0f });
            object.Add<Collider>();
        }
        for (int i = 0; i < effects; i++) {
            Effect& effect = GameObject::Create("effect").Add<Effect>();
            effect.number = i;
            effect.sortingLayer = "Hit";
            effect.SetPicture("pictures/ui/badge");
        }
        for (int i = 0; i < numbers; i++) {
            GameObject& object = GameObject::Create("number");
            object.SetLocalScale({ 0.01f, 0.01f, 1 });
            Number& number = object.Add<Number>();
            number.number = i;
            number.sortingLayer = "Number";
            number.outline = 3;
            number.SetFontSize(48);
        }
        GameObject& canvas = GameObject::Create("canvas", nullptr, true);
        canvas.Add<Canvas>();
        for (int i = 0; i < panels; i++) {
            GameObject& panel = Element(canvas, { (i % 3 - 1) * 350.0f, (i / 3 - 1.5f) * 450 }, { 340, 440 }, "pictures/ui/panel");
            for (int k = 0; k < elements; k++)
                Element(panel, { (k % 3 - 1) * 100.0f, (k / 3 - 2) * 80.0f }, { 90, 70 }, "pictures/ui/check-on");
        }
    }
    static GameObject& Element(GameObject& parent, Vec2 place, Vec2 size, const char* picture)
    {
        GameObject& made = GameObject::Create("element", &parent, true);
        made.Rect()->SetAnchoredPosition(place);
        made.Rect()->SetSizeDelta(size);
        made.Add<Image>().SetPicture(picture);
        return made;
    }
    void RunFrame()
    {
        static const Name enemy = "Enemy";
        Loop::RunFrame(1.0 / 60);
        Collider* buffer[30];
        std::size_t found = 0;
        for (int i = 0; i < queries; i++)
            found += Overlap::Circle(EffectPlace(i, 0), 1.5f, enemy, buffer).size();
        benchmark::DoNotOptimize(found);
    }
    void Collect()
    {
        painter.Begin(atlas, screen, true);
        Drawing::Draw(painter);
        painter.End();
    }
    void Send()
    {
        for (const Painter::Batch& batch : painter.Batches())
            window.Send(atlas.At(batch.page).texture, painter.Vertices() + batch.firstVertex, batch.vertexCount, Painter::Order(batch.vertexCount));
    }
};

// --- written straight on SDL

struct Plain {
    Window window;
    SDL_Texture* texture;
    std::vector<Painter::Vertex> vertices;
    std::vector<std::uint32_t> indices;
    float time = 0;
    int frame = 0;

    Plain() : texture(SDL_CreateTexture(window.renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, 2048, 2048))
    {
        SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    }
    ~Plain() { SDL_DestroyTexture(texture); }

    void Quad(const Affine& place, const Box& area, float u, float v, float width, float height)
    {
        const std::uint32_t first = static_cast<std::uint32_t>(vertices.size());
        const Vec2 a = place.Point({ area.x, area.y }), b = place.Point({ area.x + area.width, area.y }), c = place.Point(area.Max()),
                   d = place.Point({ area.x, area.y + area.height });
        vertices.push_back({ a.x, a.y, {}, u, v });
        vertices.push_back({ b.x, b.y, {}, u + width, v });
        vertices.push_back({ c.x, c.y, {}, u + width, v + height });
        vertices.push_back({ d.x, d.y, {}, u, v + height });
        for (const std::uint32_t corner : { 0, 1, 2, 0, 2, 3 })
            indices.push_back(first + corner);
    }
    void RunFrame()
    {
        time += 1 / 60.0f;
        frame++;
        Vec2 places[fighters];
        for (int i = 0; i < fighters; i++)
            places[i] = FighterPlace(i, time);
        int found = 0;
        for (int i = 0; i < queries; i++)
            for (const Vec2 middle = EffectPlace(i, 0); const Vec2 place : places)
                found += (place - middle).SqrLength() <= 4;
        benchmark::DoNotOptimize(found);

        vertices.clear();
        indices.clear();
        const Affine toPixels{ 100, 0, 0, -100, 540, 960 };
        for (int i = 0; i < fighters; i++) {
            const Affine place = toPixels * Affine::Move(places[i]);
            for (int part = 0; part < parts; part++)
                Quad(place * PartPlace(part, time + i), partArea, part * 0.01f, 0, 0.02f, 0.02f);
        }
        for (int i = 0; i < effects; i++)
            Quad(toPixels * Affine::Move(EffectPlace(i, time)), { -0.2f, -0.2f, 0.4f, 0.4f }, 0.5f, 0, 0.02f, 0.02f);
        for (int i = 0; i < numbers; i++) {
            char digits[16];
            const char* end = std::to_chars(digits, digits + 16, 100'000 + frame * 37 % 800'000 + i).ptr;
            const Affine place = toPixels * Affine::Move(EffectPlace(i * 3, time));
            for (const float edge : { 0.03f, 0.0f }) // under the letters, then these
                for (const char* digit = digits; digit < end; digit++)
                    Quad(place, { (digit - digits - 3) * 0.28f - edge, -0.2f - edge, 0.28f + 2 * edge, 0.4f + 2 * edge }, (*digit - '0') * 0.02f, 0.5f, 0.02f,
                        0.03f);
        }
        const Affine toScreen{ 1, 0, 0, -1, 540, 960 };
        for (int i = 0; i < panels; i++) {
            const Vec2 middle{ (i % 3 - 1) * 350.0f, (i / 3 - 1.5f) * 450 };
            const float x[] = { -170, -142, 142, 170 }, y[] = { -220, -192, 192, 220 };
            for (int row = 0; row < 3; row++)
                for (int column = 0; column < 3; column++)
                    Quad(toScreen, { middle.x + x[column], middle.y + y[row], x[column + 1] - x[column], y[row + 1] - y[row] }, column * 0.02f, row * 0.02f,
                        0.02f, 0.02f);
            for (int k = 0; k < elements; k++)
                Quad(toScreen, Box::Around(middle + Vec2{ (k % 3 - 1) * 100.0f, (k / 3 - 2) * 80.0f }, { 90, 70 }), 0.3f, 0.3f, 0.04f, 0.04f);
        }
    }
};
}

// Up to where the frame is handed to the graphics card, whose work this machine may only imitate. On a machine that does
// other things too, compare the quickest frames.
template<class Frame>
static void Measure(benchmark::State& state, Frame frame, const Window& window)
{
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    };
    double quickest = 1;
    for (auto _ : state) {
        const double start = now();
        frame();
        const double seconds = now() - start;
        state.SetIterationTime(seconds);
        quickest = std::min(quickest, seconds);
        window.Show();
    }
    state.counters["quickest"] = quickest;
}

static void BattleUpdated(benchmark::State& state)
{
    Battle battle;
    for (auto _ : state)
        battle.RunFrame();
}
BENCHMARK(BattleUpdated);

static void BattleCollected(benchmark::State& state)
{
    Battle battle;
    for (auto _ : state)
        battle.RunFrame(), battle.Collect();
}
BENCHMARK(BattleCollected);

static void BattleFrame(benchmark::State& state)
{
    Battle battle;
    Measure(state, [&] { battle.RunFrame(), battle.Collect(), battle.Send(); }, battle.window);
    state.counters["errors"] = Log::Count(Log::Level::Error);
    state.counters["calls"] = static_cast<double>(battle.painter.Batches().size());
    state.counters["corners"] = static_cast<double>(battle.painter.VertexCount());
}
BENCHMARK(BattleFrame)->UseManualTime();

static void PlainFrame(benchmark::State& state)
{
    Plain plain;
    Measure(
        state, [&] { plain.RunFrame(), plain.window.Send(plain.texture, plain.vertices.data(), plain.vertices.size(), plain.indices.data()); }, plain.window);
    state.counters["corners"] = static_cast<double>(plain.vertices.size());
}
BENCHMARK(PlainFrame)->UseManualTime();
