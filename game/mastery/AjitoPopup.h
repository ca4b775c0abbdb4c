#pragma once
#include "data/MasteryTables.h"
#include "framework/PopupManager.h"

class Figure;
class GaugeDisplay;
class Image;
class Label;
class RemainTimer;
class SlotGenerator;
class SwitchComponent;
class UIButton;

// A research under way, below its building.
class AjitoBuildResearchSlot : public Component {
public:
    void Refresh(int slotIndex);
    FIELDS(Component, icon, gauge, doneMark)

private:
    Needed<Image> icon;
    Needed<GaugeDisplay> gauge;
    Needed<GameObject> doneMark;
};

// One building on its island: whether it is open, works or rises, and a bubble over it once it has made something.
class AjitoBuildHolder : public Component {
public:
    void Refresh();
    void RefreshSlot(); // what time alone changes
    void OnClickPopup();
    void OnClickRewardButton();
    BuildType Type() const { return buildType; }

    // The bubble bursts, and what was in it flies there. Whether there was one. It stays away until that is his.
    static constexpr float burstSeconds = 0.4f;
    bool Burst(Vec3 purse);
    void EndBurst();
    bool IsBursting() const { return isBursting; }

    void OnEnabled() override;
    FIELDS(Component, buildType, building, nameText, padlock, life, stateSwitch, timerSwitch, remainTimer, lockText, bubble, bubbleFrame, bubbleTail,
        bubbleSlots, researches, worker)
    OPERATIONS(AjitoBuildHolder, Component, OnClickPopup, OnClickRewardButton)

private:
    LifeTask EachSecond();

    BuildType buildType{};
    Needed<Image> building;
    Needed<Label> nameText;
    Needed<GameObject> padlock;
    std::vector<Ref<GameObject>> life; // smoke and lights: there is somebody
    Needed<SwitchComponent> stateSwitch, timerSwitch;
    Needed<RemainTimer> remainTimer;
    Needed<Label> lockText;
    Needed<GameObject> bubble;
    Needed<Image> bubbleFrame, bubbleTail;
    Needed<SlotGenerator> bubbleSlots, researches;
    Needed<Figure> worker;
    enum class Store { Unknown, Nothing, Something, Full } store = Store::Unknown;
    bool isBursting = false;
};

// The hideout: islands in the sky, on which the player's buildings work while he is away.
class AjitoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/mastery/AjitoPopup" };
    static Task<Ref<AjitoPopup>> CreatePopup() { return PopupManager::ShowPopup<AjitoPopup>(); }

    void SetInfo();
    void OnClickAllRewardButton();
    Vec3 PursePlace() const { return purse->Position(); }

    void OnEnabled() override;
    FIELDS(CommonPopup, titleText, purse, collectButton, waitTimer)
    OPERATIONS(AjitoPopup, CommonPopup, OnClickAllRewardButton)

private:
    void Build();   // what his stages have opened
    void Refresh(); // whether there is anything to collect, or when, and what else he can do
    LifeTask EachSecond();

    Task<> building;
    Needed<Label> titleText;
    Needed<GameObject> purse;
    Needed<UIButton> collectButton;
    Needed<RemainTimer> waitTimer; // until the first thing is made
};
