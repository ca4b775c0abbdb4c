#include "battle/EnemyUtils.h"
#include "battle/StageUtils.h"
#include "framework/RandomUtils.h"
#include <algorithm>

namespace {
using Curve = MetaRows<MetaStageEnemyInfo>;

// The piece of a curve that holds at a stage: the last one that has begun; null before the first.
const MetaStageEnemyInfo* PieceAt(const Curve& curve, int stage)
{
    const MetaStageEnemyInfo* latest = nullptr;
    for (const MetaStageEnemyInfo* piece : curve)
        if (piece->stage <= stage && (!latest || piece->stage > latest->stage))
            latest = piece;
    return latest;
}

// Each stage grows out of the one before.
double ValueAt(const Curve& curve, int stage)
{
    double value = curve.IsEmpty() ? 0 : curve[0]->base_value;
    for (std::size_t i = 0; i < curve.Count(); i++) {
        const int end = i + 1 < curve.Count() ? std::min(curve[i + 1]->stage, stage + 1) : stage + 1;
        for (int at = curve[i]->stage; at < end; at++)
            value = value * curve[i]->bottom + curve[i]->fixBottom;
    }
    return value;
}
double StatAt(ENEMY_STAT_TYPE type, int stage) { return ValueAt(MetaInfoManager::metaStageEnemyInfoDictionary.Find(type, Name()), stage); }

void AddDrops(MetaEnemyInfo& enemy, int stage)
{
    using namespace MetaInfoManager;
    const auto add = [&](Name itemId, double least, double most, float ratio) {
        enemy.dropItemIds.push_back(itemId);
        enemy.dropItemMinAmounts.push_back(least);
        enemy.dropItemMaxAmounts.push_back(most);
        enemy.dropItemRatios.push_back(ratio);
    };
    for (std::size_t i = 0; i < metaStageEnemyInfoDictionary.Count(); i++) {
        const Curve curve = metaStageEnemyInfoDictionary[i];
        const MetaStageEnemyInfo& first = *curve[0];
        if (first.stat_type != ENEMY_STAT_TYPE::item || first.stage > stage)
            continue;
        const double amount = ValueAt(curve, stage);
        add(first.itemId, amount, amount, first.dropRatio);
    }
    for (const auto* finds : { &metaStageEnemyWeaponInfos, &metaStageEnemyArmorInfos, &metaStageEnemyAccessoryInfos, &metaStageEnemyWalletInfos,
             &metaStageEnemyBellInfos, &metaStageEnemyBoxInfos, &metaStageEnemySwordInfos })
        if (const MetaStageEnemyInfo* piece = PieceAt(finds->Rows(), stage))
            add(piece->itemId, piece->dropMinAmount, piece->dropMaxAmount, piece->dropRatio);
}
}

const MetaEnemyInfo* EnemyUtils::FindEnemyInfo(Name dataId)
{
    for (const MetaEnemyInfo* row : MetaInfoManager::metaEnemyInfos)
        if (row->dataId == dataId)
            return row;
    return nullptr;
}

const MetaEnemyThemeInfo* EnemyUtils::FindEnemyThemeInfo(Name themeId)
{
    for (const MetaEnemyThemeInfo* row : MetaInfoManager::metaEnemyThemeInfos)
        if (row->dataId == themeId)
            return row;
    return nullptr;
}

const MetaEnemyThemeInfo* EnemyUtils::FindEnemyThemeInfo(int id) { return MetaInfoManager::metaEnemyThemeDictionary.Find(id); }

MetaEnemyInfo EnemyUtils::FindEnemyInfo(int level)
{
    level = std::max(level, 1);
    MetaEnemyInfo enemy;
    enemy.atk = StatAt(ENEMY_STAT_TYPE::atk, level);
    enemy.hp = StatAt(ENEMY_STAT_TYPE::hp, level);
    enemy.moveSpeed = StatAt(ENEMY_STAT_TYPE::moveSpeed, level);
    enemy.exp = StatAt(ENEMY_STAT_TYPE::exp, level);
    AddDrops(enemy, level);
    return enemy;
}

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

const MetaStageThemeInfo* EnemyUtils::ComputeStageThemeInfo(int level)
{
    constexpr int stagesOfMap = 20, mapCount = 7;
    const auto themes = MetaInfoManager::metaStageThemeInfos.Rows();
    const std::size_t place = static_cast<std::size_t>((std::max(level, 1) - 1) / stagesOfMap % mapCount);
    return place < themes.Count() ? themes[place] : nullptr;
}

Name EnemyUtils::ComputeEnemyMapId(int level)
{
    const MetaStageThemeInfo* theme = ComputeStageThemeInfo(level);
    return theme ? theme->mapId : Name();
}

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
