#pragma once
#include "data/ItemTables.h"
#include "engine/GameObject.h"
#include "engine/Handler.h"
#include <string>
#include <vector>

class GaugeDisplay;
class Graphic;
class Label;
class SlotGenerator;
class SpriteChanger;
class UIButton;

// How something stands of which copies are collected: a skill, a passive, a pet, a stele.
struct Collected {
    Name picture;
    RarityGroup rarityGroup{};
    RarityType rarity{};
    std::vector<ElementType> elements;
    bool isOwned = false;
    double level = 0;
    int awakening = 0;             // 0 isn't shown
    double copies = 0, needed = 0; // to the next awakening, or to the first piece; needed 0: there is none left
    bool canAwaken = false;
    bool isUsed = false; // worn, in the present preset
    Name name, desc;     // text ids: what a tap tells where it leads nowhere
};

std::string CopiesText(double copies, double needed); // "3/10", or after the last awakening "MAX ×3"

// Its entry in a grid, and its picture in details: the building block CollectCell. The features' own slots derive from it and listen
// to what changes their things.
class CollectSlot : public Component {
public:
    void Show(const Collected& thing);
    void SetFocus(bool isFocused);
    void OnClickSlot();
    Event<> onClick;

    void OnSetUp() override; // the button's picture is the frame, unless the template names another
    void OnCreated() override;
    FIELDS(Component, skillSprite, slotButton, backSprite, frameSprite, rim, propertySlotGenerator, awakenText, skillAwakenGaugeDisplay, skillAwakenText,
        levelText, bottomObject, focusObject, hideObject, redDotObject, usedObject)

private:
    Needed<SpriteChanger> skillSprite;
    Needed<UIButton> slotButton;
    Ref<SpriteChanger> backSprite, frameSprite;
    Ref<Graphic> rim;                            // of a stele, in place of them: it takes the colour of the rarity
    Needed<SlotGenerator> propertySlotGenerator; // of ElementSlots
    Needed<Label> awakenText, levelText;
    Ref<GaugeDisplay> skillAwakenGaugeDisplay; // with the next four only in grids
    Ref<Label> skillAwakenText;
    Ref<GameObject> bottomObject, redDotObject, usedObject;
    Needed<GameObject> focusObject, hideObject;
    Name name, desc;
};
