#pragma once
#include "engine/DateTime.h"
#include "engine/Maps.h"
#include "framework/PopupManager.h"

class Image;
class Label;
class SlotGenerator;

// Nearly dark, for a hero who fights on while nobody watches: the time, and what has come in since. Who holds a finger on the
// screen wakes it.
class SleepPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/settings/SleepPopup", .depthTag = UIUtils::DEPTH_60, .CanHideUseBackButton = false, .IsBlockBackButton = true
    };
    static Task<Ref<SleepPopup>> CreatePopup() { return PopupManager::ShowPopup<SleepPopup>(); }

    void SetInfo();
    void Hide(bool isForceNotSave) override;
    void AddItemGainAmount(Name itemId, double amount);
    void PressScreen() { isPointerDown = true; }
    void ReleaseScreen() { isPointerDown = false; }
    void OpenBurnInMode();
    void CloseBurnInMode();

    void OnEnabled() override;
    void OnDisabled() override { burnInCTS.Renew(); }
    void OnFrame() override;
    FIELDS(CommonPopup, batteryLevelImg, batteryStatusImg, batteryPerText, currTimeText, durationTimeText, stageText, enemyKillCountText, stageClearCountText,
        itemSlots, quitGaugeFillImg, burnInModeGbj, burnInModeTextRT)
    OPERATIONS(SleepPopup, CommonPopup, PressScreen, ReleaseScreen, OpenBurnInMode, CloseBurnInMode)

private:
    LifeTask KeepUpToDate();
    LifeTask MoveBurnInText();
    void RefreshStageUI();
    void RefreshItemUI();
    void RefreshNumbers();

    Needed<Image> batteryLevelImg, quitGaugeFillImg;
    Needed<GameObject> batteryStatusImg, burnInModeGbj;
    Needed<Label> batteryPerText, currTimeText, durationTimeText, stageText, enemyKillCountText, stageClearCountText;
    Needed<SlotGenerator> itemSlots;
    Needed<RectTransform> burnInModeTextRT;
    OrderedMap<Name, double> gainItemAmounts;
    DateTime openDateTime;
    CancelSource burnInCTS;
    bool isPointerDown = false, hasNewItems = false;
};
