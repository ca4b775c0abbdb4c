#pragma once
#include "data/StatId.h"
#include "framework/SwitchComponent.h"

class Image;
class Label;
class LongList;
class UITabGroupBase;
struct MetaStatKeyInfo;

// An entry of the hero's stats: a heading, or a stat with its total.
struct StatDetailData {
    bool isTitle = false, isStriped = false;
    std::string name, value, note;
    Name icon{}; // beside a heading
};

class StatusDetailSlot : public Component {
public:
    void SetInfo(const StatDetailData& entry);
    FIELDS(Component, titleLine, statLine, stripe, titleIcon, titleText, nameText, valueText, noteText)

private:
    Needed<GameObject> titleLine, statLine, stripe;
    Needed<Image> titleIcon;
    Needed<Label> titleText, nameText, valueText, noteText;
};

// In short: what matters, with all sources together. By source: each as it is.
class StatDetailCase : public CaseInitializer {
public:
    void Init(std::string key) override;

    void OnCreated() override;
    FIELDS(CaseInitializer, views, entries)

private:
    void Fill(const std::string& key);

    Needed<UITabGroupBase> views; // "Summary", "Stat"
    Needed<LongList> entries;
};
