#pragma once
#include "framework/SwitchComponent.h"

class CollectionDisplay;
class GaugeDisplay;
class Image;
class Label;
class RankSlot;
class SlotGenerator;
class UITabGroupBase;
struct MetaCollectionSetInfo;

// A number of pieces, and what it gives.
class CollectionSetSlot : public Component {
public:
    void SetInfo(const MetaCollectionSetInfo& set);
    FIELDS(Component, piecesText, statSprite, valueText, statText, completeObject)

private:
    Needed<Label> piecesText, valueText, statText;
    Needed<Image> statSprite;
    Needed<GameObject> completeObject;
};

// The book of pictures: each with its pieces, what they give, and who has the most of them.
class CaseCollectionInitializer : public CaseInitializer {
public:
    void Init(std::string key) override; // the number of a picture; empty: the one that was open last, at first the festival's

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, titleText, descText, tabs, picture, gauge, sets, ranks, emptyObject, ownRankText)

private:
    void ShowCollection(const std::string& key);
    void Refresh();
    void ShowRanks();

    Needed<Label> titleText, descText, ownRankText;
    Needed<UITabGroupBase> tabs;
    Needed<CollectionDisplay> picture;
    Needed<GaugeDisplay> gauge;
    Needed<SlotGenerator> sets, ranks;
    Needed<GameObject> emptyObject; // when nobody is ranked
    int collectionId = 0;
};
