#include "companions/GuardianSkills.h"
#include "battle/CameraUtils.h"
#include "battle/DpsUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "engine/DeveloperCommand.h"
#include "engine/Task.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include "player/PlayerUtils.h"
#include <algorithm>

COMPONENT(GuardianSkillBase)
COMPONENT(GuardianBlows)
COMPONENT(GuardianPull)
COMPONENT(GuardianSkillManager)

static const FightStarts::Fill fight{ FightStart::GuardianSkills, +[] { GuardianSkillManager::Instance()->BeginFight(); } };
static const NeededTemplates templates{ [] {
    std::vector<NeededTemplate> needed;
    for (const MetaGuardianInfo* row : MetaInfoManager::metaGuardianInfos1)
        needed.push_back(NeededTemplate::With<GuardianSkillBase>(row->prefabPath));
    return needed;
} };

static PlayerController* Hero() { return State<PlayerValues>().playerController.Get(); }

// --- when he comes ----------------------------------------------------------------------------------------------------

float GuardianSkillManager::GetCoolTime() const
{
    return curMetaGuardianInfo ? static_cast<float>(PlayerStatUtils::CoolTimeRate.ComputeValue()) * curMetaGuardianInfo->coolTime : 0;
}

void GuardianSkillManager::BeginFight()
{
    curMetaGuardianInfo = GuardianUtils::GetEquipMetaInfo(PlayerUtils::GetCurrentPresetId());
    skillCoolTime = stageStartSkillCoolTime;
}

void GuardianSkillManager::OnFrame()
{
    if (!PlayerUtils::IsServerInfo())
        return;
    const MetaGuardianInfo* worn = GuardianUtils::GetEquipMetaInfo(PlayerUtils::GetCurrentPresetId());
    if (std::exchange(curMetaGuardianInfo, worn) != worn)
        skillCoolTime = GetCoolTime();
    if (!worn || !Hero() || Hero()->GetIsDeath() || StageManager::Instance()->IsOver() || (skillCoolTime -= static_cast<float>(GameTime::Delta())) > 0)
        return;
    GeneratorSkill(*worn);
    skillCoolTime = GetCoolTime();
}

void GuardianSkillManager::GeneratorSkill(const MetaGuardianInfo& row) const
{
    if (auto* skill = ObjectPoolManager::Instance()->CreateObject<GuardianSkillBase>(row.prefabPath, row.prefabPath, nullptr))
        skill->SetInfo(row);
}

static const DeveloperCommand send{ "guardian", "N: guardian N comes at once, whoever is worn",
    [](const Arguments& arguments) {
        if (const MetaGuardianInfo* row = GuardianUtils::FindMetaInfo(static_cast<int>(arguments.Number(0))))
            GuardianSkillManager::Instance()->GeneratorSkill(*row);
    } };

// --- what he does -----------------------------------------------------------------------------------------------------

void GuardianSkillBase::SetInfo(const MetaGuardianInfo& row)
{
    HitUtils::EndWithFight(*this);
    metaGuardianInfo = &row;
    elapsed = 0;
    if (const PlayerController* hero = Hero())
        Object().SetPosition(hero->Object().Position());
    for (GameObject* shown : { ground.Get(), over.Get() })
        shown->SetActive(!State<SettingUtils>().simpleEffectOn);
    SoundManager::PlayBattle(row.soundPath, row.soundVolume);
    DpsUtils::AddCount(AttackMethod::GuardianSkill, row.dataId, 1);
}

void GuardianSkillBase::OnFrame()
{
    if ((elapsed += static_cast<float>(GameTime::Delta())) >= lifeTime)
        Object().SetActive(false);
}

void GuardianBlows::OnFrame()
{
    const GuardianSkillBase& skill = *Get<GuardianSkillBase>();
    while (IsActive() && !StageManager::Instance()->IsOver() && struck < strikes && skill.Elapsed() >= first + static_cast<float>(struck) * cycle) {
        struck++;
        Strike(skill);
    }
}

void GuardianBlows::Strike(const GuardianSkillBase& skill)
{
    if (struck == 1 && shake.x > 0)
        CameraUtils::StartShake(shake.x, shake.y);
    if (!damageFrom)
        return;
    const MetaGuardianInfo& row = skill.Row();
    double rate = skill.Param(damageFrom);
    if (fewFrom && static_cast<int>(State<EnemyField>().enemies.size()) <= static_cast<int>(skill.Param(fewFrom)))
        rate += skill.Param(moreFrom);
    const Vec2 place = Object().Position().XY();
    SoundManager::PlayBattle(row.hitSoundPath, row.hitSoundVolume);
    HitUtils::Strike(radius > 0 ? HitArea(place, radius) : HitArea::Everywhere(), { row, rate },
        [&](EnemyControllerBase& enemy, CriticalType) { EffectUtils::ShowHit(row.hitEffectPath, enemy); });
    if (struck == 1)
        Weaken(skill);
}

void GuardianBlows::Weaken(const GuardianSkillBase& skill) const
{
    const auto value = [&](int parameter) { return parameter ? skill.Param(parameter) : 0; };
    const Vec3 place = Object().Position();
    for (EnemyControllerBase* enemy : EnemiesInside(HitArea::Everywhere())) {
        if (timeFrom)
            enemy->ApplyDebuff(debuff, 1,
                { .duration = static_cast<float>(value(timeFrom)),
                    .dmgRate = value(hurtsFrom),
                    .reduceMoveSpeedRate = static_cast<float>(value(slowsFrom)),
                    .reduceAtkSpeedRate = static_cast<float>(value(calmsFrom)),
                    .attackMethod = AttackMethod::GuardianSkill,
                    .skillDataId = skill.Row().dataId });
        if (throwFrom) {
            constexpr float least = 0.5f, reach = 10;
            const float nearness = std::clamp(1 - (enemy->Object().Position() - place).XY().Length() / reach, 0.0f, 1.0f);
            enemy->KnockbackWithAttackPosition(place, least + (static_cast<float>(value(throwFrom)) - least) * nearness);
        }
    }
}

void GuardianPull::OnFrame()
{
    const GuardianSkillBase& skill = *Get<GuardianSkillBase>();
    if (skill.Elapsed() > seconds)
        return;
    constexpr float nearEnough = 0.5f; // squared
    const float step = static_cast<float>(skill.Param(distanceFrom) / seconds * GameTime::Delta());
    const Vec3 place = Object().Position();
    for (EnemyControllerBase* enemy : EnemiesInside(HitArea::Everywhere()))
        if ((enemy->Object().Position() - place).XY().SqrLength() > nearEnough)
            enemy->PullTowards(place, step);
}
