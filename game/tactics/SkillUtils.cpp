#include "tactics/SkillUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/skills/ActiveSkillManager.h"
#include "data/ConstantTables.h"
#include "growth/PromotionMissionUtils.h"
#include "tactics/SteleUtils.h"
#include <algorithm>

SERVER_TABLE(SkillInfoManager)
SERVER_TABLE(SkillEquipInfoManager)
SERVER_TABLE(SkillAlchemyInfoManager)
SERVER_TABLE(SkillConsonanceInfoManager)

static constexpr TacticsRules::Traits traits{
    .type = TacticsType::Skill,
    .attackMethod = AttackMethod::ActiveSkill,
    .deed = "skill",
    .places = 6,
    .placeLocks = { nullptr, nullptr, nullptr, "Tactics_Skill_Equip4", "Tactics_Skill_Equip5", "Tactics_Skill_Equip6" },
    .lock = nullptr,
    .mythLock = "Tactics_Skill_Myth",
    .infoEvent = EventName::RefreshSkillInfo,
    .redDotEvent = EventName::RefreshSkillRedDots,
    .equipEvent = EventName::RefreshSkillEquip,
    .anyAwake = RedDotUtils::SKILL_ANY_AWAKE,
    .anyEquip = RedDotUtils::SKILL_ANY_EQUIP,
    .hasMythRule = true,
    .texts = { "skill_slot_over", "skillAutoSuccess", "skillAutoFail", "mythActiveSkill_equip_fail", "mythActiveSkill_equip_autoUnequip",
        "mythActiveSkill_equipCondition", "cant_all_skill_awake", "skillLack" },
    .levelSound = "Sfx_UI_Growth_Skill",
    .equipQuest = GuideQuestType::autoEquip_activeSkill,
    .levelQuest = GuideQuestType::levelUP_activeSkill,
    .makeCost = +[] { return MetaInfoManager::metaGameConstantInfo->mythActiveSkillMakeCost; },
    .fusionSave = "alchemyMythSkill",
    .onEquip = &SkillRules::InitCoolTime,
};
constinit const SkillRules SkillUtils{ traits };

static const TacticsEntries<SkillUtils> entries{ {
    .stats = StatStep::Skills,
    .owner = ItemOwner::ActiveSkill,
    .dots = RedDotSource::Skills,
    .preset = PresetStep::Skills,
} };
static const PromotionMeasures::Fill measures[] = {
    { PromotionMissionType::collect_activeSkill, +[] { return SkillUtils.GetSkillCount(); } },
    { PromotionMissionType::awakeSum_activeSkill, +[]() -> double { return SkillUtils.GetAwakeLevelSum(); } },
    { PromotionMissionType::activeSkill_level_sum, +[]() -> double { return SkillUtils.GetLevelSum(); } },
};
static const PresetSteps::Fill otherPreset{ PresetStep::SkillCoolTimes, +[](int preset) { SkillUtils.InitCoolTimePreset(preset); } };

// --- cool times -------------------------------------------------------------------------------------------------------

double SkillRules::GetCoolTimeRate(const Row* row)
{
    constexpr double least = 0.7f;
    const double rate = PlayerStatUtils::CoolTimeRate.ComputeValue(), less = row ? SteleUtils.GetSkillCoolTimeReduceRate(row->dataId) : 0;
    return less > 0 ? std::max(rate - less, least) : rate;
}
float SkillRules::GetFinalCoolTime(const Row* row) { return GetCoolTime(row) * static_cast<float>(GetCoolTimeRate(row)); }

void SkillRules::InitCoolTime(const Row& row)
{
    ActiveSkillManager::Instance()->SetSkillCoolTime(row.dataId, GetFinalCoolTime(&row));
    PlayerUtils::RemoveReservedSkillInfo(row.id); // others would have to wait for it all that time
}
void SkillRules::InitCoolTimePreset(int preset) const
{
    for (int place = 0; place < Kind().places; place++)
        if (const Row* row = GetEquipMetaInfo(place, preset))
            InitCoolTime(*row);
}
