#include "tactics/TacticsBuildUtils.h"
#include "battle/StatKeyUtils.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "tactics/PassiveSkillUtils.h"
#include "tactics/PetUtils.h"
#include "tactics/SkillUtils.h"
#include <algorithm>

using namespace TacticsBuildUtils;
using MetaInfoManager::metaTacticsBuildInfos;

SERVER_TABLE(TacticsBuildInfoManager)
static const StatSources::Fill source{ StatStep::TacticsBuilds, &ApplyOwnValuesToPlayerStat };
static const RedDotSources::Fill dots{ RedDotSource::TacticsBuilds, &RefreshRedDots };

std::array<Pieces, 3> TacticsBuildUtils::PiecesOf(const Row& row)
{
    return { { { SkillUtils, row.skill }, { PassiveSkillUtils, row.passiveskill }, { PetUtils, row.pet } } };
}
bool TacticsBuildUtils::OwnsAnyPiece(const Row& row)
{
    return std::ranges::any_of(PiecesOf(row), [](const Pieces& pieces) {
        return std::ranges::any_of(pieces.dataIds, [&](Name dataId) {
            const MetaTacticsInfo* piece = pieces.rules.FindMetaInfo(dataId);
            return piece && pieces.rules.IsOwn(piece->id);
        });
    });
}

int TacticsBuildUtils::GetBuildLevel(int buildId)
{
    const TacticsBuildInfo* record = TacticsBuildInfoManager::Instance()->Find(buildId);
    return record ? record->buildLevel.Get() : 0;
}
bool TacticsBuildUtils::IsMaxLevel(const Row& row) { return GetBuildLevel(row.id) >= row.statReinforceData.maxLv; }
int TacticsBuildUtils::GetCurAwakeLevel(const Row& row)
{
    int sum = 0;
    for (const auto& [rules, dataIds] : PiecesOf(row))
        sum += rules.GetAwakeLevelSum(dataIds).first;
    return sum;
}
int TacticsBuildUtils::GetRequiredAwakeLevel(const Row& row, int level) { return static_cast<int>(row.priceReinforceData.GetValue(level)); }
bool TacticsBuildUtils::CanBuildLevelUp(const Row& row)
{
    return !IsMaxLevel(row) && GetCurAwakeLevel(row) >= GetRequiredAwakeLevel(row, GetBuildLevel(row.id) + 1);
}

int TacticsBuildUtils::CountRisingBuilds()
{
    return static_cast<int>(std::ranges::count_if(metaTacticsBuildInfos, [](const Row* row) { return CanBuildLevelUp(*row); }));
}

bool TacticsBuildUtils::BuildLevelUp(const Row& row)
{
    if (!CanBuildLevelUp(row))
        return false;
    ++TacticsBuildInfoManager::Instance()->FindOrAdd(row.id).buildLevel;
    RefreshRedDots();
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return true;
}

std::string TacticsBuildUtils::GetStatText(const Row& row)
{
    return StatKeyUtils::GetDescWithParam(row.statId, row.statReinforceData.GetDisplayValue(GetBuildLevel(row.id)));
}

// What he owns of a kind, the build's pieces first. What he wears stands in for those that are missing, then the next best.
static TacticsRules::Rows Wanted(const Pieces& pieces, int preset)
{
    const TacticsRules& rules = pieces.rules;
    TacticsRules::Rows rows, worn;
    for (const Name dataId : pieces.dataIds)
        rows.push_back(rules.FindMetaInfo(dataId));
    for (int place = 0; place < rules.PlaceCount(); place++)
        if (const MetaTacticsInfo* piece = rules.GetEquipMetaInfo(place, preset))
            worn.push_back(piece);
    std::ranges::copy(rules.GetAutoEquipInfo(worn), std::back_inserter(rows));
    std::ranges::copy(rules.GetAutoEquipInfo(rules.All()), std::back_inserter(rows));
    TacticsRules::Rows wanted;
    for (const MetaTacticsInfo* piece : rows)
        if (piece && rules.IsOwn(piece->id) && std::ranges::find(wanted, piece) == wanted.end())
            wanted.push_back(piece);
    return wanted;
}

void TacticsBuildUtils::Equip(const Row& row, int preset)
{
    for (const Pieces& pieces : PiecesOf(row))
        pieces.rules.EquipAll(Wanted(pieces, preset), preset);
}

std::string TacticsBuildUtils::GetWarning(const Row& row, int preset)
{
    constexpr double clearly = 0.9; // of the levels that he wears of one kind
    for (const Pieces& pieces : PiecesOf(row)) {
        const TacticsRules& rules = pieces.rules;
        const TacticsRules::Rows wanted = Wanted(pieces, preset);
        const MetaTacticsInfo* rawest = nullptr;
        int before = 0, after = 0;
        for (int place = 0; place < rules.PlaceCount(); place++) {
            const MetaTacticsInfo* worn = rules.GetEquipMetaInfo(place, preset);
            if (worn && std::ranges::find(wanted, worn) == wanted.end()) // a myth: all others have their turn
                return Format(Text("tactics_buildWithoutMyth"), Text(worn->localId));
            before += worn ? rules.GetLevel(worn->id) : 0;
            if (!rules.IsPlaceOpen(place) || place >= static_cast<int>(wanted.size()))
                continue;
            const MetaTacticsInfo* piece = wanted[static_cast<std::size_t>(place)];
            after += rules.GetLevel(piece->id);
            if (!rules.IsEquipped(piece, preset) && (!rawest || rules.GetLevel(piece->id) < rules.GetLevel(rawest->id)))
                rawest = piece;
        }
        if (rawest && after < clearly * before)
            return Format(Text("tactics_rawBuild"), Text(rawest->localId), rules.GetLevel(rawest->id));
    }
    return "";
}

void TacticsBuildUtils::RefreshRedDots() { RedDotUtils::ChangeValue(RedDotUtils::TACTICAL_BUILD_LEVEL_UP_ANY, CountRisingBuilds() > 0); }

void TacticsBuildUtils::ApplyOwnValuesToPlayerStat()
{
    for (const Row* row : metaTacticsBuildInfos)
        PlayerStatUtils::AddStat(row->statId, row->statReinforceData.GetValue(GetBuildLevel(row->id)));
}
