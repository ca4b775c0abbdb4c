#include "battle/skills/SkillParts.h"
#include "battle/Battlefield.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/skills/SkillGeneratorUtils.h"
#include "engine/Context.h"
#include "engine/Figure.h"
#include "framework/RandomUtils.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"

COMPONENT(SkillPart)
COMPONENT(SkillVolley)
COMPONENT(SkillFollowUp)
COMPONENT(SkillThrow)
COMPONENT(SkillDebuff)
COMPONENT(SkillSteleDebuff)
COMPONENT(SkillRaise)
COMPONENT(SkillVersions)
COMPONENT(SkillBolt)
COMPONENT(SkillDoubleStrikes)

// --- how many, where and when -----------------------------------------------------------------------------------------

int SkillVolley::CountOf(const MetaSkillInfo& row) const
{
    const auto parameter = static_cast<std::size_t>(countFrom) - 1;
    int all = count + SteleUtils.GetSkillExtraCount(row.dataId);
    if (countFrom)
        all += static_cast<int>(SkillUtils.GetLevelParam(row, parameter));
    if (countFrom && parameter < row.awakeParams.size())
        all += static_cast<int>(SkillUtils.GetAwakeParam(row, parameter));
    return all;
}

static Vec2 OnRing(float least, float most)
{
    const float distance = RandomUtils::Range(least, most);
    return Battlefield::Direction(RandomUtils::Range(0, Battlefield::fullTurn)) * distance;
}

void SkillVolley::OnBegin(CommonSkill& skill)
{
    const SkillCast& cast = skill.Cast();
    const float step = delayStepFrom ? static_cast<float>(skill.LevelValue(delayStepFrom)) : delayStep;
    skill.delay = delay + step * static_cast<float>(cast.index);

    Vec2 place = Object().Position().XY();
    if (at == VolleyPlace::Enemies) {
        HitUtils::NearEnemy buffer[30];
        const auto near = HitUtils::FindNear(place, skill.Row().range, buffer);
        if (static_cast<std::size_t>(cast.index) < near.size())
            place = near[static_cast<std::size_t>(cast.chance + cast.index) % near.size()].enemy->Object().Position().XY();
        else
            place = Battlefield::Inside(place + OnRing(0.01f, skill.Row().range));
    } else if (at == VolleyPlace::Around && !(isFirstInTheMiddle && cast.index == 0)) {
        place += area.x > 0 ? RandomUtils::GetRandomVector2(area) : OnRing(least, most);
        if (staysInField)
            place = Battlefield::Inside(place);
    }
    Object().SetPosition({ place.x, place.y, Object().Position().z });
}

void SkillFollowUp::Make(CommonSkill& skill) const
{
    SkillCast cast = skill.Cast();
    if (isAtEnd)
        cast.place = Object().Position();
    SkillGeneratorUtils::Make(skill.Row().prefabPath2, cast);
}
void SkillFollowUp::OnBegin(CommonSkill& skill)
{
    if (!isAtEnd)
        Make(skill);
}
void SkillFollowUp::OnTimeUp(CommonSkill& skill)
{
    if (isAtEnd)
        Make(skill);
}

// --- what a blow does besides hurting ---------------------------------------------------------------------------------

void SkillThrow::AfterHit(CommonSkill& skill, EnemyControllerBase& enemy)
{
    if (isFirstOnly && skill.StrikeCount() > 1)
        return;
    const float force = skill.Row().knockBackForce;
    if (way == ThrowWay::Away)
        enemy.KnockbackWithAttackPosition(Object().Position(), force);
    else if (way == ThrowWay::Inwards)
        enemy.KnockbackWithDirection(Object().Position() - enemy.Object().Position(), force);
    else
        enemy.KnockbackWithDirection(Object().World().Vector({ 1, 0 }), force);
}

void SkillDebuff::Apply(const CommonSkill& skill, EnemyControllerBase& enemy) const
{
    if (isOnce && enemy.HasDebuff(debuff))
        return;
    const double rate = skill.LevelValue(rateFrom) * (growsByAwakening ? skill.AwakeValue(1) : 1);
    enemy.ApplyDebuff(debuff, 1,
        { .duration = (timeFrom ? static_cast<float>(skill.LevelValue(timeFrom)) : 0) + moreTime,
            .dmgRate = rate,
            .reduceMoveSpeedRate = static_cast<float>(rate),
            .reduceAtkSpeedRate = static_cast<float>(rate),
            .skillDataId = skill.Row().dataId });
}
void SkillDebuff::BeforeHit(CommonSkill& skill, EnemyControllerBase& enemy)
{
    if (isBefore)
        Apply(skill, enemy);
}
void SkillDebuff::AfterHit(CommonSkill& skill, EnemyControllerBase& enemy)
{
    if (!isBefore)
        Apply(skill, enemy);
}

void SkillSteleDebuff::BeforeHit(CommonSkill& skill, EnemyControllerBase& enemy)
{
    constexpr float untilTheNextBlow = 0.8f;
    if (debuff == DebuffId::dmgRateStelePungsingyeolgye) {
        if (const double rate = SteleUtils.GetPungsingyeolgyeTakenDmgRate(); rate > 0)
            enemy.ApplyDebuff(debuff, 1, { .duration = untilTheNextBlow, .dmgRate = rate });
    } else if (const double rate = SteleUtils.GetDaejimyeoljinAftershockAtkSpeedReduceRate(); rate > 0 && skill.IsExtraStrike())
        enemy.ApplyDebuff(debuff, 1, { .duration = SteleUtils.GetDaejimyeoljinAftershockSlowDuration(), .reduceAtkSpeedRate = static_cast<float>(rate) });
}

// --- what it does for the hero ----------------------------------------------------------------------------------------

namespace {
// By the number of the skill: which value, and what of it.
enum class Worth { Times, Plus, Plain }; // a level's parameter with the awakening's, or alone
constexpr struct {
    int skill;
    double PlayerStats::* stat;
    int parameter;
    Worth worth;
} raises[] = {
    { 3, &PlayerStats::dmgRatePhysical_byGangsin, 1, Worth::Times },
    { 7, &PlayerStats::dmgReduce_byHosin, 1, Worth::Plus },
    { 7, &PlayerStats::healRate_byHosin, 2, Worth::Plus },
    { 9, &PlayerStats::dmgRateMagical_byChukgi, 1, Worth::Times },
    { 18, &PlayerStats::dmgReduce_byPungsingyeolgye, 3, Worth::Plain },
    { 23, &PlayerStats::dmgRateFire_byHwayeomjingi, 1, Worth::Times },
    { 25, &PlayerStats::dmgRateWater_bySubingjingi, 1, Worth::Times },
    { 27, &PlayerStats::dmgRateWind_byTaecheongjingi, 1, Worth::Times },
    { 29, &PlayerStats::dmgRateThunder_byNoejeonsingi, 1, Worth::Times },
    { 31, &PlayerStats::dmgRateEarth_byGonwonjingi, 1, Worth::Times },
};
}

void SkillRaise::OnBegin(CommonSkill& skill)
{
    OnDisabled(); // what an earlier cast has given
    Given* next = given;
    for (const auto& [number, stat, parameter, worth] : raises)
        if (number == skill.Row().id) {
            const double level = skill.LevelValue(parameter);
            *next = { stat, worth == Worth::Times ? level * skill.AwakeValue(parameter) : worth == Worth::Plus ? skill.Value(parameter) : level };
            State<PlayerStats>().*stat += next->value;
            next++;
        }
}
void SkillRaise::OnDisabled()
{
    for (Given& one : given)
        if (one.stat) {
            State<PlayerStats>().*one.stat -= one.value;
            one = {};
        }
}

void SkillDoubleStrikes::OnBegin(CommonSkill& skill)
{
    if (PlayerController* hero = skill.Cast().hero.Get()) {
        hero->taepungjingyeolAtkRemainCount = static_cast<int>(skill.LevelValue(countFrom));
        hero->taepungjingyeolDmgRate = skill.LevelValue(rateFrom);
    }
}

// --- what one sees ----------------------------------------------------------------------------------------------------

void SkillVersions::OnStrike(CommonSkill& skill)
{
    const int version = order == VersionOrder::Next ? (skill.StrikeCount() - 1) % count : RandomUtils::Index(count);
    const auto& figures = skill.Figures();
    if (figures.empty() || !figures.front()->IsActive()) // the player wants simple effects
        return;
    if (clips.empty())
        for (const Figure* figure : figures) {
            std::vector<Name>& own = clips.emplace_back(std::vector{ figure->Playing() });
            for (int number = 2; number <= count; number++)
                own.push_back(own.front().Text() + "_" + std::to_string(number));
        }
    for (std::size_t i = 0; i < figures.size(); i++)
        figures[i]->Play(clips[i][static_cast<std::size_t>(version)]);
}

void SkillBolt::OnStrike(CommonSkill& skill)
{
    const Vec2 from = Object().Position().XY() + Vec2{ RandomUtils::Range(-spread, spread), height }, way = skill.StrikePlace() - from;
    if (BattleEffect* bolt = EffectUtils::Show(skill.Row().prefabPath2, from, { .isOnTop = true })) {
        bolt->Object().SetLocalRotation({ 0, 0, Battlefield::Angle(way) });
        bolt->Object().SetLocalScale({ way.Length() / length, 1, 1 });
    }
}
