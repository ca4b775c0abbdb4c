/*
 * Asks the player to confirm a reset priced in diamonds; levels and diamonds are checked before
 * the question and again on yes, and only then is anything taken or reset.
 */
#include "growth/PaidReset.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "player/ItemUtils.h"

bool AskForReset(PaidReset levels)
{
    const Name diamonds = ItemUtils::ITEM_ID_DIA;
    // Holds its own copy of `levels`, since the answer comes after AskForReset has returned.
    const auto canReset = [=] {
        if (!levels.hasLevels())
            return ToastPopup::CreatePopup("nothing_to_reset").Forget(), false;
        if (!ItemUtils::HasItem(diamonds, levels.price))
            return ToastPopupWithImage::CreatePopupWithLackMsg(diamonds).Forget(), false;
        return true;
    };
    if (!canReset())
        return false;
    YNPopup::CreatePopup(Format(Text(levels.question), ItemUtils::GetItemName(diamonds), levels.price), [=] {
        if (!canReset()) // much can have been spent or reset since the question was asked
            return;
        // Where `reset` takes the price, taking it here too would charge twice.
        if (!levels.paysItself)
            ItemUtils::AddItemWithEvent(diamonds, -levels.price);
        levels.reset();
    }).Forget();
    return true;
}
