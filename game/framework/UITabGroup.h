#pragma once
#include "engine/Tween.h"
#include "framework/SwitchComponent.h"
#include "framework/UITab.h"

struct TabStart {
    bool needFirstKeyInit = false; // at the first one, not where the player was last
};
struct TabChoice {
    bool isForceRefresh = false; // also when it is selected already
    bool isNotify = true;        // else nobody is asked or told
};

// Tabs of which one is selected, by its key. The owner says what a selection means:
//     tabs->SetOnSetTab([this](const std::string& key) { Fill(key); });
//     tabs->Init();
// What the template names as its `pages` follows by itself.
class UITabGroupBase : public Component {
public:
    // Selects one: the present key's, or the first.
    void Init(TabStart start = {});
    void InitAt(const std::string& key); // at this tab; empty or locked: at the present one
    virtual void SetTab(const std::string& key, TabChoice choice = {});
    void SetChildTabList(); // all tabs below it: those of the template are known from the start, and Init looks again for those made since

    void SetOnSetTab(Handler<const std::string&> callback) { callbackSetTab = std::move(callback); }
    void SetCallbackDisableTab(Handler<const std::string&> callback) { callbackDisableTab = std::move(callback); }
    void SetCheckCondition(std::function<bool(const std::string& key)> checkCondition, Handler<> onFailed);
    void SetDisableKey(const std::string& key, bool isRefused = true);
    bool IsDisableKey(const std::string& key) const;

    UITabBase* FindTab(const std::string& key) const;
    bool HasKeyTab(const std::string& key) const { return FindTab(key); }
    const std::vector<Ref<UITabBase>>& Tabs() const { return tabList; }
    const std::string& GetKey() const { return key; }
    void SetKey(std::string next) { key = std::move(next); } // selects nothing
    void SetTabVisible(const std::string& key, bool isVisible);
    bool IsTabVisible(const std::string& key) const;
    void SetTitleColor(const std::string& selectedTabKey, Color selectedTabTitleColor, Color otherTabTitleColor);

    void OnSetUp() override { SetChildTabList(); }
    void OnStarted() override; // whoever has no owner that does so begins by itself
    void OnDestroyed() override { tabList.clear(); }
    FIELDS(Component, disabledTabKeys, key, pages, tabList)

protected:
    bool Select(const std::string& key, bool isForceRefresh); // false when it can't be
    virtual void InitSelection();
    bool Refuses(const std::string& key);

    std::vector<std::string> disabledTabKeys;
    std::vector<Ref<UITabBase>> tabList; // in tree order
    std::string key;
    Ref<SwitchComponent> pages;
    Handler<const std::string&> callbackSetTab, callbackDisableTab;
    std::function<bool(const std::string&)> callbackCheckCondition;
    Handler<> callbackCheckConditionFailed;
};

// A marker glides to the selected tab. The owner's condition isn't asked.
class UITabGroupSmooth : public UITabGroupBase {
public:
    void SetTab(const std::string& key, TabChoice choice = {}) override;
    FIELDS(UITabGroupBase, handleTransform)

private:
    void InitSelection() override;

    Ref<RectTransform> handleTransform;
    Tween sequence;
};
