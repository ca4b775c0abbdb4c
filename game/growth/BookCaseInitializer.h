#pragma once
#include "data/StatId.h"
#include "framework/SwitchComponent.h"

class Image;
class Label;
class SlotGenerator;
class SuccessMotion;
class UITabGroupBase;
struct MetaBookInfo;

// One of a set: a piece of equipment and how far it is awakened, or an enemy and how many have fallen.
class BookSetSlot : public Component {
public:
    void SetInfo(const MetaBookInfo& row, Name id);
    void ShowLevel();

    void OnCreated() override; // a tap tells what it is
    FIELDS(Component, icon, progressText, success)

private:
    Name thing;
    Needed<Image> icon;
    Needed<Label> progressText;
    Needed<SuccessMotion> success;
};

class BookStatSlot : public Component {
public:
    void SetInfo(const MetaBookInfo& row, StatId stat);
    FIELDS(Component, statName, now, next)

private:
    Needed<Label> statName, now, next;
};

class BookSlot : public Component {
public:
    void SetInfo(int bookId);
    void Refresh();
    void ClickLevelUpButton();

    void OnEnabled() override;
    FIELDS(Component, levelText, countedText, setSlotGenerator, stats, levelUpButton)
    OPERATIONS(BookSlot, Component, ClickLevelUpButton)

private:
    Needed<Label> levelText, countedText;
    Needed<SlotGenerator> setSlotGenerator, stats;
    Needed<GameObject> levelUpButton;
    int id = -1;
};

class BookCaseInitializer : public CaseInitializer {
public:
    void Init(std::string key) override; // one of the three parts, or the first
    void ClickTab(const std::string& key);

    void OnCreated() override;
    FIELDS(CaseInitializer, presetTypeUiTabGroupBase, entries)

private:
    Needed<UITabGroupBase> presetTypeUiTabGroupBase;
    Needed<SlotGenerator> entries;
};
