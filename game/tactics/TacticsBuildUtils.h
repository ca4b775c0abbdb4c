#pragma once
#include "tactics/TacticsRules.h"

// How far a build has come.
class TacticsBuildInfo : public ServerInfo {
public:
    int tacticsBuildId = 0;
    Saved<int> buildLevel;
    FIELDS(ServerInfo, tacticsBuildId, buildLevel)
};
class TacticsBuildInfoManager : public ServerManager<TacticsBuildInfoManager, TacticsBuildInfo, &TacticsBuildInfo::tacticsBuildId> {};

// Builds: skills, passives and pets that belong together. Their awakenings, summed up, open its levels; a level costs nothing.
namespace TacticsBuildUtils {
using Row = MetaTacticsBuildInfo;

struct Pieces {
    const TacticsRules& rules;
    const std::vector<Name>& dataIds;
};
std::array<Pieces, 3> PiecesOf(const Row& row); // skills, passives, pets
bool OwnsAnyPiece(const Row& row);

int GetBuildLevel(int buildId);
bool IsMaxLevel(const Row& row);
int GetCurAwakeLevel(const Row& row);                 // the sum of its pieces'
int GetRequiredAwakeLevel(const Row& row, int level); // and what a level asks for
bool CanBuildLevelUp(const Row& row);
int CountRisingBuilds(); // that have another level waiting
bool BuildLevelUp(const Row& row);
std::string GetStatText(const Row& row);

void Equip(const Row& row, int preset);             // its pieces that the player owns, and in the places left what he wears
std::string GetWarning(const Row& row, int preset); // when Equip would take a myth off, or bring clearly fewer levels than are worn; empty: neither

void RefreshRedDots();
void ApplyOwnValuesToPlayerStat();
}
