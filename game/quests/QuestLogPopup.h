#pragma once
#include "framework/PopupManager.h"
#include "framework/TabPages.h"

class UITabGroupBase;

NAMED_ENUM(QuestLogTab, Mission, Book, Collection)
using QuestLogPages = TabPageList<QuestLogTab>;

// What there is to do and to collect.
class QuestLogPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/quests/QuestLogPopup", .depthTag = UIUtils::DEPTH_30 };
    static Task<Ref<QuestLogPopup>> CreatePopup(std::string tabKey = {}, std::string subTabKey = {}); // empty: the first

    static bool HasPages() { return !QuestLogPages::IsEmpty(); }

    void SetInfo(const std::string& tabKey, const std::string& subTabKey);
    void OnClickTab(const std::string& key);

    void OnCreated() override;
    FIELDS(CommonPopup, pages, tabs)

private:
    Needed<TabPages> pages;
    Needed<UITabGroupBase> tabs;
    std::string subTab; // for the page that opens next
};
