#pragma once
#include "data/MetaImageInfo.h"
#include "engine/GameObject.h"
#include "engine/Handler.h"
#include <functional>

class GaugeDisplay;
class Image;
class Label;
class SlotGenerator;

// Something that the player is to do, as it stands: the building block MissionRow shows it.
//     slots->Show<MissionDisplay>(rows, [this](MissionDisplay& slot, const Row* row) { slot.SetInfo(MissionOf(*row), [row] { Claim(*row); }); });
struct Mission {
    Name picture;
    std::string text; // a finished one
    double progress = 0, required = 0;
    ItemAmounts rewards;
    bool isClaimed = false;
    bool isLocked = false;                                   // can't be claimed yet, however far it is
    int timesLeft = 0;                                       // for which it can still be claimed, told from two on
    bool isCountingOn = false;                               // what is beyond one reward counts for the next, so that several may wait
    bool isRepeating = false;                                // has a colour of its own
    std::function<std::string(double amount)> writeAmount{}; // on its gauge; empty: plainly
};

class MissionDisplay : public Component {
public:
    void SetInfo(const Mission& mission, Handler<> onClaim);
    void ClickReceive() { onClaim(); }
    FIELDS(Component, kindIcon, descText, progressDisplay, rewardSlots)
    OPERATIONS(MissionDisplay, Component, ClickReceive)

private:
    Needed<Image> kindIcon;
    Needed<Label> descText;
    Needed<GaugeDisplay> progressDisplay;
    Needed<SlotGenerator> rewardSlots;
    Handler<> onClaim;
};
