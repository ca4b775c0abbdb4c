#include "engine/Loop.h"
#include "framework/EndOfFrameManager.h"
#include "framework/EventUtils.h"
#include <doctest/doctest.h>

namespace {
struct Fixture {
    Context context;
    std::string heard;
    Fixture() { Log::SetEcho(false); }
    void Frame() { Loop::RunFrame(1.0 / 60); }
};
}

TEST_CASE_FIXTURE(Fixture, "Equal events of one frame run once, those without argument first, then texts, then numbers")
{
    EventUtils::AddEventListener(EventName::RefreshItemAmount, [&](Name item) { heard += item.Text() + " "; });
    EventUtils::AddEventListener(EventName::RefreshPetInfo, [&](int id) { heard += std::to_string(id) + " "; });
    EventUtils::AddEventListener(EventName::RefreshStat, [&] { heard += "stat "; });
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshPetInfo, 4);
    for (int i = 0; i < 50; i++)
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshItemAmount, "item_gold");
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshItemAmount, "item_exp");
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    CHECK(heard == "");
    Frame();
    CHECK(heard == "stat item_gold item_exp 4 ");
    Frame();
    CHECK(heard == "stat item_gold item_exp 4 ");
}

TEST_CASE_FIXTURE(Fixture, "A failing listener costs one error line, and the next frame merges again")
{
    EventUtils::AddEventListener(EventName::RefreshRank, [] { throw std::runtime_error("broken"); });
    EventUtils::AddEventListener(EventName::RefreshGuildInfo, [&] {
        heard += "guild ";
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshPetInfo, 1); // inside the flush: at once
    });
    EventUtils::AddEventListener(EventName::RefreshPetInfo, [&](int) { heard += "pet "; });
    for (int frame = 1; frame <= 2; frame++) {
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshRank);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshGuildInfo);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshGuildInfo);
        Frame();
        CHECK(Log::Count(Log::Level::Error) == frame);
    }
    CHECK(heard == "guild pet guild pet ");
    CHECK(Log::Count(Log::Level::Warning) == 2); // "lock add RefreshPetInfo"
}

TEST_CASE_FIXTURE(Fixture, "A trigger walks the listeners as they were, and a listener is removed by naming it again")
{
    struct View {
        std::string& heard;
        void Refresh()
        {
            heard += "view ";
            EventUtils::RemoveEventListener(EventName::RefreshStage, { this, &View::Refresh });
        }
    } view{ heard };
    EventUtils::AddEventListener(EventName::RefreshStage, { &view, &View::Refresh });
    EventUtils::AddEventListener(EventName::RefreshStage, { &view, &View::Refresh });
    EventUtils::AddEventListener(EventName::RefreshStage, [&] { heard += "other "; });
    EventUtils::TriggerEventListener(EventName::RefreshStage);
    EventUtils::TriggerEventListener(EventName::RefreshStage);
    CHECK(heard == "view view other other ");
}
