#pragma once
#include "engine/FeatureCalls.h"
#include "engine/Graphic.h"
#include "engine/Input.h"
#include "engine/RectTransform.h"
#include "engine/Task.h"
#include "framework/UIUtils.h"

inline FeatureCall<void()> updateServerInfos{ "updateServerInfos" }; // starts the save of the player's whole state

// What a kind of popup is, said once in its class:
//
//     class HelpPopup : public CommonPopup {
//     public:
//         static constexpr PopupKind kind{ .path = "templates/popups/HelpPopup", .IsSaveWhenHidePopup = false };
//         static Task<Ref<HelpPopup>> CreatePopup(std::string title);
//         FIELDS(CommonPopup, titleText)
//         OPERATIONS(HelpPopup, CommonPopup)
//     private:
//         Ref<Label> titleText;
//     };
//     POPUP(HelpPopup) // in the .cpp, in place of COMPONENT
struct PopupKind {
    const char* path; // of its template
    std::string_view depthTag = UIUtils::DEPTH_40;
    bool isUnRelease = false;        // keeps its template for good
    bool isShowTriggered = true;     // opening raises PopupShow
    bool IsSaveWhenHidePopup = true; // hiding saves the player's state
    bool CanDuplicatePopup = false;  // opened again while it shows, there are two
    bool CanHideUseBackButton = true;
    bool IsBlockBackButton = false; // while it shows, the back key does nothing
    bool staysInFront = false;      // of all windows, also later ones: somebody has to read it
    std::string_view page = {};     // of the menu that it belongs to
    std::string_view pageTab = {};  // there, if it belongs to one
};

// Base of every window over a layer. It is made once and then shown and hidden: whatever fills it does so at each opening.
class CommonPopup : public Component {
public:
    virtual bool IsSaveWhenHidePopup() const { return kind->IsSaveWhenHidePopup; }
    virtual bool CanDuplicatePopup() const { return kind->CanDuplicatePopup; }
    virtual bool CanHideUseBackButton() const { return kind->CanHideUseBackButton; }
    virtual bool IsBlockBackButton() const { return kind->IsBlockBackButton; }
    virtual bool ClosesBeside() const { return CanHideUseBackButton() && !IsBlockBackButton(); } // a tap beside it does
    Name GetFilePath() const { return kind->path; }
    double CameAt() const { return cameAt; } // when it was opened and didn't show yet, in real seconds

    virtual void Show();                            // plays the opening motions that the template asks for
    virtual void Hide(bool isForceNotSave = false); // called by the popup manager: others use HidePopup
    virtual void OnClickCancelButton();             // close buttons and the back key

    void SetOnCancel(Handler<> onCancel) { this->onCancel = std::move(onCancel); } // cleared at each opening
    void AddOnHide(Handler<> onHide) { onHides.Add(std::move(onHide)); }           // runs at the next hiding only

    LifeTask PlayTween_PositionType(); // slides in
    LifeTask PlayTween_ScaleType();    // pops in
    void PlayTween_Immediately();

    // For every group of pages in it.
    void AllDisable();
    void AllEnable();
    void OnlyFirstEnable();

    void OnSetUp() override; // the building blocks Window and Page move by themselves
    void OnCreated() override;
    FIELDS(Component, isAutoPlayTween_PositionType, isAutoPlayTween_ScaleType, cg, holderRT, isPlaySound)
    OPERATIONS(CommonPopup, Component, OnClickCancelButton)

protected:
    bool isPlaySound = true;

private:
    friend class PopupManager;
    void StopTweens();

    const PopupKind* kind = nullptr;
    double cameAt = 0;
    bool isAutoPlayTween_PositionType = false, isAutoPlayTween_ScaleType = false;
    Ref<GroupAlpha> cg;          // fades the whole popup
    Ref<RectTransform> holderRT; // the part that moves
    Vec2 holderAnchoredPos;      // where it rests
    Handler<> onCancel;
    HandlerList<> onHides;
};

// A tap closes the popup around it.
class ClosesPopup : public PointerHandler {
public:
    bool isBeside = false; // it, not on it

    void OnPointerClick(const Pointer&) override;
    FIELDS(PointerHandler, isBeside)
};

// The back key presses it first, for it lies over its page.
class BackPresses : public Component {
public:
    void Press() { Get<PointerHandler>()->OnPointerClick({}); }
    FIELDS(Component)
};
