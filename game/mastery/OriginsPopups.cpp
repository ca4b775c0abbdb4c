#include "mastery/OriginsPopups.h"
#include "battle/StatKeyUtils.h"
#include "displays/GrowthButton.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/UIButton.h"
#include "mastery/OriginsCaseInitializer.h"
#include "mastery/OriginsUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>
#include <utility>

COMPONENT(OriginsPanelActiveSlot)
POPUP(OriginsPanelPopup)
POPUP(OriginsNodePopup)

using namespace OriginsUtils;

static std::string Percent(double share) { return FormatNumber(share * 100, "0.#"); }

void OriginsPanelActiveSlot::SetInfo(int panelType, int element)
{
    const Panel* row = FindPanelInForce(panelType);
    const ElementState state = GetElementState(panelType, element);
    lamp->Show(panelType, element);
    price->SetActive(state == Asleep && !IsPanelMaxLevel(panelType));
    priceDisplay->SetInfo(GetElementPriceItemId(element), row ? row->bonusActivatePrice : 0);
    used->SetActive(state != Asleep);
    usedText->SetText(Text(state == Awake ? "ui_success" : "ui_failed"));
    usedText->color = state == Awake ? Color32{ 134, 235, 189 } : Color32{ 255, 181, 163 };
}

// --- the panel --------------------------------------------------------------------------------------------------------

void OriginsPanelPopup::OnCreated()
{
    CommonPopup::OnCreated();
    for (std::size_t i = 0; i < slots.size(); i++)
        slots[i]->onClick.Add([this, element = static_cast<int>(i) + 1] { OnClickActiveSlot(element); });
}
void OriginsPanelPopup::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshOriginsPanel, { this, &OriginsPanelPopup::Refresh }); }
void OriginsPanelPopup::OnDisabled()
{
    _allActiveCts.Renew();
    _isAllActiveRunning = false;
    TellReinforced();
}

void OriginsPanelPopup::SetInfo(int type)
{
    panelType = type;
    flash->SetAlpha(0);
    for (const auto& beam : beams)
        beam->SetAlpha(0);
    Refresh();
}

void OriginsPanelPopup::Refresh()
{
    const Panel* row = FindPanelInForce(panelType);
    if (!row || isReinforcing)
        return;
    const bool isMax = IsPanelMaxLevel(panelType);
    const int awake = CountElements(panelType, Awake);
    titleText->SetText(Format("Lv.{0} {1}", row->panelLevel, Text(row->panelName)));
    chanceText->SetText(isMax ? Text("ui_max") : Percent(GetReinforceChance(panelType)) + "%");
    awakeCountText->SetText(isMax ? "" : Format(Text("ui_awakeCount"), awake, ElementCount));
    for (const auto& rule : rules)
        rule->SetActive(!isMax);
    activeRatioText->SetText(Format(Text("origins_panel_activete_ratio"), Percent(row->bonusActivateRatio)));
    reinforceDescText1->SetText(Format(Text("origins_panel_reinforce_desc_01"), Percent(row->nextLevelBonusRatio)));
    reinforceDescText2->SetText(Format(Text("origins_panel_reinforce_desc_02"), Percent(row->nextLevelBaseRatio + ElementCount * row->nextLevelBonusRatio)));
    reinforcePriceDisplay->SetInfo(row->nextLevelPriceItemId, row->nextLevelPriceItemAmount);
    reinforceButton->Object().SetActive(!isMax);
    reinforceButton->SetRefusing(_isAllActiveRunning || CountElements(panelType, Asleep) == ElementCount);
    allActiveButton->Object().SetActive(!isMax);
    maxObject->SetActive(isMax);
    bool canWakeAny = false;
    for (int element = 1; element <= ElementCount; element++) {
        slots[static_cast<std::size_t>(element) - 1]->SetInfo(panelType, element);
        canWakeAny |= CanWakeElement(panelType, element) == WakeCheck::Allowed;
    }
    allActiveButton->SetRefusing(!canWakeAny);

    const bool isNext = FindPanelToRaise() == panelType;
    allActiveButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isNext && canWakeAny); // also while they wake one by one: he is to stay
    reinforceButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, isNext && !canWakeAny);
    close->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, !isNext); // to the nodes
}

void OriginsPanelPopup::Wake(int element)
{
    switch (CanWakeElement(panelType, element)) {
    case WakeCheck::Full: return;
    case WakeCheck::AlreadyTried: return ToastPopup::CreatePopup("origins_panel_already_use").Forget();
    case WakeCheck::TooDear: return ToastPopupWithImage::CreatePopupWithLackMsg(GetElementPriceItemId(element)).Forget();
    case WakeCheck::Allowed: break;
    }
    SoundManager::PlayUI("Sfx_UI_NeidanUpgrade");
    if (WakeElement(panelType, element))
        slots[static_cast<std::size_t>(element) - 1]->Lamp().Flare();
    else
        ToastPopup::CreatePopup("origins_panel_activete_fail").Forget();
}

void OriginsPanelPopup::OnClickActiveSlot(int element)
{
    if (!_isAllActiveRunning && !isReinforcing)
        Wake(element);
}

void OriginsPanelPopup::OnClickAllActiveSlot()
{
    if (_isAllActiveRunning || isReinforcing || IsPanelMaxLevel(panelType))
        return;
    if (CountElements(panelType, Asleep) == 0)
        return ToastPopup::CreatePopup("origins_panel_already_use").Forget();
    if (allActiveButton->IsRefusing()) { // the first one says what lacks
        int first = 1;
        while (GetElementState(panelType, first) != Asleep)
            first++;
        return Wake(first);
    }
    _allActiveCts.Renew();
    WakeAll(_allActiveCts.Token());
}

// All that he can pay for, one a second, so that each can be watched.
LifeTask OriginsPanelPopup::WakeAll(CancelToken cancelled)
{
    for (int element = 1; element <= ElementCount; element++) {
        if (CanWakeElement(panelType, element) != WakeCheck::Allowed)
            continue;
        if (std::exchange(_isAllActiveRunning, true) && co_await GameTime::Delay(1, cancelled) == Wait::Cancelled)
            co_return;
        Wake(element);
        Refresh();
    }
    _isAllActiveRunning = false; // with the last one: the player may go on at once
    Refresh();
}

// And says so.
static bool LacksPrice(const Panel& row)
{
    if (ItemUtils::HasItem(row.nextLevelPriceItemId, row.nextLevelPriceItemAmount))
        return false;
    ToastPopupWithImage::CreatePopupWithLackMsg(row.nextLevelPriceItemId).Forget();
    return true;
}

void OriginsPanelPopup::OnClickReinforcePanel()
{
    const Panel* row = FindPanelInForce(panelType);
    if (!row || _isAllActiveRunning || isReinforcing || IsPanelMaxLevel(panelType))
        return;
    if (CountElements(panelType, Asleep) == ElementCount)
        return ToastPopup::CreatePopup("origins_panel_reinforce_require_active_desc").Forget();
    if (LacksPrice(*row))
        return;
    const std::string question =
        Format(Text("origins_panel_reinforce_use_desc"), ItemUtils::GetItemName(row->nextLevelPriceItemId), row->nextLevelPriceItemAmount);
    YNPopup::CreatePopup(question, [self = Ref<OriginsPanelPopup>(*this), row] {
        if (self && self->IsActive() && !LacksPrice(*row)) // by now
            self->Reinforce();
    }).Forget();
}

void OriginsPanelPopup::TellReinforced()
{
    if (std::exchange(isReinforcing, false))
        ToastPopup::CreatePopup(isRaised ? "origins_panel_reinforce_success" : "origins_panel_reinforce_fail", { .isDone = isRaised }).Forget();
}

// The light of all that are awake runs together in the middle, and there it shows.
LifeTask OriginsPanelPopup::Reinforce()
{
    constexpr float gather = 0.5f, burst = 0.6f;
    _allActiveCts.Renew();
    _isAllActiveRunning = false;
    isReinforcing = true;
    SoundManager::PlayUI("Sfx_UI_NeidanUpgrade");
    beaming.Kill();
    beaming = Tween::Start(Shown());
    for (std::size_t i = 0; i < beams.size() && i < slots.size(); i++)
        if (GetElementState(panelType, static_cast<int>(i) + 1) == Awake) {
            RectTransform& beam = *beams[i]->Object().Rect();
            beam.SetAnchoredPosition(slots[i]->Object().Rect()->AnchoredPosition());
            beams[i]->color = GetElementColor(static_cast<int>(i));
            beaming.Insert(0, To::Anchored(beam, {}, gather, Ease::InCubic)).Insert(gather, To::Alpha(*beams[i], 0, 0.15f));
        }
    isRaised = ReinforcePanel(panelType);
    co_await GameTime::Delay(gather);
    TellReinforced();
    Refresh();
    if (!isRaised)
        co_return;
    SoundManager::PlayUI("Sfx_UI_OriginsLight");
    flash->SetAlpha(1);
    flash->Object().SetLocalScale({ 0.3f, 0.3f, 1 });
    sparks->Restart();
    beaming = Tween::Start(Shown()).Append(To::Scale(flash->Object(), 1.6f, burst)).Join(To::Alpha(*flash, 0, burst, Ease::InQuad));
    UIUtils::Jump(titleText->Object());
}

// --- a node -----------------------------------------------------------------------------------------------------------

Task<> OriginsNodePopup::OpenSample() { co_await CreatePopup(FindMetaNodeInfos(1).at(0)); }

void OriginsNodePopup::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshOriginsNode, { this, &OriginsNodePopup::Refresh }); }
void OriginsNodePopup::OnDisabled()
{
    save.Finish();
    SetSelectedNodeId(0);
}

static Growth GrowthOf(const Node& row)
{
    return { .level = static_cast<double>(GetNodeLevel(row.panelType, row.id)),
        .maxLevel = static_cast<double>(GetNodeMaxLevel(row)),
        .priceId = row.priceItemId,
        .lock = IsNodeUnlocked(row) && GetNodeMaxLevel(row) > 0 ? "" : "cantUpgradeStat" };
}

void OriginsNodePopup::SetInfo(const Node* row)
{
    metaOriginsNodeInfo = row;
    SetSelectedNodeId(row->id);
    nodeSlot->SetInfo(row);
    reinforceButton->SetInfo(row,
        { .read = [row] { return GrowthOf(*row); },
            .price = [row](double) { return ComputeRequirePrice(*row); },
            .buy =
                [this, row](double) {
                    AddNodeLevel(*row);
                    save.Begin();
                    return true;
                },
            .fullMessage = "maxLevel",
            .verb = "ui_enhance" });
    Refresh();
}

void OriginsNodePopup::Refresh()
{
    if (!metaOriginsNodeInfo)
        return;
    const Node& node = *metaOriginsNodeInfo;
    const int level = GetNodeLevel(node.panelType, node.id);
    const Band* band = FindCurrentNodeReinforceInfo(node);
    const bool canAwaken = IsNodeMaxLevel(node) && !IsNodeComplete(node);
    nodeNameText->SetText(Text(node.nodeName));
    levelText->SetText(
        band ? Format("Lv.{0} / {1}", std::max(level - band->levelMin, 0), std::max(band->levelMax - band->levelMin, 0)) : Format("Lv.{0}", level));
    statText->SetText(StatKeyUtils::GetDescWithParam(node.nodeStatId, GetNodeStat(node)));
    awakePriceDisplay->SetInfo(node.priceItemId, ComputeAwakePrice(node));
    reinforceButton->Object().SetActive(!canAwaken);
    awakeButton->Object().SetActive(canAwaken);
    for (const GameObject* button : { &reinforceButton->Object(), &awakeButton->Object() })
        button->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, FindNodeToRaise() == &node);
}

void OriginsNodePopup::OnClickAwakeBtn()
{
    const Node& node = *metaOriginsNodeInfo;
    if (!IsNodeUnlocked(node) || !IsNodeMaxLevel(node))
        return ToastPopup::CreatePopup("cantUpgradeStat", { ToastPlace::overGrowth }).Forget();
    const double price = ComputeAwakePrice(node);
    if (price <= 0)
        return;
    if (!ItemUtils::HasItem(node.priceItemId, price))
        return ToastPopupWithImage::CreatePopupWithLackMsg(node.priceItemId, { ToastPlace::overGrowth }).Forget();
    AddNodeAwakeLevel(node);
    nodeSlot->PlayReinforceParticle();
    SoundManager::PlayUI("Sfx_UI_LevelUp");
    Refresh();
}
