#pragma once
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class UITabGroupBase;

NAMED_ENUM(TacticsTab, Skill, PassiveSkill, Pet, Stele, Guardian, Costume)
using TacticsPages = TabPageList<TacticsTab>;

// The tabs of it, on any screen; a kind that isn't open yet says what opens it. Keys are the names of the tabs.
class TacticsTabs : public Component {
public:
    void SetInfo(const std::string& key, int presetId = -1); // empty: where the player was last. -1: the road's preset, whichever it is
    void ClickCategoryTab(const std::string& key);
    const std::string& GetCategoryKey() const;
    static bool IsOpen(const std::string& key);
    static void TellLock(const std::string& key); // what opens it

    void OnCreated() override;
    FIELDS(Component, pages, categoryTabGroup)

private:
    void RefreshLockObject();

    Needed<TabPages> pages;
    Needed<UITabGroupBase> categoryTabGroup;
    int presetId = -1;
};

// Everything that the player collects and wears in presets.
class TacticsPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/tactics/TacticsPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<TacticsPopup>> CreatePopup(std::string key = {}) { return PopupManager::ShowPopup<TacticsPopup>(std::move(key)); }
    static bool HasPages() { return !TacticsPages::IsEmpty(); }

    void SetInfo(const std::string& key) { Get<TacticsTabs>()->SetInfo(key); }
    const std::string& GetCategoryKey() const { return Get<TacticsTabs>()->GetCategoryKey(); }
    void OnClickCancelButton() override;
    FIELDS(CommonPopup)
};

// The six presets of the road, on any page, and the way to the builds. A new one is in force at once, but not while a boss or a dungeon is fought.
class TacticsPresets : public Component {
public:
    void Refresh(); // shows the one in force and changes nothing
    void OnClickPresetTab(const std::string& key);
    void SetVisible(bool isVisible); // not on a page that shows the preset of a dungeon
    void OnClickTacticsBuild();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(Component, presets, builds)
    OPERATIONS(TacticsPresets, Component, OnClickTacticsBuild)

private:
    void RefreshBuilds();

    Needed<UITabGroupBase> presets; // keys count from 1
    Needed<GameObject> builds;      // they fill the preset in force
};
