#pragma once
#include "data/EquipmentTables.h"
#include "framework/PopupManager.h"

class HeroDisplay;
class Image;
class Label;
class PriceDisplay;
class SlotGenerator;
class StatLine;
class SuccessMotion;
class UIButton;

// One awakening of a costume: reached, the next one, or later.
class CostumeAwakeSlot : public Component {
public:
    void SetInfo(int step, StatId stat, double value, int awakening); // steps count from 0
    void PlayParticle();
    FIELDS(Component, row, step, _awakeLevel, reached, lockImage, success)

private:
    Needed<Image> row, step;
    Needed<Label> _awakeLevel;
    Needed<GameObject> reached, lockImage;
    Needed<SuccessMotion> success;
};

// What awakening a costume brings, step by step. The arrows lead through all that the player owns.
class CostumeAwakePopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/CostumeAwakePopup" };
    static Task<Ref<CostumeAwakePopup>> CreatePopup(const MetaCostumeInfo& row) { return PopupManager::ShowPopup<CostumeAwakePopup>(&row); }
    static Task<> OpenSample();

    void SetInfo(const MetaCostumeInfo* row);
    void Refresh();
    void OnClickLeftArrow() { MoveBy(-1); }
    void OnClickRightArrow() { MoveBy(1); }
    void OnClickAwake();

    void OnEnabled() override;
    FIELDS(CommonPopup, titleText, look, costumeSprite, rarityText, awakeText, equipObject, awakeSlotGenerator, awakeButton, buttonText, _awakePriceDisplay,
        leftArrowButton, rightArrowButton, awakeParticleSystem)
    OPERATIONS(CostumeAwakePopup, CommonPopup, OnClickLeftArrow, OnClickRightArrow, OnClickAwake)

private:
    void MoveBy(int step);

    Needed<Label> titleText, rarityText, awakeText, buttonText;
    Needed<UIButton> awakeButton;
    Needed<HeroDisplay> look;
    Needed<Image> costumeSprite;
    Needed<SlotGenerator> awakeSlotGenerator;
    Needed<PriceDisplay> _awakePriceDisplay;
    Needed<GameObject> equipObject, leftArrowButton, rightArrowButton;
    Needed<SuccessMotion> awakeParticleSystem;
    std::vector<const MetaCostumeInfo*> _costumeList;
    std::size_t _currentIndex = 0;
};
