#pragma once
#include "framework/PopupManager.h"

class HeroDisplay;
class Label;
class SlotGenerator;
struct MetaPromotionInfo;

// The new rank: first the hero as he was, then as he is now, with what it brings.
class PromotionResultPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/growth/PromotionResultPopup" };
    static Task<Ref<PromotionResultPopup>> CreatePopup(const MetaPromotionInfo* before, const MetaPromotionInfo* next);
    static Task<> OpenSample();

    void SetInfo(const MetaPromotionInfo* before, const MetaPromotionInfo* next);
    void OnClickEquipCostumeBtn();
    bool IsBlockBackButton() const override { return !_continer->IsActive(); } // not before he has seen what is new
    FIELDS(CommonPopup, _continer, _hero, _promotionEffectBack, _promotionEffectFront, _titleText, _slotGenerator, previewTime)
    OPERATIONS(PromotionResultPopup, CommonPopup, OnClickEquipCostumeBtn)

private:
    static Task<> Reveal(Ref<PromotionResultPopup> self);

    Needed<GroupAlpha> _continer;
    Needed<HeroDisplay> _hero;
    Needed<GameObject> _promotionEffectBack, _promotionEffectFront;
    Needed<Label> _titleText;
    Needed<SlotGenerator> _slotGenerator;
    float previewTime = 3; // seconds
    const MetaPromotionInfo* _nextMetaPromotionInfo = nullptr;
};
