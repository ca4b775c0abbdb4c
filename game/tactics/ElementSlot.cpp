#include "tactics/ElementSlot.h"
#include "battle/ElementUtils.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/SpriteChanger.h"

COMPONENT(ElementSlot)

void ElementSlot::SetInfo(ElementType elementType) { SetInfo(ElementUtils::FindElementalInfo(elementType)); }

void ElementSlot::SetInfo(const MetaElementInfo* row)
{
    if (!row)
        return;
    iconSprite->ChangeSprite(row);
    if (nameText)
        nameText->SetText(Text(row->localId));
}
