#pragma once
#include "data/SharedEnums.h"
#include "engine/GameObject.h"
#include <vector>

class Label;
class SpriteChanger;
struct MetaElementInfo;

// Those that are shown of a thing: none if it is for all.
inline std::vector<ElementType> ShownElements(const std::vector<ElementType>& elements)
{
    return elements.size() + 1 < enumCount<ElementType> ? elements : std::vector<ElementType>();
}

// The icon and name of an element. Lists have one for each element of a thing.
class ElementSlot : public Component {
public:
    void SetInfo(ElementType elementType);
    void SetInfo(const MetaElementInfo* row); // none changes nothing
    FIELDS(Component, iconSprite, nameText)

private:
    Needed<SpriteChanger> iconSprite;
    Ref<Label> nameText;
};
