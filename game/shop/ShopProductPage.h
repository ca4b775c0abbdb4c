#pragma once
#include "engine/Name.h"
#include "framework/SwitchComponent.h"
#include <vector>

class RemainTimer;
class ScrollView;
class SlotGenerator;
class UITabGroupBase;
struct MetaProductInfo;

// What saves one from buying its parts comes first, what holds several goods stands in rows, single things in a grid.
class ProductShelf : public Component {
public:
    enum class Grid { Filled, TooEmpty }; // a few single things stand in rows, too
    void Show(const std::vector<const MetaProductInfo*>& products, Grid grid);
    FIELDS(Component, bundles, rows, cards)

private:
    Needed<SlotGenerator> bundles, rows, cards;
};

// A page of the shop: the products of one category, a tab for each kind.
//     <ShopProductPage shopType="Asset">
class ShopProductPage : public CaseInitializer {
public:
    void Init(std::string subKey) override; // empty: where the player was last
    void OnClickTabCategory(const std::string& key);
    void CreateProductSlots();
    void RefreshProductSlots(); // what is bought meanwhile keeps its place: the next thing would move under the finger

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, shopType, tabGroup, tabSlotGenerator, goodsView, offered, soldOut, purses, ownItems, remainTimer, nothingObject)

private:
    Name shopType;
    Needed<UITabGroupBase> tabGroup;
    Needed<SlotGenerator> tabSlotGenerator, purses;
    Needed<ScrollView> goodsView;
    Needed<ProductShelf> offered, soldOut;
    std::vector<Name> ownItems;      // that the player wants to know of; none: what the products cost
    Needed<RemainTimer> remainTimer; // until all of it can be bought again
    Needed<GameObject> nothingObject;
    Name subTabKey;
    std::vector<const MetaProductInfo*> soldBefore; // these stand last
};
