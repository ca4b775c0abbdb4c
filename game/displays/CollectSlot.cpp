#include "displays/CollectSlot.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/ResourceToolTipPopup.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "tactics/ElementSlot.h"

COMPONENT(CollectSlot)

std::string CopiesText(double copies, double needed)
{
    const std::string number = FormatNumber(copies, "N0");
    return needed > 0 ? number + "/" + FormatNumber(needed, "N0") : copies > 0 ? Text("ui_max") + " ×" + number : Text("ui_max");
}

void CollectSlot::OnSetUp()
{
    if (!backSprite && !rim && slotButton)
        backSprite = slotButton->Get<SpriteChanger>();
}

void CollectSlot::OnCreated() { slotButton->onClick.Add({ this, &CollectSlot::OnClickSlot }); }

void CollectSlot::OnClickSlot()
{
    if (onClick.IsEmpty() && name)
        ResourceToolTipPopup::CreatePopupBeside(name.Text(), desc.Text(), slotButton->Object()).Forget();
    onClick();
}

void CollectSlot::SetFocus(bool isFocused) { focusObject->SetActive(isFocused); }

void CollectSlot::Show(const Collected& thing)
{
    const auto show = [](const Ref<GameObject>& mark, bool isShown) {
        if (mark)
            mark->SetActive(isShown);
    };
    name = thing.name;
    desc = thing.desc;
    skillSprite->ChangeSprite(thing.picture);
    if (const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(thing.rarityGroup, thing.rarity)) {
        if (backSprite)
            backSprite->ChangeSprite(rarity->rarityBackImgPath);
        if (rim)
            rim->color = rarity->rarityTextColor;
        if (frameSprite)
            frameSprite->ChangeSprite(rarity->rarityFrameImgPath);
    }
    propertySlotGenerator->Show<ElementSlot>(ShownElements(thing.elements), [](ElementSlot& slot, ElementType element) { slot.SetInfo(element); });

    const std::string level = std::to_string(static_cast<long long>(thing.level)), awakening = thing.awakening > 0 ? "+" + std::to_string(thing.awakening) : "";
    const bool isRoomy = rim || level.size() + awakening.size() <= 4; // on a card both stand in one line, on a stele they don't
    levelText->SetText(thing.isOwned ? (isRoomy ? "Lv." : "") + level : "");
    awakenText->SetText(awakening);
    if (skillAwakenGaugeDisplay)
        skillAwakenGaugeDisplay->SetInfo(thing.copies, thing.needed);
    const bool isCounted = thing.isOwned || thing.copies > 0;
    if (skillAwakenText)
        skillAwakenText->SetText(isCounted ? CopiesText(thing.copies, thing.needed) : "");
    show(bottomObject, isCounted);
    show(hideObject, !thing.isOwned);
    show(redDotObject, thing.canAwaken);
    show(usedObject, thing.isUsed);
}
