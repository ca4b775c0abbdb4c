#include "framework/LayerManager.h"
#include "engine/Template.h"
#include "framework/GameUtils.h"
#include "framework/UIRoot.h"
#include <stdexcept>

COMPONENT(LayerManager)

void CommonLayer::ExitLayer()
{
    const Name path = FilePath();
    Object().Destroy();
    VResources::ReleaseAsset(path);
}

UIRoot* LayerManager::GetUIRoot() const { return uiRoot.Get(); }

Task<Ref<CommonLayer>> LayerManager::ChangeLayer(Name filePath, std::string_view depthTag)
{
    const auto loaded = VResources::Load<Template>(filePath); // this share survives the old layer's release
    if (!loaded)
        co_return nullptr;
    if (currentLayer)
        currentLayer->ExitLayer();
    if (!uiRoot)
        uiRoot = State<Scene>().Find<UIRoot>();
    GameObject* parent = FindLayerParent(depthTag);
    if (!parent)
        throw std::runtime_error("No object of the scene has the tag " + std::string(depthTag));
    currentLayer = GameUtils::Instance()->CreateObject(&loaded->Model(), parent)->Get<CommonLayer>();
    if (!currentLayer)
        throw std::runtime_error(filePath.Text() + " has no layer at its root");
    currentLayer->EnterLayer();
    co_return currentLayer;
}

void LayerManager::RemoveCurrentLayer()
{
    if (currentLayer)
        currentLayer->ExitLayer();
    currentLayer = nullptr;
}
