#pragma once
#include "engine/RectTransform.h"
#include "framework/PopupManager.h"
#include "summons/Summon.h"

class BuyItemSlot;
class Label;
class SlotGenerator;

class SummonProbSlot : public Component {
public:
    void SetInfo(const SummonChance& chance);
    FIELDS(Component, itemSlot, _rarityText, _probText, notNow, rarityColors)

private:
    Needed<BuyItemSlot> itemSlot;
    Needed<Label> _rarityText, _probText;
    Needed<GameObject> notNow;
    std::vector<Color> rarityColors;
};

// What a summon can bring, and how often: the same rows by which it is drawn. Where it has levels, one can look at all of them.
class SummonProbPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/summons/SummonProbPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<SummonProbPopup>> CreatePopup(AnySummon summon) { return PopupManager::ShowPopup<SummonProbPopup>(std::move(summon)); }
    static Task<> OpenSample();

    void SetInfo(AnySummon next);
    void OnClickNextLevelButton() { ShowLevel(level + 1); }
    void OnClickPrevLevelButton() { ShowLevel(level - 1); }
    FIELDS(CommonPopup, _TitleText, levelRow, _levelText, _nextLevelButton, _prevLevelButton, _levelRewardRow, _levelRewardSlot, _levelRewardDescText,
        _levelRewardNameText, claimed, _probSlotGenerator, _emptyText, window)
    OPERATIONS(SummonProbPopup, CommonPopup, OnClickNextLevelButton, OnClickPrevLevelButton)

private:
    void ShowLevel(int nextLevel);

    Needed<Label> _TitleText, _levelText, _levelRewardDescText, _levelRewardNameText, _emptyText;
    Needed<GameObject> levelRow, _nextLevelButton, _prevLevelButton, _levelRewardRow, claimed;
    Needed<BuyItemSlot> _levelRewardSlot;
    Needed<SlotGenerator> _probSlotGenerator;
    Needed<RectTransform> window;
    AnySummon summon;
    int level = 0;
};
