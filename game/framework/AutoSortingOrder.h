#pragma once
#include "engine/Graphic.h"
#include <vector>

// Draws what stands lower in the world in front of what stands higher.
class AutoSortingOrder : public Component {
public:
    void RefreshRenderer(); // after pictures were added: their present orders are the new bases

    void OnSetUp() override;
    void OnStarted() override { Sort(); }
    void OnFrame() override
    {
        if (!isStatic && isLateUpdate)
            Sort();
    }
    void OnLateFrame() override
    {
        if (!isStatic && !isLateUpdate)
            Sort();
    }
    FIELDS(Component, renderers, initSortInLayers, isStatic, isLateUpdate)

private:
    void Sort();
    std::vector<Ref<Graphic>> renderers;
    std::vector<int> initSortInLayers; // what is added for each of them
    bool isStatic = false;             // sorted once
    bool isLateUpdate = false;         // sorted among the frame's updates instead of after them
};
