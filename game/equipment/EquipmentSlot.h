#pragma once
#include "data/EquipmentTables.h"
#include "displays/CollectSlot.h"

// A piece of equipment: in the grid, where its copies run towards the next merge, and alone.
class EquipmentSlot : public CollectSlot {
public:
    void SetInfo(const MetaEquipmentInfo& row);
    void Refresh() { SetInfo(*row); }
    const MetaEquipmentInfo& Piece() const { return *row; }
    FIELDS(CollectSlot)

private:
    const MetaEquipmentInfo* row = nullptr;
};
