#pragma once
#include "player/ServerManager.h"
#include <array>

// What the player's state knows of a piece that he collects. He owns it exactly when there is a record.
class TacticsInfo : public ServerInfo {
public:
    Saved<double> amount; // spare copies, beyond the first one
    Saved<int> level;     // 1 from the first copy on
    Saved<int> awakenLevel;
};

// How far the fusion of a piece is.
class TacticsAlchemyInfo : public ServerInfo {
public:
    Saved<double> amount; // points, fewer than one copy costs
};

// What is worn in a preset, place by place: ids of rows, -1 for nothing.
template<std::size_t count>
class EquipPlaces : public ServerInfo {
public:
    int preset = 0;
    std::array<Saved<int>, count> places;
    EquipPlaces()
    {
        for (Saved<int>& place : places)
            place = -1;
    }
};
using TacticsEquipInfo = EquipPlaces<6>; // pets use the first four

// --- active skills

class SkillInfo : public TacticsInfo {
public:
    int skillId = 0;
    FIELDS(ServerInfo, skillId, amount, level, awakenLevel)
};
class SkillInfoManager : public ServerManager<SkillInfoManager, SkillInfo, &SkillInfo::skillId> {};

class SkillEquipInfo : public TacticsEquipInfo {
public:
    template<class V> void VisitFields(V&& visit)
    {
        visit("preset, skill_1, skill_2, skill_3, skill_4, skill_5, skill_6", preset, places[0], places[1], places[2], places[3], places[4], places[5]);
    }
};
class SkillEquipInfoManager : public ServerManager<SkillEquipInfoManager, SkillEquipInfo, &SkillEquipInfo::preset> {};

class SkillAlchemyInfo : public TacticsAlchemyInfo {
public:
    int skillId = 0;
    FIELDS(ServerInfo, skillId, amount)
};
class SkillAlchemyInfoManager : public ServerManager<SkillAlchemyInfoManager, SkillAlchemyInfo, &SkillAlchemyInfo::skillId> {};

class SkillConsonanceInfo : public ServerInfo {
public:
    Saved<int> level;
    FIELDS(ServerInfo, level)
};
class SkillConsonanceInfoManager : public ServerManager<SkillConsonanceInfoManager, SkillConsonanceInfo> {};

// --- passive skills

class PassiveSkillInfo : public TacticsInfo {
public:
    int passiveSkillId = 0;
    FIELDS(ServerInfo, passiveSkillId, amount, level, awakenLevel)
};
class PassiveSkillInfoManager : public ServerManager<PassiveSkillInfoManager, PassiveSkillInfo, &PassiveSkillInfo::passiveSkillId> {};

class PassiveSkillEquipInfo : public SkillEquipInfo {};
class PassiveSkillEquipInfoManager : public ServerManager<PassiveSkillEquipInfoManager, PassiveSkillEquipInfo, &PassiveSkillEquipInfo::preset> {};

class PassiveSkillAlchemyInfo : public TacticsAlchemyInfo {
public:
    int passiveSkillId = 0;
    FIELDS(ServerInfo, passiveSkillId, amount)
};
class PassiveSkillAlchemyInfoManager : public ServerManager<PassiveSkillAlchemyInfoManager, PassiveSkillAlchemyInfo, &PassiveSkillAlchemyInfo::passiveSkillId> {
};

// --- pets

class PetInfo : public TacticsInfo {
public:
    int petId = 0;
    FIELDS(ServerInfo, petId, amount, level, awakenLevel)
};
class PetInfoManager : public ServerManager<PetInfoManager, PetInfo, &PetInfo::petId> {};

class PetEquipInfo : public TacticsEquipInfo {
public:
    template<class V> void VisitFields(V&& visit) { visit("preset, pet_1, pet_2, pet_3, pet_4", preset, places[0], places[1], places[2], places[3]); }
};
class PetEquipInfoManager : public ServerManager<PetEquipInfoManager, PetEquipInfo, &PetEquipInfo::preset> {};
