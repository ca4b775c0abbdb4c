#pragma once
#include "data/ConquestTables.h"
#include "framework/PopupManager.h"

class Label;
class RemainTimer;
class SlotGenerator;
class UITabGroupBase;

void ShowNextCounting(RemainTimer& timer, Handler<> whenCounted = {}); // of the conquest's ranks; hidden when there is none before the next season

// What the places of a fort are worth a day.
class ConquestRankPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestRankPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<ConquestRankPopup>> CreatePopup(const MetaContentsConquestInfo* node) { return PopupManager::ShowPopup<ConquestRankPopup>(node); }
    static Task<> OpenSample();

    void SetInfo(const MetaContentsConquestInfo* node);
    FIELDS(CommonPopup, titleText, rankAggregationRemainTimer, rankRewardSlotGenerator)

private:
    Needed<Label> titleText;
    Needed<RemainTimer> rankAggregationRemainTimer;
    Needed<SlotGenerator> rankRewardSlotGenerator;
};

// Who has earned the most medals this season, and what that brings at its end.
class ConquestWeeklyRankPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestWeeklyRankPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<ConquestWeeklyRankPopup>> CreatePopup();

    void SetInfo();

    void OnEnabled() override;
    FIELDS(CommonPopup, rankAggregationRemainTimer, rankInfoTabGroup, rewards)

private:
    LifeTask Renew();
    void Refresh();

    Needed<RemainTimer> rankAggregationRemainTimer;
    Needed<UITabGroupBase> rankInfoTabGroup;
    Needed<SlotGenerator> rewards;
};
