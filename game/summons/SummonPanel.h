#pragma once
#include "framework/SwitchComponent.h"

class ScrollView;
class SlotGenerator;
class UITabGroupBase;

// The summons, as a page of the shop: equipment and altars, tactics, and what events favour.
class SummonPanel : public CaseInitializer {
public:
    static constexpr const char *CASE_KEY_COMMON = "Common", *CASE_KEY_TACTICS = "Tactics", *CASE_KEY_EVENT = "Event";

    void Init(std::string category) override; // empty: the first in which something is open
    void OnClickCategoryTab(const std::string& key);

    void OnCreated() override;
    FIELDS(CaseInitializer, _categoryTabGroup, cards, cardList, pickupCards, pickupList, nothingObject, _touchLockGbj)

private:

    Needed<UITabGroupBase> _categoryTabGroup;
    Needed<ScrollView> cards, pickupCards;
    Needed<SlotGenerator> cardList, pickupList;
    Needed<GameObject> nothingObject, _touchLockGbj; // no event runs; a leap to a page must not end in a touch on it
};
