#pragma once
#include "engine/Label.h"
#include "framework/ItemDisplayBase.h"
#include "framework/PopupManager.h"

// Messages and questions. The text is an id, or a finished text.
//     ConfirmPopup::CreatePopup("loginFailed").Forget();
//     YNPopup::CreatePopup("Quit_ConfirmPopup", [] { Loop::Quit(); }).Forget();

class ConfirmPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/ConfirmPopup",
        .isUnRelease = true,
        .IsSaveWhenHidePopup = false,
        .CanDuplicatePopup = true,
        .CanHideUseBackButton = false,
        .IsBlockBackButton = true,
        .staysInFront = true };
    static Task<Ref<ConfirmPopup>> CreatePopup(
        std::string localId, Handler<> onConfirm = {}, Handler<> onCancel = {}, std::string_view depthTag = kind.depthTag);
    static Task<> OpenSample();

    void SetInfo(const std::string& localId, Handler<> onConfirm = {}, Handler<> onClickCancel = {});
    void OnClickConfirm();
    FIELDS(CommonPopup, descText, contentSizeFitter)
    OPERATIONS(ConfirmPopup, CommonPopup, OnClickConfirm)

private:
    Needed<Label> descText;
    Needed<GameObject> contentSizeFitter; // the box that grows with the text
    Handler<> onConfirm;
};

struct QuestionOptions {
    bool isWarning = false;
    bool needsAnswer = false; // a tap beside it is none: "No" would cost him something
    std::string_view uiDepth = UIUtils::DEPTH_40;
};

// What the questions share. Each look is a kind of its own: an open one of one kind isn't taken for another.
class QuestionPopup : public CommonPopup {
public:
    void SetInfo(const std::string& localId, Handler<> onConfirm, Handler<> onClickCancel, const QuestionOptions& options);
    void SetTopItemDisplay(Name itemId); // what a purchase will spend
    void OnClickConfirm();
    bool ClosesBeside() const override { return !needsAnswer; }
    FIELDS(CommonPopup, warningGbj, descText, contentSizeFitter, itemDisplay, yesText, noText)
    OPERATIONS(QuestionPopup, CommonPopup, OnClickConfirm)

private:
    Needed<GameObject> warningGbj, contentSizeFitter;
    Needed<Label> descText, yesText, noText;
    Needed<ItemDisplayBase> itemDisplay;
    Handler<> onConfirm;
    bool needsAnswer = false;
};

class YNPopup : public QuestionPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/popups/YNPopup", .isUnRelease = true, .IsSaveWhenHidePopup = false, .CanDuplicatePopup = true, .staysInFront = true
    };
    static Task<Ref<YNPopup>> CreatePopup(std::string localId, Handler<> callbackConfirm = {}, Handler<> onClickCancel = {}, QuestionOptions options = {});
    static Task<> OpenSample();
    FIELDS(QuestionPopup)
    OPERATIONS(YNPopup, QuestionPopup)
};

// With the looks of the store review.
class YNPopupForReview : public QuestionPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/popups/YNPopupForReview", .isUnRelease = true, .IsSaveWhenHidePopup = false, .CanDuplicatePopup = true, .staysInFront = true
    };
    static Task<Ref<YNPopupForReview>> CreatePopup(
        std::string localId, Handler<> callbackConfirm = {}, Handler<> onClickCancel = {}, QuestionOptions options = {});
    static Task<> OpenSample();
    FIELDS(QuestionPopup)
    OPERATIONS(YNPopupForReview, QuestionPopup)
};

// A long message that scrolls. Its action runs once it is closed.
class ScrollConfirmPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/ScrollConfirmPopup", .IsSaveWhenHidePopup = false, .staysInFront = true };
    static Task<Ref<ScrollConfirmPopup>> CreatePopup(std::string localId, Handler<> onClickConfirm = {});
    static Task<> OpenSample();

    void SetInfo(const std::string& localId, Handler<> onClickConfirm);
    void ClickConfirmButton();
    FIELDS(CommonPopup, text, contentSizeFitter)
    OPERATIONS(ScrollConfirmPopup, CommonPopup, ClickConfirmButton)

private:
    Needed<Label> text;
    Needed<GameObject> contentSizeFitter;
    Handler<> onClickConfirm;
};
