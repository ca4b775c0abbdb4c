#include "framework/CoversScreen.h"
#include <algorithm>

COMPONENT(CoversScreen)

void CoversScreen::OnLateFrame()
{
    const Box own = Object().Rect()->Local(), around = Object().Parent()->Rect()->Local();
    const float size = std::max(around.width / own.width, around.height / own.height);
    if (Object().LocalScale() != Vec3{ size, size, 1 })
        Object().SetLocalScale({ size, size, 1 });
}
