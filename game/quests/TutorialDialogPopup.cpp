#include "quests/TutorialDialogPopup.h"
#include "engine/Canvas.h"
#include "engine/Context.h"
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "framework/EventUtils.h"
#include "framework/ListEntrance.h"
#include "framework/LocalUtils.h"
#include "player/PlayerInfo.h"
#include "quests/TutorialDialogUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>
#include <deque>

POPUP(TutorialDialogPopup)

namespace {
struct WaitingDialogs {
    std::deque<Name> names;
};
struct News {
    std::string_view page;
    int quest = 0; // whose reward has opened it
};

// What a line can speak of, by its punchType and arrowType from 1 on, and the page that a button there opens.
constexpr struct {
    std::string_view popup, element, page;
} places[] = {
    { "MainUIPopup", "questPanel" },
    { "MainUIButtonPopup", "training", "CharacterTrainingPopup" },
    { "MainUIButtonPopup", "tactics", "TacticsPopup" },
    { "MainUIButtonPopup", "equipment", "EquipmentPopup" },
    { "MainUIButtonPopup", "dungeon", "ContentsPopup" },
    { "MainUIButtonPopup", "quest", "QuestLogPopup" },
    { "MainUIButtonPopup", "shop", "ShopPopup" },
    { "MainUI_RightMenuPopup", "guildButton", "GuildJoinPopup" },
    { "MainUI_RightMenuPopup", "ajitoButton", "AjitoPopup" },
    {}, // the first entry of the open page
    { "MainUIPopup", "banner" },
    { "MainUI_RightMenuPopup", "menuButton", "InventoryPopup" },
};

// Of what lies in front: a menu's page, or a popup above it.
GameObject* FirstEntryOfOpenPage()
{
    for (const auto depth : { UIUtils::DEPTH_40, UIUtils::DEPTH_30 })
        if (const ListEntrance* list = UIUtils::FindDepthParent(depth)->GetInChildren<ListEntrance>())
            for (GameObject* entry : list->Object().Children())
                if (entry->IsActive())
                    return entry;
    return nullptr;
}

// Null when it isn't on the screen.
GameObject* FindPlace(int number)
{
    if (number < 1 || number > static_cast<int>(std::size(places)))
        return nullptr;
    const auto& place = places[number - 1];
    if (place.popup.empty())
        return FirstEntryOfOpenPage();
    for (const auto& popup : PopupManager::Instance()->Popups())
        if (popup && popup->KindName() == place.popup)
            if (GameObject* found = popup->Object().FindChild(place.element); found && found->IsActive())
                return found;
    return nullptr;
}
}

bool TutorialDialogPopup::CanShow(const MetaTutorialDialogInfo& line) { return line.punchType == 0 || FindPlace(line.punchType); }
bool TutorialDialogPopup::IsFound(const MetaTutorialDialogInfo& line)
{
    return line.punchType > 0 && PopupManager::Instance()->IsOnPopup(places[line.punchType - 1].page);
}

std::string_view TutorialDialogPopup::FindNews()
{
    std::string_view& page = State<News>().page;
    if (PopupManager::Instance()->IsOnPopup(page))
        page = {};
    return page;
}

int TutorialDialogPopup::TakeNewQuest() { return std::exchange(State<News>().quest, 0); }

Task<> TutorialDialogPopup::CreatePopup(Name tutorialDialogDataId)
{
    PopupManager& popups = *PopupManager::Instance();
    if (popups.IsOnPopup<TutorialDialogPopup>()) {
        auto& waiting = State<WaitingDialogs>().names;
        if (popups.FindPopup<TutorialDialogPopup>()->dialog != tutorialDialogDataId && std::ranges::find(waiting, tutorialDialogDataId) == waiting.end())
            waiting.push_back(tutorialDialogDataId);
        co_return;
    }
    co_await PopupManager::ShowPopup<TutorialDialogPopup>(tutorialDialogDataId);
}
Task<> TutorialDialogPopup::OpenSample() { return CreatePopup("Start"); }

void TutorialDialogPopup::SetInfo(Name tutorialDialogDataId)
{
    dialog = tutorialDialogDataId;
    if (Lines().IsEmpty() || TutorialDialogUtils::GetIsClear(dialog))
        return PopupManager::Instance()->HidePopup(this);
    step = 0;
    Begin();
}

// In real time: the game may stand still already.
LifeTask TutorialDialogPopup::Begin()
{
    constexpr float fade = 0.15f, reading = 0.7f;
    nextBtn->SetActive(false);
    speechBox->Object().SetActive(false);
    Light(nullptr);
    TutorialEffect::Hide();
    dim->alpha = 0;
    while (PopupManager::Instance()->IsOnPopup("FadePopup")) // the next stage comes into sight first
        co_await GameTime::NextFrame();
    Tween::Start(Shown()).Unscaled().Append(To::Alpha(*dim, 1, fade));
    co_await GameTime::DelayReal(fade);
    PlayerManager::Instance()->EndAbsence();
    GameTime::SetScale(0);
    PlayStep();
    co_await GameTime::DelayReal(reading);
    nextBtn->SetActive(true);
}

void TutorialDialogPopup::PlayStep()
{
    const auto lines = Lines();
    if (step >= lines.Count()) {
        TutorialDialogUtils::SetIsClear(lines[0]->id);
        return PopupManager::Instance()->HidePopup(this);
    }
    const MetaTutorialDialogInfo& line = *lines[step];
    if (line.punchType > 0)
        State<News>() = { places[line.punchType - 1].page, line.guideQuestClearCondition };
    ShowText();
    speechBox->Object().SetActive(false); // it pops up anew
    speechBox->Object().SetActive(true);
    if (line.positionType >= 1 && static_cast<std::size_t>(line.positionType) <= speechAnchors.size())
        speechBox->Object().SetPosition(speechAnchors[static_cast<std::size_t>(line.positionType) - 1]->Object().Position());
    Light(FindPlace(line.punchType));
    if (FindPlace(line.arrowType))
        TutorialEffect::Create(Direction::UP, lit->Object());
    else
        TutorialEffect::Hide();
}

void TutorialDialogPopup::ShowText()
{
    if (const auto lines = Lines(); step < lines.Count())
        messageText->SetText(Text(lines[step]->message));
}

// The shades leave the element open. Without one the first of them covers everything.
void TutorialDialogPopup::Light(GameObject* element)
{
    const Box all = Object().Rect()->World(), open = element && element->Rect() ? element->Rect()->World() : Box{ all.x, all.y, 0, 0 };
    const Vec2 from{ (open.x - all.x) / all.width, (open.y - all.y) / all.height };
    const Vec2 to{ (open.Max().x - all.x) / all.width, (open.Max().y - all.y) / all.height };
    lit->SetAnchors(from, to);
    const std::pair<Vec2, Vec2> areas[] = { { { 0, to.y }, { 1, 1 } }, { { 0, 0 }, { 1, from.y } }, { { 0, from.y }, { from.x, to.y } },
        { { to.x, from.y }, { 1, to.y } } };
    for (std::size_t i = 0; i < std::size(areas) && i < shades.size(); i++)
        shades[i]->SetAnchors(areas[i].first, areas[i].second);
}

void TutorialDialogPopup::OnClickNextBtn()
{
    step++;
    PlayStep();
}

void TutorialDialogPopup::OnClickBeside()
{
    if (nextBtn->IsActive())
        OnClickNextBtn();
}

void TutorialDialogPopup::OnFrame()
{
    const Canvas* canvas = Object().GetInParents<Canvas>();
    if (Input::IsPointerDown() && lit->World().Contains(canvas->FromPixels(Input::PointerPixels())))
        OnClickNextBtn(); // whoever touches it has understood, however quickly
}

void TutorialDialogPopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefrechChangeLanguage, { this, &TutorialDialogPopup::ShowText });
}

void TutorialDialogPopup::OnDisabled()
{
    GameTime::SetScale(1);
    PlayerManager::Instance()->EndStandstill();
    TutorialEffect::Hide();
    auto& waiting = State<WaitingDialogs>().names;
    if (waiting.empty())
        return;
    const Name next = waiting.front();
    waiting.pop_front();
    const auto showLater = [](Name name) -> Task<> {
        co_await GameTime::NextFrame();
        co_await CreatePopup(name);
    };
    showLater(next).Forget();
}
