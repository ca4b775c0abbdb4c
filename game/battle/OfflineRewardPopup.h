#pragma once
#include "engine/DateTime.h"
#include "framework/PopupManager.h"

class Label;
class SlotGenerator;
class SwitchComponent;

// What the hero has won on his highest stage while nobody was looking.
struct OfflineReward {
    TimeSpan away;       // that counts; none: it was too short
    bool isMost = false; // a longer absence brings no more
    std::vector<Name> itemIds;
    std::vector<double> amounts;        // for the bag, which adds the player's gain rates to gold and experience
    std::vector<double> displayAmounts; // with those rates

    static OfflineReward Compute(TimeSpan away);
    void Add(const OfflineReward& other);
    std::string TimeText() const; // "26:05:00"
};

// Grants that reward when it opens, and once more for an advertisement.
class OfflineRewardPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/battle/OfflineRewardPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false };
    static Task<Ref<OfflineRewardPopup>> CreatePopup() { return PopupManager::CreatePopup<OfflineRewardPopup>(); }
    static Task<> Offer(); // until the player has seen it
    static Task<> OpenSample();

    void Show() override;
    void Hide(bool isForceNotSave) override;
    void OnClickAdRewardButton();
    void OnClickAlreadyAdRewardButton();
    void OnClickCancelButton() override;
    bool ClosesBeside() const override; // not while the bonus waits: it would be lost
    FIELDS(CommonPopup, rewardSlotGenerator, timeText, mostNote, adSwitchComponent)
    OPERATIONS(OfflineRewardPopup, CommonPopup, OnClickAdRewardButton, OnClickAlreadyAdRewardButton)

private:
    void OfflineReceiveReward(bool isShowGainItemPopup);
    void TakeBonus();
    void RefreshSlotGenerator();

    OfflineReward reward;
    bool isShowAd = false; // the bonus is taken
    Needed<SlotGenerator> rewardSlotGenerator;
    Needed<Label> timeText;
    Needed<GameObject> mostNote;
    Needed<SwitchComponent> adSwitchComponent;
};
