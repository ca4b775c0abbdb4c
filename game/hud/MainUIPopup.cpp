#include "hud/MainUIPopup.h"
#include "hud/MainUI_TopInfoPopup.h"

POPUP(MainUIPopup)

void MainUIPopup::ShowRoad()
{
    MainUI_TopInfoPopup::CreatePopup().Forget();
}

void MainUIPopup::ShowContents(ContentsType, const std::optional<std::vector<ElementType>>&)
{
    PopupManager::Instance()->HidePopup<MainUI_TopInfoPopup>();
}
