#pragma once
#include "framework/PopupManager.h"

class Image;
class Label;
class UIToggle;
struct MetaShopProductAlarmInfo;

// Reminds of a product when the game starts, if nothing else for sale has come up that day, and leads to it. Whoever doesn't want to see it
// again has peace until the next day.
class ShopProductAlarmPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/shop/ShopProductAlarmPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false };
    static Task<Ref<ShopProductAlarmPopup>> CreatePopup(const MetaShopProductAlarmInfo* row) { return PopupManager::ShowPopup<ShopProductAlarmPopup>(row); }
    static Task<> OpenSample();

    void SetInfo(const MetaShopProductAlarmInfo* row);
    void OnShortcutBtn();
    bool HasLedAway() const { return hasLedAway; } // the player has followed it

    void OnCreated() override;
    FIELDS(CommonPopup, nameText, desc1Text, desc2Text, mainImage, dontShowToggle)
    OPERATIONS(ShopProductAlarmPopup, CommonPopup, OnShortcutBtn)

private:
    void OnDontShowToggle(UIToggle& toggle);
    Needed<Label> nameText, desc1Text, desc2Text;
    Needed<Image> mainImage;
    Needed<UIToggle> dontShowToggle;
    const MetaShopProductAlarmInfo* productAlarmInfo = nullptr;
    bool hasLedAway = false;
};
