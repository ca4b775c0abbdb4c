#pragma once
#include "displays/CollectSlot.h"
#include "equipment/ArtifactInfo.h"

class SlotGenerator;

// An artifact: in the bag, on the hero, and where it is won.
class ArtifactSlot : public CollectSlot {
public:
    void SetInfo(const ServerArtifactInfo& artifact);
    void SetInfo(int artifactId, ArtifactRarity rarity, int amount); // so many of them
    void SetArrow(bool isBetter);                                    // than the worn one
    FIELDS(CollectSlot, gradeRootObject, upArrowGbj, amountText)

private:
    void ShowStars(ArtifactRarity rarity);
    Ref<SlotGenerator> gradeRootObject; // the stars
    Ref<GameObject> upArrowGbj;
    Ref<Label> amountText;
};
