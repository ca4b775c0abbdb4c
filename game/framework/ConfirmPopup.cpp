#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"

POPUP(ConfirmPopup)
POPUP(YNPopup)
POPUP(YNPopupForReview)
POPUP(ScrollConfirmPopup)

static void ShowText(Label& label, const std::string& localId, GameObject& box)
{
    label.SetText(LocalUtils::GetLocalText(localId));
    UIUtils::Refresh(box);
}

// --- a message -------------------------------------------------------------------------------------------------------

Task<Ref<ConfirmPopup>> ConfirmPopup::CreatePopup(std::string localId, Handler<> onConfirm, Handler<> onCancel, std::string_view depthTag)
{
    const Ref<ConfirmPopup> popup = co_await PopupManager::CreatePopup<ConfirmPopup>(depthTag);
    if (popup)
        popup->SetInfo(localId, onConfirm, onCancel);
    co_return popup;
}

void ConfirmPopup::SetInfo(const std::string& localId, Handler<> confirm, Handler<> onClickCancel)
{
    onConfirm = std::move(confirm);
    SetOnCancel(std::move(onClickCancel));
    ShowText(*descText, localId, *contentSizeFitter);
    SoundManager::PlayUI("Sfx_UI_MsgBoxPopup");
}

void ConfirmPopup::OnClickConfirm()
{
    if (onConfirm)
        onConfirm();
    PopupManager::Instance()->HidePopup(this);
}

Task<> ConfirmPopup::OpenSample() { co_await CreatePopup("loginFailed"); }

// --- a question ------------------------------------------------------------------------------------------------------

template<class T>
static Task<Ref<T>> Ask(std::string localId, Handler<> onConfirm, Handler<> onCancel, QuestionOptions options)
{
    const Ref<T> popup = co_await PopupManager::CreatePopup<T>(options.uiDepth);
    if (popup)
        popup->SetInfo(localId, onConfirm, onCancel, options);
    co_return popup;
}

Task<Ref<YNPopup>> YNPopup::CreatePopup(std::string localId, Handler<> callbackConfirm, Handler<> onClickCancel, QuestionOptions options)
{
    return Ask<YNPopup>(std::move(localId), std::move(callbackConfirm), std::move(onClickCancel), options);
}

Task<Ref<YNPopupForReview>> YNPopupForReview::CreatePopup(std::string localId, Handler<> callbackConfirm, Handler<> onClickCancel, QuestionOptions options)
{
    return Ask<YNPopupForReview>(std::move(localId), std::move(callbackConfirm), std::move(onClickCancel), options);
}

void QuestionPopup::SetInfo(const std::string& localId, Handler<> confirm, Handler<> onClickCancel, const QuestionOptions& options)
{
    yesText->SetText(Text("Yes"));
    noText->SetText(Text("No"));
    warningGbj->SetActive(options.isWarning);
    itemDisplay->Object().SetActive(false);
    onConfirm = std::move(confirm);
    needsAnswer = options.needsAnswer;
    SetOnCancel(std::move(onClickCancel));
    ShowText(*descText, localId, *contentSizeFitter);
    SoundManager::PlayUI(options.isWarning ? "Sfx_UI_AlertPopup" : "Sfx_UI_MsgBoxPopup");
}

void QuestionPopup::SetTopItemDisplay(Name itemId)
{
    itemDisplay->Object().SetActive(true);
    itemDisplay->SetInfo(itemId, 0);
}

void QuestionPopup::OnClickConfirm()
{
    if (onConfirm)
        onConfirm();
    PopupManager::Instance()->HidePopup(this);
}

Task<> YNPopup::OpenSample() { co_await CreatePopup("Quit_ConfirmPopup"); }
Task<> YNPopupForReview::OpenSample() { co_await CreatePopup("reviewAsk"); }

// --- a long message --------------------------------------------------------------------------------------------------

Task<Ref<ScrollConfirmPopup>> ScrollConfirmPopup::CreatePopup(std::string localId, Handler<> onClickConfirm)
{
    return PopupManager::ShowPopup<ScrollConfirmPopup>(localId, onClickConfirm);
}

void ScrollConfirmPopup::SetInfo(const std::string& localId, Handler<> action)
{
    onClickConfirm = std::move(action);
    ShowText(*text, localId, *contentSizeFitter);
}

void ScrollConfirmPopup::ClickConfirmButton()
{
    const Handler<> action = onClickConfirm; // it may fill this popup anew
    PopupManager::Instance()->HidePopup(this);
    if (action)
        action();
}

Task<> ScrollConfirmPopup::OpenSample() { co_await CreatePopup("tos_text"); }
