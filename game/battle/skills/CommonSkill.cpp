#include "battle/skills/CommonSkill.h"
#include "battle/CameraUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/skills/ActiveSkillManager.h"
#include "battle/skills/SkillGeneratorUtils.h"
#include "engine/Figure.h"
#include "engine/Task.h"
#include "framework/ObjectPoolManager.h"
#include "framework/RandomUtils.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include "tactics/SkillUtils.h"
#include "tactics/SteleUtils.h"
#include <algorithm>
#include <cmath>

COMPONENT(CommonSkill)

static void Shake(Vec2 secondsAndPower)
{
    if (secondsAndPower.x > 0)
        CameraUtils::StartShake(secondsAndPower.x, secondsAndPower.y);
}

void CommonSkill::OnCreated()
{
    for (Component* component : Object().Components())
        if (auto* part = dynamic_cast<SkillPart*>(component))
            parts.push_back(part);
    figures = Object().GetAllInChildren<Figure>(GameObject::Hidden::Include);
    ownScale = Object().LocalScale();
}

// --- what its row is worth --------------------------------------------------------------------------------------------

double CommonSkill::LevelValue(int parameter) const { return SkillUtils.GetLevelParam(Row(), static_cast<std::size_t>(parameter) - 1); }
double CommonSkill::AwakeValue(int parameter) const
{
    return static_cast<std::size_t>(parameter) <= Row().awakeParams.size() ? SkillUtils.GetAwakeParam(Row(), static_cast<std::size_t>(parameter) - 1) : 0;
}

// Myths grow by their level alone.
double CommonSkill::DamageRate() const
{
    double rate = LevelValue(IsLater() ? laterDamageFrom : damageFrom);
    if (!isMyth)
        rate *= AwakeValue(1) * (1 + SteleUtils.GetSkillDmgRate(Row().dataId));
    return IsExtraStrike() ? rate * SteleUtils.GetSkillExtraHitDmgRate(Row().dataId) : rate;
}

// --- its time ---------------------------------------------------------------------------------------------------------

void CommonSkill::Begin(const SkillCast& next)
{
    cast = next;
    if (Row().dmgMeter) // what only strengthens the hero goes on with him
        HitUtils::EndWithFight(*this);
    isRunning = true;
    isShown = false;
    elapsed = 0;
    struck = 0;
    delay = shownAt = 0;
    isMyth = Row().rarityType == static_cast<int>(RarityType::Myth);
    if (isMyth)
        ActiveSkillManager::Instance()->CountMyth(1);

    const Name dataId = Row().dataId;
    pace = cycleFrom ? static_cast<float>(LevelValue(cycleFrom) / (1 + SteleUtils.GetGujeonyeonroeAtkSpeedRate())) : cycle;
    lasts = lifeFrom ? static_cast<float>(Value(lifeFrom) * (1 + SteleUtils.GetBuffDurationRate(dataId))) : life;
    ordinary = strikesFrom ? Count(strikesFrom) : strikes;
    if (isFull)
        ordinary = static_cast<int>((lasts - first) / pace) + 1;
    planned = ordinary + (extraCycle > 0 ? SteleUtils.GetSkillExtraCount(dataId) : 0);
    if (strikesFrom)
        lasts += TimeOf(ordinary - 1);
    constexpr float isLong = 3;
    staysLong = lasts >= isLong;
    lasts += TimeOf(planned - 1) - TimeOf(ordinary - 1);

    const float size = static_cast<float>((1 + (growsFrom ? AwakeValue(growsFrom) : 0)) * (1 + SteleUtils.GetSkillScaleRate(dataId)));
    Object().SetLocalRotation({});
    Object().SetLocalScale(ownScale * size);
    const PlayerController* hero = cast.hero.Get();
    const EnemyControllerBase* target = cast.target.Get();
    const Component* anchor = on == SkillPlace::Target && target ? static_cast<const Component*>(target) : hero;
    const Vec3 place = cast.place ? *cast.place : on == SkillPlace::Field || !anchor ? Vec3() : anchor->Object().Position();
    StandAt(place);
    ShowFigures(false);
    for (SkillPart* part : parts)
        part->OnBegin(*this);
    if (cast.index == 0) {
        Play(castSound);
        Shake(shake);
    }
}

void CommonSkill::StandAt(Vec3 place)
{
    Object().SetPosition(place);
    const PlayerController* hero = cast.hero.Get();
    if (middle.x == 0 || !hero)
        return;
    const Vec3 scale = Object().LocalScale();
    Object().SetLocalScale({ std::copysign(scale.x, hero->Object().LocalScale().x), scale.y, scale.z });
}

float CommonSkill::TimeOf(int strike) const
{
    const auto at = [this](int place) { return first + static_cast<float>(place) * pace; };
    return strike < ordinary ? at(strike) : at(ordinary - 1) + extraWait + static_cast<float>(strike - ordinary) * extraCycle;
}

void CommonSkill::Follow()
{
    const PlayerController* hero = cast.hero.Get();
    const EnemyControllerBase* target = cast.target.Get();
    if (follows == SkillFollow::Always && hero)
        StandAt(hero->Object().Position());
    else if (follows == SkillFollow::Target && target && !target->GetIsDeath())
        Object().SetPosition(target->Object().Position());
}

bool CommonSkill::IsResting() const
{
    const PlayerController* hero = cast.hero.Get();
    return follows == SkillFollow::Always && hero && hero->GetIsDeath();
}

void CommonSkill::OnFrame()
{
    if (!isRunning)
        return;
    Follow();
    if (!isShown) {
        if ((delay -= static_cast<float>(GameTime::Delta())) > 0)
            return;
        elapsed = -delay;
        isShown = true;
        ShowFigures(!State<SettingUtils>().simpleEffectOn);
    } else
        elapsed += static_cast<float>(GameTime::Delta());
    TakeBack();
    if (!IsResting()) {
        while (isRunning && struck < planned && elapsed >= TimeOf(struck))
            Strike();
        if (stays && isRunning && struck > 0)
            HitInside(DamageRate());
    }
    if (isRunning && elapsed >= lasts)
        End();
}

void CommonSkill::End()
{
    for (SkillPart* part : parts)
        part->OnTimeUp(*this);
    Object().SetActive(false);
}

void CommonSkill::OnDisabled()
{
    isRunning = false;
    if (std::exchange(isMyth, false))
        if (ActiveSkillManager* skills = ActiveSkillManager::ExistingInstance())
            skills->CountMyth(-1);
}

// --- what one sees and hears ------------------------------------------------------------------------------------------

void CommonSkill::ShowFigures(bool isVisible)
{
    for (const Figure* figure : figures)
        figure->Object().SetActive(isVisible); // each showing begins anew
}

// What stays long grows paler once it has been seen, so that the fighters stand out again. What a stele's blows begin anew doesn't stay, and
// has no time to end by itself.
void CommonSkill::TakeBack()
{
    constexpr float seen = 1, fading = 0.6f, pale = 0.5f, parting = 0.2f;
    const float share = IsResting() ? 0 : !staysLong ? 1 : Lerp(1.0f, pale, std::clamp((elapsed - seen) / fading, 0.0f, 1.0f));
    const float left = struck > ordinary ? std::clamp((lasts - elapsed) / parting, 0.0f, 1.0f) : 1;
    for (Figure* figure : figures)
        figure->SetAlpha(share * left);
}

// What a stele adds begins the effect anew, where that has time to be seen; some are then drawn in another way.
void CommonSkill::ShowBlow()
{
    static const Name aftershock = "aftershock", aftershockGround = "aftershock_ground";
    constexpr float leastPause = 0.4f;
    if (State<SettingUtils>().simpleEffectOn)
        return;
    const bool isAgain = struck > ordinary && elapsed - shownAt > leastPause;
    if (isAgain) {
        shownAt = elapsed;
        EffectUtils::Show(SteleUtils.GetStelePrefabPath(Row().dataId), strikePlace);
    }
    for (Figure* figure : figures)
        if (strikeClip && figure->HasClip(strikeClip))
            figure->Play(strikeClip);
        else if (isAgain && figure->HasClip(aftershock))
            figure->Play(figure->Playing().Text().ends_with("ground") ? aftershockGround : aftershock);
        else if (isAgain) {
            figure->Object().SetActive(false);
            figure->Object().SetActive(true);
        }
}

void CommonSkill::Play(SkillSound sound) const
{
    const MetaSkillInfo& row = Row();
    if (sound == SkillSound::Cast)
        SoundManager::PlayBattle(row.soundPath, row.soundVolume);
    else if (sound == SkillSound::Hit)
        SoundManager::PlayBattle(row.hitSoundPath, row.hitSoundVolume);
    else if (sound == SkillSound::Optional)
        SoundManager::PlayBattle(row.optionalSoundPath, row.optionalSoundVolume);
}

// --- its blows --------------------------------------------------------------------------------------------------------

bool CommonSkill::IsTouching() const
{
    const EnemiesInside inside(Shape().Area(Object(), Object().ToWorld(middle)));
    return inside.count > 0;
}

void CommonSkill::Strike()
{
    struck++;
    EnemyControllerBase* target = cast.target.Get();
    const bool isTooLate = follows == SkillFollow::Target && (!target || target->GetIsDeath());
    if (const PlayerController* hero = cast.hero.Get(); hero && follows == SkillFollow::AtStrikes)
        StandAt(hero->Object().Position());
    if (struck == ordinary + 1)
        Object().SetLocalScale(Object().LocalScale() * static_cast<float>(SteleUtils.GetSkillExtraHitScaleRate(Row().dataId)));
    strikePlace = Object().ToWorld(middle);
    if (aims > 0) {
        const EnemiesInside near(HitArea(strikePlace, aims));
        const EnemyControllerBase* chosen = near.count ? near.enemies[RandomUtils::Index(static_cast<int>(near.count))] : nullptr;
        const float angle = RandomUtils::Range(0, 6.2832f);
        strikePlace = chosen ? (chosen->Object().Position() + chosen->center).XY()
                             : strikePlace + Vec2{ std::cos(angle), std::sin(angle) } * RandomUtils::Range(0, std::min(aims, 4.0f));
        EffectUtils::Show(Row().hitEffectPath, strikePlace, { .isOnTop = chosen && chosen->isBoss });
    }
    ShowBlow();
    if (!IsLater()) {
        if (!isHeardOnHits || IsTouching())
            Play(strikeSound);
        if (!isTooLate)
            Shake(strikeShake);
    }
    for (SkillPart* part : parts)
        part->OnStrike(*this);

    const double rate = marks ? 0 : DamageRate();
    if (follows == SkillFollow::Target) {
        if (!isTooLate)
            Hit(*target, rate);
        return;
    }
    met.clear();
    HitInside(rate);
}

void CommonSkill::HitInside(double rate)
{
    const auto isMet = [this](const EnemyControllerBase* enemy) { return std::ranges::any_of(met, [enemy](const auto& one) { return one.Get() == enemy; }); };
    for (EnemyControllerBase* enemy : EnemiesInside(Shape().Area(Object(), strikePlace)))
        if (isRunning && !enemy->GetIsDeath() && Shape().Covers(Object(), *enemy) && !isMet(enemy)) {
            if (stays)
                met.push_back(enemy);
            Hit(*enemy, rate);
        }
}

void CommonSkill::Hit(EnemyControllerBase& enemy, double rate)
{
    if (marks)
        return SkillGeneratorUtils::Make(Row().hitEffectPath, { .row = cast.row, .hero = cast.hero, .target = enemy });
    for (SkillPart* part : parts)
        part->BeforeHit(*this, enemy);
    HitUtils::Strike(enemy, { Row(), enemy.isBoss && bossDamageFrom ? rate + LevelValue(bossDamageFrom) : rate });
    if (hasHitEffect && aims <= 0)
        EffectUtils::ShowHit(Row().hitEffectPath, enemy);
    for (SkillPart* part : parts)
        part->AfterHit(*this, enemy);
}
