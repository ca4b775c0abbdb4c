#include "framework/GameUtils.h"
#include "engine/Template.h"

COMPONENT(GameUtils)

GameObject* GameUtils::CreateObject(const GameObject* model, GameObject* parent)
{
    if (!model) {
        Log::Error("[GameUtils::CreateObject] There is no object to copy.");
        return nullptr;
    }
    return &model->Copy(parent);
}

GameObject* GameUtils::CreateFrom(Name path, GameObject* parent)
{
    const auto loaded = VResources::Load<Template>(path);
    if (!loaded) {
        Log::Error("[GameUtils::CreateObject] data is null! Cannot instantiate.");
        return nullptr;
    }
    GameObject* made = CreateObject(&loaded->Model(), parent);
    VResources::ReleaseAsset(path); // the instance lives on
    return made;
}

Task<Ref<GameObject>> GameUtils::CreateFromAsync(Name path, Ref<GameObject> parent)
{
    const auto loaded = co_await VResources::LoadAsync<Template>(path);
    const Ref<GameObject> made = Instance()->CreateObject(loaded ? &loaded->Model() : nullptr, parent.Get());
    VResources::ReleaseAsset(path);
    co_return made;
}
