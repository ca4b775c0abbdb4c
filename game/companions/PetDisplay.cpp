#include "companions/PetDisplay.h"
#include "engine/Figure.h"
#include "engine/Template.h"
#include "tactics/PetUtils.h"

COMPONENT(PetDisplay)

void PetDisplay::SetInfo(int presetId)
{
    std::vector<const MetaPetInfo*> worn;
    for (int place = 0; place < PetUtils.Kind().places; place++)
        if (const MetaPetInfo* row = PetUtils.GetEquipMetaInfo(place, presetId))
            worn.push_back(row);
    for (std::size_t i = 0; i < figures.size(); i++) {
        figures[i]->Object().SetActive(i < worn.size());
        const auto pet = i < worn.size() ? Assets::Load<Template>(worn[i]->prefabPath) : nullptr;
        const Figure* body = pet ? pet->Model().GetInChildren<Figure>(GameObject::Hidden::Include) : nullptr;
        if (body && body->Data() && body->Data() != figures[i]->Data()) // the same one goes on with what it does
            figures[i]->SetFigure(body->Data()->path);
    }
}
