#include "battle/skills/SkillGeneratorUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/skills/ActiveSkillManager.h"
#include "battle/skills/SkillParts.h"
#include "engine/DeveloperCommand.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "player/PlayerUtils.h"
#include "tactics/SkillUtils.h"

static const NeededTemplates templates{ [] {
    std::vector<NeededTemplate> needed;
    for (const MetaSkillInfo* row : MetaInfoManager::metaSkillInfos1)
        if (row->prefabPath)
            needed.push_back(NeededTemplate::With<CommonSkill>(row->prefabPath.Text()));
    return needed;
} };

bool SkillGeneratorUtils::Generate(const SkillCast& cast)
{
    if (!cast.row->prefabPath)
        return false;
    Make(cast.row->prefabPath, cast);
    if (cast.row->isShowElementCircleWhenSpawn && cast.hero)
        EffectUtils::Show(cast.row->elementCirclePath, cast.hero->Object().Position());
    return true;
}

void SkillGeneratorUtils::Make(Name path, SkillCast cast)
{
    cast.chance = RandomUtils::Index(1000);
    for (cast.index = 0; cast.index == 0 || cast.index < cast.count; cast.index++) {
        auto* skill = ObjectPoolManager::Instance()->CreateObject<CommonSkill>(path, path, nullptr);
        if (!skill)
            return;
        if (cast.index == 0) { // what a follow-up belongs to may have been many
            const auto* volley = skill->Get<SkillVolley>();
            cast.count = volley ? volley->CountOf(*cast.row) : 1;
        }
        if (cast.count < 1)
            return skill->Object().SetActive(false);
        skill->Begin(cast);
    }
}

// Owned or not, ready or not.
static const DeveloperCommand cast{ "skill", "N: the hero casts active skill N at the nearest enemy, at once",
    [](const Arguments& arguments) {
        const MetaSkillInfo* row = SkillUtils.FindMetaInfo(static_cast<int>(arguments.Number(0)));
        PlayerController* hero = State<PlayerValues>().playerController.Get();
        if (!row || !hero)
            throw std::runtime_error("there is no such skill, or no hero yet");
        if (SkillGeneratorUtils::Generate({ .row = row, .hero = hero, .target = HitUtils::FindNearest(hero->Object().Position().XY()) }))
            return;
        ActiveSkillManager::Instance()->SetSkillCoolTime(row->dataId, 0); // his own
        ActiveSkillManager::Instance()->SetGlobalCoolTime(0);
        hero->OnClickSkill(row);
    } };
