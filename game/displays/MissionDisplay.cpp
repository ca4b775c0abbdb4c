#include "displays/MissionDisplay.h"
#include "displays/BuyItemSlot.h"
#include "engine/Format.h"
#include "framework/ClaimDisplay.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"

COMPONENT(MissionDisplay)

void MissionDisplay::SetInfo(const Mission& mission, Handler<> next)
{
    constexpr Color repeating{ 0.86f, 0.89f, 1 };
    onClaim = std::move(next);
    kindIcon->SetPicture(mission.picture);
    descText->SetText(mission.timesLeft > 1 ? Format("{0} ({1})", mission.text, Format(Text("remain_count"), mission.timesLeft)) : mission.text);
    progressDisplay->SetWriter(mission.writeAmount);
    // Some count on after the last reward, towards one that never comes.
    const bool isFull = mission.isClaimed || (mission.progress > mission.required && !mission.isCountingOn);
    progressDisplay->SetInfo(isFull ? mission.required : mission.progress, mission.required);
    BuyItemSlot::ShowAll(*rewardSlots, mission.rewards);
    auto* claim = Get<ClaimDisplay>();
    claim->SetUsualColor(mission.isRepeating ? repeating : Color{});
    claim->SetState(ClaimStateOf(mission.isClaimed, !mission.isLocked && mission.progress >= mission.required));
}
