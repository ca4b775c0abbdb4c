#include "hud/GainItemDisplay.h"
#include "data/EquipmentTables.h"
#include "data/TextUtils.h"
#include "displays/RevealMotion.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/ColorUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/ObjectPoolManager.h"
#include "player/ItemUtils.h"
#include <algorithm>

COMPONENT(GainItemDisplayHolder)
COMPONENT(GainItemDisplaySlot)

void GainItemDisplayHolder::OnCreated()
{
    slotTemplate->Object().SetActive(false);
    for (const EventName gain : { EventName::DropItemGain, EventName::DropExpGain })
        EventUtils::Listen(Alive(), gain, { this, &GainItemDisplayHolder::CreateSlot });
    EventUtils::Listen(Alive(), EventName::SleepModeStart, [this] { isAsleep = true; });
    EventUtils::Listen(Alive(), EventName::SleepModeEnd, [this] { isAsleep = false; });
}

// What has a name of its own, equipment, isn't summed up.
static const MetaItemRarityInfo* RarityOfNamed(Name itemId)
{
    return MetaInfoManager::metaEquipmentInfoDic.Find(itemId)
             ? ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, ItemUtils::GetItemRarityType(itemId))
             : nullptr;
}

void GainItemDisplayHolder::CreateSlot(Name itemId, double amount)
{
    if (amount <= 0 || isAsleep || !ItemUtils::FindImageInfo(itemId) || (panelHeight > 0 && !RarityOfNamed(itemId)))
        return;
    if (std::ranges::any_of(Object().GetAllInChildren<GainItemDisplaySlot>(), [&](GainItemDisplaySlot* line) { return line->AddAmount(itemId, amount); }))
        return;
    static const Name key = "gainItemDisplaySlot";
    if (auto* line = ObjectPoolManager::Instance()->CreateObject<GainItemDisplaySlot>(key, &slotTemplate->Object(), &Object())) {
        line->Object().SetActive(true);
        line->Object().MoveToLast();
        line->SetInfo(itemId, amount);
    }
}

void GainItemDisplayHolder::StandAbove(float height)
{
    if ((height > 0) != (panelHeight > 0)) // they would shine through it
        for (GainItemDisplaySlot* line : Object().GetAllInChildren<GainItemDisplaySlot>())
            line->Object().SetActive(false);
    RectTransform& place = *Object().Rect();
    place.SetAnchoredPosition(place.AnchoredPosition() + Vec2{ 0, height - panelHeight });
    panelHeight = height;
}

static std::string NameWithRarity(Name itemId, const MetaItemRarityInfo& rarity)
{
    return TextUtils::Colored("[" + Text(rarity.rarityNameId) + "] " + ItemUtils::GetItemName(itemId), ColorUtils::Color32ToHex(rarity.rarityTextColor));
}
static std::string AmountText(double amount) { return "+" + NumberUtils::ComputeNumberString(amount, 2); }

void GainItemDisplaySlot::SetInfo(Name itemId, double amount)
{
    const MetaItemRarityInfo* rarity = RarityOfNamed(itemId);
    text->SetText(rarity ? NameWithRarity(itemId, *rarity) : AmountText(amount));
    summedId = rarity ? Name() : itemId;
    itemAmount = amount;
    itemImage->SetPicture(ItemUtils::FindImageInfo(itemId)->imgPath);

    // A great find is larger, rings, and stays until he has read it.
    const RarityType found = rarity ? ItemUtils::GetItemRarityType(itemId) : RarityType::Common;
    const bool isGreat = found >= RarityType::Epic;
    if (isGreat)
        RevealMotion::PlaySound(found);
    line->Object().SetLocalScale(isGreat ? Vec3{ 1.25f, 1.25f, 1 } : Vec3{ 1, 1, 1 });

    RectTransform& place = *line->Object().Rect();
    place.SetAnchoredPosition({ -300, 0 });
    line->alpha = 1;
    moving.Kill();
    moving =
        Tween::Start(Shown())
            .Append(To::AnchoredX(place, isGreat ? 41 : 0, 0.4f, Ease::Linear))
            .Interval(isGreat ? 3 : 1)
            .Append(To::AnchoredY(place, 92, 0.3f, Ease::Linear))
            .Join(To::Alpha(*line, 0, 0.3f, Ease::Linear))
            .Whole(Ease::OutSine)
            .OnComplete([this] { Object().SetActive(false); });
}

bool GainItemDisplaySlot::AddAmount(Name itemId, double amount)
{
    if (itemId != summedId || line->alpha < 1)
        return false;
    itemAmount += amount;
    text->SetText(AmountText(itemAmount));
    return true;
}
