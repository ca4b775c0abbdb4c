#include "mastery/OriginsCaseInitializer.h"
#include "battle/ElementUtils.h"
#include "battle/StatKeyUtils.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "growth/CharacterTrainingPopup.h"
#include "mastery/OriginsPopups.h"
#include "mastery/OriginsUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(OriginsNodeSlot)
COMPONENT(ElementLamp)
COMPONENT(OriginsCaseInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Origins, OriginsCaseInitializer, "templates/mastery/OriginsPage")

using namespace OriginsUtils;

static Name SignOf(int element)
{
    const MetaElementInfo* row = ElementUtils::FindElementalInfo(element);
    return row ? row->imgPath : Name();
}

// --- a node -----------------------------------------------------------------------------------------------------------

void OriginsNodeSlot::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshOriginsNode, { this, &OriginsNodeSlot::Refresh }); }

void OriginsNodeSlot::SetInfo(const Node* row)
{
    metaOriginsNodeInfo = row;
    _prevLevel = GetNodeLevel(row->panelType, row->id);
    Refresh();
}

void OriginsNodeSlot::Refresh()
{
    const Color asleep = Color32{ 85, 96, 127 }, dark = Color32{ 132, 142, 184 };
    if (!metaOriginsNodeInfo)
        return;
    const Node& node = *metaOriginsNodeInfo;
    const int level = GetNodeLevel(node.panelType, node.id), element = static_cast<int>(node.elementType);
    if (std::exchange(_prevLevel, level) < level)
        PlayReinforceParticle();
    const bool isOpen = IsNodeUnlocked(node);
    const MetaItemRarityInfo* rarity =
        ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(GetNodeAwakeLevel(node.panelType, node.id)));
    const Color color = rarity && isOpen ? Color(rarity->rarityTextColor) : asleep;
    star->color = color;
    glow->color = Color(GetElementColor(element - 1)).WithAlpha(0.55f);
    glow->Object().SetActive(isOpen && level > 0);
    nodeSprite->SetPicture(SignOf(element));
    nodeSprite->color = dark;
    progressSprite->SetPicture(SignOf(element));
    progressSprite->fillAmount = isOpen ? GetNodeProgressRatio(node) : 0;
    lockGbj->SetActive(!isOpen);
    unlockLevelText->SetText("Lv." + std::to_string(node.unlockLevel));
    selectedGbj->SetActive(node.id == SelectedNodeId());
    if (statText) {
        statText->Object().SetActive(isOpen);
        statText->SetText(StatKeyUtils::GetDescWithParam(node.nodeStatId, GetNodeStat(node)));
    }
    rarityText->Object().SetActive(isOpen);
    rarityText->SetText(rarity ? Text(rarity->rarityNameId) : "");
    rarityText->color = color;
}

void OriginsNodeSlot::PlayReinforceParticle()
{
    constexpr double ParticleCooldown = 0.5;
    if (const double now = GameTime::RealSeconds(); now >= _lastParticleTime + ParticleCooldown || _lastParticleTime < 0) {
        _lastParticleTime = now;
        success->Play();
    }
}

// --- an element -------------------------------------------------------------------------------------------------------

void ElementLamp::Show(int panelType, int element)
{
    const Color asleep = Color32{ 138, 148, 160 }, dark = Color32{ 92, 108, 120 };
    const ElementState state = GetElementState(panelType, element);
    sign->SetPicture(SignOf(element));
    sign->color = state == Awake ? Color{} : dark;
    ring->color = state == Awake ? Color{} : asleep;
    glow->color = Color(GetElementColor(element - 1)).WithAlpha(0.85f);
    glow->Object().SetActive(state == Awake);
    cross->SetActive(state == Failed);
}
void ElementLamp::Flare() { success->Play(); }

// --- the page ---------------------------------------------------------------------------------------------------------

static std::string NameOf(int panelType)
{
    const Panel* row = FindMetaPanelInfo(panelType, 1);
    return row ? Text(row->panelName) : "";
}

void OriginsCaseInitializer::OnCreated()
{
    tabGroup->SetOnSetTab({ this, &OriginsCaseInitializer::OnClickTab });
    tabGroup->SetCallbackDisableTab([](const std::string& key) {
        int panelType = 0;
        if (ReadNumber(key, panelType))
            ToastPopup::CreatePopup(Format(Text("origins_before_panel_max_require"), NameOf(panelType - 1))).Forget();
    });
}

void OriginsCaseInitializer::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshOrigins, { this, &OriginsCaseInitializer::Refresh });
    EventUtils::Listen(Shown(), EventName::RefreshOriginsNode, { this, &OriginsCaseInitializer::Refresh });
}
void OriginsCaseInitializer::OnDisabled()
{
    if (PopupManager* manager = PopupManager::Instance())
        manager->HidePopup<OriginsNodePopup>(); // it lies over the page
}

void OriginsCaseInitializer::Init(std::string)
{
    wakingLight->SetAlpha(0);
    for (int panelType = 1; panelType <= PanelCount; panelType++)
        if (UITabBase* tab = tabGroup->FindTab(std::to_string(panelType)))
            tab->SetTitle(NameOf(panelType));
    tabGroup->InitAt("1");
}

void OriginsCaseInitializer::OnClickTab(const std::string& key)
{
    if (!ReadNumber(key, _curPanelType))
        _curPanelType = 1;
    GetOrCreateInfo(_curPanelType);
    PopupManager::Instance()->HidePopup<OriginsNodePopup>(); // of another tree, as the light that runs
    running.Kill();
    wakingLight->SetAlpha(0);
    Refresh();
}

void OriginsCaseInitializer::Refresh()
{
    for (int panelType = 1; panelType <= PanelCount; panelType++)
        tabGroup->SetDisableKey(std::to_string(panelType), !IsPanelOpen(panelType));
    const int level = GetLevel(_curPanelType);
    const Panel* row = FindMetaPanelInfo(_curPanelType, level);
    tree->SetPicture(GetPanelBgPath(_curPanelType));
    panelTitleText->SetText(Format("Lv.{0} {1}", level, NameOf(_curPanelType)));
    panelStatText->SetText(row ? StatKeyUtils::GetDescList(row->panelStatIds, row->panelStatValues) : "");

    const int panelToRaise = FindPanelToRaise();
    const Node* nodeToRaise = panelToRaise ? nullptr : FindNodeToRaise();
    const int next = nodeToRaise ? nodeToRaise->panelType : panelToRaise;
    for (const auto& tab : tabGroup->Tabs())
        tab->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, next != _curPanelType && tab->GetKey() == std::to_string(next));
    wakeButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, panelToRaise == _curPanelType);

    const auto& anchors = places[static_cast<std::size_t>(std::clamp(_curPanelType, 1, PanelCount)) - 1]->Children();
    std::size_t place = 0;
    nodes->Show<OriginsNodeSlot>(FindMetaNodeInfos(_curPanelType), [&](OriginsNodeSlot& slot, const Node* node) {
        if (slot.Row() != node)
            slot.SetInfo(node);
        else
            slot.Refresh();
        slot.Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(makesStronger, node == nodeToRaise);
        slot.onClick.Clear();
        slot.onClick.Add([node] { OriginsNodePopup::CreatePopup(node).Forget(); });
        if (place < anchors.size())
            slot.Object().Rect()->SetAnchoredPosition(anchors[place++]->Rect()->AnchoredPosition());
    });
    waking->SetActive(!IsPanelMaxLevel(_curPanelType));
    for (std::size_t i = 0; i < lamps.size(); i++)
        lamps[i]->Show(_curPanelType, static_cast<int>(i) + 1);
    awakeCountText->SetText(Format(Text("ui_awakeCount"), CountElements(_curPanelType, Awake), ElementCount));
    chanceText->SetText(Format(Text("chance_rate"), FormatNumber(GetReinforceChance(_curPanelType) * 100, "0.#")));
}

LifeTask OriginsCaseInitializer::OpenPanel()
{
    const int level = GetLevel(_curPanelType);
    const Ref<OriginsPanelPopup> popup = co_await OriginsPanelPopup::CreatePopup(_curPanelType);
    if (popup)
        popup->AddOnHide([self = Ref<OriginsCaseInitializer>(*this), level] {
            if (self && self->IsActive())
                self->WakeNodes(level);
        });
}

// Light runs down to each node that the panel reaches now.
LifeTask OriginsCaseInitializer::WakeNodes(int levelBefore)
{
    constexpr float seconds = 0.4f;
    const float top = tree->Object().Rect()->Size().y / 2;
    const int panelType = _curPanelType;
    for (const auto& slot : std::vector(nodes->GetSlots())) { // a copy: he may open another tree meanwhile
        auto* node = slot->Get<OriginsNodeSlot>();
        if (node->Row()->unlockLevel <= levelBefore || !IsNodeUnlocked(*node->Row()))
            continue;
        SoundManager::PlayUI("Sfx_UI_OriginsLight");
        wakingLight->Object().Rect()->SetAnchoredPosition({ 0, top });
        wakingLight->SetAlpha(1);
        running = Tween::Start(Shown())
                      .Append(To::Anchored(*wakingLight->Object().Rect(), slot->Rect()->AnchoredPosition(), seconds, Ease::InOutQuad))
                      .Append(To::Alpha(*wakingLight, 0, 0.2f));
        co_await GameTime::Delay(seconds);
        if (!slot || _curPanelType != panelType)
            co_return;
        node->PlayReinforceParticle();
        co_await GameTime::Delay(0.2f);
        if (_curPanelType != panelType)
            co_return;
    }
}
