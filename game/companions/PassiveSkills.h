#pragma once
#include "battle/NormalAttackPassive.h"
#include "companions/WornPieces.h"
#include "tactics/PassiveSkillUtils.h"

class Figure;
class PlayerController;

// A worn passive skill on the field, always at the hero's feet. Its template says what it shows there; PassiveParts beside it do what it does.
// So a new passive is a row and a template.
//
// Numbers of parameters are those of the table: valueFrom="2" takes Param02.
class PassiveSkillBase : public NormalAttackPassive {
public:
    void SetInfo(const MetaPassiveSkillInfo& row, int place);
    const MetaPassiveSkillInfo& Row() const { return *MetaInfo; }
    double LevelValue(int parameter) const;
    double AwakeValue(int parameter) const;
    void RollSteleDmgMultiplier() override;
    void Replay(); // what it shows, from the beginning
    const std::vector<Figure*>& Figures() const { return figures; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnLateFrame() override;
    FIELDS(NormalAttackPassive, orbit)

private:
    void Refresh();
    float orbit = 0; // seconds in which it goes around him; several keep their distance
    std::vector<Figure*> figures;
    std::vector<class PassivePart*> parts;
};

class PassivePart : public Component {
public:
    virtual void OnRefresh(PassiveSkillBase&) {} // it is worn from now on, or one of the hero's values has changed
    FIELDS(Component)

protected:
    PassiveSkillBase& Passive() const { return *Get<PassiveSkillBase>(); }
};

class PassiveSkillManager : public WornPieces<PassiveSkillManager, PassiveSkillUtils, PassiveSkillBase> {};

// A worn myth skill makes its element stronger for as long as it is worn.
class MythSkillPassiveStatManager : public SingletonBehaviour<MythSkillPassiveStatManager> {
public:
    void OnFrame() override;
};
