#pragma once
#include "framework/PopupManager.h"

class TabPages;
class UITabGroupBase;

// What the hero wears: a tab for each kind of equipment, and the artifacts. Keys are the names of the tabs.
class EquipmentPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/EquipmentPopup", .depthTag = UIUtils::DEPTH_30 };
    static constexpr std::string_view CASE_KEY_ARTIFACT = "Artifact";
    static Task<Ref<EquipmentPopup>> CreatePopup(std::string key = {}); // empty: where the player was last

    void SetInfo(const std::string& key);
    void ClickCategoryTab(const std::string& key);
    const std::string& GetCurrentTabType() const { return beforeCategory; }
    void RefreshLockObject();
    void OnClickCancelButton() override;

    void OnCreated() override;
    void OnDisabled() override;
    FIELDS(CommonPopup, pages, categoryTabGroup)

private:
    static Task<> ShowWornArtifacts(Ref<EquipmentPopup> self);

    Needed<TabPages> pages;
    Needed<UITabGroupBase> categoryTabGroup;
    std::string beforeCategory;
};
