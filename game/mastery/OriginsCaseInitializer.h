#pragma once
#include "data/MasteryTables.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "framework/SwitchComponent.h"

class Image;
class Label;
class SlotGenerator;
class SuccessMotion;
class UITabGroupBase;

// A star on the great tree. Its frame tells its rarity, its sign fills up with the level.
class OriginsNodeSlot : public Component {
public:
    void SetInfo(const MetaOriginsNodeInfo* row);
    void Refresh();
    void PlayReinforceParticle();
    void OnClick() { onClick(); }
    const MetaOriginsNodeInfo* Row() const { return metaOriginsNodeInfo; }

    Event<> onClick;
    void OnEnabled() override;
    FIELDS(Component, glow, star, nodeSprite, progressSprite, lockGbj, unlockLevelText, selectedGbj, statText, rarityText, success)
    OPERATIONS(OriginsNodeSlot, Component, OnClick)

private:
    Needed<Image> glow, star, nodeSprite, progressSprite;
    Needed<GameObject> lockGbj, selectedGbj;
    Needed<Label> unlockLevelText, rarityText;
    Ref<Label> statText; // where nobody else tells it
    Needed<SuccessMotion> success;
    const MetaOriginsNodeInfo* metaOriginsNodeInfo = nullptr;
    int _prevLevel = 0;
    double _lastParticleTime = -1;
};

// One of the elements that sleep in a panel.
class ElementLamp : public Component {
public:
    void Show(int panelType, int element);
    void Flare(); // it wakes
    FIELDS(Component, ring, glow, sign, cross, success)

private:
    Needed<Image> ring, glow, sign;
    Needed<GameObject> cross;
    Needed<SuccessMotion> success;
};

// The night sky with one part of the tree at a time.
class OriginsCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void OnClickTab(const std::string& key);
    void OnClickOriginsPanelPopup() { OpenPanel(); }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CaseInitializer, tabGroup, tree, panelTitleText, panelStatText, nodes, places, wakingLight, waking, wakeButton, lamps, awakeCountText, chanceText)
    OPERATIONS(OriginsCaseInitializer, CaseInitializer, OnClickOriginsPanelPopup)

private:
    LifeTask OpenPanel();
    LifeTask WakeNodes(int levelBefore);

    Needed<UITabGroupBase> tabGroup; // keys are the panels' types
    Needed<Image> tree, wakingLight;
    Needed<Label> panelTitleText, panelStatText, awakeCountText, chanceText;
    Needed<SlotGenerator> nodes;
    std::vector<Ref<GameObject>> places; // of each panel's nodes: the children
    Needed<GameObject> waking;           // what brings the panel's next level
    Needed<GameObject> wakeButton;
    std::vector<Ref<ElementLamp>> lamps;
    Tween running;
    int _curPanelType = 1;
};
