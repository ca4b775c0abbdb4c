#pragma once
#include "framework/PopupManager.h"

class FloatingText;
class ItemDisplayBase;
class Label;
class ProfileDisplay;
class Slider;

// Along the upper edge: who the player is, how strong he has become and what he has.
class MainUI_TopInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUI_TopInfoPopup", .depthTag = UIUtils::DEPTH_20, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<Ref<MainUI_TopInfoPopup>> CreatePopup();

    void SetInfo();
    void RefreshProfile(); // face, title and name
    void RefreshNickname();
    void RefreshCombatPoint();
    void RefreshLevel();
    void RefreshExp();
    void SpawnExpEffect(Name itemId, double addExp);
    void OnClickProfileBtn();

    void OnCreated() override;
    FIELDS(CommonPopup, _profileDisplay, combatPointText, _nicknameText, _levelText, _expGauge, _levelTextEffParent, _levelTextEff, _goldItemDisplay,
        _diaItemDisplay)
    OPERATIONS(MainUI_TopInfoPopup, CommonPopup, OnClickProfileBtn)

private:
    Needed<ProfileDisplay> _profileDisplay;
    Needed<Label> combatPointText, _nicknameText, _levelText;
    Needed<Slider> _expGauge;                              // towards the next level
    Needed<GameObject> _levelTextEffParent, _levelTextEff; // where "+120" rises, and what it looks like
    Needed<ItemDisplayBase> _goldItemDisplay, _diaItemDisplay;
    double unseenExp = 0;            // since the last "+120",
    LifeRef<FloatingText> shownGain; // which still rises
    Subscription spoken;             // amounts are written in the units of the language
};
