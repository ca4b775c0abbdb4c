#pragma once
#include "equipment/ArtifactInfo.h"
#include "framework/SwitchComponent.h"

class GaugeDisplay;
class Graphic;
class Image;
class ItemDisplay;
class Label;
class SuccessMotion;
class UIButton;

// How far the player is with making artifacts: the level, and what is missing to the next one.
class ArtifactRateLevelPanel : public Component {
public:
    void SetInfo();

    void OnEnabled() override;
    FIELDS(Component, levelText, _expInfoGaugeDisplay, _expInfoText)

private:
    Needed<Label> levelText, _expInfoText;
    Needed<GaugeDisplay> _expInfoGaugeDisplay;
};

// Artifacts are ordered here, with more and more at once while the button is held. The maker goes on without the page; the best that
// he has made stands in his ring until the player collects it.
class ArtifactMakePanel : public Component {
public:
    void SetInfo();

    void OnClickExecuteConfirmPopup();
    void OnClickArtifactRateButton();
    void OnClickInventoryButton();

    void OnCreated() override;
    void OnEnabled() override;
    void OnLateFrame() override { Refresh(); }
    FIELDS(Component, _makeDescGbj, _remainingGaugeDisplay, _remainingGaugeText, _makeButton, makePrice, _makeResutIconSpriteChanger, _executeConfirmButton,
        _confirmArtifactCount, confirmBadge, bestText, _makeEffect_Idle, _makeEffect_Making, _makeEffect_Finish, iconBack, ring, bagButton)
    OPERATIONS(ArtifactMakePanel, Component, OnClickExecuteConfirmPopup, OnClickArtifactRateButton, OnClickInventoryButton)

private:
    void OnClickExecuteMakeArtifact(); // again and again while the button is held
    void OnArtifactMakeStart();
    void OnArtifactMakeComplete(ServerArtifactInfo& made);
    void Refresh();
    void ShowMade();

    Needed<GameObject> _makeDescGbj, confirmBadge, _makeEffect_Idle, _makeEffect_Making, ring;
    Needed<GaugeDisplay> _remainingGaugeDisplay;
    Needed<Label> _remainingGaugeText, _confirmArtifactCount, bestText;
    Needed<ItemDisplay> makePrice;
    Needed<UIButton> _makeButton, _executeConfirmButton, bagButton;
    Needed<Image> _makeResutIconSpriteChanger;
    Needed<SuccessMotion> _makeEffect_Finish;
    Needed<Graphic> iconBack;    // shines in the colour of the best one
    int _reservedMakeCount = -1; // as shown; -1: anew
    Ref<ServerArtifactInfo> _makeResultArtifactInfo;
    double _makeStartTime = 0; // of this press, in real seconds
};

// The page of a tab.
class ArtifactInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    FIELDS(CaseInitializer)
};
