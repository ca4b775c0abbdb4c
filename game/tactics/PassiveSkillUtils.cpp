#include "tactics/PassiveSkillUtils.h"
#include "data/ConstantTables.h"
#include "growth/PromotionMissionUtils.h"
#include "tactics/TacticsCaseInitializer.h"
#include "tactics/TacticsPopup.h"

SERVER_TABLE(PassiveSkillInfoManager)
SERVER_TABLE(PassiveSkillEquipInfoManager)
SERVER_TABLE(PassiveSkillAlchemyInfoManager)

static constexpr TacticsRules::Traits traits{
    .type = TacticsType::PassiveSkill,
    .attackMethod = AttackMethod::PassiveSkill,
    .deed = "passiveSkill",
    .places = 6,
    .placeLocks = { nullptr, nullptr, nullptr, "Tactics_PassiveSkill_Equip4", "Tactics_PassiveSkill_Equip5", "Tactics_PassiveSkill_Equip6" },
    .lock = "Tactics_PassiveSkill",
    .mythLock = "Tactics_PassiveSkill_Myth",
    .infoEvent = EventName::RefreshPassiveSkillInfo,
    .redDotEvent = EventName::RefreshPassiveSkillRedDots,
    .equipEvent = EventName::RefreshPassiveSkillEquip,
    .anyAwake = RedDotUtils::PASSIVE_SKILL_ANY_AWAKE,
    .anyEquip = RedDotUtils::PASSIVE_SKILL_ANY_EQUIP,
    .hasMythRule = true,
    .texts = { "passive_skill_slot_over", "passive_skill_auto_success", "passive_skill_auto_fail", "mythPassiveSkill_equip_fail",
        "mythPassiveSkill_equip_autoUnequip", "mythPassiveSkill_equipCondition", "cant_all_passive_skill_awake", "passiveSkillLack" },
    .levelSound = "Sfx_UI_Growth_Skill",
    .equipQuest = GuideQuestType::autoEquip_passiveSkill,
    .levelQuest = GuideQuestType::levelUP_passiveSkill,
    .makeCost =
        +[] {
            const MetaGameConstantInfo& constants = *MetaInfoManager::metaGameConstantInfo;
            return constants.mythPassiveSkillMakeCost > 0 ? constants.mythPassiveSkillMakeCost : constants.mythActiveSkillMakeCost;
        },
    .fusionSave = "alchemyMythPassiveSkill",
    .onEquip = nullptr,
};
constinit const PassiveSkillRules PassiveSkillUtils{ traits };

static const TacticsEntries<PassiveSkillUtils> entries{ {
    .stats = StatStep::PassiveSkills,
    .owner = ItemOwner::PassiveSkill,
    .dots = RedDotSource::PassiveSkills,
    .preset = PresetStep::PassiveSkills,
} };
static const PromotionMeasures::Fill measures[] = {
    { PromotionMissionType::collect_passiveSkill, +[] { return PassiveSkillUtils.GetSkillCount(); } },
    { PromotionMissionType::awakeSum_passiveSkill, +[]() -> double { return PassiveSkillUtils.GetAwakeLevelSum(); } },
    { PromotionMissionType::passiveSkill_level_sum, +[]() -> double { return PassiveSkillUtils.GetLevelSum(); } },
};
TAB_PAGE(TacticsPages, TacticsTab::PassiveSkill, TacticsCaseInitializer, "templates/tactics/PassiveSkillPage")
