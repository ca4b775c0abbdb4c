#pragma once
#include "dungeons/ContentsCards.h"
#include "framework/PopupManager.h"
#include <map>

class Image;
class ScrollView;
class UITabGroupBase;

// The hub from which all dungeons start, a tab for each category.
class ContentsPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/dungeons/ContentsPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<ContentsPopup>> CreatePopup(std::string key = {}) { return PopupManager::ShowPopup<ContentsPopup>(std::move(key)); }

    void SetInfo(const std::string& key); // of a tab; empty: the daily dungeons, or the one that was just announced
    void OnClickCategoryTab(const std::string& key);
    ContentsCategory Category() const { return _selectedCategory; }
    void RefreshSlots();
    void ShowPlace(const MetaContentsInfo& row); // brings its card into view, if the present tab has it

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { announced = nullptr; }
    FIELDS(CommonPopup, _categoryTabGroup, _scrollRect, scene, cards)

private:
    ContentsCard* ShowCard(const char* path, const MetaContentsInfo& row);

    Needed<UITabGroupBase> _categoryTabGroup;
    Needed<ScrollView> _scrollRect;
    Needed<Image> scene;
    Needed<GameObject> cards;
    std::map<int, Ref<ContentsCard>> made; // by the contents' id, each when it is shown for the first time
    ContentsCategory _selectedCategory{};
    const MetaContentsInfo* announced = nullptr; // he has come to see it
};
