#pragma once
#include "engine/GameObject.h"
#include "engine/Tween.h"

class Image;
class Label;
class GainItemDisplaySlot;

// What kills have just brought, a line for each thing: "+3K 210".
class GainItemDisplayHolder : public Component {
public:
    void CreateSlot(Name itemId, double amount);
    void StandAbove(float panelHeight); // a panel covers their place: only what has a name comes, above it; 0: none does

    void OnCreated() override;
    FIELDS(Component, slotTemplate)

private:
    Needed<GainItemDisplaySlot> slotTemplate;
    bool isAsleep = false; // the screen itself counts
    float panelHeight = 0;
};

// Comes in from the left, stays a second and rises away.
class GainItemDisplaySlot : public Component {
public:
    void SetInfo(Name itemId, double amount);
    bool AddAmount(Name itemId, double amount); // no: it's another thing, or it is leaving

    FIELDS(Component, line, itemImage, text)

private:
    Needed<GroupAlpha> line;
    Needed<Image> itemImage;
    Needed<Label> text;
    Name summedId; // none: it names a piece of equipment
    double itemAmount = 0;
    Tween moving;
};
