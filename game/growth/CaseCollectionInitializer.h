#pragma once
#include "framework/SwitchComponent.h"

class GaugeDisplay;
class Label;
class PieceDisplay;
class RankSlot;
class SlotGenerator;
class UITabGroupBase;

// A number of pieces, and what it gives.
class CollectionSetSlot : public Component {
public:
    void SetInfo(const std::string& pieces, const std::string& stat, bool isComplete);
    FIELDS(Component, piecesText, statText, completeObject)

private:
    Needed<Label> piecesText, statText;
    Needed<GameObject> completeObject;
};

// The book of pictures: each with its pieces, what they give, and who has the most of them.
class CaseCollectionInitializer : public CaseInitializer {
public:
    void Init(std::string key) override; // the number of a picture; empty: the one that was open last

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, titleText, descText, tabs, picture, gauge, sets, ranks)

private:
    void ShowCollection(const std::string& key);
    void Refresh();
    void ShowRanks();

    Needed<Label> titleText, descText;
    Needed<UITabGroupBase> tabs;
    Needed<PieceDisplay> picture;
    Needed<GaugeDisplay> gauge;
    Needed<SlotGenerator> sets, ranks;
    int collectionId = 0;
};
