#pragma once
#include "data/MasteryTables.h"
#include "engine/Tween.h"
#include "framework/PopupManager.h"
#include "player/LateSave.h"

class ElementLamp;
class GrowthButton;
class Image;
class Label;
class OriginsNodeSlot;
class Particles;
class PriceDisplay;
class UIButton;

// One element in a panel's window, with what it costs to wake it.
class OriginsPanelActiveSlot : public Component {
public:
    void SetInfo(int panelType, int element);
    void OnClick() { onClick(); }
    ElementLamp& Lamp() const { return *lamp; }

    Event<> onClick;
    FIELDS(Component, lamp, price, priceDisplay, used, usedText)
    OPERATIONS(OriginsPanelActiveSlot, Component, OnClick)

private:
    Needed<ElementLamp> lamp;
    Needed<GameObject> price, used; // before and after it was tried
    Needed<PriceDisplay> priceDisplay;
    Needed<Label> usedText;
};

// Seven elements around one chance. Whatever comes of it, they sleep again afterwards.
class OriginsPanelPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/mastery/OriginsPanelPopup" };
    static Task<Ref<OriginsPanelPopup>> CreatePopup(int panelType = 1) { return PopupManager::ShowPopup<OriginsPanelPopup>(panelType); }

    void SetInfo(int panelType);
    void Refresh();
    void OnClickActiveSlot(int element);
    void OnClickAllActiveSlot();
    void OnClickReinforcePanel();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CommonPopup, titleText, chanceText, awakeCountText, activeRatioText, reinforceDescText1, reinforceDescText2, slots, beams, flash, sparks,
        allActiveButton, reinforceButton, reinforcePriceDisplay, maxObject, rules, close)
    OPERATIONS(OriginsPanelPopup, CommonPopup, OnClickAllActiveSlot, OnClickReinforcePanel)

private:
    void Wake(int element);
    LifeTask WakeAll(CancelToken cancelled);
    LifeTask Reinforce();
    void TellReinforced(); // also who leaves before the light has run together

    Needed<Label> titleText, chanceText, awakeCountText, activeRatioText, reinforceDescText1, reinforceDescText2;
    std::vector<Ref<OriginsPanelActiveSlot>> slots;
    std::vector<Ref<Image>> beams; // from each element to the middle
    Needed<Image> flash;
    Needed<Particles> sparks;
    Needed<UIButton> allActiveButton, reinforceButton;
    Needed<PriceDisplay> reinforcePriceDisplay;
    Needed<GameObject> maxObject, close;
    std::vector<Ref<GameObject>> rules; // how chance counts
    Tween beaming;
    CancelSource _allActiveCts;
    bool _isAllActiveRunning = false, isReinforcing = false, isRaised = false;
    int panelType = 1;
};

// The sheet of one node, at the foot of the map.
class OriginsNodePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/mastery/OriginsNodePopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<OriginsNodePopup>> CreatePopup(const MetaOriginsNodeInfo* row) { return PopupManager::ShowPopup<OriginsNodePopup>(row); }
    static Task<> OpenSample();

    void SetInfo(const MetaOriginsNodeInfo* row);
    void Refresh();
    void OnClickAwakeBtn();

    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CommonPopup, nodeSlot, nodeNameText, levelText, statText, reinforceButton, awakeButton, awakePriceDisplay)
    OPERATIONS(OriginsNodePopup, CommonPopup, OnClickAwakeBtn)

private:
    Needed<OriginsNodeSlot> nodeSlot;
    Needed<Label> nodeNameText, levelText, statText;
    Needed<GrowthButton> reinforceButton;
    Needed<UIButton> awakeButton;
    Needed<PriceDisplay> awakePriceDisplay;
    const MetaOriginsNodeInfo* metaOriginsNodeInfo = nullptr;
    LateSave save{ "OriginsNodeReinforce" };
};
