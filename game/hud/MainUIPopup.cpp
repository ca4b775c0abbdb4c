#include "hud/MainUIPopup.h"
#include "hud/MainUI_TopInfoPopup.h"
#include "player/LoadingLayer.h"

POPUP(MainUIPopup)
static const StartSteps::Fill mainScreen{ StartStep::MainScreen, +[]() -> Task<> { co_await MainUIPopup::CreatePopup(); } };

void MainUIPopup::ShowRoad()
{
    MainUI_TopInfoPopup::CreatePopup().Forget();
}

void MainUIPopup::ShowContents(ContentsType, const std::optional<std::vector<ElementType>>&)
{
    PopupManager::Instance()->HidePopup<MainUI_TopInfoPopup>();
}
