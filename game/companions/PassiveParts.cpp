#include "companions/PassiveParts.h"
#include "battle/Battlefield.h"
#include "battle/CameraUtils.h"
#include "battle/DpsUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "companions/CompanionShot.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Task.h"
#include "framework/EventUtils.h"
#include "framework/RandomUtils.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include "tactics/SteleUtils.h"
#include <algorithm>
#include <cmath>

COMPONENT(PassivePart)
COMPONENT(PassiveRaise)
COMPONENT(PassiveGuard)
COMPONENT(PassiveJoin)
COMPONENT(PassiveBlow)
COMPONENT(PassiveShots)
COMPONENT(PassiveHeal)
COMPONENT(PassiveTrail)

static PlayerController* Hero() { return State<PlayerValues>().playerController.Get(); }
static Name PathOf(const MetaPassiveSkillInfo& row, int number) { return number == 2 ? row.prefabPath2 : number == 3 ? row.prefabPath3 : row.prefabPath4; }
static void Play(const MetaPassiveSkillInfo& row, int number)
{
    number == 1 ? SoundManager::PlayBattle(row.soundPath_1, row.soundVolume_1) : SoundManager::PlayBattle(row.soundPath_3, row.soundVolume_3);
}

// --- what works by being worn -----------------------------------------------------------------------------------------

static constexpr struct {
    int passive;
    double PlayerStats::* stat;
} raises[] = {
    { 1, &PlayerStats::dmgRatePhysical_byGangCheBu },
    { 2, &PlayerStats::dmgRateMagical_byGiMunBu },
    { 3, &PlayerStats::dmgRateFire_byHwaYeomBu },
    { 4, &PlayerStats::dmgRateWater_byHanBingBu },
    { 5, &PlayerStats::dmgRateWind_byTaeCheongBu },
    { 6, &PlayerStats::dmgRateThunder_byNoeJeonBu },
    { 7, &PlayerStats::dmgRateEarth_byToDunBu },
    { 8, &PlayerStats::dmgRatePhysical_byYeokGeunBu },
    { 9, &PlayerStats::dmgRateMagical_byJusalbu },
    { 12, &PlayerStats::dmgRateWind_bySeonpungbu },
    { 13, &PlayerStats::dmgRateThunder_byNoesinbu },
    { 22, &PlayerStats::dmgRatePhysical_byCheongangPacheonbu },
    { 23, &PlayerStats::dmgRateMagical_byBaekgwiMyeolsalbu },
    { 24, &PlayerStats::dmgRateFire_byHwaryongEophwabu },
    { 25, &PlayerStats::dmgRateWater_byGeukhanBingryeongbu },
    { 26, &PlayerStats::dmgRateWind_byCheonpungYeolgongbu },
    { 27, &PlayerStats::dmgRateThunder_byRoesinCheonbeolbu },
    { 28, &PlayerStats::dmgRateEarth_byBungsanPwaebu },
};

void PassiveRaise::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::StageTransition, { this, &PassiveRaise::BeginStage });
    isInStage = false;
    time = shown = 0;
}

void PassiveRaise::OnDisabled()
{
    Write(0);
    Show(0);
}

void PassiveRaise::OnRefresh(PassiveSkillBase& passive)
{
    const Name dataId = passive.Row().dataId;
    full = passive.LevelValue(valueFrom);
    if (valueFrom == 1)
        full *= passive.AwakeValue(1) * (1 + SteleUtils.GetElementBuffAmplifyRate(dataId));
    const auto steps = [&](int parameter) { return std::trunc(passive.LevelValue(parameter)); };
    const double awakened = std::trunc(passive.AwakeValue(2));
    switch (course) {
    case PassiveCourse::Always: break;
    case PassiveCourse::First: length = passive.LevelValue(2) + SteleUtils.GetYeokGeunBuDurationAddSeconds(); break;
    case PassiveCourse::Later: length = std::max(passive.LevelValue(2) - SteleUtils.GetJuSalBuDelayReduceSeconds(), 1.0); break;
    case PassiveCourse::Rising:
        speed = passive.LevelValue(2);
        length = steps(3) + awakened;
        start = std::clamp<double>(SteleUtils.GetSeonpungbuStartStackCount(), 0, std::max(length, 0.0));
        break;
    case PassiveCourse::Fading:
        length = std::max(steps(2) - awakened, 0.0);
        start = SteleUtils.GetNoesinbuMaxEffectHoldSeconds();
        break;
    }
}

void PassiveRaise::BeginStage()
{
    Show(0);
    isInStage = true;
    time = 0;
    if (course == PassiveCourse::Fading) {
        Passive().Replay();
        Play(Passive().Row(), 1);
    }
}

double PassiveRaise::Share() const
{
    constexpr double faded = 0.05;
    switch (course) {
    case PassiveCourse::First: return isInStage && time < length;
    case PassiveCourse::Later: return time >= length;
    case PassiveCourse::Rising: return std::min(start + std::floor(time), length);
    case PassiveCourse::Fading: return 1 - faded * std::clamp(std::floor(time - start), 0.0, length);
    default: return 1;
    }
}

void PassiveRaise::OnFrame()
{
    time += GameTime::Delta();
    const double share = Share();
    Write(share);
    Show(share);
    if (effect)
        effect->Object().GetInChildren<Figure>(GameObject::Hidden::Include)->Object().SetActive(!State<SettingUtils>().simpleEffectOn);
}

void PassiveRaise::Write(double share)
{
    const PassiveSkillBase& passive = Passive();
    if (!passive.MetaInfo)
        return;
    PlayerStats& stats = State<PlayerStats>();
    if (const auto* raise = std::ranges::find(raises, passive.Row().id, [](const auto& one) { return one.passive; }); raise != std::end(raises))
        stats.*raise->stat = full * share;
    if (course == PassiveCourse::Rising)
        stats.atkSpeedRate_bySeonpungbu = static_cast<float>(speed * share);
}

void PassiveRaise::Show(double share)
{
    static const Name large = "large", small = "play";
    const PassiveSkillBase& passive = Passive();
    if (course == PassiveCourse::Rising)
        for (Figure* figure : passive.Figures()) // one that was hidden meanwhile begins small again
            if (const Name clip = share >= length ? large : small; figure->Playing() != clip)
                figure->Play(clip);
    if (share == std::exchange(shown, share) || (course != PassiveCourse::First && course != PassiveCourse::Later))
        return;
    if (effect)
        effect->Object().SetActive(false);
    effect = nullptr;
    if (share <= 0 || !Hero())
        return;
    effect = EffectUtils::ShowOn(*Hero(), passive.Row().prefabPath2);
    Play(passive.Row(), 1);
}

void PassiveGuard::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::StageTransition, Handler<>([this] { Passive().Replay(); }));
}

void PassiveGuard::OnRefresh(PassiveSkillBase& passive)
{
    const int preset = PlayerUtils::GetCurrentPresetId();
    int pieces = 0;
    TacticsKinds::ForEach([&](TacticsType, auto kind) {
        for (int place = 0; place < kind()->Kind().places; place++)
            if (const MetaTacticsInfo* row = kind()->GetEquipMetaInfo(place, preset))
                pieces += std::ranges::find(row->elementTypes, ElementType::Earth) != row->elementTypes.end();
    });
    State<PlayerStats>().dmgReduceRate_byGeonambu = passive.LevelValue(1) * passive.AwakeValue(1) + passive.LevelValue(2) * pieces;
}
void PassiveGuard::OnDisabled() { State<PlayerStats>().dmgReduceRate_byGeonambu = 0; }

static constexpr struct {
    int passive;
    Ref<NormalAttackPassive> PlayerController::* place;
} joining[] = {
    { 17, &PlayerController::AppliedPassiveSkillPokryeolbu },
    { 18, &PlayerController::AppliedPassiveSkillSupokbu },
    { 20, &PlayerController::AppliedPassiveSkillByeorakbu },
    { 21, &PlayerController::AppliedPassiveSkillNakseokbu },
};
void PassiveJoin::Join(NormalAttackPassive* joined)
{
    const MetaPassiveSkillInfo* row = Passive().MetaInfo;
    for (const auto& [number, place] : joining)
        if (PlayerController* hero = Hero(); hero && row && row->id == number)
            hero->*place = joined;
}
void PassiveJoin::OnDisabled() { Join(nullptr); }

void PassiveJoin::OnRefresh(PassiveSkillBase& passive)
{
    constexpr float untilItIsSeen = 0.2f;
    passive.Chance = passive.LevelValue(2);
    passive.DmgRate_NorAtt = passive.LevelValue(1) * passive.AwakeValue(1);
    if (burnFrom) {
        passive.NorAttDotDmgRate = passive.LevelValue(burnFrom) * passive.AwakeValue(2);
        passive.NorAttDotDuration = static_cast<float>(passive.LevelValue(burnTimeFrom)) + untilItIsSeen;
    }
    Join(&passive);
}

// --- what answers something -------------------------------------------------------------------------------------------

void PassiveAnswer::OnEnabled()
{
    counted = 0;
    if (to == PassiveMoment::Attack || to == PassiveMoment::AnyAttack)
        EventUtils::Listen(Shown(), EventName::PlayerNormalAttack, Handler<Vec3>(this, &PassiveAnswer::OnAttack));
    if (to == PassiveMoment::AfterDash || to == PassiveMoment::AnyAttack)
        EventUtils::Listen(Shown(), EventName::PlayerNormalDashAttack, Handler<Vec3>(this, &PassiveAnswer::OnAttack));
    if (to == PassiveMoment::Death)
        EventUtils::Listen(Shown(), EventName::EnemyDeath, Handler<EnemyControllerBase&>(this, &PassiveAnswer::OnDeath));
}

// An attack tells where it fell; whom it was meant for still stands there, if he lives.
void PassiveAnswer::OnAttack(Vec3 place)
{
    constexpr float there = 0.01f;
    EnemyControllerBase* target = HitUtils::FindNearest(place.XY(), 0, there);
    Answer(place, target, target);
}
void PassiveAnswer::OnDeath(EnemyControllerBase& enemy) { Answer(enemy.Object().Position(), &enemy, nullptr); }

void PassiveAnswer::Answer(Vec3 place, const EnemyControllerBase* whose, EnemyControllerBase* target)
{
    PassiveSkillBase& passive = Passive();
    const PlayerController* hero = Hero();
    if (!hero)
        return;
    if (everyFrom) {
        const int every = static_cast<int>(passive.LevelValue(everyFrom));
        if (every < 1)
            return Log::ErrorOnce(Format("[PassiveAnswer] {0} never strikes: its Param0{1} is less than one attack", passive.Row().dataId.Text(), everyFrom));
        if (++counted < every)
            return;
        counted = 0;
        static const Name cast = "cast";
        for (Figure* figure : passive.Figures())
            figure->Play(cast);
    }
    if (chanceFrom && !RandomUtils::IsRandomCorrect(passive.LevelValue(chanceFrom), true))
        return;
    passive.RollSteleDmgMultiplier();
    const double level = passive.LevelValue(damageFrom), awakening = passive.AwakeValue(1);
    const double rate = (1 + (addsAwakening ? level + awakening : level * awakening)) * passive.SteleDmgMultiplier;
    DpsUtils::AddCount(AttackMethod::PassiveSkill, passive.Row().dataId, 1);
    Play(passive.Row(), sound);
    if (shake.x > 0)
        CameraUtils::StartShake(shake.x, shake.y);
    const bool isLeft = hero->Object().LocalScale().x < 0;
    const bool isAtHero = at == PassivePlace::Hero || (ahead > 0 && !target);
    Act({ isAtHero ? hero->Object().Position() + Vec3(isLeft ? -ahead : ahead, 0) : place, whose ? whose->center : hero->center, target, rate, isLeft });
}

void PassiveBlow::Act(const Happening& happening)
{
    const MetaPassiveSkillInfo& row = Passive().Row();
    const Vec2 hit = happening.place.XY() + Vec2{ happening.isLeft ? -middle.x : middle.x, middle.y };
    EffectUtils::Show(PathOf(row, effect), happening.place, { .isLeft = happening.isLeft });
    HitUtils::Strike(
        radius > 0 ? HitArea(hit, radius) : HitArea(Box::Around(hit, box)), { row, happening.rate }, [&](EnemyControllerBase& enemy, CriticalType) {
            if (hasHitEffect)
                EffectUtils::ShowHit(row.hitEffectPath, enemy);
        });
}

// Whom they are for, each one another enemy as long as there are any. The others have no aim.
std::vector<EnemyControllerBase*> PassiveShots::FindTargets(Vec2 hero) const
{
    std::vector<EnemyControllerBase*> targets;
    if (spread == ShotSpread::Random) {
        const EnemiesInside around(HitArea(Box::Around(hero, { 10, 14 })));
        for (const int place : RandomUtils::PeekIndexes(static_cast<int>(around.count), static_cast<int>(around.count)))
            targets.push_back(around.enemies[place]);
    } else if (spread == ShotSpread::Farthest) {
        constexpr float range = 10;
        HitUtils::NearEnemy buffer[128];
        for (const auto& [sqrDistance, enemy] : HitUtils::FindNear(hero, range, buffer))
            targets.insert(targets.begin(), enemy);
    }
    return targets;
}

void PassiveShots::Act(const Happening& happening)
{
    const PassiveSkillBase& passive = Passive();
    const MetaPassiveSkillInfo& row = passive.Row();
    const PlayerController& hero = *Hero();
    const Vec3 middleOfHero = hero.Object().Position() + hero.center;
    ShotOrder order{
        .blow = { row, happening.rate }, .hitEffect = row.hitEffectPath, .hitSound = row.soundPath_2, .hitVolume = row.soundVolume_2, .isLeft = happening.isLeft
    };
    if (weakensFrom)
        order.weakens = { .duration = static_cast<float>(passive.LevelValue(weakensFrom + 1)), .dmgRate = passive.LevelValue(weakensFrom) };

    const std::vector<EnemyControllerBase*> targets = FindTargets(hero.Object().Position().XY());
    int shots = countFrom ? std::max(static_cast<int>(passive.LevelValue(countFrom)), 1) : count;
    if (spread == ShotSpread::Farthest) // one for each
        shots = std::min(shots, std::max(static_cast<int>(targets.size()), 1));
    const float sector = 360 / static_cast<float>(std::max(shots, 1));
    for (int i = 0; i < shots; i++) {
        Vec3 place = happening.place;
        order.delay = step * static_cast<float>(i);
        if (!targets.empty()) {
            EnemyControllerBase* target = targets[static_cast<std::size_t>(i) % targets.size()];
            order.target = target;
            place = target->Object().Position() + target->center;
            order.goal = place.XY();
        }
        if (spread == ShotSpread::Fan) {
            order.isLeft = false;
            order.angle = RandomUtils::Range(static_cast<float>(i) * sector, static_cast<float>(i + 1) * sector);
            order.passes = happening.target;
            place = place + happening.middle;
        } else if (spread == ShotSpread::Ring)
            place = place + Vec3(Battlefield::Direction(RandomUtils::Range(0, Battlefield::fullTurn)) * RandomUtils::Range(0.01f, 3));
        else if (spread == ShotSpread::Farthest) {
            order.isLeft = false;
            order.angle = Battlefield::Angle((place - middleOfHero).XY());
            place = middleOfHero;
        }
        CompanionShot::Send(PathOf(row, path), place, order);
    }
}

void PassiveHeal::OnEnabled() { EventUtils::Listen(Shown(), EventName::PlayerNormalDashAttack, Handler<Vec3>(this, &PassiveHeal::Heal)); }

void PassiveHeal::Heal(Vec3)
{
    const PassiveSkillBase& passive = Passive();
    PlayerController* hero = Hero();
    if (!hero)
        return;
    const double amount = PlayerStatUtils::HealOnHit.ComputeValue() * passive.LevelValue(3) * passive.AwakeValue(2) * PlayerStatUtils::CalculatedHealRate();
    hero->Heal(std::min(amount, State<PlayerValues>().MaxHp * (passive.LevelValue(4) + State<PlayerStats>().healCapRate_byPerkHealCap)));
    EffectUtils::Show(passive.Row().prefabPath3, hero->Object().Position());
    Play(passive.Row(), 3);
}

// --- the trail of a dash ----------------------------------------------------------------------------------------------

static constexpr EventName starts[] = { EventName::PlayerDashStart, EventName::PlayerForceMoveStart };

void PassiveTrail::OnEnabled()
{
    pace = 0;
    for (const EventName start : starts)
        EventUtils::AddEventListenerWithDouble(start, Handler<double>(this, &PassiveTrail::Begin));
    for (const EventName end : { EventName::PlayerDashEnd, EventName::PlayerForceMoveEnd, EventName::PlayerDeath, EventName::StageTransition })
        EventUtils::Listen(Shown(), end, { this, &PassiveTrail::End });
}
void PassiveTrail::OnDisabled()
{
    for (const EventName start : starts)
        EventUtils::RemoveEventListenerWithDouble(start, Handler<double>(this, &PassiveTrail::Begin));
}

void PassiveTrail::Begin(double speed)
{
    constexpr double distance = 0.8;
    End();
    if (speed <= 0)
        return;
    pace = wait = static_cast<float>(distance / speed);
    Play(Passive().Row(), 1);
    DpsUtils::AddCount(AttackMethod::PassiveSkill, Passive().Row().dataId, 1);
}

void PassiveTrail::OnFrame()
{
    if (pace <= 0 || !Hero())
        return;
    const PassiveSkillBase& passive = Passive();
    const ShotOrder order{ .blow = { passive.Row(), 1 + passive.LevelValue(1) * passive.AwakeValue(1) },
        .life = static_cast<float>(passive.LevelValue(3)),
        .cycle = static_cast<float>(passive.LevelValue(2)) };
    for (wait -= static_cast<float>(GameTime::Delta()); wait <= 0; wait += pace)
        CompanionShot::Send(passive.Row().prefabPath2, Hero()->Object().Position() + Vec3(RandomUtils::GetRandomVector2({ 0.3f, 0.3f })), order);
}
