#include "framework/SlotGenerator.h"
#include "engine/ScrollView.h"
#include "framework/GameUtils.h"

COMPONENT(SlotGenerator)

void SlotGenerator::OnSetUp()
{
    if (!slotTemplate && !Object().Children().empty())
        slotTemplate = Object().Children().front();
    if (slotTemplate)
        slotTemplate->SetActive(false);
}

// A list that was pushed up and has become shorter would lie above its view.
static Task<> ComeBack(Ref<ScrollView> list)
{
    co_await GameTime::NextFrame(); // it has its new length then
    if (list)
        list->SetNormalizedPosition(list->NormalizedPosition());
}

const std::vector<Ref<GameObject>>& SlotGenerator::CreateSlots(int slotCount)
{
    if (slotCount < GetSlotCount())
        if (ScrollView* list = Object().GetInParents<ScrollView>())
            ComeBack(list).Forget();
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
