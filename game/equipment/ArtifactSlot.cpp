/*
 * Fills one slot either from an artifact the player has or from an id with a rarity and an amount.
 * Both ways go through LookOf, Show and ShowStars; the first adds level and arrow, the second the
 * amount. Stars, arrow and amount text are optional in a layout, so each is checked before use.
 */
#include "equipment/ArtifactSlot.h"
#include "data/EquipmentTables.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "equipment/ArtifactUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"

COMPONENT(ArtifactSlot)

static Collected LookOf(int artifactId, ArtifactRarity rarity)
{
    const MetaArtifactInfo* row = ArtifactUtils::FindMetaArtifactInfo(artifactId);
    Collected look{
        .picture = ArtifactUtils::GetArtifactImgPath(row, rarity.Tier()), .rarityGroup = RarityGroup::Basic, .rarity = rarity.Shown(), .isOwned = true
    };
    // For an unknown id the picture is already empty, and elements and name stay unset.
    if (row) {
        look.elements = { row->elementTypes };
        look.name = row->localId;
    }
    if (const MetaItemRarityInfo* grade = ItemRarityUtils::FindMetaItemRarity(look.rarityGroup, look.rarity))
        look.desc = grade->rarityNameId;
    return look;
}

void ArtifactSlot::SetInfo(const ServerArtifactInfo& artifact)
{
    const ArtifactRarity rarity{ artifact.rarity };
    Collected look = LookOf(artifact.artifactId, rarity);
    // The level belongs to the part, so all artifacts of one part show the same.
    look.level = ArtifactUtils::ComputeEquipLevel(artifact.part);
    Show(look);
    SetArrow(artifact.isShowArrow);
    ShowStars(rarity);
}

void ArtifactSlot::ShowStars(ArtifactRarity rarity)
{
    if (!gradeRootObject)
        return;
    // Tier 8 still gets the second colour, tier 9 the first.
    for (Image* star : gradeRootObject->CreateSlots<Image>(static_cast<std::size_t>(rarity.Stars())))
        star->SetPicture(rarity.Tier() > 8 ? "icon/round-star#6FF5E4" : "icon/round-star#FFD659");
}

void ArtifactSlot::SetArrow(bool isBetter)
{
    if (upArrowGbj)
        upArrowGbj->SetActive(isBetter);
}

void ArtifactSlot::SetInfo(int artifactId, ArtifactRarity rarity, int amount)
{
    Show(LookOf(artifactId, rarity));
    ShowStars(rarity);
    if (amountText)
        amountText->SetText("×" + std::to_string(amount));
}
