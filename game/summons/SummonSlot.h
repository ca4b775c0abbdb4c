#pragma once
#include "engine/GameObject.h"
#include "summons/Summon.h"

class BuyItemSlot;
class GaugeDisplay;
class Graphic;
class ItemDisplay;
class Label;
class LockCover;
class SpriteChanger;
class SummonButton;

// The card of a summon: what it brings, how far it has come, what waits to be claimed, and two ways to summon.
class SummonSlot : public Component {
public:
    void SetInfo(AnySummon next);
    bool IsOf(std::string_view deed) const { return summon->kind.deed == deed; } // as Deeds call what it summons
    void Refresh();
    void OnClickProbability();
    void OnClickLevelReward();

    void OnEnabled() override;
    FIELDS(Component, ground, _iconSpriteChanger, _titleText, _summonLevelText, _levelTag, _expGaugeDisplay, _expGaugeText, _expDescText, _summonTicketDisplay,
        _levelRewardGbj, _levelRewardSlot, _smallSummonButton, _largeSummonButton, allItemsCollectedText, _lockGbj)
    OPERATIONS(SummonSlot, Component, OnClickProbability, OnClickLevelReward)

private:
    Needed<Graphic> ground;
    Needed<SpriteChanger> _iconSpriteChanger;
    Needed<Label> _titleText, _summonLevelText, _expGaugeText, _expDescText, allItemsCollectedText;
    Needed<GameObject> _levelTag, _levelRewardGbj;
    Needed<GaugeDisplay> _expGaugeDisplay;
    Needed<ItemDisplay> _summonTicketDisplay;
    Needed<BuyItemSlot> _levelRewardSlot;
    Needed<SummonButton> _smallSummonButton, _largeSummonButton;
    Needed<LockCover> _lockGbj;
    AnySummon summon;
};

// How far a summon has come, on its card and with its results.
void ShowSummonGauge(const SummonGauge& gauge, GameObject& levelTag, Label& level, GaugeDisplay& display, Label& amounts);
