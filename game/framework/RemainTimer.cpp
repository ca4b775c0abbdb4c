#include "framework/RemainTimer.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"

COMPONENT(RemainTimer)

void Timer::SetInfo(std::int64_t end, Handler<> callback)
{
    endTime = end;
    callbackEndTime = std::move(callback);
    isPlayCallback = callbackEndTime && GetRemainTimeSpan().ticks > 0;
}

TimeSpan Timer::GetRemainTimeSpan() const { return { endTime - GameUtils::GetTime().ticks }; }

void Timer::RefreshRemainTime()
{
    if (isPlayCallback && GetRemainTimeSpan().ticks < 0) {
        isPlayCallback = false;
        const Handler<> due = callbackEndTime; // it may set the next time
        due();
    }
}

void RemainTimer::OnSetUp()
{
    if (!_textRemainTime)
        _textRemainTime = Get<Label>();
}

void RemainTimer::Begin(bool isElapsed)
{
    isElapsedMode = isElapsed;
    isPaused = useStaticLocalText = false;
    Refresh();
}

void RemainTimer::SetInfo(std::int64_t endTime, Handler<> callbackEndTime)
{
    timer.SetInfo(endTime, std::move(callbackEndTime));
    Begin(false);
}

void RemainTimer::SetCountdownDuration(float seconds, Handler<> callbackEndTime)
{
    SetInfo(GameUtils::GetTime().ticks + static_cast<std::int64_t>(TimerUtils::SECOND_TICKS * seconds), std::move(callbackEndTime));
}

void RemainTimer::SetElapsedFromNow()
{
    elapsedStartTicks = GameUtils::GetTime().ticks;
    Begin(true);
}

void RemainTimer::SetStaticLocalText(std::string localId)
{
    staticLocalId = std::move(localId);
    useStaticLocalText = true;
    isPaused = false;
    Refresh();
}

void RemainTimer::SetPrefixLocalId(std::string prefixLocalId, std::string color)
{
    prefix = std::move(prefixLocalId);
    colorHex = std::move(color);
    lastDisplayedSeconds = INT64_MIN;
}

void RemainTimer::SetPostfixLocalId(std::string postfixLocalId, std::string color)
{
    postFix = std::move(postfixLocalId);
    colorHex = std::move(color);
    lastDisplayedSeconds = INT64_MIN;
}

TimeSpan RemainTimer::Span() const { return isElapsedMode ? TimeSpan{ GameUtils::GetTime().ticks - elapsedStartTicks } : timer.GetRemainTimeSpan(); }

std::string RemainTimer::Word(const std::string& localId) const
{
    const std::string word = localId.empty() ? "" : LocalUtils::GetLocalText(localId);
    return colorHex.empty() ? word : "<color=#" + colorHex + ">" + word + "</color>";
}

void RemainTimer::Refresh()
{
    if (useStaticLocalText) {
        ShowLastHour(false);
        return _textRemainTime->SetText(Text(staticLocalId));
    }
    const TimeSpan span = Span();
    ShowLastHour(!isElapsedMode && span.ticks >= 0 && span.WholeSeconds() < 3600);
    lastDisplayedSeconds = span.WholeSeconds();
    _textRemainTime->SetText(Word(prefix) + " " + TimerUtils::GetTimeString(span, timeType) + " " + Word(postFix));
}

void RemainTimer::ShowLastHour(bool isLastHour)
{
    if (lastHourObject)
        lastHourObject->SetActive(isLastHour);
}

void RemainTimer::OnFrame()
{
    if (isPaused || useStaticLocalText)
        return;
    if (Span().WholeSeconds() != lastDisplayedSeconds)
        Refresh();
    if (!isElapsedMode)
        timer.RefreshRemainTime();
}
