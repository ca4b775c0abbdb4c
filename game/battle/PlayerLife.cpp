#include "battle/DamageText.h"
#include "battle/EffectUtils.h"
#include "battle/FighterLook.h"
#include "battle/HpBar.h"
#include "battle/PlayerController.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageManager.h"
#include "data/ConstantTables.h"
#include "framework/EventUtils.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include "player/PlayerUtils.h"
#include <algorithm>

void PlayerController::TakeDamage(double damage, CriticalType, AttackMethod, ElementTypes, Name)
{
    PlayerStats& stats = State<PlayerStats>();
    PlayerValues& player = State<PlayerValues>();
    if (!(damage > 0) || invincibleRemainTime > 0 || StageManager::Instance()->IsOver()) // what was under way changes no result
        return;
    if (stats.dmgBlockCount_byPerkDmgBlock >= 1) {
        stats.dmgBlockCount_byPerkDmgBlock--;
        return;
    }
    if (player.Hp <= 0)
        return;

    double taken = std::max(damage, 1.0) * (1 - stats.dmgReduce_byHosin) * (1 - stats.dmgReduceRate_byGeonambu) * (1 - stats.dmgReduce_byPerkDmgReduce);
    if (!PlayerUtils::IsOnRoad())
        taken *= 1 - stats.dmgReduce_byPerkDmgReduceDungeon;
    taken *= 1 - PlayerStatUtils::ReduceDmgRateFromDefense.ComputeValue();
    if (taken <= 0) // two shells at once add up to more than a whole one
        return;
    player.Hp = player.Hp - taken;
    // Pinpricks don't show, else he would twitch all the time.
    if (constexpr double felt = 0.02, hard = 0.12; taken >= felt * player.MaxHp) {
        look->Flash(static_cast<float>(std::min(1.0, taken / (hard * player.MaxHp))));
        look->Jolt();
    }
    if (player.Hp <= 0 && stats.dmgImmuneAvailable_byPerkDmgImmune) {
        stats.dmgImmuneAvailable_byPerkDmgImmune = false;
        player.Hp = 1;
        invincibleRemainTime = stats.dmgImmuneTime_byPerkDmgImmune;
    }
    if (State<SettingUtils>().damageTextOn)
        DamageText::CreatePlayerDamageText(taken, Object().Position() + damageText);
}

// What follows is up to the fight that runs: it has asked to be told.
void PlayerController::Death()
{
    State<PlayerValues>().Hp = 0;
    for (const char* trigger : { "Resurrection", "UseSkill", "CancelSkill" })
        ResetTrigger(trigger);
    Animate(AnimKey::Speed, 0);
    SetAnimationSpeed(1);
    Trigger(AnimKey::Death);
    SoundManager::PlayBattle("Sfx_Player_Fall");
    EventUtils::TriggerEventListenerEndOfFrame(EventName::PlayerDeath);
    if (OnPlayerDeath)
        OnPlayerDeath();
}

void PlayerController::Resurrection(bool isInvincible, bool isHpMax)
{
    if (isHpMax)
        PlayerUtils::ResetHp();
    if (isInvincible)
        invincibleRemainTime = invincibleTime;
    ChangeState<PlayerIdle>();
    stateMachine.SetGlobalState(&PlayerGlobal::Instance());
    SetAnimationSpeed(1);
    Trigger("Resurrection");
    ResetTrigger(AnimKey::Attack);
    ShowHpBar(true);
    isAttackAfterDash = isShowSkillMotion = isStop = false;
    normalAtkCountForHeal = 0;
    ForgetSkillsAndTargets();
    Face(false);
}

void PlayerController::Heal(double healAmount, bool)
{
    PlayerValues& player = State<PlayerValues>();
    if (healAmount > 0 && player.Hp > 0)
        player.Hp = std::min(player.Hp + healAmount, player.MaxHp.Get());
}

void PlayerController::HealPercent(double healAmount, bool)
{
    PlayerValues& player = State<PlayerValues>();
    if (healAmount > 0)
        player.Hp = std::min(player.Hp + player.MaxHp * healAmount, player.MaxHp.Get());
}

void PlayerController::HealOnHit()
{
    static const Name effect = "templates/effects/HealOnHit";
    const double most = State<PlayerValues>().MaxHp * (MetaInfoManager::metaGameConstantInfo->healCapPerMaxHP + State<PlayerStats>().healCapRate_byPerkHealCap);
    Heal(std::min(PlayerStatUtils::HealOnHit.ComputeValue() * PlayerStatUtils::CalculatedHealRate(), most));
    EffectUtils::Show(effect, Object().Position());
}

void PlayerController::Celebrate()
{
    static const Name raiseWeapon = "UseSkill";
    SetAnimationSpeed(1);
    Trigger(raiseWeapon);
}

void PlayerController::ShowHpBar(bool isShow) { playerHpBar->Show(isShow); }
