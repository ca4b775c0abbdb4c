#pragma once
#include "data/SharedEnums.h"
#include "engine/DateTime.h"
#include "framework/PopupManager.h"
#include <optional>

enum class ContentsType : int;
class GaugeDisplay;
class Image;
class Label;
class SlotGenerator;

// What the enemies of a dungeon fear, and how much more it hurts them.
class MainUIWeaknessInfo : public Component {
public:
    void Show(ContentsType type, const std::vector<ElementType>& weaknessTypes);
    FIELDS(Component, _dmgMulti, _slotGenerator)

private:
    Needed<Label> _dmgMulti;
    Needed<SlotGenerator> _slotGenerator;
};

// The frame of the main screen. It is always there; what stands around it comes and goes with the fight.
class MainUIPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUIPopup", .depthTag = UIUtils::DEPTH_20, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<Ref<MainUIPopup>> CreatePopup() { return PopupManager::CreatePopup<MainUIPopup>(); }

    static void ShowRoad();                                                                                    // with the menus
    static void ShowContents(ContentsType type, const std::optional<std::vector<ElementType>>& weaknessTypes); // with what the enemies fear
    FIELDS(CommonPopup, _buffInfo, _questInfo, _presetInfo, _weaknessInfo, _eventMenuInfo)

private:
    void SetRoad(bool isRoad);
    Needed<GameObject> _buffInfo, _questInfo, _eventMenuInfo, _presetInfo;
    Needed<MainUIWeaknessInfo> _weaknessInfo;
};

// Switches through the three distances of the camera.
class MainUIPopup_Camera : public Component {
public:
    void Refresh();
    void OnBtnCamera();
    void OnCreated() override { Refresh(); }
    FIELDS(Component, icon)
    OPERATIONS(MainUIPopup_Camera, Component, OnBtnCamera)

private:
    Needed<Image> icon;
};

// The last line of the chat. It leads to the window, and makes room while that is open.
class MainUIPopup_Chat : public Component {
public:
    void RefreshChat();
    void OnBtnChat();
    void OnEnabled() override;
    FIELDS(Component, holderGbj, chatText)
    OPERATIONS(MainUIPopup_Chat, Component, OnBtnChat)

private:
    void OnPopup(CommonPopup& popup);
    Needed<GameObject> holderGbj;
    Needed<Label> chatText;
};

// The banners of events that run, one after the other. Each event fills its place and says whether its banner hangs out now, and
// what is on it, and where a tap leads.
enum class EventBanner { NewbieMission, EventBoosting, EventSeason, EventNewbieStage, EventCollection, Count };
struct EventBannerInfo {
    bool isOpen = false;
    Name picture;
    std::string name;
    DateTime endTime; // none: it isn't counted down
    bool hasRedDot = false;
    double reached = 0, wanted = 0; // without an end it shows how much of it is done
    std::string_view popup{};       // the class of the window that a tap opens
    std::string tab{};              // there; empty: any
    void (*open)() = nullptr;
};
using EventBanners = FeatureCalls<EventBanner, EventBannerInfo()>;

class MainUIPopup_EventMenu : public Component {
public:
    void Refresh();             // the one that shows stays if it still may
    void OnPressEventsButton(); // by then it may just have turned: he means the one that he saw
    void OnClickEventsButton();

    void OnCreated() override;
    void OnEnabled() override { Rotate().Forget(); }
    FIELDS(Component, banner, picture, nameText, timerText, progress, redDot, dots)
    OPERATIONS(MainUIPopup_EventMenu, Component, OnPressEventsButton, OnClickEventsButton)

private:
    LifeTask Rotate();
    void Show(int first);
    void ShowTime();
    bool IsOver() const;

    Needed<GameObject> banner, redDot;
    Needed<Image> picture;
    Needed<Label> nameText, timerText;
    Needed<GaugeDisplay> progress;
    Needed<SlotGenerator> dots; // one for each that hangs out
    EventBanner shown{}, before{}, meant{};
    std::optional<EventBanner> led; // where the pointer leads: that one stays
    double turnedAt = 0;            // in real seconds
    DateTime endTime;
};
