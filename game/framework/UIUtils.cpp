#include "framework/UIUtils.h"
#include "engine/Context.h"
#include "engine/Layout.h"
#include "engine/Scene.h"
#include <unordered_map>

GameObject* UIUtils::FindDepthParent(std::string_view depthTag)
{
    struct Found { std::unordered_map<Name, Ref<GameObject>> parents; };
    Ref<GameObject>& parent = State<Found>().parents[depthTag];
    if (!parent)
        parent = State<Scene>().FindByTag(depthTag);
    return parent.Get();
}

void UIUtils::Refresh(GameObject& element)
{
    Layout::RebuildNow(element);
}
