#include "data/HeroTables.h"
#include "equipment/ArtifactUtils.h"
#include "equipment/EquipUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/CharacterUtils.h"
#include "mastery/AjitoBuildUtils.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/NextDungeon.h"
#include "quests/Ways.h"
#include "summons/Summon.h"
#include <algorithm>

using enum GuideQuestType;

static const MetaCharacterStatInfo* FindStat(GuideQuestType quest)
{
    const auto& stats = MetaInfoManager::metaCharacterStatInfos;
    const auto stat = std::ranges::find_if(stats, [&](const auto* row) { return CharacterUtils::GetGuideQuestType(row) == quest; });
    return stat == stats.end() ? nullptr : *stat;
}

static bool CanSummonForAltars()
{
    return std::ranges::any_of(Summons::Common(), [](const AnySummon& one) { return one->kind.quest == summon_altar && one->IsEasilyPaid(one->Counts()[1]); });
}

bool Ways::CanServe(const MetaGuideQuestInfo& quest)
{
    switch (quest.questType) {
    case monsterKill:
    case stageClear:
    case levelUp: return false; // the fight does
    case getItem_building: return Gains::IsHideoutReady(0);
    case bookActivate: return RedDotUtils::GetValue(RedDotUtils::BOOK_ANY);
    case clickOvercome: return Defeats::IsStrongerSince(nullptr);
    case disassemble_artifact:
        return ArtifactUtils::GetCompletedMakeCount() > 0 || RedDotUtils::GetValue(RedDotUtils::ARTIFACT_MAKEABLE)
            || !ArtifactUtils::GetUnwornArtifacts().empty();
    case levelUp_altar: return RedDotUtils::GetValue(RedDotUtils::TRAINING_ALTER) || CanSummonForAltars();
    case levelUp_bulidng: {
        const std::string_view state = AjitoBuildUtils::ComputeBuildingState(AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::CommandCenter));
        return state == "LevelUpStart" ? !AjitoBuildUtils::FindMissingPrice(*AjitoBuildUtils::CurrentRow(BuildType::CommandCenter)) : state != "Leveling";
    }
    default: break;
    }
    for (const auto& [name, type] : EnumValues<EquipType>())
        if (type != EquipType::None && EquipUtils::Kind(type).levelQuest == quest.questType)
            return EquipUtils::CanRaise(type);
    const MetaCharacterStatInfo* stat = FindStat(quest.questType);
    return stat ? CharacterUtils::CanLevelUp(stat) : !quest.isDungeon || Defeats::IsStrongerSince(NextDungeon::FindFor(quest.questType));
}
