#pragma once
#include "engine/Handler.h"
#include "framework/SwitchComponent.h"

class HeroDisplay;
class Label;
class ScrollView;
class SlotGenerator;
struct MetaPromotionInfo;

// A rank, as the hero looks in it.
class PromotionCharacterSlot : public Component {
public:
    void SetInfo(const MetaPromotionInfo* row, bool isSelected, Handler<const MetaPromotionInfo*> onSelect);
    void OnClickSelect() { onSelect(metaPromotionInfo); }
    FIELDS(Component, look, _nameText, arrow, arrowEffect, reached)
    OPERATIONS(PromotionCharacterSlot, Component, OnClickSelect)

private:
    Needed<HeroDisplay> look;
    Needed<Label> _nameText;
    Needed<GameObject> arrow, arrowEffect; // from the first rank on
    Needed<GameObject> reached;
    const MetaPromotionInfo* metaPromotionInfo = nullptr;
    Handler<const MetaPromotionInfo*> onSelect;
};

class CharacterPromotionInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void OnSelectSlot(const MetaPromotionInfo* row);

    void OnEnabled() override;
    FIELDS(CaseInitializer, ranks, rankView, promotionStatText, howText, missionSlots)

private:
    void RefreshRanks();
    void RefreshMissions();

    Needed<SlotGenerator> ranks, missionSlots;
    Needed<ScrollView> rankView;
    Needed<Label> promotionStatText, howText; // howText: what makes the next rank his
    const MetaPromotionInfo* selectedMetaPromotionInfo = nullptr;
};
