#include "hud/MainUIPopup.h"
#include "battle/CameraUtils.h"
#include "data/ContentsTables.h"
#include "data/TextUtils.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/HastyTaps.h"
#include "framework/KeepsTopBar.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/TimerUtils.h"
#include "hud/MainUI_LeftMenuPopup.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "hud/MainUI_TopInfoPopup.h"
#include "player/PlayerUtils.h"
#include "quests/Advice.h"
#include "quests/TutorialEffect.h"
#include "social/ChatUtils.h"
#include "social/MainUIChatPopup.h"
#include "start/GameStart.h"
#include "tactics/ElementSlot.h"

POPUP(MainUIPopup)
COMPONENT(MainUIWeaknessInfo)
COMPONENT(MainUIPopup_Camera)
COMPONENT(MainUIPopup_Chat)
COMPONENT(MainUIPopup_EventMenu)

static const StartSteps::Fill redDots{ StartStep::RedDots,
    +[]() -> Task<> {
        RedDotUtils::InitRedDots();
        co_return;
    } };
static const StartSteps::Fill mainScreen{ StartStep::MainScreen, +[]() -> Task<> { co_await MainUIPopup::CreatePopup(); } };
static const Fill topBar{ hasFightTopBar, &PlayerUtils::IsOnRoad };

void MainUIPopup::SetRoad(bool isRoad)
{
    for (const auto& element : { _buffInfo, _questInfo, _eventMenuInfo, _presetInfo })
        element->SetActive(isRoad);
    _weaknessInfo->Object().SetActive(false);
}

void MainUIPopup::ShowRoad()
{
    PopupManager* popups = PopupManager::Instance();
    if (auto* frame = popups->FindPopup<MainUIPopup>())
        frame->SetRoad(true);
    MainUI_TopInfoPopup::CreatePopup().Forget();
    if (!popups->IsOnPopup<MainUI_LeftMenuPopup>())
        MainUI_LeftMenuPopup::CreatePopup().Forget();
    if (!popups->IsOnPopup<MainUI_RightMenuPopup>())
        MainUI_RightMenuPopup::CreatePopup().Forget();
    if (auto* menu = popups->FindPopup<MainUI_RightMenuPopup>())
        menu->Object().MoveToFirst(); // below the others of its depth
}

void MainUIPopup::ShowContents(ContentsType type, const std::optional<std::vector<ElementType>>& weaknessTypes)
{
    PopupManager* popups = PopupManager::Instance();
    if (auto* frame = popups->FindPopup<MainUIPopup>()) {
        frame->SetRoad(false);
        if (weaknessTypes)
            frame->_weaknessInfo->Show(type, *weaknessTypes);
    }
    popups->HidePopup<MainUI_TopInfoPopup>();
    popups->HidePopup<MainUI_LeftMenuPopup>();
    popups->HidePopup<MainUI_RightMenuPopup>();
}

void MainUIWeaknessInfo::Show(ContentsType type, const std::vector<ElementType>& weaknessTypes)
{
    Object().SetActive(true);
    const bool isAbyss = type == ContentsType::Abyss, isTower = type == ContentsType::ElementTower;
    _dmgMulti->SetText(Text(isAbyss ? "mainui_weaknesses_4" : isTower ? "mainui_weaknesses_only" : "mainui_weaknesses"));
    _slotGenerator->Show<ElementSlot>(weaknessTypes, [](ElementSlot& slot, ElementType element) { slot.SetInfo(element); });
}

// --- the camera -------------------------------------------------------------------------------------------------------

void MainUIPopup_Camera::Refresh()
{
    constexpr const char* pictures[] = { "pictures/menu/near", "pictures/menu/middle", "pictures/menu/far" };
    if (const int depth = CameraUtils::ZoomDepth(); depth >= 0 && depth <= 2)
        icon->SetPicture(pictures[depth]);
}

void MainUIPopup_Camera::OnBtnCamera()
{
    CameraUtils::ChangeCameraZoomDepth();
    Refresh();
}

// --- the chat ---------------------------------------------------------------------------------------------------------

void MainUIPopup_Chat::OnEnabled()
{
    for (const EventName change : { EventName::RefreshChat, EventName::RefrechChangeLanguage })
        EventUtils::Listen(Shown(), change, { this, &MainUIPopup_Chat::RefreshChat });
    EventUtils::Listen(Shown(), EventName::PopupShow, { this, &MainUIPopup_Chat::OnPopup });
    EventUtils::Listen(Shown(), EventName::PopupHide, { this, &MainUIPopup_Chat::OnPopup });
    holderGbj->SetActive(true);
    RefreshChat();
}

void MainUIPopup_Chat::RefreshChat()
{
    const ChatInfo* last = ChatUtils::GetLastReceivedChatInfo();
    chatText->SetText(last ? last->GetMiniChat() : TextUtils::Colored(Text("ui_worldChat"), "#A9BBBC"));
}

void MainUIPopup_Chat::OnBtnChat() { PopupManager::CreatePopup<MainUIChatPopup>().Forget(); }

void MainUIPopup_Chat::OnPopup(CommonPopup& popup)
{
    if (popup.KindName() == "MainUIChatPopup")
        holderGbj->SetActive(!popup.Object().IsActive());
}

// --- the events -------------------------------------------------------------------------------------------------------

static constexpr EventName eventChanges[] = { EventName::RefreshContentLock, EventName::RefreshGuideQuest, EventName::RefreshEventCollection,
    EventName::RefreshEvent, EventName::RefreshNewbieMission, EventName::RefreshBoostingMission, EventName::RefreshEventNewbieStage,
    EventName::RefrechChangeLanguage };

void MainUIPopup_EventMenu::OnCreated()
{
    for (const EventName change : eventChanges)
        EventUtils::Listen(Alive(), change, { this, &MainUIPopup_EventMenu::Refresh });
}

void MainUIPopup_EventMenu::Refresh() { Show(static_cast<int>(shown)); }

void MainUIPopup_EventMenu::OnPressEventsButton()
{
    constexpr double reaching = 0.3; // seconds: his finger was on its way to the edge already
    meant = GameTime::RealSeconds() - turnedAt < secondsToSee + reaching ? before : shown;
}

void MainUIPopup_EventMenu::OnClickEventsButton()
{
    if (const auto open = EventBanners::At(meant)().open)
        open();
    else
        Refresh(); // it has just ended
}

// Where the pointer leads. None: elsewhere.
static std::optional<EventBanner> FindNext()
{
    std::optional<EventBanner> found;
    if (const auto step = Advice::FindNextStep(); step && !step->popup.empty())
        EventBanners::ForEach([&](EventBanner place, auto tell) {
            if (const EventBannerInfo info = tell(); info.isOpen && info.popup == step->popup && (info.tab.empty() || info.tab == step->tab))
                found = place;
        });
    return found;
}

LifeTask MainUIPopup_EventMenu::Rotate()
{
    constexpr int BannerRotationIntervalSeconds = 5;
    for (;; Show(static_cast<int>(shown) + !led))
        for (int second = 0; second < BannerRotationIntervalSeconds; second++) {
            if (led = FindNext(); led)
                Show(static_cast<int>(*led)); // nobody waits for its turn
            else if (second == 0 || IsOver())
                Refresh();
            ShowTime();
            co_await GameTime::DelayReal(1);
        }
}

// The next one that hangs out, from that place on, or else the first.
void MainUIPopup_EventMenu::Show(int first)
{
    std::vector<std::pair<EventBanner, EventBannerInfo>> open;
    EventBanners::ForEach([&](EventBanner place, auto tell) {
        if (EventBannerInfo info = tell(); info.isOpen)
            open.emplace_back(place, std::move(info));
    });
    banner->SetActive(!open.empty());
    if (open.empty())
        return;
    auto next = std::ranges::find_if(open, [&](const auto& entry) { return static_cast<int>(entry.first) >= first; });
    if (next == open.end())
        next = open.begin();
    const auto& [place, info] = *next;
    if (place != shown) {
        before = std::exchange(shown, place);
        turnedAt = GameTime::RealSeconds();
    }
    endTime = info.endTime;
    picture->SetPicture(info.picture);
    nameText->SetText(info.name);
    redDot->SetActive(info.hasRedDot);
    banner->Get<TutorialEffectGenerator>()->LeadTo(info.popup, Direction::RIGHT);
    banner->Get<TutorialEffectGenerator>()->SetUsable(led == shown);
    progress->Object().SetActive(endTime.IsEmpty() && info.wanted > 0);
    progress->SetInfo(info.reached, info.wanted);
    dots->Show<Image>(open, [&](Image& dot, const auto& entry) {
        constexpr Color pale(1, 0.96f, 0.86f), waiting(1, 0.25f, 0.18f);
        const bool isShown = entry.first == shown, isWaiting = !isShown && entry.second.hasRedDot; // the shown one has its badge
        dot.color = isWaiting ? waiting : pale.WithAlpha(isShown ? 1 : 0.4f);
        dot.Object().SetLocalScale(Vec3{ 1, 1, 1 } * (isWaiting ? 1.5f : 1.0f));
    });
    ShowTime();
}

bool MainUIPopup_EventMenu::IsOver() const { return !endTime.IsEmpty() && GameUtils::GetTime() >= endTime; }

void MainUIPopup_EventMenu::ShowTime()
{
    timerText->Object().Parent()->SetActive(!endTime.IsEmpty());
    timerText->SetText(TimerUtils::GetTimeString(endTime - GameUtils::GetTime(), TIME_TYPE::SIMPLE_TIME));
}
