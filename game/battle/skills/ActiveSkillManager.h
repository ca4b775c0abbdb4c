#pragma once
#include "framework/SingletonBehaviour.h"
#include <vector>

class EnemyControllerBase;
class PlayerController;

// How long each active skill still needs until the next time. After every cast all of them wait half a second, and a new stage begins
// with all ready but a second and a half of rest.
class ActiveSkillManager : public SingletonBehaviour<ActiveSkillManager> {
public:
    static constexpr float SkillGlobalCoolTime = 0.5f, SkillGlobalCoolTimeStageStart = 1.5f; // seconds

    void CreateSkill(Name skillId, PlayerController& hero, EnemyControllerBase& target); // nothing while it has to wait

    bool IsExpirationSkillCoolTime(Name skillId) const { return GetRemainCoolTime(skillId) <= 0 && IsExpirationSkillGlobalCoolTime(); }
    bool IsExpirationSkillGlobalCoolTime() const { return skillAllCoolTime <= 0; }
    float GetRemainCoolTime(Name skillId) const;
    float GetGlobalCoolTime() const { return skillAllCoolTime; }
    float GetGlobalCoolTimeMax() const { return skillAllCoolTimeMax; } // that it began with

    void AddSkillCoolTime(Name skillId, float coolTime); // on top of what it still needs
    void SetSkillCoolTime(Name skillId, float coolTime);
    void UpdateSkillCoolTime(Name skillId, float addTime); // of one that waits: more, or less
    void SetGlobalCoolTime(float coolTime) { skillAllCoolTime = skillAllCoolTimeMax = coolTime; }
    void ResetSkillCoolTime(); // all are ready

    // One myth skill at a time: each says when it begins and when it is gone.
    bool IsMythSkillUseLock() const { return liveMyths > 0; }
    void CountMyth(int change) { liveMyths += change; }

    void OnFrame() override;

private:
    struct Waiting {
        Name skillId;
        float seconds = 0;
    };
    Waiting& Of(Name skillId);

    std::vector<Waiting> skillCoolTimes; // each skill from its first cast on
    float skillAllCoolTime = 0, skillAllCoolTimeMax = SkillGlobalCoolTime;
    int liveMyths = 0;
};
