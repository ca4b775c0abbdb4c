#include "mastery/AjitoResearchInfoPopup.h"
#include "battle/StatKeyUtils.h"
#include "data/TextUtils.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/LongList.h"
#include "framework/ChosenFrame.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ResourceToolTipPopup.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/SwitchComponent.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "mastery/AjitoBuildInfoPopup.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/AjitoLevelUp.h"
#include "mastery/AjitoResearchUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(AjitoResearchSlot)
COMPONENT(AjitoResearchStatSlot)
POPUP(AjitoResearchInfoPopup)

using namespace AjitoResearchUtils;

static constexpr const char* done = "complete"; // of a research: the page of the switches where it is taken

static std::string StatName(const Row& row)
{
    const std::string name = StatKeyUtils::GetDescName(row.statId);
    return name.empty() ? Text(row.localId) : name;
}
static std::string TimeText(int seconds)
{
    return seconds >= 3600 ? Format(Text("TIME_HH_MM"), seconds / 3600, seconds % 3600 / 60) : Format(Text("TIME_MM_SS"), seconds / 60, seconds % 60);
}

void AjitoResearchInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    tabs->SetOnSetTab({ this, &AjitoResearchInfoPopup::ClickResearchTab });
}
void AjitoResearchInfoPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAjitoBuildReward, { this, &AjitoResearchInfoPopup::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshAjitoResearch, { this, &AjitoResearchInfoPopup::LeadToTab });
}
void AjitoResearchInfoPopup::SetInfo()
{
    tabs->Init(); // the tab of the last time
    Refresh();
}
void AjitoResearchInfoPopup::Refresh()
{
    picture->SetInfo(BuildType::Research);
    levelUp->SetInfo(BuildType::Research);
    for (std::size_t i = 0; i < slots.size(); i++)
        slots[i]->SetInfo(static_cast<int>(i));
    exchangeButton->SetActive(RedDotUtils::GetValue(RedDotUtils::EXCHANGE_ANI));
    researchList->Refresh();
    LeadToTab();
}
void AjitoResearchInfoPopup::ClickResearchTab(const std::string& key)
{
    researchList->Show<AjitoResearchStatSlot>(GetMetaResearchInfos(key), [](AjitoResearchStatSlot& slot, const Row* row) { slot.SetInfo(*row); }, key);
    LeadToTab();
}
void AjitoResearchInfoPopup::LeadToTab()
{
    const Row* next = FindToStart();
    for (const auto& tab : tabs->Tabs()) {
        const bool isThere = next && std::ranges::count(GetMetaResearchInfos(tab->GetKey()), next) > 0;
        tab->Object().Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isThere && !tab->IsSelect());
    }
}
void AjitoResearchInfoPopup::OnClickMoveExchangeButton() { PopupManager::Instance()->LeadTo("ShopPopup", "Exchange", "Advertisement"); }

// --- a desk -----------------------------------------------------------------------------------------------------------

static const Name hourglasses[] = { ITEM_ID_RESEARCH_TIME_300, ITEM_ID_RESEARCH_TIME_3600 };

void AjitoResearchSlot::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAjitoResearch, { this, &AjitoResearchSlot::Refresh });
    EachSecond().Forget();
}
void AjitoResearchSlot::SetInfo(int next)
{
    slotIndex = next;
    Refresh();
}

void AjitoResearchSlot::Refresh()
{
    const AjitoResearchInfo* slot = GetSlotInfo(slotIndex);
    const bool isEmpty = IsEmptySlot(slot);
    slotSwitch->SetCase(!IsResearchBuildingAvailable() ? "construct" : !isEmpty ? "progress" : IsSlotUnlocked(slotIndex) ? "empty" : "lock");
    if (isEmpty)
        return;
    if (const Row* row = FindMetaResearchInfo(slot->research_index)) {
        const int level = GetResearchLevel(*row);
        icon->SetPicture(row->imgPath);
        titleText->SetText(StatName(*row));
        statText->SetText("+" + row->statReinforceData.GetDisplayValue(level) + " › "
                          + TextUtils::Colored("+" + row->statReinforceData.GetDisplayValue(level + 1), "#86EBBD"));
    }
    for (std::size_t i = 0; i < reduceTexts.size(); i++) {
        reduceTexts[i]->SetText(Format(Text("ajito_research_button_acceleater"), GetReduceSeconds(hourglasses[i]) / 60));
        reducePrices[i]->SetInfo(hourglasses[i], 1);
    }
    RefreshProgressUI();
}

void AjitoResearchSlot::RefreshProgressUI()
{
    const AjitoResearchInfo* slot = GetSlotInfo(slotIndex);
    if (IsEmptySlot(slot))
        return;
    const bool isDone = CanComplete(slot);
    const Progress progress = GetProgress(*slot);
    gauge->SetInfo(progress.Done(), progress.all);
    gaugeText->SetText(isDone ? "100%" : TimeText(progress.left));
    bottomSwitch->SetCase(isDone ? done : "research");
    for (std::size_t i = 0; i < reducePrices.size(); i++) {
        const bool isNext = FindHourglass() == Hourglass{ slotIndex, hourglasses[i] };
        reducePrices[i]->Object().GetInParents<UIButton>(GameObject::Hidden::Include)->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isNext);
    }
}
LifeTask AjitoResearchSlot::EachSecond()
{
    while (co_await GameTime::Delay(1) == Wait::Done) {
        const bool wasDone = bottomSwitch->GetCurrentCaseKey() == done;
        RefreshProgressUI();
        if (!wasDone && bottomSwitch->GetCurrentCaseKey() == done)
            EventUtils::TriggerEventListener(EventName::RefreshAjitoResearch); // the list shows it, too
    }
}

void AjitoResearchSlot::OnClickReduceTimeButton(std::string itemId)
{
    const AjitoResearchInfo* slot = GetSlotInfo(slotIndex);
    if (!IsResearching(slot))
        return;
    if (!ItemUtils::HasItem(itemId))
        return YNPopup::CreatePopup("ajito_research_shop_move", [] { PopupManager::Instance()->LeadTo("ShopPopup", "Asset", "Item"); }).Forget();
    if ((slot->endTime - GameUtils::GetKstTime()).TotalSeconds() >= GetReduceSeconds(itemId))
        ReduceResearchTime(slotIndex, itemId);
    else
        YNPopup::CreatePopup("ajito_research_reduce_time_desc", [index = slotIndex, itemId] { ReduceResearchTime(index, itemId); }).Forget();
}
void AjitoResearchSlot::OnClickCompleteButton() { CompleteResearch(slotIndex); }

// --- an entry of the list ---------------------------------------------------------------------------------------------

void AjitoResearchStatSlot::OnCreated() { valueColor = valueText->color; }
void AjitoResearchStatSlot::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAjitoResearch, { this, &AjitoResearchStatSlot::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name item) {
        if (row && item == row->priceId)
            Refresh();
    }));
}
void AjitoResearchStatSlot::SetInfo(const Row& next)
{
    row = &next;
    Refresh();
}

int AjitoResearchStatSlot::ComputeRequiredSeconds() const
{
    const int slot = FindSlotIndexByResearch(row->id);
    if (slot >= 0)
        return static_cast<int>((GetSlotInfo(slot)->endTime - GetSlotInfo(slot)->startTime).WholeSeconds());
    return IsMaxLevel(*row) ? 0 : GetRequiredSeconds(*row);
}

void AjitoResearchStatSlot::Refresh()
{
    if (!row)
        return;
    const int level = GetResearchLevel(*row), seconds = ComputeRequiredSeconds();
    icon->SetPicture(row->imgPath);
    nameText->SetText(StatName(*row));
    levelText->SetText(Format("Lv.{0} / {1}", level, GetMaxLevel(*row)));
    valueText->SetText("+" + row->statReinforceData.GetDisplayValue(level));
    valueText->color = level > 0 ? valueColor : Color{ 0.5f, 0.5f, 0.5f };
    timeObject->SetActive(seconds > 0);
    timeText->SetText(Format(Text("TIME_HH_MM"), seconds / 3600, seconds % 3600 / 60));
    const int desk = FindSlotIndexByResearch(row->id);
    Get<ChosenFrame>()->SetChosen(desk >= 0);
    buttonSwitch->SetCase(desk >= 0 ? CanComplete(GetSlotInfo(desk)) ? done : "research" : IsMaxLevel(*row) ? "max" : "ajito_research_start");
    startPrice->SetInfo(row->priceId, GetPriceAmount(*row));
    startButton->SetRefusing(CanStartResearch(*row) != StartCheck::Allowed);
    startButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, FindToStart() == row);
    tooltipButton->SetActive(static_cast<bool>(row->descId));
    lock->SetActive(!IsUnlocked(*row));
    lockNameText->SetText(StatName(*row));
    lockText->SetText(Format(Text("ajito_research_condition_ajitoLevel"), row->needResearchLevel));
}

void AjitoResearchStatSlot::OnClickStartButton()
{
    if (!StartResearch(*row))
        return;
    SoundManager::PlayUI("Sfx_UI_LevelUp");
    success->Play();
}
void AjitoResearchStatSlot::OnClickCompleteButton() { CompleteResearch(FindSlotIndexByResearch(row->id)); }
void AjitoResearchStatSlot::OnClickToolTipBtn() { ResourceToolTipPopup::CreatePopupBeside(row->localId.Text(), row->descId.Text(), *tooltipButton).Forget(); }
