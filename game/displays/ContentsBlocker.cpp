#include "displays/ContentsBlocker.h"
#include "player/ContentsBlockUtils.h"

COMPONENT(ContentsBlocker)

void ContentsBlocker::OnSetUp()
{
    if (!contenstObject)
        contenstObject = Object();
}
void ContentsBlocker::OnCreated() { contenstObject->SetActive(!ContentsBlockUtils::IsBlockContents(contentsId)); }
