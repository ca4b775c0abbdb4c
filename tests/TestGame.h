#pragma once
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include "engine/Robot.h"
#include "engine/StartOptions.h"
#include "engine/Template.h"
#include "framework/EventUtils.h"
#include <doctest/doctest.h>

// A fresh run without a window. Its clock stands still until a frame is run, and it is used as a player would:
//     TestGame game;
//     auto& popup = game.Show<ConfirmPopup>("templates/popups/ConfirmPopup");
//     game.Tap("confirmButton");
//     CHECK(game.Read("descText") == "Done");
struct TestGame {
    Context context;
    Robot robot{ [] { Loop::RunFrame(1.0 / 60); } };
    GameObject& screen = GameObject::Create("Screen", nullptr, true);

    TestGame()
    {
        Log::SetEcho(false);
        State<StartOptions>().seed = 1;
        State<StartOptions>().isOffline = true; // a game server may be running here
        screen.Add<Canvas>();
    }
    void Listen(EventName event, Handler<> handler) { EventUtils::AddEventListener(event, std::move(handler)); }
    void RunFrame() { robot.Frames(1); }
    void Advance(double seconds) { robot.Advance(seconds); }
    std::string Tap(std::string_view name) { return robot.Tap(name); }
    std::string Read(std::string_view name) { return robot.Read(name).text; }

    // A copy of a template on the screen, by the component at its root.
    template<class T> T& Show(Name path)
    {
        const auto loaded = Assets::Load<Template>(path);
        REQUIRE(loaded);
        T* shown = loaded->Model().Copy(&screen).template Get<T>();
        REQUIRE(shown);
        RunFrame(); // layouts have run
        return *shown;
    }
    template<class T> T& Add(GameObject& parent, std::string name, Box area) // from the parent's upper left corner, y downwards
    {
        GameObject& made = GameObject::Create(std::move(name), &parent, true);
        made.Rect()->SetAnchors({ 0, 1 }, { 0, 1 });
        made.Rect()->SetAnchoredPosition({ area.x + area.width / 2, -area.y - area.height / 2 });
        made.Rect()->SetSizeDelta(area.Size());
        return made.Add<T>();
    }
};
