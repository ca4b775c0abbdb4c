#pragma once
#include "data/MasteryTables.h"
#include "framework/PopupManager.h"

class AjitoLevelUp;
class GaugeDisplay;
class Image;
class Label;
class Particles;
class SlotGenerator;
class SuccessMotion;
class UIButton;

// What a building makes of one thing, at this level and the next.
class AjitoYieldRow : public Component {
public:
    void SetInfo(Name itemId, const std::string& now, const std::string& next);
    FIELDS(Component, icon, nameText, nowText, nextText, arrow)

private:
    Needed<Image> icon;
    Needed<Label> nameText, nowText, nextText;
    Needed<GameObject> arrow;
};

// The picture over the window of a building. When its level has risen, it jumps out of the dust.
class AjitoBuildPicture : public Component {
public:
    void SetInfo(BuildType buildType);
    FIELDS(Component, building, titleText, dust, success)

private:
    LifeTask Celebrate();

    Needed<Image> building;
    Needed<Label> titleText;
    Needed<Particles> dust;
    Needed<SuccessMotion> success;
    BuildType shownType{};
    int shownLevel = -1;
};

// A building: what it makes, what lies in its store, and its next level.
class AjitoBuildInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/mastery/AjitoBuildInfoPopup" };
    static Task<Ref<AjitoBuildInfoPopup>> CreatePopup(BuildType buildType) { return PopupManager::ShowPopup<AjitoBuildInfoPopup>(buildType); }
    static Task<> OpenSample() { co_await CreatePopup(BuildType::BlackSmith); }

    void SetInfo(BuildType buildType);
    void OnClickRewardButton();

    void OnEnabled() override;
    FIELDS(CommonPopup, picture, yields, nowLevelText, nextLevelText, storeText, storeGauge, storeSlots, collectButton, redDotObject, levelUp)
    OPERATIONS(AjitoBuildInfoPopup, CommonPopup, OnClickRewardButton)

private:
    void Refresh();
    void RefreshRewardTimeDisplay();
    LifeTask EachSecond();

    BuildType buildType{};
    Needed<AjitoBuildPicture> picture;
    Needed<SlotGenerator> yields, storeSlots;
    Needed<Label> nowLevelText, nextLevelText, storeText;
    Needed<GaugeDisplay> storeGauge;
    Needed<UIButton> collectButton;
    Needed<GameObject> redDotObject;
    Needed<AjitoLevelUp> levelUp;
};
