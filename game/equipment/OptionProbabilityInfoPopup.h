#pragma once
#include "equipment/ContentsOptionUtils.h"
#include "framework/PopupManager.h"

class Label;
class SlotGenerator;
class UITabGroupBase;

// How likely each rarity is, and what the chosen one would bring. The blood has a list for each rank.
class OptionProbabilityInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/OptionProbabilityInfoPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<OptionProbabilityInfoPopup>> CreatePopup(OptionOwner owner) { return PopupManager::ShowPopup<OptionProbabilityInfoPopup>(owner); }
    static Task<> OpenSample() { co_await CreatePopup(OptionOwner::Blood(0)); }

    void SetInfo(const OptionOwner& owner);
    void OnClickTab(const std::string& key);
    void OnClickLeft() { MoveTo(_owner.optionIndex - 1); }
    void OnClickRight() { MoveTo(_owner.optionIndex + 1); }

    void OnCreated() override;
    FIELDS(CommonPopup, _titleText, rarityDescText, _tabGroup, _rarityRatioTexts, _slotGenerator, _btnLeftArrow, _btnRightArrow)
    OPERATIONS(OptionProbabilityInfoPopup, CommonPopup, OnClickLeft, OnClickRight)

private:
    void MoveTo(int optionIndex);

    Needed<Label> _titleText, rarityDescText;
    Needed<UITabGroupBase> _tabGroup; // keys are the names of the rarities
    std::vector<Ref<Label>> _rarityRatioTexts;
    Needed<SlotGenerator> _slotGenerator;
    Needed<GameObject> _btnLeftArrow, _btnRightArrow;
    OptionOwner _owner;
};
