#pragma once
#include "data/MasteryTables.h"
#include "engine/Picture.h"
#include "engine/Tween.h"
#include "framework/SwitchComponent.h"

class ConsecutiveButton;
class GaugeDisplay;
class Image;
class ItemDisplay;
class Label;
class Particles;
class PriceDisplay;
class SlotGenerator;
class UIButton;
class UITabGroupBase;

// One of a spirit's stats, written on a talisman. A locked one keeps what it says.
class SpiritStatSlot : public Component {
public:
    void SetInfo(const MetaSpiritStatLevelInfo* row);
    void TurnOver(float delay); // something else stands there now
    void OnClickLock() { onClickLock(); }

    Event<> onClickLock;
    FIELDS(Component, textTitle, currStatGauge, currStatGaugeText, lockedObject, unlockedObject, rarityColors)
    OPERATIONS(SpiritStatSlot, Component, OnClickLock)

private:
    Needed<Label> textTitle, currStatGaugeText;
    Needed<GaugeDisplay> currStatGauge;
    Needed<GameObject> lockedObject, unlockedObject;
    std::vector<Color> rarityColors; // on paper
    Tween turning;
};

// A spirit in its place. It is raised by single presses, or as long as a button is held: then the state is saved once, at the end.
class SpiritCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override;
    void Refresh();
    void OnClickTab(const std::string& key);
    void OnClickIsLock(int slot);
    void OnClickLevelUpOnce();
    void OnClickLevelUpConsecutive();
    void OnReleaseConsecutive();

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, tabGroup, scene, sceneSprites, spirit, spiritSprites, flash, sparks, gradeplate, gradeSprite, gradeTitleText, gradeProbText,
        gradeUpNote, _userItemDisplay, _statSlotGenerator, buttons, levelUpButton, spiritPriceDisplay, spiritRedDot, _reSetupConsecutiveButton, maxObject)
    OPERATIONS(SpiritCaseInitializer, CaseInitializer, OnClickLevelUpOnce)

private:
    enum class Press { Once, Held };
    bool AsksForLegend();      // the press is swallowed then
    bool TryOnce(Press press); // whether it did anything
    void Save();
    void ShowNewGrade();

    Needed<UITabGroupBase> tabGroup; // keys are the numbers of SpiritType, and so are the places in the two lists of pictures
    Needed<Image> scene, spirit, gradeSprite, flash;
    std::vector<PictureRef> sceneSprites, spiritSprites;
    Needed<Particles> sparks;
    Needed<GameObject> gradeplate;
    Needed<Label> gradeTitleText, gradeProbText;
    Needed<GameObject> gradeUpNote; // that a try may take all values with it
    Needed<ItemDisplay> _userItemDisplay;
    Needed<SlotGenerator> _statSlotGenerator;
    Needed<GameObject> buttons, spiritRedDot, maxObject;
    Needed<UIButton> levelUpButton;
    Needed<PriceDisplay> spiritPriceDisplay;
    Needed<ConsecutiveButton> _reSetupConsecutiveButton;
    SpiritType spiritType{};
    bool _consecutiveDirty = false;       // tries of a hold that aren't saved yet
    bool _isLegendConfirmPending = false; // the question is open
    Tween growing;
};
