#include "battle/FightPanel.h"

static FightPanel* NextOpen(std::size_t& place)
{
    const auto& popups = PopupManager::Instance()->Popups();
    while (place < popups.size())
        if (auto* panel = dynamic_cast<FightPanel*>(popups[place++].Get()); panel && panel->Object().IsActive())
            return panel;
    return nullptr;
}

FightPanel* FightPanel::Open()
{
    std::size_t place = 0;
    return NextOpen(place);
}

void FightPanel::HideAll()
{
    std::size_t place = 0;
    while (FightPanel* panel = NextOpen(place))
        PopupManager::Instance()->HidePopup(panel);
}
