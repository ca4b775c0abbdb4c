#pragma once
#include "framework/SwitchComponent.h"

class Label;
class RemainTimer;
class SlotGenerator;

// The stages that a newcomer has reached, and what they bring.
class EventNewbieStageInitializer : public CaseInitializer {
public:
    void Init(std::string) override { Refresh(); }

    void OnEnabled() override;
    FIELDS(CaseInitializer, highStageText, remainTimer, steps)

private:
    void Refresh();
    Needed<Label> highStageText;
    Needed<RemainTimer> remainTimer;
    Needed<SlotGenerator> steps;
};
