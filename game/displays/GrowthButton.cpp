#include "displays/GrowthButton.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "framework/SoundManager.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>
#include <cmath>

COMPONENT(GrowthButton)
COMPONENT(GrowthSteps)

void GrowthButton::OnCreated()
{
    auto* held = Get<ConsecutiveButton>();
    held->AddPointerDownEvent({ this, &GrowthButton::Press });
    held->AddPointerUpEvent({ this, &GrowthButton::Finish });
}

void GrowthButton::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, { this, &GrowthButton::RefreshPrice });
    EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &GrowthButton::Refresh });
    Refresh();
}

void GrowthButton::SetInfo(const void* next, GrowthRules nextRules)
{
    if (next != thing)
        EndHold();
    thing = next;
    rules = std::move(nextRules);
    SetQuest(rules.quest);
    Refresh();
}
void GrowthButton::SetQuest(std::optional<GuideQuestType> quest)
{
    rules.quest = quest;
    Get<TutorialEffectGenerator>()->LeadOnlyTo(quest);
}

void GrowthButton::Refresh()
{
    if (!HasInfo())
        return;
    const Growth growth = Read();
    const double count = StepsFrom(growth), cost = growth.IsFull() ? 0 : rules.price(count);
    stepsText->SetText(growth.IsFull() ? Text("ui_max") : StepsText(count));
    price->Object().SetActive(!growth.IsFull());
    price->SetInfo(growth.priceId, cost);
    Get<UIButton>()->SetRefusing(growth.IsFull() || !growth.lock.empty());
    if (rules.quest) {
        const auto canPay = [&](int many) { return ItemUtils::HasItem(growth.priceId, rules.price(many)); };
        const auto* chosen = Object().GetInParents<GrowthSteps>(GameObject::Hidden::Include);
        Get<TutorialEffectGenerator>()->SetUsable(chosen ? chosen->IsBestChoice(*rules.quest, canPay) : canPay(1));
    }
    onChange();
}

std::string GrowthButton::StepsText(double count) const
{
    const std::string verb = Text(rules.verb), number = FormatNumber(count, "N0");
    return steps == 1 ? verb : takesWhatItCan ? verb + " ×" + number : "+" + number;
}

void GrowthButton::RefreshPrice(Name itemId)
{
    if (HasInfo() && itemId == Read().priceId)
        Refresh();
}

double GrowthButton::StepsFrom(const Growth& growth) const
{
    const auto* chosen = Object().GetInParents<GrowthSteps>(GameObject::Hidden::Include);
    double most = steps > 0 ? steps : chosen ? chosen->Steps() : 1;
    if (growth.maxLevel > 0)
        most = std::clamp(growth.maxLevel - growth.level, 1.0, most);
    if (!takesWhatItCan || growth.IsFull())
        return most;
    double least = 1; // a price rises with the steps
    while (least < most) {
        const double middle = std::ceil((least + most) / 2);
        if (ItemUtils::HasItem(growth.priceId, rules.price(middle)))
            least = middle;
        else
            most = middle - 1;
    }
    return least;
}

bool GrowthButton::CanPay() const
{
    const Growth growth = Read();
    return !growth.IsFull() && ItemUtils::HasItem(growth.priceId, rules.price(StepsFrom(growth)));
}

bool GrowthButton::Refuses(const Growth& growth, double cost) const
{
    const ToastOptions place{ rules.toastPlace };
    if (!growth.lock.empty())
        ToastPopup::CreatePopup(growth.lock, place).Forget();
    else if (growth.IsFull())
        ToastPopup::CreatePopup(rules.fullMessage, place).Forget();
    else if (!ItemUtils::HasItem(growth.priceId, cost))
        ToastPopupWithImage::CreatePopupWithLackMsg(growth.priceId, place).Forget();
    else
        return false;
    return true;
}

// To another thing that is paid with the same.
static bool IsLedOnFrom(const GameObject& place)
{
    const GameObject* next = TutorialEffect::Present();
    return next && next != &place && next->Get<GrowthButton>();
}

void GrowthButton::Press()
{
    if (!HasInfo())
        return;
    const Growth growth = Read();
    const int asking = rules.quest.has_value() + !growth.aim.empty();
    if (!std::exchange(isHeld, true)) {
        isLed = TutorialEffect::IsAt(Object());
        asked = asking;
    } else if ((isLed && IsLedOnFrom(Object())) || asking < asked) { // enough: he keeps the rest for what comes next
        return EndHold();
    }
    const double count = StepsFrom(growth), cost = growth.IsFull() ? 0 : rules.price(count);
    if (Refuses(growth, cost) || !rules.buy(count))
        return EndHold();
    raised += count;
    SoundManager::PlayUI(rules.sound);
    Refresh();
    onRaised(count);
}

void GrowthButton::EndHold() { Get<ConsecutiveButton>()->OnPointerUpEvent(); }

void GrowthButton::Finish()
{
    isHeld = false;
    const double brought = std::exchange(raised, 0);
    if (brought > 0 && rules.finish)
        rules.finish(brought);
    Refresh();
}

// --- steps at once ---------------------------------------------------------------------------------------------------

void GrowthSteps::Init(const std::string& system)
{
    preference = system + SaveUtils::PlayerKey("SaveKeyMultiply");
    tabGroupMultiply->SetKey(std::to_string(SaveUtils::Get(preference, 1)));
    tabGroupMultiply->SetOnSetTab({ this, &GrowthSteps::ClickMultiplyTab });
    tabGroupMultiply->Init();
}

void GrowthSteps::ClickMultiplyTab(const std::string& key)
{
    int chosen = 0;
    if (!ReadNumber(key, chosen) || chosen < 1)
        return;
    steps = chosen;
    SaveUtils::Set(preference, steps);
    for (GrowthButton* each : Object().GetAllInChildren<GrowthButton>())
        each->Refresh();
}

// More at once are better, unless the quest asks for fewer, or a short hold spends all he has as it is.
bool GrowthSteps::IsBestChoice(GuideQuestType type, const std::function<bool(int steps)>& canPay) const
{
    constexpr int pressesInHold = 40;
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    const bool isAskedFor = quest && quest->questType == type && type != makesStronger;
    const double wanted = isAskedFor ? quest->clearAmount - GuideQuestUtils::GetGuideQuestProgress(quest) : 100;
    const bool isEnough = (steps > 1 || !isAskedFor) && steps <= wanted && canPay(steps) && !canPay(steps * pressesInHold);
    int best = isEnough ? steps : 1;
    for (const auto& tab : tabGroupMultiply->Tabs())
        if (int many = 0; !isEnough && ReadNumber(tab->GetKey(), many) && many > best && canPay(many) && (many <= wanted || many == steps))
            best = many;
    for (const auto& tab : tabGroupMultiply->Tabs())
        tab->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(type, tab->GetKey() == std::to_string(best) && best != steps);
    return best == steps;
}
