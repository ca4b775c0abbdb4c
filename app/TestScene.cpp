#include "app/TestScene.h"
#include "engine/Template.h"

void StartTestScene()
{
    if (const auto scene = Assets::Load<Template>("templates/test/TestScene"))
        scene->Model().Copy(nullptr);
}
