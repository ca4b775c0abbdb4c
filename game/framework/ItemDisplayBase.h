#pragma once
#include "engine/GameObject.h"

// The picture and amount of an item, for screens that know nothing else of items.
class ItemDisplayBase : public Component {
public:
    virtual void SetInfo(Name itemId, double amount) = 0; // amount 0: what the player owns
};
