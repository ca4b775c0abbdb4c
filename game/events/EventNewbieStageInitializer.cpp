#include "events/EventNewbieStageInitializer.h"
#include "battle/StageUtils.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "events/EventNewbieStageUtils.h"
#include "events/EventsPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"

COMPONENT(EventNewbieStageInitializer)

static constexpr const char* pagePath = "templates/events/NewbieStagePage";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<EventNewbieStageInitializer>(pagePath) }; } };
static const EventPages::Fill page{ EventPage::EventNewbieStage,
    +[]() -> EventPageInfo {
        return { .path = pagePath,
            .lockId = "MainUI_StageChallengeEvent",
            .isAllReceived = EventNewbieStageRewards.IsAllReceived(),
            .hasRedDot = EventNewbieStageRewards.CanReceiveAny(),
            .endTime = EventNewbieStageUtils::GetEventEndDate() };
    } };

void EventNewbieStageInitializer::OnEnabled()
{
    for (const EventName change : { EventName::RefreshEventNewbieStage, EventName::RefreshStage }) // he fights on meanwhile
        EventUtils::Listen(Shown(), change, { this, &EventNewbieStageInitializer::Refresh });
}

void EventNewbieStageInitializer::Refresh()
{
    highStageText->SetText(Format(Text("ui_best"), StageUtils::GetStageSimpleString(StageUtils::GetCurrentStageHighLevel())));
    remainTimer->Object().SetActive(EventNewbieStageUtils::IsEventOngoing());
    remainTimer->SetInfo(EventNewbieStageUtils::GetEventEndDate().ticks, { this, &EventNewbieStageInitializer::Refresh });
    std::size_t place = 0;
    steps->Show<LadderSlot>(EventNewbieStageRewards.GetSteps(), [&](LadderSlot& slot, const LadderStep& step) {
        slot.SetInfo(EventNewbieStageRewards, place++, step,
            { .need = Text("ui_stage"),
                .amount = StageUtils::GetStageSimpleString(static_cast<int>(step.need)),
                .lock = EventNewbieStageUtils::IsLockedByOpenDay(step)
                          ? Format(Text("event_newbie_stage_lock_msg"), EventNewbieStageUtils::GetOpenDay(step))
                          : "" });
    });
}
