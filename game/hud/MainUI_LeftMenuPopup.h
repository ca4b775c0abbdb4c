#pragma once
#include "engine/DateTime.h"
#include "framework/PopupManager.h"

class Image;
class Label;
class SlotGenerator;

// An offer or an event that runs now. Its feature fills its place and says how it stands:
//     static const LeftMenu::Fill offers{ LeftMenuButton::SpecialShop, +[]() -> LeftMenuInfo { ... } };
enum class LeftMenuButton { FirstCashAttendance, CashBack, SpecialShop, RefundAttendance, StartSpecialShop, PremiumDailyTicket, Count };
struct LeftMenuInfo {
    bool isOpen = false;
    bool isDimmed = false; // there is nothing in it today
    Name picture;
    std::string name;
    DateTime endTime;        // counted down over the picture
    int count = 0;           // how many are inside, where that matters
    Name redDot = "Default"; // it follows this one
    void (*open)() = nullptr;
};
using LeftMenu = FeatureCalls<LeftMenuButton, LeftMenuInfo()>;

// Beside the fight on the left: what is there for a time only.
class MainUI_LeftMenuPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/hud/MainUI_LeftMenuPopup", .depthTag = UIUtils::DEPTH_20, .IsSaveWhenHidePopup = false, .CanHideUseBackButton = false
    };
    static Task<Ref<MainUI_LeftMenuPopup>> CreatePopup() { return PopupManager::CreatePopup<MainUI_LeftMenuPopup>(); }

    void SetCovered(bool isCovered); // something else needs its place
    void Refresh();
    void OnEnabled() override;
    FIELDS(CommonPopup, buttons)

private:
    Needed<SlotGenerator> buttons;
};

class LeftMenuSlot : public Component {
public:
    void SetInfo(const LeftMenuInfo& info, Handler<> onEnd);
    void OnClick() { open(); }
    FIELDS(Component, icon, nameText, timeText, number, count)
    OPERATIONS(LeftMenuSlot, Component, OnClick)

private:
    Needed<Image> icon;
    Needed<Label> nameText, timeText, count;
    Needed<GameObject> number;
    void (*open)() = nullptr;
};
