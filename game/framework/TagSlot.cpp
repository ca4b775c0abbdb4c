#include "framework/TagSlot.h"
#include "engine/Image.h"
#include "engine/Label.h"

COMPONENT(TagSlot)

void TagSlot::OnCreated() { ownColor = tagText->color; }

void TagSlot::SetInfo(const Info& info)
{
    tagText->SetText(info.text);
    tagText->color = info.color.value_or(ownColor);
    icon->Object().SetActive(!info.picture.IsEmpty());
    if (info.picture)
        icon->SetPicture(info.picture);
}
