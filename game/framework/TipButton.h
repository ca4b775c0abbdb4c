#pragma once
#include "engine/GameObject.h"

// Shows a tip for the button that it stands on, and takes it away again: at the next touch, wherever it is, or with its page. A SelfDisable
// on the tip ends it by itself.
class TipButton : public Component {
public:
    void OnClickTooltipBtn() { tip->SetActive(!tip->IsActiveSelf()); }

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { tip->SetActive(false); }
    FIELDS(Component, tip)

private:
    Needed<GameObject> tip;
};
