#include "battle/EnemyUtils.h"
#include "battle/StageUtils.h"
#include "engine/Context.h"
#include "engine/FirstOf.h"
#include "engine/Log.h"
#include "framework/RandomUtils.h"
#include <algorithm>

namespace {
using Curve = MetaRows<MetaStageEnemyInfo>;

struct StageEnemies {
    std::vector<MetaEnemyInfo> levels; // that of level 1 comes first
};

// The piece of a curve that holds at a stage: the last one that has begun; null before the first.
const MetaStageEnemyInfo* PieceAt(const Curve& curve, int stage)
{
    const MetaStageEnemyInfo* latest = nullptr;
    for (const MetaStageEnemyInfo* piece : curve)
        if (piece->stage <= stage && (!latest || piece->stage > latest->stage))
            latest = piece;
    return latest;
}
const MetaStageEnemyInfo* FirstPiece(const Curve& curve)
{
    const MetaStageEnemyInfo* first = nullptr;
    for (const MetaStageEnemyInfo* piece : curve)
        if (!first || piece->stage < first->stage)
            first = piece;
    return first;
}
double Grown(double value, const MetaStageEnemyInfo* piece) { return piece ? value * piece->bottom + piece->fixBottom : value; }

void GrowStat(double MetaEnemyInfo::* stat, ENEMY_STAT_TYPE type, MetaEnemyInfo& enemy, const MetaEnemyInfo* before, int stage)
{
    const Curve curve = MetaInfoManager::metaStageEnemyInfoDictionary.Find(type, Name());
    const MetaStageEnemyInfo* first = FirstPiece(curve);
    if (!first)
        return;
    enemy.*stat = Grown(before ? before->*stat : first->base_value, PieceAt(curve, stage));
}

void AddDrop(MetaEnemyInfo& enemy, Name itemId, double least, double most, float ratio)
{
    enemy.dropItemIds.push_back(itemId);
    enemy.dropItemMinAmounts.push_back(least);
    enemy.dropItemMaxAmounts.push_back(most);
    enemy.dropItemRatios.push_back(ratio);
}

void GrowDrops(MetaEnemyInfo& enemy, const MetaEnemyInfo* before, int stage)
{
    using namespace MetaInfoManager;
    for (std::size_t i = 0; i < metaStageEnemyInfoDictionary.Count(); i++) {
        const Curve curve = metaStageEnemyInfoDictionary[i];
        const MetaStageEnemyInfo* piece = curve[0]->stat_type == ENEMY_STAT_TYPE::item ? PieceAt(curve, stage) : nullptr;
        if (!piece)
            continue;
        const MetaStageEnemyInfo& first = *FirstPiece(curve);
        double least = first.base_value, most = first.base_value;
        if (before)
            if (const auto found = std::ranges::find(before->dropItemIds, piece->itemId); found != before->dropItemIds.end()) {
                const auto place = found - before->dropItemIds.begin();
                least = before->dropItemMinAmounts[place];
                most = before->dropItemMaxAmounts[place];
            }
        AddDrop(enemy, piece->itemId, Grown(least, piece), Grown(most, piece), first.dropRatio);
    }
    for (const auto* finds : { &metaStageEnemyWeaponInfos, &metaStageEnemyArmorInfos, &metaStageEnemyAccessoryInfos, &metaStageEnemyWalletInfos,
             &metaStageEnemyBellInfos, &metaStageEnemyBoxInfos, &metaStageEnemySwordInfos })
        if (const MetaStageEnemyInfo* piece = PieceAt(finds->Rows(), stage))
            AddDrop(enemy, piece->itemId, piece->dropMinAmount, piece->dropMaxAmount, piece->dropRatio);
}

void GrowTo(int level)
{
    auto& levels = State<StageEnemies>().levels;
    while (static_cast<int>(levels.size()) < level) {
        const int stage = static_cast<int>(levels.size()) + 1;
        const MetaEnemyInfo* before = levels.empty() ? nullptr : &levels.back();
        MetaEnemyInfo enemy;
        GrowStat(&MetaEnemyInfo::atk, ENEMY_STAT_TYPE::atk, enemy, before, stage);
        GrowStat(&MetaEnemyInfo::hp, ENEMY_STAT_TYPE::hp, enemy, before, stage);
        GrowStat(&MetaEnemyInfo::moveSpeed, ENEMY_STAT_TYPE::moveSpeed, enemy, before, stage);
        GrowStat(&MetaEnemyInfo::exp, ENEMY_STAT_TYPE::exp, enemy, before, stage);
        GrowDrops(enemy, before, stage);
        levels.push_back(std::move(enemy));
    }
}
}

const MetaEnemyInfo* EnemyUtils::FindEnemyInfo(Name dataId) { return FirstOf(MetaInfoManager::metaEnemyInfos, dataId, &MetaEnemyInfo::dataId); }

const MetaEnemyThemeInfo* EnemyUtils::FindEnemyThemeInfo(Name themeId)
{
    return FirstOf(MetaInfoManager::metaEnemyThemeInfos, themeId, &MetaEnemyThemeInfo::dataId);
}

const MetaEnemyThemeInfo* EnemyUtils::FindEnemyThemeInfo(int id) { return MetaInfoManager::metaEnemyThemeDictionary.Find(id); }

MetaEnemyInfo EnemyUtils::FindEnemyInfo(int level)
{
    level = std::max(level, 1);
    GrowTo(level);
    return State<StageEnemies>().levels[static_cast<std::size_t>(level) - 1];
}

void EnemyUtils::CachingAllEnemyInfo()
{
    int count = 0;
    for (const MetaStageGeneratorInfo* row : MetaInfoManager::metaStageGeneratorInfos)
        count += row->chapterMargin * row->chapterCount;
    GrowTo(count);
}

void EnemyUtils::ForgetStageEnemies() { State<StageEnemies>().levels.clear(); }

std::optional<MetaEnemyInfo> EnemyUtils::FindBossInfo(int level)
{
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(level);
    Themes looks = FindStageEnemyThemeInfos(level);
    if (!stage || looks.empty())
        return std::nullopt;
    MetaEnemyInfo boss = FindEnemyInfo(level);
    boss.hp *= stage->BossHpMag();
    boss.atk *= stage->BossAtkMag();
    boss.exp *= stage->BossExpMag();
    for (std::size_t i = 0; i < boss.dropItemIds.size(); i++) {
        boss.dropItemMinAmounts[i] *= stage->BossGoldMag();
        boss.dropItemMaxAmounts[i] *= stage->BossGoldMag();
    }
    // A boss comes close, unless nobody here does.
    const auto isMelee = [](const MetaEnemyThemeInfo* look) { return look->attackRangeType == AttackRangeType::Melee; };
    if (std::ranges::any_of(looks, isMelee))
        std::erase_if(looks, std::not_fn(isMelee));
    boss.themeId = RandomUtils::PeekRandom(looks)->dataId;
    return boss;
}

MetaEnemyInfo EnemyUtils::MakeContentsEnemy(int level, double atkRatio, double hpRatio, bool isBoss)
{
    const MetaEnemyInfo common = FindEnemyInfo(level);
    MetaEnemyInfo enemy;
    enemy.atk = common.atk * atkRatio;
    enemy.hp = common.hp * hpRatio;
    enemy.moveSpeed = common.moveSpeed;
    enemy.exp = common.exp;
    enemy.enemyType = isBoss ? EnemyType::Boss : EnemyType::Normal;
    return enemy;
}

static constexpr int stagesOfMap = 20, mapCount = 7;

const MetaStageThemeInfo* EnemyUtils::ComputeStageThemeInfo(int level)
{
    const auto themes = MetaInfoManager::metaStageThemeInfos.Rows();
    const std::size_t place = static_cast<std::size_t>((std::max(level, 1) - 1) / stagesOfMap % mapCount);
    return place < themes.Count() ? themes[place] : nullptr;
}

Name EnemyUtils::ComputeEnemyMapId(int level)
{
    const MetaStageThemeInfo* theme = ComputeStageThemeInfo(level);
    return theme ? theme->mapId : Name();
}

int EnemyUtils::ComputeEarlierVisits(int level) { return (std::max(level, 1) - 1) / (stagesOfMap * mapCount); }

EnemyUtils::Themes EnemyUtils::FindNormalStageEnemyThemeInfos(Name mapId)
{
    Themes found;
    for (const MetaEnemyThemeInfo* look : MetaInfoManager::metaEnemyThemeInfos)
        if (look->isNormalStage && look->mapId == mapId)
            found.push_back(look);
    return found;
}

EnemyUtils::Themes EnemyUtils::FindStageEnemyThemeInfos(int level)
{
    const MetaStageThemeInfo* theme = ComputeStageThemeInfo(level);
    if (!theme)
        return {};
    const Themes all = FindNormalStageEnemyThemeInfos(theme->mapId);
    Themes found;
    for (const MetaEnemyThemeInfo* look : all)
        if (std::ranges::find(theme->spawnIndexes, look->index) != theme->spawnIndexes.end())
            found.push_back(look);
    return found.empty() ? all : found;
}
