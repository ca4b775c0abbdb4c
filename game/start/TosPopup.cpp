#include "start/TosPopup.h"
#include "framework/ToastPopup.h"
#include "network/NetworkAPI.h"
#include "network/RequestFields.h"
#include "player/UserUtils.h"

POPUP(TosPopup)

void TosPopup::OnCreated()
{
    CommonPopup::OnCreated();
    for (const auto& consent : { termsOfUseToggle, pippToggle })
        consent->onChange.Add([this](bool) { RefreshConfirm(); });
    RefreshConfirm();
}

void TosPopup::Show()
{
    CommonPopup::Show();
    OnClickClosePopup();
}

bool TosPopup::HasBothConsents() const { return termsOfUseToggle->IsChecked() && pippToggle->IsChecked(); }
void TosPopup::RefreshConfirm() { confirmButton->SetRefusing(!HasBothConsents()); }

void TosPopup::ShowText(Text text)
{
    PopupManager::Instance()->HidePopup<ToastPopup>(); // it would lie over the text
    tosObject->SetActive(text == termsOfUseText);
    priObject->SetActive(text == privacyText);
}

// It stays until the server has answered, so a refused acceptance can be tried again.
Task<> TosPopup::Confirm(Ref<TosPopup> self)
{
    if (!self->HasBothConsents()) {
        ToastPopup::CreatePopup(LocalString::tosCantConfirm, { ToastPlace::overConsents }).Forget();
        co_return;
    }
    self->confirmButton->SetEnable(false);
    bool isAccepted = false;
    co_await NetworkAPI::SetTosConfirm([&](const NetworkReturnObject& reply) {
        tellRefusal(reply);
        isAccepted = reply.isSuccess && reply.returnValue[0].IsObject();
        if (isAccepted)
            UserUtils::SetAccountInfo(UserAccountInfo(reply.returnValue[0]));
    });
    if (!self)
        co_return;
    self->confirmButton->SetEnable(true);
    if (isAccepted)
        PopupManager::Instance()->HidePopup(self.Get());
}
