#include "engine/Content.h"
#include "engine/DeveloperCommand.h"
#include "engine/Template.h"
#include "framework/CountSelector.h"
#include "framework/ToastPopup.h"
#include "framework/UIDropdownMenu.h"
#include "framework/UITabGroup.h"
#include "framework/UIUtils.h"
#include <algorithm>
#include <filesystem>

// Shared widgets in all their states, and whole screens made of them, to look at and to try: `do gallery buttons`.
class GalleryPage : public Component {
public:
    void OnStarted() override
    {
        for (UITabGroupBase* tabs : Object().GetAllInChildren<UITabGroupBase>()) {
            tabs->SetDisableKey("locked");
            tabs->SetCallbackDisableTab([](const std::string&) { ToastPopup::CreatePopup(LocalString::needClearMission).Forget(); });
            tabs->Init();
        }
        for (UIDropdownMenu* menu : Object().GetAllInChildren<UIDropdownMenu>())
            menu->SetOptions({ { "level", "By level" }, { "rarity", "By rarity" }, { "element", "By element" } }, "rarity", {});
        for (CountSelector* amount : Object().GetAllInChildren<CountSelector>())
            amount->SetInfo(12, 1, 99);
    }
};
COMPONENT(GalleryPage)

namespace {
constexpr std::string_view folder = "templates/gallery/";

std::string ShowPage(const Arguments& arguments)
{
    std::vector<std::string> pages;
    for (const auto& file : std::filesystem::directory_iterator(Content::Path(std::string(folder))))
        pages.push_back(file.path().stem());
    std::ranges::sort(pages);
    const std::string name = arguments.Text(0, pages.front());
    const auto page = std::ranges::find(pages, name) == pages.end() ? nullptr : Assets::Load<Template>(std::string(folder) + name);
    GameObject* parent = UIUtils::FindDepthParent(UIUtils::DEPTH_40);
    for (GameObject* shown : std::vector(parent->Children()))
        if (shown->Get<GalleryPage>())
            shown->Destroy();
    if (page)
        page->Model().Copy(parent);
    std::string list = page ? name + " of" : "the pages are";
    for (const std::string& each : pages)
        list += ' ' + each;
    return list;
}
const DeveloperCommand gallery{ "gallery", "[PAGE]: shows shared widgets in all their states", &ShowPage };
}
