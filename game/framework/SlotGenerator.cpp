#include "framework/SlotGenerator.h"
#include "framework/GameUtils.h"

COMPONENT(SlotGenerator)

void SlotGenerator::OnSetUp()
{
    if (!slotTemplate && !Object().Children().empty())
        slotTemplate = Object().Children().front();
    if (slotTemplate)
        slotTemplate->SetActive(false);
}

const std::vector<Ref<GameObject>>& SlotGenerator::CreateSlots(int slotCount)
{
    if (slotCount != GetSlotCount())
        DestroySlots();
    while (slotTemplate && GetSlotCount() < slotCount) {
        GameObject* slot = GameUtils::Instance()->CreateObject(slotTemplate.Get(), &Object());
        slot->SetActive(true);
        slots.push_back(slot);
    }
    return slots;
}

void SlotGenerator::DestroySlots()
{
    for (const auto& slot : std::exchange(slots, {}))
        if (slot)
            slot->Destroy();
}
