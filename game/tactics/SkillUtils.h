#pragma once
#include "tactics/TacticsRules.h"

// The hero's active skills: SkillUtils.GetLevel(row->id). What they share with passives and pets stands in TacticsRules; their own are the
// cool times.
class SkillRules : public TacticsRulesOf<MetaSkillInfo, MetaInfoManager::metaSkillInfos1, MetaInfoManager::metaSkillInfos2, SkillInfoManager,
                       SkillEquipInfoManager, SkillAlchemyInfoManager> {
public:
    using TacticsRulesOf::TacticsRulesOf;
    static float GetCoolTime(const Row* row) { return row ? row->coolTime : 1; } // seconds, by the table
    static double GetCoolTimeRate(const Row* row);                               // what the hero and his steles make of it; never below 0.7
    static float GetFinalCoolTime(const Row* row);
    static void InitCoolTime(const Row& row); // it has to wait its full time
    void InitCoolTimePreset(int preset) const;
};
extern const SkillRules SkillUtils;
