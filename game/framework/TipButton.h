#pragma once
#include "engine/GameObject.h"
#include "engine/Task.h"

// Shows a tip beside the button that it stands on, and takes it away again: at the next tap, after five seconds, or with its page.
class TipButton : public Component {
public:
    void OnClickTooltipBtn();
    void OnClickTooltipCloseBtn();

    void OnCreated() override;
    void OnDisabled() override { OnClickTooltipCloseBtn(); }
    FIELDS(Component, tip)

private:
    LifeTask HideLater(CancelToken touched);

    Needed<GameObject> tip;
    CancelSource tooltipCts;
};
