#pragma once
#include "framework/SwitchComponent.h"

// A page of things that are worn in presets. It follows the road's preset, which its PresetBar shows, or shows that of a dungeon.
class PresetPage : public CaseInitializer {
public:
    void Init(std::string) override { SetInfo(-1); }
    void SetInfo(int presetId); // -1: the road's, whichever it is
    void OnEnabled() override;

protected:
    virtual void Open() = 0;    // shows the preset, and nothing is chosen yet
    virtual void Refresh() = 0; // another preset is in force on the road
    int Preset() const;
    bool IsRoads() const { return dungeonPreset == -1; }

private:
    int dungeonPreset = -1;
};
