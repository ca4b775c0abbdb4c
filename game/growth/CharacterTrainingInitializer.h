#pragma once
#include "data/MissionTables.h"
#include "engine/Task.h"
#include "framework/SwitchComponent.h"
#include <optional>

class GaugeDisplay;
class HeroDisplay;
class ItemDisplay;
class Label;
class PriceDisplay;
class SlotGenerator;
class SuccessMotion;
class UIButton;
struct MetaCharacterStatInfo;

// A page on which stats are raised, one to a row.
class StatPage : public CaseInitializer {
public:
    void Init(std::string key) override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, slots)

protected:
    virtual int StatType() const = 0;
    virtual void OnRaised(double /*levels*/) {}
    void ShowRows();

    Needed<SlotGenerator> slots;

private:
    std::optional<GuideQuestType> QuestOf(const MetaCharacterStatInfo& row) const;
    void LeadOn();
    const MetaCharacterStatInfo* best = nullptr; // where the pointer leads
};

// Paid with gold. The hero shows on a post what the finger does.
class CharacterTrainingInitializer : public StatPage {
public:
    void OnEnabled() override;
    FIELDS(StatPage, trainee, post, struckPost, success)

protected:
    int StatType() const override;
    void OnRaised(double levels) override;

private:
    LifeTask Strike();
    void SetStruck(bool isStruck);
    Needed<HeroDisplay> trainee;
    Needed<GameObject> post, struckPost;
    Needed<SuccessMotion> success;
    double nextBlow = 0; // real seconds
};

// Paid with the points that each of the hero's levels brings. They come back for diamonds.
class CharacterTemperingInitializer : public StatPage {
public:
    void Init(std::string key) override;
    void ClickExpInitialize();
    void OnEnabled() override;
    FIELDS(StatPage, levelResourceDisplay, playerLevelText, expGaugeDisplay, expStatInitPriceDisplay, expStatInitializeButton)
    OPERATIONS(CharacterTemperingInitializer, StatPage, ClickExpInitialize)

protected:
    int StatType() const override;

private:
    void RefreshLevel();
    void RefreshExpGauge();

    Needed<ItemDisplay> levelResourceDisplay;
    Needed<Label> playerLevelText;
    Needed<GaugeDisplay> expGaugeDisplay;
    Needed<PriceDisplay> expStatInitPriceDisplay;
    Needed<UIButton> expStatInitializeButton;
};
