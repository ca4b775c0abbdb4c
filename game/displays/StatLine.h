#pragma once
#include "data/StatId.h"
#include "engine/GameObject.h"
#include <string>

class Image;
class Label;

// What something brings, in the player's words: the building block StatRow, and others with an icon, a name and a value.
class StatLine : public Component {
public:
    void SetInfo(StatId stat, double value); // "+40%"
    void SetInfo(StatId stat, const std::string& finishedText);
    FIELDS(Component, icon, label, value)

private:
    Needed<Image> icon;
    Needed<Label> label, value;
};
