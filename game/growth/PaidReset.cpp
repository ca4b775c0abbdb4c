#include "growth/PaidReset.h"
#include "engine/Format.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "player/ItemUtils.h"
#include "player/ToastPopupWithImage.h"

bool AskForReset(const std::string& question, double price, std::function<bool()> hasLevels, std::function<void()> reset)
{
    const Name diamonds = ItemUtils::ITEM_ID_DIA;
    const auto canReset = [=] {
        if (!hasLevels())
            return ToastPopup::CreatePopup("nothing_to_reset").Forget(), false;
        if (!ItemUtils::HasItem(diamonds, price))
            return ToastPopupWithImage::CreatePopupWithLackMsg(diamonds).Forget(), false;
        return true;
    };
    if (!canReset())
        return false;
    YNPopup::CreatePopup(Format(LocalUtils::GetLocalText(question), ItemUtils::GetItemName(diamonds), price), [=] {
        if (!canReset()) // much can have been spent or reset since the question was asked
            return;
        ItemUtils::AddItemWithEvent(diamonds, -price);
        reset();
    }).Forget();
    return true;
}
