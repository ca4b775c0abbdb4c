#pragma once
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class UITabGroupBase;

NAMED_ENUM(TacticsTab, Skill, PassiveSkill, Pet, Stele, Guardian, Costume)
using TacticsPages = TabPageList<TacticsTab>;

// Everything that the player collects and wears in presets. Keys are the names of the tabs.
class TacticsPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/tactics/TacticsPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<TacticsPopup>> CreatePopup(std::string key = {}); // empty: where the player was last
    static bool HasPages() { return !TacticsPages::IsEmpty(); }

    void SetInfo(const std::string& key);
    void ClickCategoryTab(const std::string& key);
    const std::string& GetCategoryKey() const;
    void RefreshLockObject();
    void OnClickCancelButton() override;

    void OnCreated() override;
    FIELDS(CommonPopup, pages, categoryTabGroup)

private:
    Needed<TabPages> pages;
    Needed<UITabGroupBase> categoryTabGroup;
};

// The six presets of the road, on any page. A new one is in force at once, but not while a boss or a dungeon is fought.
class TacticsPresets : public Component {
public:
    void Refresh(); // shows the one in force and changes nothing
    void OnClickPresetTab(const std::string& key);

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, presets)

private:
    Needed<UITabGroupBase> presets; // keys count from 1
};
