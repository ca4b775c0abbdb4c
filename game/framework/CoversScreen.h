#pragma once
#include "engine/RectTransform.h"

// A scene of its own size that grows until it fills the rectangle around it, from its foot up; what is too much lies outside.
class CoversScreen : public Component {
public:
    void OnEnabled() override { OnLateFrame(); }
    void OnLateFrame() override;
    FIELDS(Component)
};
