#pragma once
#include "engine/Task.h"
#include "framework/SingletonBehaviour.h"
#include "framework/UIUtils.h"

class UIRoot;

// Base of the full-screen layers: sign-in, loading, prologue, intro and the main screen. One is shown at a time.
class CommonLayer : public Component {
public:
    virtual Name FilePath() const = 0; // of its own template
    virtual void EnterLayer() {}       // once, when it has become the current one
    virtual void ExitLayer();          // destroys it and gives its template back
};

class LayerManager : public SingletonBehaviour<LayerManager> {
public:
    // Complete when the call returns. Without a template at the path the result is empty and the old layer stays.
    Task<Ref<CommonLayer>> ChangeLayer(Name filePath, std::string_view depthTag = UIUtils::DEPTH_20);
    void RemoveCurrentLayer();
    GameObject* FindLayerParent(std::string_view depthTag) { return UIUtils::FindDepthParent(depthTag); }
    UIRoot* GetUIRoot() const;
    CommonLayer* GetCurrentLayer() const { return currentLayer.Get(); }
    template<class... Layers> bool IsOn() const { return (dynamic_cast<Layers*>(currentLayer.Get()) || ...); } // one of these is shown

private:
    Ref<UIRoot> uiRoot;
    Ref<CommonLayer> currentLayer;
};
