#pragma once
#include "framework/SwitchComponent.h"

// A page of things that are worn in presets. It follows the road's preset, or shows that of a dungeon.
class PresetPage : public CaseInitializer {
public:
    void Init(std::string) override { SetInfo(-1); }
    virtual void SetInfo(int presetId) = 0; // -1: the road's, whichever it is
};
