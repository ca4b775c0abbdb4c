#pragma once
#include "equipment/ArtifactInfo.h"

class ArtifactSlot;
class GrowthButton;
class Label;
class SlotGenerator;
class SuccessMotion;
class TagSlot;

// A line of what an artifact brings, beside another one better or worse.
class ArtifactOptionSlot : public Component {
public:
    enum class ArrowType { None, Up, Down };
    void SetInfo(StatId stat, double value, ArrowType arrow);

    void OnCreated() override;
    FIELDS(Component, label, value, upArrow, downArrow)

private:
    Needed<Label> label, value;
    Ref<GameObject> upArrow, downArrow;
    Color ownColor;
};

// All about one artifact. A worn one can be raised here, another one put on or taken apart: the template says which.
class ArtifactInfoPanel : public Component {
public:
    void SetInfo(ServerArtifactInfo& artifact);
    void Refresh();

    void OnClickEquipButton();
    void OnClickDisassembleButton();
    void OnClickLevelChangeBtn();
    FIELDS(Component, artifactSlot, artifactName, artifactLevel, rarityText, elementTag, optionSlots, levelUpButton, levelUpParticle, equipButtonText)
    OPERATIONS(ArtifactInfoPanel, Component, OnClickEquipButton, OnClickDisassembleButton, OnClickLevelChangeBtn)

private:
    void ShowStats();

    Ref<ServerArtifactInfo> shown;
    Ref<ArtifactSlot> artifactSlot;
    Needed<Label> artifactName, rarityText;
    Ref<Label> artifactLevel, equipButtonText;
    Needed<TagSlot> elementTag;
    Needed<SlotGenerator> optionSlots;
    Ref<GrowthButton> levelUpButton;
    Ref<SuccessMotion> levelUpParticle;
    int consecutiveLevelUpCount = 0; // in this hold
};
