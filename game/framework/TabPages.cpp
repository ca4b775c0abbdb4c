#include "framework/TabPages.h"
#include "framework/GameUtils.h"

COMPONENT(TabPages)

void TabPages::Show(const char* path, const std::string& key)
{
    Ref<CaseInitializer>& page = made[path];
    if (!page)
        page = GameUtils::Instance()->CreateObject<CaseInitializer>(path, &Object());
    for (const auto& [otherPath, other] : made)
        if (other)
            other->Object().SetActive(other == page);
    if (page)
        page->Init(key);
}
