#pragma once
#include "displays/BuyItemSlot.h"
#include "displays/RevealMotion.h"
#include "engine/Tween.h"
#include "framework/PopupManager.h"
#include "summons/Summon.h"

class GaugeDisplay;
class Image;
class ItemDisplay;
class PriceDisplay;
class SlotGenerator;
class SummonButton;
class UIToggle;

// A piece that came. Its place is there from the start.
class SummonResultSlot : public BuyItemSlot {
public:
    void Await(const ItemAmount& piece, bool isCounted);
    RevealMotion& Motion() const { return *Get<RevealMotion>(); }
    RarityType Rarity() const { return Motion().Rarity(); }
    FIELDS(BuyItemSlot)
};

// What a summon brought: piece after piece, the best of them on the lotus, and a moment for each great one. From here the player summons
// on, or lets it go on by itself. Nobody has to wait for the end but who closes it.
class SummonResultPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/summons/SummonResultPopup", .depthTag = UIUtils::DEPTH_50 };
    static constexpr int PACK_AMOUNT = 30; // pieces that have a slot each; of more, equal ones share one
    static constexpr int AUTO_SUMMON_INTERVAL = 2;

    static Task<> Summon(AnySummon summon, int count); // opens with what comes; not at all when it is refused
    static Task<> OpenSample();

    void SetInfo(AnySummon next, SummonResult result);
    void OnClickCancelButton() override;
    const ::Summon* Present() const { return summon.get(); } // whose pieces are shown

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CommonPopup, titleText, levelTag, levelText, expGauge, expText, expDescText, ticketDisplay, mileageDisplay, slots, bud, bestSlot, bestObject,
        nameStroke, nameText, rarityText, autoToggles, autoTexts, autoRims, summonButtons, closeButton)

private:
    void StopAuto();
    void OnClickAutoSummonToggle(UIToggle& toggle);
    LifeTask RepeatLater(int size);
    LifeTask Reveal(std::vector<SummonResultSlot*> pieces);
    void ShowBest(const SummonResultSlot& piece);

    Needed<Label> titleText, levelText, expText, expDescText, nameText, rarityText;
    Needed<GameObject> levelTag, bud, bestObject;
    Needed<GaugeDisplay> expGauge;
    Needed<ItemDisplay> ticketDisplay;
    Needed<PriceDisplay> mileageDisplay;
    Needed<SlotGenerator> slots;
    Needed<BuyItemSlot> bestSlot;
    Needed<Graphic> nameStroke;
    std::vector<Ref<UIToggle>> autoToggles; // large, huge
    std::vector<Ref<Label>> autoTexts;
    std::vector<Ref<Image>> autoRims;             // fill until the next one
    std::vector<Ref<SummonButton>> summonButtons; // small, large, huge
    Needed<UIButton> closeButton;

    AnySummon summon;
    CancelSource revealCTS, autoSummonCTS;
    bool isPlayingSummon = false;
    double filledAt = 0; // in real seconds
    Tween rim;
};
