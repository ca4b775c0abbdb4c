#pragma once
#include "data/ItemTables.h"
#include "engine/GameObject.h"
#include <vector>

class SpriteChanger;

// An open chest, out of which looks what one gets.
class GoodsChest : public Component {
public:
    void Show(const ItemAmounts& goods); // the first lies in the middle; few fill it by lying there more than once
    FIELDS(Component, goods)

private:
    std::vector<Ref<SpriteChanger>> goods; // from the back to the front
};
