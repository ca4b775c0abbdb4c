#pragma once
#include "framework/SwitchComponent.h"

class ScrollView;
class SlotGenerator;
class UITabGroupBase;

// The summons, as a page of the shop: equipment and altars, tactics, and what events favour.
class SummonPanel : public CaseInitializer {
public:
    static constexpr const char *CASE_KEY_COMMON = "Common", *CASE_KEY_TACTICS = "Tactics", *CASE_KEY_EVENT = "Event";

    // A tab, or what a card summons: "altar". Empty: the first tab in which something is open.
    void Init(std::string place) override;
    void OnClickCategoryTab(const std::string& key);

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, _categoryTabGroup, cards, cardList, pickupCards, pickupList, nothingObject, _touchLockGbj)

private:
    void ShowPickups();

    Needed<UITabGroupBase> _categoryTabGroup;
    Needed<ScrollView> cards, pickupCards;
    Needed<SlotGenerator> cardList, pickupList;
    Needed<GameObject> nothingObject, _touchLockGbj; // no event runs; a leap to a page must not end in a touch on it
};
