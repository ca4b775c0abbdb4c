#pragma once
#include "engine/GameObject.h"
#include "engine/Geometry.h"
#include <optional>
#include <string>

class Image;
class Label;

// A word in a list that code fills: in a Tag, a StatRow or alone.
//     <RowLayout name="tags"><with kind="SlotGenerator"/><Tag label.name="tagText"><with kind="TagSlot"/></Tag></RowLayout>
class TagSlot : public Component {
public:
    struct Info {
        std::string text;                // a finished one
        std::optional<Color> color = {}; // else the template's
        Name picture = {};               // none: the icon hides
    };
    void SetInfo(const Info& info);

    void OnCreated() override;
    FIELDS(Component, icon, tagText)

private:
    Needed<Image> icon;
    Needed<Label> tagText;
    Color ownColor;
};
