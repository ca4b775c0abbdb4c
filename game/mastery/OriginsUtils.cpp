#include "mastery/OriginsUtils.h"
#include "battle/PlayerStatUtils.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/RandomUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>
#include <cassert>

using namespace OriginsUtils;

SERVER_TABLE(OriginsInfoManager)
SERVER_TABLE(OriginsNodeInfoManager)
static const StatSources::Fill source{ StatStep::Origins, &ApplyOriginsValuesToPlayerStat };
static const PromotionMeasures::Fill measure{ PromotionMissionType::originsPanel_level_sum, +[]() -> double { return GetPanelLevelSum(); } };

// --- panels -----------------------------------------------------------------------------------------------------------

Saved<int>& OriginsInfo::Element(int element)
{
    constexpr Saved<int> OriginsInfo::* elements[] = { &OriginsInfo::element_active_01, &OriginsInfo::element_active_02, &OriginsInfo::element_active_03,
        &OriginsInfo::element_active_04, &OriginsInfo::element_active_05, &OriginsInfo::element_active_06, &OriginsInfo::element_active_07 };
    assert(element >= 1 && element <= ElementCount);
    return this->*elements[element - 1];
}

const Panel* OriginsUtils::FindMetaPanelInfo(int panelType, int panelLevel) { return MetaInfoManager::metaOriginsPanelInfos.Find(panelType, panelLevel); }
const Panel* OriginsUtils::FindPanelInForce(int panelType) { return FindMetaPanelInfo(panelType, GetLevel(panelType)); }
int OriginsUtils::GetMetaPanelMaxLevel(int panelType)
{
    int highest = 0;
    for (const Panel* row : MetaInfoManager::metaOriginsPanelInfos.Under(panelType))
        highest = std::max(highest, row->panelLevel);
    return highest;
}

OriginsInfo& OriginsUtils::GetOrCreateInfo(int panelType) { return OriginsInfoManager::Instance()->FindOrAdd(panelType); }
int OriginsUtils::GetLevel(int panelType)
{
    const OriginsInfo* record = OriginsInfoManager::Instance()->Find(panelType);
    return record ? record->panel_level.Get() : 0;
}
int OriginsUtils::GetPanelLevelSum()
{
    int sum = 0;
    for (const auto& [key, record] : OriginsInfoManager::Instance()->CurrServerInfos())
        sum += record->panel_level;
    return sum;
}
bool OriginsUtils::IsPanelMaxLevel(int panelType) { return GetLevel(panelType) >= GetMetaPanelMaxLevel(panelType); }
bool OriginsUtils::IsPanelOpen(int panelType) { return panelType < 2 || (GetMetaPanelMaxLevel(panelType - 1) > 0 && IsPanelMaxLevel(panelType - 1)); }
std::string OriginsUtils::GetPanelBgPath(int panelType)
{
    return Format("pictures/growth/origins_tree_{0:D2}", panelType == 2 || panelType == 3 ? panelType : 1);
}

// --- what wakes in them -----------------------------------------------------------------------------------------------

ElementState OriginsUtils::GetElementState(int panelType, int element) { return static_cast<ElementState>(GetOrCreateInfo(panelType).Element(element).Get()); }
int OriginsUtils::CountElements(int panelType, ElementState state)
{
    int count = 0;
    for (int element = 1; element <= ElementCount; element++)
        count += GetElementState(panelType, element) == state;
    return count;
}
Name OriginsUtils::GetElementPriceItemId(int element) { return Format("item_element_pay_{0:D2}", element); }
Color32 OriginsUtils::GetElementColor(int index)
{
    constexpr Color32 ElementColors[ElementCount] = { { 91, 63, 255 }, { 255, 100, 250 }, { 255, 100, 100 }, { 100, 170, 255 }, { 100, 255, 59 },
        { 255, 252, 84 }, { 255, 179, 46 } };
    return index >= 0 && index < ElementCount ? ElementColors[index] : Color32{};
}

double OriginsUtils::GetReinforceChance(int panelType)
{
    const Panel* row = FindPanelInForce(panelType);
    return row ? row->nextLevelBaseRatio + row->nextLevelBonusRatio * CountElements(panelType, Awake) : 0;
}

WakeCheck OriginsUtils::CanWakeElement(int panelType, int element)
{
    const Panel* row = FindPanelInForce(panelType);
    if (!row || IsPanelMaxLevel(panelType))
        return WakeCheck::Full;
    if (GetElementState(panelType, element) != Asleep)
        return WakeCheck::AlreadyTried;
    return ItemUtils::HasItem(GetElementPriceItemId(element), row->bonusActivatePrice) ? WakeCheck::Allowed : WakeCheck::TooDear;
}

static std::string Outcome(const char* what, bool isSuccess) { return std::string(what) + (isSuccess ? " True" : " False"); }
static void PanelChanged()
{
    EventUtils::TriggerEventListener(EventName::RefreshOrigins);
    EventUtils::TriggerEventListener(EventName::RefreshOriginsPanel);
}

bool OriginsUtils::WakeElement(int panelType, int element)
{
    const Panel* row = FindPanelInForce(panelType);
    ItemUtils::AddItemWithEvent(GetElementPriceItemId(element), -row->bonusActivatePrice);
    const bool isAwake = RandomUtils::IsRandomCorrect(row->bonusActivateRatio, true);
    GetOrCreateInfo(panelType).Element(element) = isAwake ? Awake : Failed;
    ServerSaveUtils::UpdateServerInfos(Outcome("OriginsPanelActive", isAwake));
    PanelChanged();
    return isAwake;
}

bool OriginsUtils::ReinforcePanel(int panelType)
{
    const Panel* row = FindPanelInForce(panelType);
    ItemUtils::AddItemWithEvent(row->nextLevelPriceItemId, -row->nextLevelPriceItemAmount);
    OriginsInfo& panel = GetOrCreateInfo(panelType);
    const bool isRaised = RandomUtils::IsRandomCorrect(GetReinforceChance(panelType), true);
    if (isRaised)
        ++panel.panel_level;
    for (int element = 1; element <= ElementCount; element++)
        panel.Element(element) = Asleep;
    ServerSaveUtils::UpdateServerInfos(Outcome("OriginsPanelReinforce", isRaised));
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    PanelChanged();
    return isRaised;
}

// --- nodes ------------------------------------------------------------------------------------------------------------

std::vector<const Node*> OriginsUtils::FindMetaNodeInfos(int panelType)
{
    const auto rows = MetaInfoManager::metaOriginsNodeInfos.Find(panelType);
    std::vector<const Node*> nodes(rows.begin(), rows.end());
    std::ranges::sort(nodes, {}, &Node::id);
    return nodes;
}
std::vector<const Node*> OriginsUtils::FindOpenNodes()
{
    std::vector<const Node*> nodes;
    for (int panelType = 1; panelType <= PanelCount && IsPanelOpen(panelType); panelType++)
        std::ranges::copy_if(FindMetaNodeInfos(panelType), std::back_inserter(nodes), [](const Node* node) { return IsNodeUnlocked(*node); });
    return nodes;
}
const Node* OriginsUtils::FindMetaNodeInfoById(int nodeId)
{
    for (int panelType = 1; panelType <= PanelCount; panelType++)
        for (const Node* node : MetaInfoManager::metaOriginsNodeInfos.Find(panelType))
            if (node->id == nodeId)
                return node;
    return nullptr;
}

OriginsNodeInfo& OriginsUtils::GetOrCreateNodeInfo(int panelType, int nodeIndex) { return OriginsNodeInfoManager::Instance()->FindOrAdd(panelType, nodeIndex); }
int OriginsUtils::GetNodeLevel(int panelType, int nodeIndex)
{
    const OriginsNodeInfo* record = OriginsNodeInfoManager::Instance()->Find(panelType, nodeIndex);
    return record ? record->node_level.Get() : 0;
}
int OriginsUtils::GetNodeAwakeLevel(int panelType, int nodeIndex)
{
    const OriginsNodeInfo* record = OriginsNodeInfoManager::Instance()->Find(panelType, nodeIndex);
    return record ? record->awake_level.Get() : 0;
}
static int LevelOf(const Node& node) { return GetNodeLevel(node.panelType, node.id); }

// The last band of the node's rarity.
static const Band* FindTopBand(const Node& node)
{
    const Band* top = nullptr;
    const int awakening = GetNodeAwakeLevel(node.panelType, node.id);
    for (const Band* band : MetaInfoManager::metaOriginsNodeReinforceInfos)
        if (band->panelId == node.panelType && band->rarityType == awakening && (!top || band->levelMax > top->levelMax))
            top = band;
    return top;
}
static const Band* FindBand(const Node& node, int rarity, int level)
{
    return FirstOf(MetaInfoManager::metaOriginsNodeReinforceInfos,
        [&](const Band* band) { return band->panelId == node.panelType && band->rarityType == rarity && band->levelMin <= level && level < band->levelMax; });
}
const Band* OriginsUtils::FindCurrentNodeReinforceInfo(const Node& node)
{
    const Band* band = FindBand(node, GetNodeAwakeLevel(node.panelType, node.id), LevelOf(node));
    return band ? band : FindTopBand(node);
}
int OriginsUtils::GetNodeMaxLevel(const Node& node)
{
    const Band* top = FindTopBand(node);
    return top ? top->levelMax : 0;
}
bool OriginsUtils::IsNodeMaxLevel(const Node& node) { return GetNodeMaxLevel(node) > 0 && LevelOf(node) >= GetNodeMaxLevel(node); }
bool OriginsUtils::IsNodeComplete(const Node& node)
{
    return !FindTopBand(node) || (IsNodeMaxLevel(node) && GetNodeAwakeLevel(node.panelType, node.id) >= static_cast<int>(RarityType::Myth));
}
bool OriginsUtils::IsNodeUnlocked(const Node& node) { return GetLevel(node.panelType) >= node.unlockLevel; }

double OriginsUtils::ComputeRequirePrice(const Node& node) { return node.priceReinforceData.GetValue(LevelOf(node)); }
double OriginsUtils::ComputeAwakePrice(const Node& node)
{
    const Band* top = FindTopBand(node);
    return top ? top->awakePriceAmount : 0;
}
double OriginsUtils::GetNodeStat(const Node& node)
{
    const Band* band = FindCurrentNodeReinforceInfo(node);
    return node.statReinforceData.GetValue(LevelOf(node)) * (band ? band->nodeStatPower : 1);
}
float OriginsUtils::GetNodeProgressRatio(const Node& node)
{
    const Band* band = FindCurrentNodeReinforceInfo(node);
    return band && band->levelMax > band->levelMin
             ? std::clamp(static_cast<float>(LevelOf(node) - band->levelMin) / static_cast<float>(band->levelMax - band->levelMin), 0.0f, 1.0f)
             : 0;
}

void OriginsUtils::AddNodeLevel(const Node& node)
{
    ItemUtils::AddItemWithEvent(node.priceItemId, -ComputeRequirePrice(node));
    ++GetOrCreateNodeInfo(node.panelType, node.id).node_level;
    EventUtils::TriggerEventListener(EventName::RefreshOriginsNode);
}
void OriginsUtils::AddNodeAwakeLevel(const Node& node)
{
    ItemUtils::AddItemWithEvent(node.priceItemId, -ComputeAwakePrice(node));
    ++GetOrCreateNodeInfo(node.panelType, node.id).awake_level;
    EventUtils::TriggerEventListener(EventName::RefreshOriginsNode);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    ServerSaveUtils::UpdateServerInfos("OriginsNodeAwake");
}

int OriginsUtils::FindPanelToRaise()
{
    constexpr int few = 1; // elements that go on sleeping: each takes from the chance, and a failure costs all that are awake
    for (int panelType = 1; panelType <= PanelCount && IsPanelOpen(panelType); panelType++) {
        const Panel* row = FindPanelInForce(panelType);
        if (!row || IsPanelMaxLevel(panelType) || !ItemUtils::HasItem(row->nextLevelPriceItemId, row->nextLevelPriceItemAmount))
            continue;
        int asleep = 0;
        for (int element = 1; element <= ElementCount; element++)
            asleep += CanWakeElement(panelType, element) == WakeCheck::TooDear;
        if (asleep <= few)
            return panelType;
    }
    return 0;
}

static double PriceOfNext(const Node& node) { return IsNodeMaxLevel(node) ? ComputeAwakePrice(node) : ComputeRequirePrice(node); }

// By its next level, or by its next rarity.
static double GainOfNext(const Node& node)
{
    const bool awakens = IsNodeMaxLevel(node);
    const Band* next = awakens ? FindBand(node, GetNodeAwakeLevel(node.panelType, node.id) + 1, LevelOf(node)) : FindCurrentNodeReinforceInfo(node);
    const double reached = node.statReinforceData.GetValue(LevelOf(node) + !awakens) * (next ? next->nodeStatPower : 1);
    const PlayerStatUtils::StatChanges more{ { node.nodeStatId, reached - (LevelOf(node) > 0 ? GetNodeStat(node) : 0) } };
    return PlayerStatUtils::CompareCombatPoint(&more, nullptr) - PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
}

const Node* OriginsUtils::FindNodeToRaise()
{
    std::vector<const Node*> nodes = FindOpenNodes();
    std::erase_if(nodes, [](const Node* node) { return IsNodeComplete(*node) || !ItemUtils::HasItem(node->priceItemId, PriceOfNext(*node)); });
    const auto strongest =
        BestOf(nodes, [](const Node* node) { return GainOfNext(*node) / PriceOfNext(*node) * PlayerStatUtils::PreferBegun(LevelOf(*node)); });
    return strongest ? *strongest : BestOf(nodes, [](const Node* node) { return 1 / PriceOfNext(*node); }).value_or(nullptr); // that brings goods
}

double OriginsUtils::ExpectGain()
{
    const Node* node = FindNodeToRaise();
    const double steps = node ? ItemUtils::GetItemAmount(node->priceItemId) / PriceOfNext(*node) : 0;
    return 1 + (node ? steps * GainOfNext(*node) / PlayerStatUtils::CompareCombatPoint(nullptr, nullptr) : 0);
}

namespace {
struct Selected {
    int nodeId = 0;
};
}
int OriginsUtils::SelectedNodeId() { return State<Selected>().nodeId; }
void OriginsUtils::SetSelectedNodeId(int nodeId)
{
    if (std::exchange(State<Selected>().nodeId, nodeId) != nodeId)
        EventUtils::TriggerEventListener(EventName::RefreshOriginsNode);
}

void OriginsUtils::ApplyOriginsValuesToPlayerStat()
{
    for (const auto& [key, panel] : OriginsInfoManager::Instance()->CurrServerInfos())
        if (const Panel* row = FindMetaPanelInfo(panel->panel_type, panel->panel_level))
            PlayerStatUtils::AddStats(row->panelStatIds, row->panelStatValues);
    for (const auto& [key, record] : OriginsNodeInfoManager::Instance()->CurrServerInfos())
        if (const Node* node = FindMetaNodeInfoById(record->node_index); node && record->node_level > 0)
            PlayerStatUtils::AddStat(node->nodeStatId, GetNodeStat(*node));
}
