#pragma once
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class UITabGroupBase;

NAMED_ENUM(ShopCategory, Summon, Limited, Package, Asset, Exchange)
using ShopPages = TabPageList<ShopCategory>;

// Everything that can be summoned, bought and exchanged. Keys are the names of the categories; each has tabs of its own.
class ShopPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/shop/ShopPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<ShopPopup>> CreatePopup(std::string key = {}, std::string subKey = {}) // empty: where the player was last
    {
        return PopupManager::ShowPopup<ShopPopup>(std::move(key), std::move(subKey));
    }

    void SetInfo(const std::string& key, const std::string& nextSubKey);
    void ClickCategoryTab(const std::string& key);

    void OnCreated() override;
    FIELDS(CommonPopup, pages, _categoryTabGroup)

private:
    Needed<TabPages> pages;
    Needed<UITabGroupBase> _categoryTabGroup;
    std::string subKey; // for the page that is opened next
};
