#include "framework/ListEntrance.h"
#include "engine/Graphic.h"
#include "engine/Tween.h"
#include "framework/ScrollRectUtils.h"

COMPONENT(ListEntrance)

LifeTask ListEntrance::Play()
{
    constexpr float apart = 0.025f, seconds = 0.12f, small = 0.94f;
    constexpr int most = 8;
    co_await GameTime::EndOfFrame(); // by then it has been filled
    ScrollRectUtils::ScrollToClaim(*this);
    float delay = 0;
    for (GameObject* entry : Object().Children()) {
        if (!entry->IsActive() || entering.size() == most)
            continue;
        entering.push_back(entry);
        GroupAlpha& group = entry->GetOrAdd<GroupAlpha>();
        group.alpha = 0;
        entry->SetLocalScale({ small, small, 1 });
        Tween::Start(Shown()).Append(To::Alpha(group, 1, seconds).After(delay)).Join(To::Scale(*entry, 1, seconds).After(delay)).Unscaled();
        delay += apart;
    }
}

void ListEntrance::OnDisabled()
{
    for (const auto& entry : std::exchange(entering, {}))
        if (entry) {
            entry->GetOrAdd<GroupAlpha>().alpha = 1;
            entry->SetLocalScale({ 1, 1, 1 });
        }
}
