#include "framework/CanvasAdder.h"
#include "engine/Canvas.h"
#include "framework/CommonPopup.h"

COMPONENT(CanvasAdder)

void CanvasAdder::RefreshCanvas()
{
    Object().GetOrAdd<Canvas>().order = sortingOrder;
    parentPopup = Object().GetInParents<CommonPopup>(GameObject::Hidden::Include);
}
