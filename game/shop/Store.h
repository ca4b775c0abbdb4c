#pragma once
#include "framework/PopupManager.h"

class Image;
class Label;
struct MetaProductInfo;

// The phone's store, which takes real money. This machine has none, so a stand-in asks the player, or answers as a script has chosen:
//     do purchase cancel
// A payment is kept on the device until its save was stored, and just before that save it gets the count that it leads to. So whatever is
// killed in between, the goods come, and come once, also when another device has signed in and bought the same. The store is only asked once
// the notes have their room, which they keep however full the disk gets.
namespace Store {
void Purchase(const MetaProductInfo* product);
bool IsUnderWay(Name product); // it is paid for, and the server may not know
void TakeUpPayments();         // those whose goods the server may not know of yet
}

// The sheet in which the stand-in asks.
class StorePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/shop/StorePopup", .depthTag = UIUtils::DEPTH_60, .IsSaveWhenHidePopup = false };
    static Task<bool> Ask(const MetaProductInfo* product); // true: he buys it
    static Task<> OpenSample();

    void SetInfo(const MetaProductInfo* product);
    void OnClickBuy();
    FIELDS(CommonPopup, picture, nameText, buyText)
    OPERATIONS(StorePopup, CommonPopup, OnClickBuy)

private:
    Needed<Image> picture;
    Needed<Label> nameText, buyText;
    bool isBought = false;
};
