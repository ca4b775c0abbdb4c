#pragma once
#include "data/MasteryTables.h"
#include "engine/Geometry.h"
#include "player/ServerManager.h"
#include <cstdint>

// A panel, and which of its elements are awake for the next try to raise it.
class OriginsInfo : public ServerInfo {
public:
    int panel_type = 0;
    Saved<int> panel_level;
    Saved<int> element_active_01, element_active_02, element_active_03, element_active_04, element_active_05, element_active_06, element_active_07;
    Saved<int> reinforce_count;
    FIELDS(ServerInfo, panel_type, panel_level, element_active_01, element_active_02, element_active_03, element_active_04, element_active_05,
        element_active_06, element_active_07, reinforce_count)

    Saved<int>& Element(int element); // from 1 to 7: an OriginsUtils::ElementState
};
class OriginsInfoManager : public ServerManager<OriginsInfoManager, OriginsInfo, &OriginsInfo::panel_type> {};

class OriginsNodeInfo : public ServerInfo {
public:
    int panel_type = 0, node_index = 0;
    Saved<int> node_level;
    Saved<std::int64_t> reinforce_amount;
    Saved<int> awake_level; // its rarity
    FIELDS(ServerInfo, panel_type, node_index, node_level, reinforce_amount, awake_level)
};
class OriginsNodeInfoManager : public ServerManager<OriginsNodeInfoManager, OriginsNodeInfo, &OriginsNodeInfo::panel_type, &OriginsNodeInfo::node_index> {};

// The great tree: root, trunk and crown are panels, each with a level and a map of nodes. Seven elements, woken one by one and not always
// with success, make it likelier that a panel rises; every try puts them back to sleep. Nodes open with the panel's level. A node is raised
// through its rarity and then awakens to the next one, where it goes on from the level that it has.
namespace OriginsUtils {
using Panel = MetaOriginsPanelInfo;
using Node = MetaOriginsNodeInfo;
using Band = MetaOriginsNodeReinforceInfo;
inline constexpr int PanelCount = 3, ElementCount = 7;

// --- panels
const Panel* FindMetaPanelInfo(int panelType, int panelLevel);
const Panel* FindPanelInForce(int panelType); // what its window shows and charges
int GetMetaPanelMaxLevel(int panelType);
OriginsInfo& GetOrCreateInfo(int panelType);
int GetLevel(int panelType);
int GetPanelLevelSum();
bool IsPanelOpen(int panelType); // once the one before it is at its top
bool IsPanelMaxLevel(int panelType);
std::string GetPanelBgPath(int panelType);

enum ElementState { Asleep = 0, Awake = 1, Failed = 2 };
ElementState GetElementState(int panelType, int element);
int CountElements(int panelType, ElementState state);
Name GetElementPriceItemId(int element);
Color32 GetElementColor(int index);       // from 0 on; white beyond
double GetReinforceChance(int panelType); // a share
enum class WakeCheck { Allowed, Full, AlreadyTried, TooDear };
WakeCheck CanWakeElement(int panelType, int element);
bool WakeElement(int panelType, int element); // pays and saves; whether it woke
bool ReinforcePanel(int panelType);           // the same; whether it rose

// --- nodes
std::vector<const Node*> FindMetaNodeInfos(int panelType); // by id
std::vector<const Node*> FindOpenNodes();                  // of all panels
const Node* FindMetaNodeInfoById(int nodeId);
OriginsNodeInfo& GetOrCreateNodeInfo(int panelType, int nodeIndex);
int GetNodeLevel(int panelType, int nodeIndex);
int GetNodeAwakeLevel(int panelType, int nodeIndex);
const Band* FindCurrentNodeReinforceInfo(const Node& node); // beyond its rarity's last band: that one
int GetNodeMaxLevel(const Node& node);                      // in its rarity
bool IsNodeMaxLevel(const Node& node);
bool IsNodeComplete(const Node& node); // nothing comes after it
bool IsNodeUnlocked(const Node& node);
double ComputeRequirePrice(const Node& node);
double ComputeAwakePrice(const Node& node);
double GetNodeStat(const Node& node);         // what it gives as it stands
float GetNodeProgressRatio(const Node& node); // through the present band
void AddNodeLevel(const Node& node);          // pays; saves nothing
void AddNodeAwakeLevel(const Node& node);     // pays and saves

// --- what his stones are good for
int FindPanelToRaise();        // most of its elements are awake or can be paid; 0: none
const Node* FindNodeToRaise(); // which makes the hero most stronger for its price, or nearly so; those that only bring goods come last; null: he can't pay any
double ExpectGain();           // how many times stronger all his stones are likely to make him

// The node whose sheet is open; 0: none.
int SelectedNodeId();
void SetSelectedNodeId(int nodeId);

void ApplyOriginsValuesToPlayerStat();
}
