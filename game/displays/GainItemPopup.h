#pragma once
#include "data/MetaImageInfo.h"
#include "data/SharedEnums.h"
#include "displays/BuyItemSlot.h"
#include "engine/Tween.h"
#include "framework/PopupManager.h"

class Particles;
class SwitchComponent;

// A reward that pops up with an effect of its rarity.
class GainItemSlot : public BuyItemSlot {
public:
    void Invisible();
    void PlayTween();
    void PlayTween(int index); // with one of the effects, whatever the rarity
    void PlaySound() const;
    RarityType Rarity() const { return rarityType; } // as last revealed
    // They pop up one after the other, each with its sound; rare ones wait a little longer.
    static Task<> RevealOneByOne(std::vector<Ref<GainItemSlot>> slots, CancelToken token);

    void OnSetUp() override;
    void OnDisabled() override;
    FIELDS(BuyItemSlot, holderTransform, holderStartScale, holderLastScale, switchFX, canvasGroup, fxArray)

private:
    void Reveal();
    void RestartEffects();

    Needed<GameObject> holderTransform; // the part that pops
    float holderStartScale = 1.4f, holderLastScale = 0.6f;
    Needed<SwitchComponent> switchFX; // a page for each rarity, "Myth"
    Needed<GroupAlpha> canvasGroup;
    std::vector<Ref<Particles>> fxArray;
    Tween gainItemSequence;
    RarityType rarityType{};
};

// Shows what the player has just got, one thing after the other; rare things wait a little longer. A few usual things pass by at the edge
// and close by themselves, or with the next touch, which goes on to what it meant; a great find or a long list has the screen to itself.
// Whoever opens it adds the things himself. A second reward takes the place of the first.
//     GainItemPopup::CreatePopup({ { "item_gold", 500 }, { "pet_1", 1 } }).Forget();
class GainItemPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/popups/GainItemPopup", .IsSaveWhenHidePopup = false };
    struct Options {
        Handler<> onClickCancel = {}; // once the player closes it
        bool merge = true;            // one slot for each id
        std::string_view depthTag = kind.depthTag;
    };
    // Empty when there is nothing to show.
    static Task<Ref<GainItemPopup>> CreatePopup(ItemAmounts itemInfos, Options options);
    static Task<Ref<GainItemPopup>> CreatePopup(ItemAmounts itemInfos) { return CreatePopup(std::move(itemInfos), Options{}); }
    static Task<Ref<GainItemPopup>> CreatePopup(const std::vector<Name>& itemIds, const std::vector<double>& itemAmounts)
    {
        return CreatePopup(JoinAmounts(itemIds, itemAmounts));
    }
    static Task<> OpenSample();

    bool CanHideUseBackButton() const override { return !line->IsActive(); } // what passes by is in nobody's way
    bool IsPassedOver() const { return passesAt == seenAt; }                 // a touch that meant something else ended it
    void Show() override;
    void SetInfo(ItemAmounts items, Handler<> onClickCancel);

    void OnFrame() override;
    void OnDisabled() override { gainItemCTS.Renew(); }
    FIELDS(CommonPopup, window, slotGenerator, gainItemParticle, line, lineSlots, nameText)

private:
    Needed<GameObject> window, line; // one of them shows
    Needed<SlotGenerator> slotGenerator, lineSlots;
    Needed<Particles> gainItemParticle;
    std::vector<Ref<Label>> nameText; // of a thing that comes alone
    double seenAt = 0, passesAt = 0;  // in real seconds
    CancelSource gainItemCTS;
};
