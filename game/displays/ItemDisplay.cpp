#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "equipment/ArtifactUtils.h"
#include "framework/ColorUtils.h"
#include "framework/EventUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"

COMPONENT(ItemDisplay)
COMPONENT(PriceDisplay)

// --- what the player has ----------------------------------------------------------------------------------------------

void ItemDisplay::OnSetUp()
{
    if (!button)
        button = Get<UIButton>();
}

void ItemDisplay::OnCreated()
{
    if (button)
        button->onClick.Add({ this, &ItemDisplay::ClickItemButton });
}

void ItemDisplay::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, { this, &ItemDisplay::Refresh });
    SetInfo(itemId, nextAmount);
}

void ItemDisplay::SetInfo(Name id, double next)
{
    if (!id)
        return;
    itemId = id;
    nextAmount = next;
    shownAmount = ItemUtils::GetItemAmount(id);
    itemSpriteChanger->ChangeSprite(ItemUtils::FindImageInfo(id));
    Refresh(id);
}

void ItemDisplay::Refresh(Name id)
{
    if (id != itemId)
        return;
    double amount = ItemUtils::GetItemAmount(id);
    if (id == ItemUtils::ITEM_ID_ARTIFACT_SUMMON_TICKET)
        amount -= ArtifactUtils::GetReservedMakeCount();
    const std::string text = NumberUtils::ComputeNumberString(amount, displayGroupCount);
    itemAmountText->SetText(nextAmount > 0 ? text + "/" + PlainNumber(nextAmount) : text);
    if (amount > std::exchange(shownAmount, amount) && !jump.IsPlaying())
        jump = Tween::Start(Alive()).Append(To::Scale(itemAmountText->Object(), 1.1f, 0.05f)).Append(To::Scale(itemAmountText->Object(), 1, 0.05f));
}

void ItemDisplay::ClickItemButton() { ItemUtils::ShowToolTip(itemId, Object()); }

// --- what he pays -----------------------------------------------------------------------------------------------------

void PriceDisplay::OnSetUp()
{
    if (!button)
        button = Get<UIButton>();
}

void PriceDisplay::OnCreated()
{
    if (button)
        button->onClick.Add({ this, &PriceDisplay::ClickItemButton });
}

void PriceDisplay::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, { this, &PriceDisplay::RefreshUI });
    if (itemId)
        SetInfo(itemId, itemAmount, leastAmount);
}

void PriceDisplay::SetInfo(Name id, double amount, double least)
{
    itemId = id;
    itemAmount = amount;
    leastAmount = least;
    itemSpriteChanger->ChangeSprite(ItemUtils::FindImageInfo(id));
    RefreshUI(id);
}

static Color ColorOf(Name itemId, double price, Color usual)
{
    const bool isOnGold = usual.g < 0.5f;                                           // dark letters
    constexpr Color32 dark{ 0xA6, 0x24, 0x16, 255 }, pale{ 0xFF, 0xB5, 0xA3, 255 }; // the latter for the grey button
    const Color tooDear = isOnGold ? dark : pale;
    return ItemUtils::HasItem(itemId, price) ? usual : tooDear;
}

void PriceDisplay::RefreshUI(Name id)
{
    if (id != itemId)
        return;
    std::string text = prefix;
    if (isOwnAmountDisplay)
        text += NumberUtils::ComputeNumberString(ItemUtils::GetItemAmount(id), ownAmountDisplayGroupCount) + "/";
    itemAmountText->SetText(text + NumberUtils::ComputeNumberString(itemAmount, 2) + postfix);
    if (!isColorChange)
        return;
    itemAmountText->color = ColorOf(id, itemAmount, {});
    if (auto* const paying = Object().GetInParents<UIButton>())
        paying->SetTooDear(id && !ItemUtils::HasItem(id, leastAmount > 0 ? leastAmount : itemAmount));
}

void PriceDisplay::SetColor(const std::string& hexCode) { itemAmountText->color = ColorOf(itemId, itemAmount, ColorUtils::HexToColor(hexCode)); }

void PriceDisplay::ClickItemButton() { ItemUtils::ShowToolTip(itemId, Object()); }
