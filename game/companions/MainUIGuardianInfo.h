#pragma once
#include "engine/GameObject.h"

class Image;
class Label;
struct MetaGuardianInfo;

// Beside the fight: who comes next, and when. Nothing while the preset has no guardian.
class MainUIGuardianInfo : public Component {
public:
    void OnFrame() override;
    FIELDS(Component, shown, icon, cover, seconds)

private:
    Needed<GameObject> shown;
    Needed<Image> icon, cover;
    Needed<Label> seconds;
    const MetaGuardianInfo* row = nullptr;
    int shownTenths = -1; // of a second
};
