#pragma once
#include "engine/Image.h"
#include "engine/Label.h"
#include <functional>
#include <string>
#include <vector>

class RedDotActive;
class RemainTimer;
class SpriteChanger;
class UIButton;
class UITabGroupBase;

// One of a group's tabs. It shows its state when the group selects, so a change of `isDisable` is seen at the next SetTab.
class UITabBase : public Component {
public:
    std::function<bool()> onCheckCondition; // may this tab be selected by a tap? None: always
    std::string checkConditionLocalId;      // what a toast says when it may not

    virtual void SetTab(bool isSelected) { isSelect = isSelected; }
    virtual void SlideMarkFrom(const UITabBase&) {} // which was selected before
    void OnClickTab();

    void SetTitle(const std::string& title); // a text id or a finished text
    void SetTitle(const std::string& title, double arg);
    std::string GetTitle() const { return titleText->Text(); }
    void SetTitleColor(Color color);
    void SetRemainTimer(std::int64_t endTime); // ticks of the game's clock
    void ChangeRedDotTag(Name tag);            // which of the game's red dots it shows
    void SetRedDotOn(bool isOn);               // one of its own
    void SetImageFrame(Name imgPath);

    const std::string& GetKey() const { return key; }
    void SetKey(std::string next) { key = std::move(next); }
    bool IsSelect() const { return isSelect; }
    bool IsDisable() const { return isDisable; }
    void SetDisable(bool disable) { isDisable = disable; }
    void ShowLock(); // whether it can't be selected
    bool IsVisible() const { return Object().IsActiveSelf(); }
    void SetVisible(bool isVisible) { Object().SetActive(isVisible); } // a hidden one can still be selected by its key
    void SetTabGroup(UITabGroupBase* group) { tabGroup = group; }

    void OnSetUp() override;
    FIELDS(Component, isSelect, isDisable, key, tabImage, tabImageFrameSpriteChanger, button, titleText, remainTimer, redDotActive, onOffRedDot, padlock,
        checkConditionLocalId, tabGroup)
    OPERATIONS(UITabBase, Component, OnClickTab)

protected:
    bool isSelect = false, isDisable = false;
    Ref<UITabGroupBase> tabGroup;
    std::string key;
    Ref<Image> tabImage;
    Ref<SpriteChanger> tabImageFrameSpriteChanger;
    Ref<UIButton> button;
    Needed<Label> titleText;
    Ref<RemainTimer> remainTimer;
    Ref<RedDotActive> redDotActive;
    Ref<GameObject> onOffRedDot, padlock;
};

// The usual tab: pictures and colours for each state, and something that is only there while it is selected.
class UITab : public UITabBase {
public:
    void SetTab(bool isSelected) override;
    void SlideMarkFrom(const UITabBase& before) override;
    void SetImage(Name imgPath);
    template<class Row>
        requires requires(const Row& row) { row.imgPath; }
    void SetImage(const Row* row) // of a table
    {
        if (row)
            SetImage(row->imgPath);
    }
    FIELDS(UITabBase, selectSprite, iconSpriteChanger, unSelectSprite, disableSprite, selectOnOffObject, selectColor, unSelectColor, disableColor,
        useColorOption, selectSubColor, unSelectSubColor, useColorOptionSub, subGraphics)

private:
    static constexpr double ColorPressRatio = 0.8;
    static Color32 Darkened(Color32 color);

    PictureRef selectSprite, unSelectSprite, disableSprite;
    Ref<SpriteChanger> iconSpriteChanger;
    Needed<GameObject> selectOnOffObject;
    bool useColorOption = false; // of the button:
    Color32 selectColor, unSelectColor{ 59, 160, 255, 255 }, disableColor{ 0, 0, 0, 0 };
    bool useColorOptionSub = false; // of the title and further graphics:
    Color32 selectSubColor, unSelectSubColor{ 166, 165, 165, 255 };
    std::vector<Ref<Graphic>> subGraphics;
};
class UITabRedDot : public UITab {};
class UITabSmooth : public UITabBase {}; // in a smooth group, whose marker shows the selection
