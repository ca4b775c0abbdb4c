#include "engine/Display.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Drawing.h"
#include "engine/DrawnPictures.h"
#include "engine/Driver.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/MemoryScreen.h"
#include "engine/Painter.h"
#include "engine/PictureFile.h"
#include <SDL.h>
#include <SDL_image.h>
#include <algorithm>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstring>
#include <thread>

namespace {
constexpr Color32 ground{ 11, 17, 23, 255 }; // behind everything
constexpr std::chrono::nanoseconds frameLength{ 1'000'000'000 / 60 };

struct DisplayState {
    DrawnPictures drawn;
    Atlas atlas{ &drawn };
    Painter painter;
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr; // null: a window that is filled from memory
    bool isPaced = false;             // by the screen, which shows 60 pictures a second
    int early = 0;                    // pictures in a row that it took at once
    std::chrono::steady_clock::time_point nextFrame;

    // The last picture shown, to see whether anything has changed.
    std::vector<Painter::Vertex> shown;
    std::uint32_t shownAtlas = 0;

    ~DisplayState()
    {
        atlas.SetRenderer(nullptr);
        if (renderer)
            SDL_DestroyRenderer(renderer);
        if (window)
            SDL_DestroyWindow(window);
    }
};

void Collect(DisplayState& display, bool isHurried)
{
    display.drawn.SetHurried(isHurried);
    do {
        display.painter.Begin(display.atlas, Screen::Size(), isHurried);
        Drawing::Draw(display.painter);
    } while (!display.atlas.IsWhole());
}

void MakePictures(DisplayState& display)
{
    display.painter.End();
    display.drawn.EndFrame(Screen::Size());
}

bool IsChanged(DisplayState& display)
{
    const Painter& painter = display.painter;
    const std::size_t vertices = painter.VertexCount();
    const bool isSame = display.shownAtlas == display.atlas.Version() && display.shown.size() == vertices
                     && (vertices == 0 || !std::memcmp(display.shown.data(), painter.Vertices(), vertices * sizeof(Painter::Vertex)));
    if (!isSame) {
        display.shown.assign(painter.Vertices(), painter.Vertices() + vertices);
        display.shownAtlas = display.atlas.Version();
    }
    return !isSame;
}

Display::Shot FromMemory(const DisplayState& display)
{
    Display::Shot shot{ static_cast<int>(Screen::Size().x), static_cast<int>(Screen::Size().y), {} };
    shot.pixels.assign(static_cast<std::size_t>(shot.width) * shot.height, ground);
    DrawInMemory(display.painter, display.atlas, reinterpret_cast<std::uint32_t*>(shot.pixels.data()), shot.width, shot.height);
    return shot;
}

void SendToWindow(const DisplayState& display)
{
    SDL_SetRenderDrawColor(display.renderer, ground.r, ground.g, ground.b, ground.a);
    SDL_RenderClear(display.renderer);
    for (const Painter::Batch& batch : display.painter.Batches()) {
        const Painter::Vertex* first = display.painter.Vertices() + batch.firstVertex;
        SDL_RenderGeometryRaw(display.renderer, display.atlas.At(batch.page).texture, &first->x, sizeof *first,
            reinterpret_cast<const SDL_Color*>(&first->color), sizeof *first, &first->u, sizeof *first, static_cast<int>(batch.vertexCount),
            Painter::Order(batch.vertexCount), static_cast<int>(batch.vertexCount / 4 * 6), 4);
    }
}

// A phone's shape that fits the screen with the window's frame.
Vec2 UsualSize()
{
    constexpr Vec2 most{ 540, 960 };
    constexpr float share = 0.92f;
    SDL_Rect free{};
    if (SDL_GetDisplayUsableBounds(0, &free) != 0)
        return most;
    const float scale = std::min({ 1.0f, free.w * share / most.x, free.h * share / most.y });
    return { std::floor(most.x * scale), std::floor(most.y * scale) };
}

// The hero's face, for the window's frame and the desktop's bar.
void GiveIcon(SDL_Window* window)
{
    constexpr int side = 128;
    std::vector<std::uint32_t> texels = PictureFile(Content::ReadText("pictures/ui/portrait.svg").value_or("")).Rows(side, side, 0, side);
    if (texels.empty())
        return;
    SDL_Surface* face = SDL_CreateRGBSurfaceWithFormatFrom(texels.data(), side, side, 32, side * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, face);
    SDL_FreeSurface(face);
}

void TakeSize(const DisplayState& display)
{
    int width = 0, height = 0;
    if (display.renderer)
        SDL_GetRendererOutputSize(display.renderer, &width, &height);
    else
        SDL_GetWindowSize(display.window, &width, &height);
    if (width > 0 && height > 0)
        Screen::SetSize({ static_cast<float>(width), static_cast<float>(height) });
}
}

bool Display::Open(const std::string& title, Vec2 pixels)
{
    DisplayState& display = State<DisplayState>();
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"); // a window among others: the desktop keeps its shadows and effects
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");          // a long sentence is told whole while it is put together
    const bool isReady = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
    // Where nothing shows a window, the library makes one that nobody sees.
    if (isReady && !std::strcmp(SDL_GetCurrentVideoDriver(), "offscreen") && !SDL_GetHint(SDL_HINT_VIDEODRIVER))
        SDL_SetError("there is no screen. From a desktop's terminal it opens; --drive plays without one");
    else if (isReady) {
        if (pixels == Vec2{})
            pixels = UsualSize();
        display.window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, static_cast<int>(pixels.x), static_cast<int>(pixels.y),
            SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    }
    if (!display.window) {
        Log::Error(std::string("[Display] No window: ") + SDL_GetError());
        return false;
    }
    if (std::signal(SIGHUP, SIG_IGN) != SIG_IGN) // a closed terminal ends the program as Ctrl-C does, unless it was told to stay
        std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    GiveIcon(display.window);
    SDL_DisplayMode mode{};
    SDL_GetWindowDisplayMode(display.window, &mode);
    display.isPaced = mode.refresh_rate >= 55 && mode.refresh_rate <= 65;
    display.renderer = SDL_CreateRenderer(display.window, -1, SDL_RENDERER_ACCELERATED | (display.isPaced ? SDL_RENDERER_PRESENTVSYNC : 0));
    if (!display.renderer)
        Log::Warning(std::string("[Display] Drawing without a graphics card: ") + SDL_GetError());
    display.atlas.SetRenderer(display.renderer);
    SDL_SetWindowMinimumSize(display.window, 270, 480); // not before the renderer, whose making loses it
    SDL_DisableScreenSaver();
    TakeSize(display);
    // The making of the renderer may hide the window and show it again. Nobody has paused the game.
    SDL_PumpEvents();
    SDL_FlushEvent(SDL_WINDOWEVENT);
    return true;
}

void Display::Close()
{
    DisplayState& display = State<DisplayState>();
    display.atlas.SetRenderer(nullptr);
    if (SDL_Renderer* renderer = std::exchange(display.renderer, nullptr))
        SDL_DestroyRenderer(renderer);
    if (SDL_Window* window = std::exchange(display.window, nullptr))
        SDL_DestroyWindow(window);
}

void Display::Resize(Vec2 pixels)
{
    if (SDL_Window* window = State<DisplayState>().window)
        SDL_SetWindowSize(window, static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    else
        Screen::SetSize(pixels);
}

bool Display::IsOpen() { return State<DisplayState>().window; }

void Display::TakeTextureMemory()
{
    DisplayState& display = State<DisplayState>();
    if (display.renderer)
        return;
    if (!display.atlas.Bytes())
        display.atlas.NextFrame();     // opens the first page
    constexpr std::size_t step = 1024; // the system gives it by pages
    for (std::size_t i = 0; i < display.atlas.Bytes() / 4; i += step) {
        volatile std::uint32_t& texel = display.atlas.At(0).texels[i];
        texel = texel;
    }
}

std::size_t Display::TextureBytes() { return State<DisplayState>().atlas.Bytes(); }

void Display::Handle(const SDL_Event& event)
{
    DisplayState& display = State<DisplayState>();
    if (event.type == SDL_QUIT)
        return Loop::Quit();
    if (event.type == SDL_RENDER_DEVICE_RESET) // the textures are gone
        return display.atlas.SetRenderer(display.renderer);
    if (event.type != SDL_WINDOWEVENT || !display.window)
        return;
    display.shown.clear(); // what was covered has to be drawn again
    switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: return TakeSize(display);
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
        SDL_EnableScreenSaver(); // nobody looks
        return Loop::SetPaused(true);
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED: SDL_DisableScreenSaver(); return Loop::SetPaused(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED: return Loop::SetFocus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST: return Loop::SetFocus(false);
    default: return;
    }
}

Vec2 Display::ToPixels(Vec2 point)
{
    int width = 0, height = 0;
    if (SDL_Window* window = State<DisplayState>().window)
        SDL_GetWindowSize(window, &width, &height);
    return width && height ? Vec2{ point.x * Screen::Size().x / width, point.y * Screen::Size().y / height } : point;
}

void Display::Present()
{
    DisplayState& display = State<DisplayState>();
    if (!display.window)
        return;
    bool isShown = false;
    if (!Loop::IsPaused()) {
        Collect(display, true);
        MakePictures(display);
        isShown = IsChanged(display);
    }
    if (isShown && display.renderer) {
        SendToWindow(display);
        SDL_RenderPresent(display.renderer);
    } else if (isShown) {
        Shot shot = FromMemory(display);
        if (SDL_Surface* drawn = SDL_CreateRGBSurfaceWithFormatFrom(shot.pixels.data(), shot.width, shot.height, 32, shot.width * 4, SDL_PIXELFORMAT_RGBA32)) {
            SDL_BlitSurface(drawn, nullptr, SDL_GetWindowSurface(display.window), nullptr);
            SDL_FreeSurface(drawn);
            SDL_UpdateWindowSurface(display.window);
        }
    }
    const auto now = std::chrono::steady_clock::now();
    // Some screens wait for no picture of a window that others cover. They are asked again each second.
    constexpr int patience = 10;
    display.early = display.nextFrame - now > frameLength / 4 ? (display.early + 1) % 60 : 0;
    if (!(isShown && display.isPaced && display.renderer && display.early < patience)) {
        // An answer from the server ends the rest: a start asks for twenty things, one after the other.
        const std::chrono::duration<double> rest = display.nextFrame - now;
        const bool isAnswered =
            rest.count() > 0 && awaitAnswers && awaitAnswers(rest.count())
            && std::chrono::steady_clock::now() < display.nextFrame - std::chrono::milliseconds(1);
        if (!isAnswered)
            std::this_thread::sleep_until(display.nextFrame);
    }
    display.nextFrame = std::clamp(display.nextFrame + frameLength, now, std::chrono::steady_clock::now() + frameLength);
}

void Display::Rehearse(NewPictures pictures)
{
    DisplayState& display = State<DisplayState>();
    Collect(display, true);
    if (pictures == NewPictures::Rastered)
        MakePictures(display);
}

Display::Shot Display::TakePicture()
{
    DisplayState& display = State<DisplayState>();
    Collect(display, false);
    display.painter.End();
    if (!display.renderer)
        return FromMemory(display);
    SendToWindow(display);
    Shot shot{ static_cast<int>(Screen::Size().x), static_cast<int>(Screen::Size().y), {} };
    shot.pixels.resize(static_cast<std::size_t>(shot.width) * shot.height);
    SDL_RenderReadPixels(display.renderer, nullptr, SDL_PIXELFORMAT_RGBA32, shot.pixels.data(), shot.width * 4);
    display.shown.clear();
    return shot;
}

bool Display::Save(const std::string& file)
{
    Shot shot = TakePicture();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(shot.pixels.data(), shot.width, shot.height, 32, shot.width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool isSaved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
    if (!isSaved)
        Log::Error("[Display] Can't write " + file + ": " + SDL_GetError());
    SDL_FreeSurface(surface);
    return isSaved;
}
