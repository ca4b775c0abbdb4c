#include "framework/AutoSortingOrder.h"

COMPONENT(AutoSortingOrder)

void AutoSortingOrder::OnSetUp()
{
    if (renderers.empty())
        RefreshRenderer();
}

void AutoSortingOrder::RefreshRenderer()
{
    renderers.clear();
    initSortInLayers.clear();
    for (Graphic* graphic : Object().GetAllInChildren<Graphic>()) {
        renderers.push_back(graphic);
        initSortInLayers.push_back(graphic->sortingOrder);
    }
}

void AutoSortingOrder::Sort()
{
    constexpr float ordersInUnit = -100;
    const int order = static_cast<int>(Object().Position().y * ordersInUnit);
    for (std::size_t i = 0; i < renderers.size(); i++)
        if (renderers[i])
            renderers[i]->sortingOrder = order + (i < initSortInLayers.size() ? initSortInLayers[i] : 0);
}
