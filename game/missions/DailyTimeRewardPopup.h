#pragma once
#include "framework/PopupManager.h"
#include "player/ServerManager.h"

class Label;
class SwitchComponent;

class DailyTimeRewardInfo : public ServerInfo {
public:
    int dayType = 0; // the box
    Saved<bool> isReceiveToday;
    FIELDS(ServerInfo, dayType, isReceiveToday)
};
class DailyTimeRewardInfoManager : public ServerManager<DailyTimeRewardInfoManager, DailyTimeRewardInfo, &DailyTimeRewardInfo::dayType> {};

// Two boxes a day, each open for six hours: 0 from noon on, 1 from 18 o'clock on.
namespace DailyTimeRewardUtils {
inline constexpr int START_TIME_AFTER = 12, START_TIME_NIGHT = 18, ADD_END_TIME = 6;

bool IsRewardOn(int id);       // now is its time
bool CanReceiveReward(int id); // says the opposite of its name: it WAS taken today
void ReceiveDailyReward(int id);
void InitDayCount();
void RefreshRedDots();
}

class DailyTimeRewardPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/missions/DailyTimeRewardPopup" };
    static Task<Ref<DailyTimeRewardPopup>> CreatePopup() { return PopupManager::ShowPopup<DailyTimeRewardPopup>(); }

    void SetInfo();
    void OnClickReceiveButton(int id);

    void OnEnabled() override;
    FIELDS(CommonPopup, boxes, hours, closed)
    OPERATIONS(DailyTimeRewardPopup, CommonPopup, OnClickReceiveButton)

private:
    std::vector<Ref<SwitchComponent>> boxes; // each is "wait", "ready" or "received"
    std::vector<Ref<Label>> hours, closed;   // what one says that has no gift now
};
