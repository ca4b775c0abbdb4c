#pragma once
#include "engine/Label.h"
#include "framework/TimerUtils.h"

// An end time and what happens then, once. One that has passed already does nothing.
class Timer {
public:
    void SetInfo(std::int64_t endTime, Handler<> callbackEndTime);
    TimeSpan GetRemainTimeSpan() const;
    void RefreshRemainTime(); // runs the callback when it is due

private:
    std::int64_t endTime = 0; // ticks of the game's clock
    Handler<> callbackEndTime;
    bool isPlayCallback = false;
};

// A label that counts down to a moment or up from one, with a word before and after the time:
//     timer->SetInfo(GameUtils::GetKstNextDayTicks(), { this, &QuestPopup::Refill });
class RemainTimer : public Component {
public:
    void SetInfo(std::int64_t endTime, Handler<> callbackEndTime = {});
    void SetCountdownDuration(float seconds, Handler<> callbackEndTime = {});
    void SetElapsedFromNow();
    void SetStaticLocalText(std::string localId); // a text in place of the time
    void Pause() { isPaused = true; }             // until one of these is set anew
    void SetPrefixLocalId(std::string prefixLocalId, std::string colorHex = {});
    void SetPostfixLocalId(std::string postfixLocalId, std::string colorHex = {});
    void Refresh();

    void OnSetUp() override;
    void OnFrame() override;
    FIELDS(Component, _textRemainTime, timeType, prefix, postFix, lastHourObject)

private:
    TimeSpan Span() const;
    void Begin(bool isElapsed);
    std::string Word(const std::string& localId) const;

    void ShowLastHour(bool isLastHour);
    Needed<Label> _textRemainTime;
    Ref<GameObject> lastHourObject; // there while less than an hour is left
    TIME_TYPE timeType = TIME_TYPE::COMMON_TIME;
    std::string prefix, postFix; // text ids
    std::string colorHex;        // of both, "FF9A82"
    Timer timer;
    std::string staticLocalId;
    std::int64_t elapsedStartTicks = 0, lastDisplayedSeconds = INT64_MIN;
    bool isElapsedMode = false, isPaused = false, useStaticLocalText = false;
};
