#pragma once
#include "engine/GameObject.h"
#include <optional>

// Lets an element come to its place from beside it: a new page, the mark of what is chosen.
class SlideMotion : public Component {
public:
    void From(float distance); // units to the right of its place

    void OnDisabled() override; // the next time it stands there at once
    FIELDS(Component)

private:
    std::optional<Vec2> rest; // its place, once it has slid
};
