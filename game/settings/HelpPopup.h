#pragma once
#include "data/TextTables.h"
#include "framework/PopupManager.h"

class Label;

// The manual, page by page.
namespace HelpUtils {
const MetaHelpInfo* FindMetaHelpInfo(Name id);
void CreatePopup(Name key, bool isFirst); // first: once for each player, and never again
}

class HelpPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/settings/HelpPopup", .depthTag = UIUtils::DEPTH_50 };
    static Task<Ref<HelpPopup>> CreatePopup(Name key) { return PopupManager::ShowPopup<HelpPopup>(key); }
    static Task<> OpenSample() { co_await CreatePopup("Guild"); }

    void SetInfo(Name key);
    void ClickPrevButton() { Turn(-1); }
    void ClickNextButton() { Turn(1); }
    FIELDS(CommonPopup, titleText, descText, pageText, prevButton, nextButton)
    OPERATIONS(HelpPopup, CommonPopup, ClickPrevButton, ClickNextButton)

private:
    void Turn(int pages);
    Needed<Label> titleText, descText, pageText;
    Needed<GameObject> prevButton, nextButton;
    const MetaHelpInfo* row = nullptr;
    int pageIndex = 0;
};
