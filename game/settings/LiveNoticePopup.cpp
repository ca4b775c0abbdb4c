#include "settings/LiveNoticePopup.h"
#include "engine/Label.h"
#include "engine/Loop.h"
#include "framework/EventUtils.h"
#include "framework/SoundManager.h"
#include "network/SocialRequests.h"
#include "quests/GuideQuestUtils.h"
#include "start/GameStart.h"
#include "start/LoadingLayer.h"
#include <algorithm>
#include <deque>
#include <set>
#include <vector>

POPUP(LiveNoticePopup)

namespace {
struct LiveNotice {
    int id;
    std::string body;
};
void Ask() { NetworkAPI::GetLiveNotice(&LiveNoticeUtils::ProcessSuccessGetLiveNotice).Forget(); }

struct LiveNotices {
    LiveNotices() { EventUtils::AddEventListener(EventName::RefrechChangeLanguage, &Ask); }
    std::deque<LiveNotice> waiting; // the first one runs
    std::set<int> shown;
    bool isPlaying = false;
};

// Nothing runs over somebody who speaks, nor over the dark screen of a phone that was put down.
bool IsQuiet()
{
    const PopupManager& popups = *PopupManager::Instance();
    return !WindowsInTurn::IsUnderWay() && !popups.IsOnPopup("TutorialDialogPopup") && !popups.IsOnPopup("SleepPopup");
}

Task<> PlayAll()
{
    LiveNotices& live = State<LiveNotices>();
    if (std::exchange(live.isPlaying, true))
        co_return;
    while (!live.waiting.empty()) {
        co_await GameTime::Until(&IsQuiet);
        if (live.waiting.empty())
            break;
        const LiveNotice next = live.waiting.front();
        const Ref<LiveNoticePopup> banner = co_await PopupManager::ShowPopup<LiveNoticePopup>(next.body);
        co_await GameTime::Until([banner] { return !banner || !banner->Object().IsActive() || !IsQuiet(); });
        if (!IsQuiet())
            PopupManager::Instance()->HidePopup(banner.Get()); // it comes again
        else if (!live.waiting.empty() && live.waiting.front().id == next.id) {
            live.waiting.pop_front();
            live.shown.insert(next.id);
        }
    }
    live.isPlaying = false;
}

const StartSteps::Fill poll{ StartStep::NoticePoll,
    +[]() -> Task<> {
        LiveNoticeUtils::StartPoll().Forget();
        co_return;
    } };
}

Task<> LiveNoticeUtils::StartPoll()
{
    constexpr double seconds = 600;
    while (!Loop::IsQuitting()) {
        Ask();
        co_await GameTime::Delay(seconds);
    }
}

// What isn't told any more neither runs nor waits, and counts as new when it comes again.
void LiveNoticeUtils::ProcessSuccessGetLiveNotice(const NetworkReturnObject& reply)
{
    std::vector<LiveNotice> told;
    if (reply.isSuccess)
        for (const Json& row : reply.returnValue.Items())
            if (!row["untilQuest"] || !GuideQuestUtils::IsReceivedGuideQuest(static_cast<int>(row["untilQuest"].Integer()))) // for newcomers
                told.push_back({ static_cast<int>(row["id"].Integer()), row["body"].String() });
    const auto isOver = [&](int id) { return std::ranges::find(told, id, &LiveNotice::id) == told.end(); };

    LiveNotices& live = State<LiveNotices>();
    if (!live.waiting.empty() && isOver(live.waiting.front().id))
        PopupManager::Instance()->HidePopup<LiveNoticePopup>();
    std::erase_if(live.waiting, [&](const LiveNotice& one) { return isOver(one.id); });
    std::erase_if(live.shown, isOver);
    for (const LiveNotice& one : told)
        if (const auto known = std::ranges::find(live.waiting, one.id, &LiveNotice::id); known != live.waiting.end())
            known->body = one.body; // the language may have changed
        else if (!live.shown.contains(one.id))
            live.waiting.push_back(one);
    if (auto* running = PopupManager::Instance()->FindPopup<LiveNoticePopup>(); running && !live.waiting.empty())
        running->SetText(live.waiting.front().body);
    PlayAll().Forget();
}

void LiveNoticePopup::SetText(const std::string& text) { liveText->SetText(text); }
float LiveNoticePopup::Way() const { return liveText->Object().Rect()->Size().x + liveText->PreferredSize().x; }
void LiveNoticePopup::SetInfo(const std::string& text, float start)
{
    constexpr float leastSeconds = 19, fade = 0.5f, readableSpeed = 150; // units a second
    SetText(text);
    SoundManager::PlayUI("Sfx_UI_LiveNoticePopup");
    const float seconds = std::max(leastSeconds, Way() / readableSpeed);
    const auto place = [this](double share) {
        RectTransform& line = *liveText->Object().Rect();
        line.SetAnchoredPosition({ Way() * (0.5f - static_cast<float>(share)), line.AnchoredPosition().y });
    };
    place(start);
    band->alpha = 0;
    crossing.Kill();
    crossing =
        Tween::Start(Shown())
            .Append(To::Alpha(*band, 1, fade))
            .Append(To::Number(start, 1, seconds, place, Ease::Linear))
            .Append(To::Alpha(*band, 0, fade))
            .Unscaled()
            .OnComplete([this] { PopupManager::Instance()->HidePopup(this); });
}
