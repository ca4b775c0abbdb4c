#pragma once
#include "engine/GameObject.h"
#include <iterator>
#include <vector>

// Fills its element with copies of one slot, which stands in the template and is never shown itself:
//     <GridLayout><with kind="SlotGenerator"/><ItemSlot/></GridLayout>
//     for (ItemSlot* slot : slots->CreateSlots<ItemSlot>(rewards.size())) ...
class SlotGenerator : public Component {
public:
    // The same copies when there are as many already, else all are made anew.
    const std::vector<Ref<GameObject>>& CreateSlots(int slotCount);
    template<class T> std::vector<T*> CreateSlots(std::size_t slotCount)
    {
        std::vector<T*> found;
        for (const auto& slot : CreateSlots(static_cast<int>(slotCount)))
            if (T* component = slot->template Get<T>())
                found.push_back(component);
        return found;
    }
    // One slot for each entry of a list, filled in its order:
    //     slots->Show<RewardSlot>(rewards, [](RewardSlot& slot, const Reward& reward) { slot.SetInfo(reward); });
    template<class T, class List, class Fill> void Show(const List& entries, Fill&& fill)
    {
        const auto shown = CreateSlots<T>(std::distance(std::begin(entries), std::end(entries)));
        for (std::size_t i = 0; i < shown.size(); i++)
            fill(*shown[i], entries[i]);
    }
    void DestroySlots();
    const std::vector<Ref<GameObject>>& GetSlots() const { return slots; }
    int GetSlotCount() const { return static_cast<int>(slots.size()); }

    void OnSetUp() override;
    void OnDestroyed() override { DestroySlots(); }
    FIELDS(Component, slotTemplate)

private:
    Ref<GameObject> slotTemplate; // the first child, unless the template names another
    std::vector<Ref<GameObject>> slots;
};
