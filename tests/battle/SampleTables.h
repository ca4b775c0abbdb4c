#pragma once
#include "data/ConstantTables.h"
#include "data/HeroTables.h"
#include "data/MetaInfoManager.h"
#include "data/StageTables.h"

// The few rows that a fight needs.
inline void LoadSampleTables()
{
    using namespace MetaInfoManager;
    std::string stats;
    for (const std::string stat : { "atk", "atkRate", "atkSpd", "hp", "hpRate", "criRate", "criRate2", "criRate3", "criRate4", "criDmgRate", "criDmgRate2",
             "criDmgRate3", "criDmgRate4", "healOnHit", "moveSpd", "dmgRateAll", "dmgRateFire", "dmgRateWater", "dmgRateNormal", "dmgRateBoss",
             "dmgRateDungeon", "defense", "hpRate_conquestBuff" }) {
        const char* group = stat == "atk" ? "attackFix" : stat == "atkRate" ? "attackPer" : "None";
        stats += std::string(stats.empty() ? "" : ",") + R"({"statId":")" + stat + R"(","profileCategory":"None","combatPointGroup":")" + group
               + R"(","combatPointRatio":1,"perType":"FIX","summaryCalculateRule":"Sum"})";
    }
    Load({ &META_STAT_KEY_INFO, &META_PLAYER_INFO, &META_GAME_CONSTANT_INFO, &META_ENEMY_THEME_INFO, &META_DEBUFF_INFO },
        {
            { "StatKeyInfo", "[" + stats + "]" },
            { "PlayerInfo", R"([{"atkSpeed":1,"moveSpeed":5}])" },
            { "GameConstantInfo", R"([{"rangeAttackDamageReduce":0.2,"healCapPerMaxHP":0.04,"healBasicAttackCount":10,"atkSpdCoolTimeReduce":0.1}])" },
            { "EnemyThemeInfo", R"([
                {"id":1,"dataId":"fox_blade","prefabPath":"templates/enemies/fox_blade","attackRangeType":"Melee","attackEffectPath":"figures/effects/hit","isKnockBackable":1,"isHitColorAnim":1,"isHitScaleAnim":1},
                {"id":2,"dataId":"jar_brute","prefabPath":"templates/enemies/jar_brute","attackRangeType":"Melee","attackEffectPath":"figures/effects/hit","isKnockBackable":1,"isHitColorAnim":1,"isHitScaleAnim":1},
                {"id":3,"dataId":"lantern_spirit","prefabPath":"templates/enemies/lantern_spirit","attackRangeType":"Range","attackEffectPath":"templates/effects/EnemyAttackEffect","isKnockBackable":1,"isHitColorAnim":1,"isHitScaleAnim":1}])" },
            { "DebuffInfo", R"([
                {"id":1,"dataId":"burn","maxStackCount":3,"duration":3,"prefabPath":"figures/effects/fire","tick":0.5},
                {"id":7,"dataId":"reduceMoveAtkSpeedManribingha","maxStackCount":1,"duration":3,"tick":0},
                {"id":5,"dataId":"dmgRateBonggyeokjin","maxStackCount":1,"duration":3,"tick":0},
                {"id":8,"dataId":"guardianGirin","maxStackCount":1,"duration":3,"tick":0}])" },
        });
}
