#include "engine/Ref.h"
#include <vector>

// Slots are never given back, so a reference may outlive everything, even the run it was made in.
static RefSlot* firstFree = nullptr;

const RefSlot* Referable::MakeSlot() const
{
    if (!firstFree) {
        constexpr int count = 1024;
        static std::vector<RefSlot*>& blocks = *new std::vector<RefSlot*>;
        RefSlot* block = blocks.emplace_back(new RefSlot[count]);
        for (int i = count - 1; i >= 0; i--) {
            block[i].nextFree = firstFree;
            firstFree = &block[i];
        }
    }
    slot = firstFree;
    firstFree = slot->nextFree;
    return slot;
}

void Referable::EndReferences()
{
    if (!slot)
        return;
    slot->generation++;
    slot->life++;
    slot->nextFree = firstFree;
    firstFree = slot;
    slot = nullptr;
}
