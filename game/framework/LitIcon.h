#pragma once
#include "engine/Image.h"

// The same icon as another element shows, in another tint: over a lit button, or dull over a locked one.
class LitIcon : public Component {
public:
    void OnEnabled() override;
    FIELDS(Component, of, tint)

private:
    Needed<Image> of;
    std::string tint = "#FFF6DC"; // empty: its own
};
