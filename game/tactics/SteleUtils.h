#pragma once
#include "battle/Hit.h"
#include "tactics/TacticsRules.h"

// Steles are collected like skills, and change what others do while they are worn: SteleUtils.GetSkillDmgRate(skill->dataId). Each serves
// one piece, which its row names, or strengthens a whole kind of attacks.
class SteleRules : public CollectedPieces {
public:
    static constexpr int EQUIP_SLOT_COUNT = 12; // in each preset

    Rows All() const override; // in the order in which they are shown
    const MetaSteleInfo* FindMetaInfo(int id) const override { return MetaInfoManager::metaSteleInfos1.Find(id); }
    const MetaSteleInfo* FindMetaInfo(Name dataId) const override { return MetaInfoManager::metaSteleInfos2.Find(dataId); }
    TacticsInfo* FindRecord(int id) const override;

    // --- copies, levels, awakening
    void AddAmount(const Row* row, double amount) const;
    bool AddLevel(const Row* row) const override;
    double GetAwakenPriceAmount(const Row* row) const override
    {
        return row && !IsAwakeMaxLevel(row) ? row->requireAwakeAmount.GetValue(GetAwakeLevel(row->id)) : 0;
    }
    TacticsCheck CanAwakeLevelUp(const Row* row) const override;
    bool AddAwakenLevel(const Row* row) const override;
    int AddAwakenAllLevel() const; // how many were awakened

    // --- what is worn
    int PlaceCount() const override { return EQUIP_SLOT_COUNT; }
    bool IsPlaceOpen(int place) const override { return IsEquipSlotOpen(place); }
    bool IsEquipSlotOpen(int place) const;
    int GetEquipDataId(int place, int preset) const override { return GetEquipSteleId(place, preset); }
    int GetEquipSteleId(int place, int preset) const;
    const MetaSteleInfo* GetEquipMetaInfo(int place, int preset) const override { return FindMetaInfo(GetEquipSteleId(place, preset)); }
    int GetCanEquipIndex(int preset) const; // the first that is open and free; -1: none
    void Equip(const Row* row, int place, int preset) const;
    void UnEquip(const Row* row, int preset) const override;
    void AutoEquip(int preset) const override;   // those that bring most to what is worn
    double GetGainOfAutoEquip(int preset) const; // how many times as much all worn pieces would do then

    // --- what the worn ones add to all attacks of a kind and element; read at each hit. 0 for nothing.
    double GetDirectDmgRate(AttackMethod attackMethod, ElementTypes elementTypes) const;

    // --- what the one that serves a skill does for it. Rates of 0 change nothing.
    double GetSkillDmgRate(Name skillDataId) const;
    int GetSkillExtraCount(Name skillDataId) const;         // more strikes, or more of its objects
    double GetSkillExtraHitDmgRate(Name skillDataId) const; // what those are worth; 1: as much as the others
    double GetSkillExtraHitScaleRate(Name skillDataId) const;
    double GetSkillScaleRate(Name skillDataId) const;
    double GetBuffDurationRate(Name skillDataId) const;
    double GetSkillCoolTimeReduceRate(Name skillDataId) const;
    double GetPungsingyeolgyeTakenDmgRate() const;
    double GetGujeonyeonroeAtkSpeedRate() const;
    double GetDaejimyeoljinAftershockAtkSpeedReduceRate() const;
    float GetDaejimyeoljinAftershockSlowDuration() const; // seconds
    float GetJeonroegyeokjeonLightningRadius() const;
    Name GetStelePrefabPath(Name skillDataId) const; // an effect that it gives the skill; empty for none

    // --- and for a passive or a pet
    double GetPassiveSkillDmgRate(Name passiveDataId) const;
    double RollPassiveSkillDmgMultiplier(Name passiveDataId) const; // drawn anew for each blow
    double GetElementBuffAmplifyRate(Name tacticsDataId) const;
    double GetYeokGeunBuDurationAddSeconds() const;
    double GetJuSalBuDelayReduceSeconds() const;
    int GetSeonpungbuStartStackCount() const;
    double GetNoesinbuMaxEffectHoldSeconds() const;
    double GetPetDmgRate(Name petDataId) const;
    double GetPetCoolTimeReduceRate(Name petDataId) const;

    void ApplyOwnValuesToPlayerStat() const;
    void ApplyEquipValuesToPlayerStat() const;
    void RefreshRedDots() const;

private:
    TacticsInfo& AddRecord(int id) const override;
    Rows Chosen(int preset) const override;
    void ApplyDirectDmgRate(const MetaSteleInfo& row) const;
    void ApplyCoEquipElementDmgRate(const MetaSteleInfo& row, int preset) const;
    double GetAmplifiedParam01Value(const Row& row) const;                               // times the awakening
    double GetRate(const Row& row) const;                                                // its first parameter, which awakening multiplies for some
    const MetaSteleInfo* FindEquippedSteleByTarget(Name dataId, unsigned effects) const; // that has all these effects
    double LevelParam(Name dataId, unsigned effects, std::size_t parameter, double otherwise = 0) const; // of that stele
    double AwakeParam(Name dataId, unsigned effects, std::size_t parameter) const;
};
extern const SteleRules SteleUtils;
