#include "social/NicknameChangePopup.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "network/KeptRead.h"
#include "network/SocialRequests.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "social/ChatUtils.h"
#include "social/NameRules.h"

POPUP(NicknameChangePopup)
static const Name& price = ItemUtils::ITEM_ID_NICKNAME_TICKET;

void NicknameChangePopup::Show()
{
    CommonPopup::Show();
    nicknameInputField->SetText("");
    priceDisplay->SetInfo(price, 1);
}

void NicknameChangePopup::OnClickChange()
{
    static constexpr const char* faults[] = { "", "nicknameNeedMoreThreeLetter", "cantSpecialCharacterInNickname", "cantBadWordFilter" };
    const std::string nickname = nicknameInputField->Text();
    if (!ItemUtils::HasItem(price))
        return ToastPopupWithImage::CreatePopupWithLackMsg(price).Forget();
    if (const NameFault fault = NameRules::Check(nickname, NameRules::nickname); fault != NameFault::None)
        return ToastPopup::CreatePopup(faults[static_cast<int>(fault)]).Forget();
    NetworkAPI::ChangeUserNicknameUseItem(nickname, [this, nickname](const NetworkReturnObject& reply) {
        const bool isTaken = reply.errorCode == 302 || reply.errorCode == 303;
        if (reply.isSuccess)
            Finish(nickname);
        else
            ToastPopup::CreatePopup(isTaken ? "duplicateNickname" : "notExistUser").Forget();
    }).Forget();
}

void NicknameChangePopup::Finish(const std::string& nickname)
{
    Deeds::Report(Deed::NameChanged);
    ItemUtils::AddItemWithEvent(price, -1);
    UserAccountInfo account = UserUtils::AccountInfo().value_or(UserAccountInfo());
    ChatUtils::Rename(account.nickname, nickname);
    account.nickname = nickname;
    UserUtils::SetAccountInfo(std::move(account));
    KeptRead::ForgetNames();
    EventUtils::TriggerEventListener(EventName::RefreshNickname);
    ServerSaveUtils::UpdateServerInfos("NicknameChange");
    ConfirmPopup::CreatePopup("NicknameChangeSuccess").Forget();
    PopupManager::Instance()->HidePopup(this);
}
