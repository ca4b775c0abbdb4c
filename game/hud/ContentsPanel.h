#pragma once
#include "battle/FightPanel.h"
#include "data/MetaImageInfo.h"
#include "engine/Tween.h"

class GaugeDisplay;
class Label;
class SlotGenerator;
class Slider;

// A gauge over a fight and what it means. What is lost stays behind for a moment.
class FightGauge : public Component {
public:
    void Init(double current, double max);
    void Refresh(double current, double max);
    void SetDesc(const std::string& desc);

    void OnEnabled() override { shownMax = unknown; }
    FIELDS(Component, _gaugeDescText, percentText, _progressGauge, _followGauge)

private:
    void ShowProgress(double current, double max);
    void Leap();

    Needed<Label> _gaugeDescText;
    Ref<Label> percentText;
    Needed<GaugeDisplay> _progressGauge;
    Needed<Slider> _followGauge;
    Tween following, leap;
    float followed = 0;                   // where the follow bar goes
    static constexpr double unknown = -1; // what was shown belongs to the fight before
    double shownCurrent = 0, shownMax = unknown;
};

// What all panels over bosses and contents have: the name, the time, the way out, and a gauge or several.
class ContentsPanel : public FightPanel {
public:
    void SetInfo(std::string contentsName); // empty: the line is hidden
    void OnClickRetreat();                  // asks where it would cost a reward
    static Task<> AskToRetreat();           // as the back key does; nothing where he can't

    void SetStage(const std::string& stage) override;
    void SetGaugeDesc(int index, const std::string& desc) override;
    void InitProcessGauge(int index, double current, double max) override;
    void RefreshProcessGauge(int index, double current, double max) override;
    void RefreshRemainTime(float remainTime, float maxTime) override;
    FIELDS(FightPanel, _contentsNameGbj, _contentsNameText, _gaugeInfos, _remainTimeSlider, _remainTimeText)
    OPERATIONS(ContentsPanel, FightPanel, OnClickRetreat)

private:
    FightGauge* GaugeAt(int index) const
    {
        return index >= 0 && index < static_cast<int>(_gaugeInfos.size()) ? _gaugeInfos[static_cast<std::size_t>(index)].Get() : nullptr;
    }

    std::string name;
    Needed<GameObject> _contentsNameGbj;
    Needed<Label> _contentsNameText;
    std::vector<Ref<FightGauge>> _gaugeInfos;
    Needed<Slider> _remainTimeSlider;
    Needed<Label> _remainTimeText;
};

// Over a boss of the road and most contents: one gauge, and what a victory brings.
class MainUI_ContentsInfoPopup : public ContentsPanel {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUI_ContentsInfoPopup", .depthTag = UIUtils::DEPTH_10, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<> CreatePopup(std::string contentsName = {}, ItemAmounts rewards = {})
    {
        co_await PopupManager::ShowPopup<MainUI_ContentsInfoPopup>(std::move(contentsName), std::move(rewards));
    }
    static Task<> OpenSample() { return CreatePopup("Gold Vault Stage 150", { { "item_passivePage", 12300 }, { "item_petFood", 1230 } }); }

    void SetInfo(std::string contentsName, const ItemAmounts& rewards);
    FIELDS(ContentsPanel, rewardGbj, rewardGenerator)

private:
    Needed<GameObject> rewardGbj;
    Needed<SlotGenerator> rewardGenerator;
};

// Over a climb from stage to stage, where three bosses keep each: in the abyss and in some forts of the conquest.
class MainUI_ContentsAbyssInfoPopup : public ContentsPanel {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUI_ContentsAbyssInfoPopup", .depthTag = UIUtils::DEPTH_20, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<> CreatePopup(std::string contentsName) { co_await PopupManager::ShowPopup<MainUI_ContentsAbyssInfoPopup>(std::move(contentsName)); }
    static Task<> OpenSample() { return CreatePopup("Abyss"); }
    FIELDS(ContentsPanel)
};

// Over a race for damage: all that was dealt, and how far the boss's next level is.
class MainUI_ContentsDragonPlaceInfoPopup : public ContentsPanel {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUI_ContentsDragonPlaceInfoPopup", .depthTag = UIUtils::DEPTH_20, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<> CreatePopup(std::string contentsName) { co_await PopupManager::ShowPopup<MainUI_ContentsDragonPlaceInfoPopup>(std::move(contentsName)); }
    static Task<> OpenSample() { return CreatePopup("Dragon"); }

    void ShowDamage(double dealt, bool isNewRecord) override;
    FIELDS(ContentsPanel, _dealText, _newRecordGbj)

private:
    Needed<Label> _dealText;
    Needed<GameObject> _newRecordGbj;
    double shownDamage = -1;
};
