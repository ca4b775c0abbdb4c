#include "displays/ContentsBlocker.h"
#include "player/ContentsBlockUtils.h"

COMPONENT(ContentsBlocker)

void ContentsBlocker::OnSetUp()
{
    if (!contenstObject)
        contenstObject = Object();
}
void ContentsBlocker::OnEnabled()
{
    if (ContentsBlockUtils::IsBlockContents(contentsId))
        contenstObject->SetActive(false);
}
