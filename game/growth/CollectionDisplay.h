#pragma once
#include "engine/GameObject.h"
#include <vector>

// The picture of a collection, with what the player has of it: the building block CollectionPicture.
class CollectionDisplay : public Component {
public:
    void SetInfo(int collectionId);
    FIELDS(Component, scenes)

private:
    std::vector<Ref<GameObject>> scenes; // who stands in which picture
};
