#pragma once
#include "engine/FeatureCalls.h"
#include "engine/GameObject.h"
#include <functional>
#include <optional>
#include <vector>

class BuyItemSlot;
class Image;
class Label;

// Something to do and its reward, as finished texts.
struct QuestData {
    std::string title, description;
    Name rewardItemId;
    double rewardItemAmount = 0;
    bool canReceive = false;
    std::function<void()> click = {}; // takes the reward, or leads to where it is earned
};
// Those who give the player something to do, the first before the others. They tell what is next, or what next can be claimed.
enum class QuestSource { GuideQuest, Missions, Count };
using QuestSources = FeatureCalls<QuestSource, std::optional<QuestData>(bool onlyClaimable)>;

// What to do next, on the main screen. A reward that waits comes before everything else.
class MainUIGuideQuestPanel : public Component {
public:
    static std::optional<QuestData> ComputeQuestData();
    void Refresh();
    void ClickQuestPanel();

    void OnCreated() override;
    void OnFrame() override;
    FIELDS(Component, titleText, descText, itemSlot, calls)
    OPERATIONS(MainUIGuideQuestPanel, Component, ClickQuestPanel)

private:
    Needed<Label> titleText, descText;
    Needed<BuyItemSlot> itemSlot;
    std::vector<Ref<GameObject>> calls; // to a reward that waits, unless the pointer shows something else
};

// On the edge of that panel: why the pointer leads elsewhere than the quest, else which part of the game opens soon.
class MainUIContentsAlarmInfo : public Component {
public:
    void Refresh();

    void OnCreated() override;
    void OnFrame() override;
    FIELDS(Component, next, nextIcon, nextText)

private:
    std::pair<std::string_view, std::string_view> reason; // of the pointer, and the place
    Needed<GameObject> next;
    Needed<Image> nextIcon;
    Needed<Label> nextText;
};
