#include "companions/Pets.h"
#include "battle/Battlefield.h"
#include "battle/DpsUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "companions/CompanionShot.h"
#include "engine/AnimationController.h"
#include "engine/Task.h"
#include "engine/Template.h"
#include "framework/EventUtils.h"
#include "framework/RandomUtils.h"
#include "framework/SoundManager.h"
#include "start/GameStart.h"
#include "tactics/SteleUtils.h"
#include <cmath>

COMPONENT(PetControllerBase)
COMPONENT(PetManager)

static const StartSteps::Fill start{ StartStep::Pets,
    +[]() -> Task<> {
        PetManager::Instance()->Refresh();
        co_return;
    } };
static const FightStarts::Fill fight{ FightStart::Pets, +[] { PetManager::Instance()->BeginFight(); } };

static const NeededTemplates templates{ [] {
    std::vector<NeededTemplate> needed;
    for (const MetaPetInfo* row : MetaInfoManager::metaPetInfos1) {
        needed.push_back(NeededTemplate::With<PetControllerBase>(row->prefabPath));
        if (row->prefabPath2)
            needed.push_back(NeededTemplate::With<CompanionShot>(row->prefabPath2));
    }
    return needed;
} };

static PlayerController* Hero() { return State<PlayerValues>().playerController.Get(); }

// --- beside the hero --------------------------------------------------------------------------------------------------

void PetControllerBase::OnCreated()
{
    figure = Object().GetInChildren<Figure>();
    animator = Object().GetInChildren<AnimationController>();
    home = figure->Object().LocalPosition();
    figure->onEvent.Add(Handler<const Figure::Happening&>(this, &PetControllerBase::OnFigureEvent));
    figure->onEnd.Add(Handler<const Figure::Happening&>(this, &PetControllerBase::OnFigureEnd));
}

void PetControllerBase::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &PetControllerBase::Refresh });
    EventUtils::Listen(Shown(), EventName::StageTransition, { this, &PetControllerBase::Rest });
}

void PetControllerBase::SetInfo(const MetaPetInfo& row, int place)
{
    static constexpr Vec2 places[] = { { -1.5f, 1.4f }, { -0.6f, 2.1f }, { 0.6f, 2.1f }, { 1.5f, 1.4f } };
    metaInfo = &row;
    figure->Object().SetLocalPosition(home + places[place]);
    Refresh();
    Rest();
    OnLateFrame();
}

void PetControllerBase::OnLateFrame()
{
    const PlayerController* hero = Hero();
    if (!hero)
        return;
    Object().SetPosition(hero->Object().Position());
    if (!isTurned)
        Face(hero->Object().LocalScale().x < 0);
}

void PetControllerBase::Face(bool isLeft)
{
    const Vec3 scale = figure->Object().LocalScale();
    figure->Object().SetLocalScale({ isLeft ? -std::abs(scale.x) : std::abs(scale.x), scale.y, 1 });
}

void PetControllerBase::Refresh()
{
    TakeBack();
    if (!metaInfo)
        return;
    const double rate = PetUtils.GetLevelParam(Row(), 0) * PetUtils.GetAwakeParam(Row(), 0) * (1 + SteleUtils.GetElementBuffAmplifyRate(Row().dataId));
    for (const ElementType element : Row().elementTypes) {
        given[static_cast<std::size_t>(element)] = rate;
        State<PlayerStats>().dmgRates_byPet[static_cast<std::size_t>(element)] += rate;
    }
}

void PetControllerBase::TakeBack()
{
    for (std::size_t element = 0; element < given.size(); element++)
        State<PlayerStats>().dmgRates_byPet[element] -= std::exchange(given[element], 0);
}

// --- its attacks ------------------------------------------------------------------------------------------------------

void PetControllerBase::Rest()
{
    isAttacking = isTurned = false;
    animator->ResetTrigger(AnimKey::Attack);
    const double pace = 1 + State<PlayerStats>().coolTimeRate_byPerkBuffPetSpd;
    wait = PlayerStatUtils::CoolTimeRate.ComputeValue() * Row().coolTime / pace * (1 - SteleUtils.GetPetCoolTimeReduceRate(Row().dataId));
}

void PetControllerBase::OnFrame()
{
    if (isAttacking || StageManager::Instance()->IsOver() || (range <= 0 && !isAtHero) || (wait -= GameTime::Delta()) > 0 || !FindTargets())
        return;
    isAttacking = true;
    animator->SetTrigger(AnimKey::Attack);
}

bool PetControllerBase::FindTargets()
{
    targets.clear();
    if (isAtHero)
        return true;
    HitUtils::NearEnemy buffer[128];
    const auto near = HitUtils::FindNear(Object().Position().XY(), range, buffer);
    const int count = std::min(std::max(Row().projectileCount, 1), static_cast<int>(near.size()));
    for (const int place : RandomUtils::PeekIndexes(static_cast<int>(near.size()), count)) {
        EnemyControllerBase* enemy = near[static_cast<std::size_t>(place)].enemy;
        targets.push_back({ enemy, (enemy->Object().Position() + enemy->center).XY() });
    }
    if (const float way = targets.size() == 1 ? targets.front().place.x - figure->Object().Position().x : 0; way != 0) {
        Face(way < 0);
        isTurned = true;
    }
    return !targets.empty();
}

void PetControllerBase::OnFigureEvent(const Figure::Happening& happening)
{
    static const Name hit = "hit";
    if (isAttacking && happening.name == hit && !StageManager::Instance()->IsOver()) // not one that a new fight has cut short
        Strike();
}
void PetControllerBase::OnFigureEnd(const Figure::Happening& happening)
{
    static const Name attack = "attack_01";
    if (isAttacking && happening.clip == attack)
        Rest();
}

double PetControllerBase::DamageRate() const
{
    return (1 + PetUtils.GetLevelParam(Row(), 1)) * PetUtils.GetAwakeParam(Row(), 1) * (1 + SteleUtils.GetPetDmgRate(Row().dataId));
}

void PetControllerBase::Strike()
{
    const MetaPetInfo& row = Row();
    DpsUtils::AddCount(AttackMethod::PetAttack, row.dataId, 1);
    SoundManager::PlayBattle(row.fireSoundPath, row.fireSoundVolume);
    if (!row.prefabPath2) {
        for (const Target& target : targets)
            Bite(target);
        return;
    }

    const Vec3 from = figure->Object().Position();
    ShotOrder order{ .blow = { row, DamageRate() }, .hitEffect = row.hitEffectPath, .hitSound = row.hitSoundPath, .hitVolume = row.hitSoundVolume };
    if (isAtHero && Hero())
        return CompanionShot::Send(row.prefabPath2, Hero()->Object().Position(), order);
    for (const Target& target : targets) {
        order.target = target.enemy;
        order.goal = target.place;
        order.angle = Battlefield::Angle(target.place - from.XY());
        CompanionShot::Send(row.prefabPath2, from, order);
        order.delay += step;
    }
}

void PetControllerBase::Bite(const Target& target) const
{
    const Blow blow{ Row(), DamageRate() };
    EnemyControllerBase* enemy = target.enemy.Get();
    const bool isAlive = enemy && !enemy->GetIsDeath();
    if (!isAlive)
        EffectUtils::Show(Row().hitEffectPath, target.place);
    else {
        EffectUtils::ShowHit(Row().hitEffectPath, *enemy);
        if (radius > 0)
            HitUtils::Strike(HitArea((enemy->Object().Position() + enemy->center).XY(), radius), blow);
        else
            HitUtils::Strike(*enemy, blow);
    }
}
