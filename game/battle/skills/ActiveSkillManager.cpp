#include "battle/skills/ActiveSkillManager.h"
#include "battle/DpsUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/StageManager.h"
#include "battle/skills/CommonSkill.h"
#include "battle/skills/SkillGeneratorUtils.h"
#include "engine/Task.h"
#include "tactics/SkillUtils.h"
#include <algorithm>

COMPONENT(ActiveSkillManager)

static const FightStarts::Fill newStage{ FightStart::ActiveSkills,
    +[] {
        ActiveSkillManager::Instance()->ResetSkillCoolTime();
        ActiveSkillManager::Instance()->SetGlobalCoolTime(ActiveSkillManager::SkillGlobalCoolTimeStageStart);
    } };

void ActiveSkillManager::CreateSkill(Name skillId, PlayerController& hero, EnemyControllerBase& target)
{
    const MetaSkillInfo* row = SkillUtils.FindMetaInfo(skillId);
    if (!row || !IsExpirationSkillCoolTime(skillId) || !SkillGeneratorUtils::Generate({ .row = row, .hero = hero, .target = target }))
        return;
    AddSkillCoolTime(skillId, SkillUtils.GetFinalCoolTime(row));
    if (row->dmgMeter)
        DpsUtils::AddCount(AttackMethod::ActiveSkill, skillId, 1);
}

float ActiveSkillManager::GetRemainCoolTime(Name skillId) const
{
    const auto found = std::ranges::find(skillCoolTimes, skillId, &Waiting::skillId);
    return found == skillCoolTimes.end() ? 0 : found->seconds;
}

ActiveSkillManager::Waiting& ActiveSkillManager::Of(Name skillId)
{
    const auto found = std::ranges::find(skillCoolTimes, skillId, &Waiting::skillId);
    return found == skillCoolTimes.end() ? skillCoolTimes.emplace_back(skillId) : *found;
}

void ActiveSkillManager::AddSkillCoolTime(Name skillId, float coolTime) { SetSkillCoolTime(skillId, GetRemainCoolTime(skillId) + coolTime); }
void ActiveSkillManager::SetSkillCoolTime(Name skillId, float coolTime)
{
    Of(skillId).seconds = coolTime;
    SetGlobalCoolTime(SkillGlobalCoolTime);
}
void ActiveSkillManager::UpdateSkillCoolTime(Name skillId, float addTime)
{
    const auto found = std::ranges::find(skillCoolTimes, skillId, &Waiting::skillId);
    if (found != skillCoolTimes.end())
        found->seconds = std::max(found->seconds + addTime, 0.0f);
}
void ActiveSkillManager::ResetSkillCoolTime()
{
    for (Waiting& skill : skillCoolTimes)
        skill.seconds = std::min(skill.seconds, 0.0f);
}

// A wait that ends within a frame runs below 0, and the next one is shorter by that.
void ActiveSkillManager::OnFrame()
{
    const auto passed = static_cast<float>(GameTime::Delta());
    for (Waiting& skill : skillCoolTimes)
        if (skill.seconds > 0)
            skill.seconds -= passed;
    if (skillAllCoolTime > 0)
        skillAllCoolTime -= passed;
}
