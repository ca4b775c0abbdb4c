#pragma once
#include "data/SharedEnums.h"
#include "engine/GameObject.h"

class Label;
class SpriteChanger;
struct MetaElementInfo;

// The icon and name of an element. Lists have one for each element of a thing.
class ElementSlot : public Component {
public:
    void SetInfo(ElementType elementType);
    void SetInfo(const MetaElementInfo* row); // none changes nothing
    FIELDS(Component, iconSprite, nameText)

private:
    Ref<SpriteChanger> iconSprite;
    Ref<Label> nameText;
};
