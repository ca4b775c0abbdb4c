#include "tactics/PetUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "tactics/TacticsCaseInitializer.h"
#include "tactics/TacticsPopup.h"

SERVER_TABLE(PetInfoManager)
SERVER_TABLE(PetEquipInfoManager)

static constexpr TacticsRules::Traits traits{
    .type = TacticsType::Pet,
    .attackMethod = AttackMethod::PetAttack,
    .deed = "pet",
    .places = 4,
    .placeLocks = { nullptr, "Tactics_Pet_Equip2", "Tactics_Pet_Equip3", "Tactics_Pet_Equip4" },
    .lock = "Tactics_Pet",
    .mythLock = nullptr,
    .infoEvent = EventName::RefreshPetInfo,
    .redDotEvent = EventName::RefreshPetRedDots,
    .equipEvent = EventName::RefreshPetEquip,
    .anyAwake = RedDotUtils::PET_ANY_AWAKE,
    .anyEquip = RedDotUtils::PET_ANY_EQUIP,
    .hasMythRule = false,
    .texts = { .placesOver = "pet_slot_over",
        .autoSuccess = "petAutoSuccess",
        .autoFail = "petAutoFail",
        .mythFail = nullptr,
        .mythUnequip = nullptr,
        .mythCondition = nullptr,
        .cantAwake = "cant_all_pet_awake",
        .lack = "petLack" },
    .levelSound = "Sfx_UI_Growth_Pet",
    .equipQuest = GuideQuestType::autoEquip_pet,
    .levelQuest = GuideQuestType::levelUP_pet,
    .makeCost = nullptr,
    .fusionSave = nullptr,
    .onEquip = nullptr,
};
constinit const PetRules PetUtils{ traits };

static const TacticsEntries<PetUtils> entries{ {
    .stats = StatStep::Pets,
    .owner = ItemOwner::Pet,
    .dots = RedDotSource::Pets,
    .preset = PresetStep::Pets,
} };
static const PromotionMeasures::Fill levels{ PromotionMissionType::pet_level_sum, +[]() -> double { return PetUtils.GetLevelSum(); } };
TAB_PAGE(TacticsPages, TacticsTab::Pet, TacticsCaseInitializer, "templates/tactics/PetPage")
