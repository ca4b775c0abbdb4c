#include "framework/UIUtils.h"
#include "engine/Context.h"
#include "engine/Layout.h"
#include "engine/Scene.h"
#include "engine/Tween.h"
#include <unordered_map>

GameObject* UIUtils::FindDepthParent(std::string_view depthTag)
{
    struct Found {
        std::unordered_map<Name, Ref<GameObject>> parents;
    };
    Ref<GameObject>& parent = State<Found>().parents[depthTag];
    if (!parent)
        parent = State<Scene>().FindByTag(depthTag);
    return parent.Get();
}

void UIUtils::Refresh(GameObject& element) { Layout::RebuildNow(element); }

void UIUtils::Jump(GameObject& element)
{
    constexpr float high = 1.15f, seconds = 0.1f;
    if (!element.IsActive() || !element.Rect())
        return;
    Tween::KillAll(element);
    element.SetLocalScale({ 1, 1, 1 });
    Tween::Start(element.Rect()->Alive()).Append(To::Scale(element, high, seconds / 2)).Append(To::Scale(element, 1, seconds / 2)).Unscaled();
}

void UIUtils::Stamp(GameObject& element)
{
    constexpr float high = 1.6f, seconds = 0.12f;
    if (!element.IsActive() || !element.Rect())
        return;
    Tween::KillAll(element);
    element.SetLocalScale({ high, high, 1 });
    Tween::Start(element.Rect()->Alive()).Append(To::Scale(element, 1, seconds, Ease::InQuad)).Unscaled();
}
