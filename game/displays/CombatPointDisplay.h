#pragma once
#include "engine/GameObject.h"

class Label;

// The hero's strength, kept up to date while it is hidden, too.
class CombatPointDisplay : public Component {
public:
    void RefreshCombatPoint();

    void OnCreated() override;
    FIELDS(Component, combatPointText)

private:
    Ref<Label> combatPointText;
};
