#include "equipment/CostumeUtils.h"
#include "battle/PlayerStatUtils.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/FirstOf.h"
#include "equipment/ContentsOptionUtils.h"
#include "framework/EventUtils.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/GameStart.h"
#include "start/LoadingLayer.h"
#include <algorithm>

SERVER_TABLE(CostumeInfoManager)
SERVER_TABLE(CostumeEquipInfoManager)
static const StatSources::Fill source{ StatStep::Costumes, &CostumeUtils::ApplyOwnValuesToPlayerStat };
static const StartSteps::Fill firstClothes{ StartStep::Costumes,
    +[]() -> Task<> {
        for (const int id : { 20001, 10001 })
            CostumeUtils::AddCostume(id);
        co_return;
    } };
static const LoadSteps::Fill optionSlots{ LoadStep::CostumeOptions,
    +[]() -> Task<> {
        for (const auto& [key, record] : CostumeInfoManager::Instance()->CurrServerInfos())
            if (const MetaCostumeInfo* row = CostumeUtils::FindMetaCostumeInfo(record->costumeId))
                ContentsOptionUtils::GetSlots(OptionOwner(*row));
        ServerSaveUtils::UpdateServerInfos("CostumeOptionChange");
        co_return;
    } };
static const ItemOwners::Fill owner{ ItemOwner::Costume,
    +[] {
        return ItemOwnerInfo{ +[](Name dataId) { return CostumeUtils::FindCostumeInfo(dataId) ? 1.0 : 0.0; },
            +[](Name dataId, double amount) {
                if (amount > 0)
                    CostumeUtils::AddCostume(dataId);
            } };
    } };

const MetaCostumeInfo* CostumeUtils::FindMetaCostumeInfo(int id) { return MetaInfoManager::metaCostumeInfos.Find(id); }
const MetaCostumeInfo* CostumeUtils::FindMetaCostumeInfo(Name dataId) { return FirstOf(MetaInfoManager::metaCostumeInfos, dataId, &MetaCostumeInfo::dataId); }

bool CostumeUtils::IsOwnCostume(int costumeId) { return FindCostumeInfo(costumeId); }
CostumeInfo* CostumeUtils::FindCostumeInfo(int costumeId) { return CostumeInfoManager::Instance()->Find(costumeId); }
CostumeInfo* CostumeUtils::FindCostumeInfo(Name dataId)
{
    const MetaCostumeInfo* row = FindMetaCostumeInfo(dataId);
    return row ? FindCostumeInfo(row->id) : nullptr;
}

void CostumeUtils::AddCostume(int costumeId)
{
    if (!FindMetaCostumeInfo(costumeId) || IsOwnCostume(costumeId))
        return;
    CostumeInfoManager::Instance()->FindOrAdd(costumeId);
    ContentsOptionUtils::GetSlots(OptionOwner(*FindMetaCostumeInfo(costumeId)));
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}
void CostumeUtils::AddCostume(Name dataId)
{
    if (const MetaCostumeInfo* row = FindMetaCostumeInfo(dataId))
        AddCostume(row->id);
}

// --- wearing them -----------------------------------------------------------------------------------------------------

// The place for a kind in a preset's record; null for what is neither.
static Saved<int>* PlaceOf(CostumeEquipInfo* record, CostumeType type)
{
    if (!record || (type != CostumeType::ARMOR && type != CostumeType::WEAPON))
        return nullptr;
    return type == CostumeType::ARMOR ? &record->armor : &record->weapon;
}

static void TellWorn(int costumeId)
{
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshCostumeEquip);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshCostumeInfo, costumeId);
}

int CostumeUtils::GetEquipCostumeId(CostumeType costumeType, int presetIndex)
{
    const Saved<int>* place = PlaceOf(CostumeEquipInfoManager::Instance()->Find(presetIndex), costumeType);
    return place ? place->Get() : -1;
}
bool CostumeUtils::IsEquippedCostume(const MetaCostumeInfo* row, int presetIndex) { return row && GetEquipCostumeId(row->costumeType, presetIndex) == row->id; }

void CostumeUtils::EquipCostume(int costumeId, int presetId)
{
    const MetaCostumeInfo* row = FindMetaCostumeInfo(costumeId);
    if (!row || !IsOwnCostume(costumeId))
        return;
    Saved<int>* place = PlaceOf(&CostumeEquipInfoManager::Instance()->FindOrAdd(presetId), row->costumeType);
    if (!place)
        return;
    const int old = place->Get();
    *place = costumeId;
    if (old != -1)
        TellWorn(old);
    TellWorn(costumeId);
    EventUtils::TriggerEventListener(EventName::RefreshSkin);
}

void CostumeUtils::UnEquipCostume(const MetaCostumeInfo* row, int presetIndex)
{
    if (!IsEquippedCostume(row, presetIndex))
        return;
    *PlaceOf(CostumeEquipInfoManager::Instance()->Find(presetIndex), row->costumeType) = -1;
    TellWorn(row->id);
    EventUtils::TriggerEventListener(EventName::RefreshSkin);
}

// --- awakening --------------------------------------------------------------------------------------------------------

int CostumeUtils::GetAwakeLevel(int costumeId)
{
    const CostumeInfo* record = FindCostumeInfo(costumeId);
    return record ? record->awake_level.Get() : 0;
}

bool CostumeUtils::CanAwakeLevelUp(const MetaCostumeInfo& row)
{
    if (!IsOwnCostume(row.id))
        return false;
    if (GetAwakeLevel(row.id) >= row.maxAwake)
        return ToastPopup::CreatePopup(LocalString::ThisIsMaxLevel).Forget(), false;
    if (!row.awakePriceItemId || ItemUtils::HasItem(row.awakePriceItemId, row.awakePriceItemAmount))
        return static_cast<bool>(row.awakePriceItemId);
    return ToastPopupWithImage::CreatePopupWithLackMsg(row.awakePriceItemId).Forget(), false;
}

bool CostumeUtils::AwakeLevelUp(const MetaCostumeInfo& row)
{
    if (!CanAwakeLevelUp(row))
        return false;
    ItemUtils::AddItemWithEvent(row.awakePriceItemId, -row.awakePriceItemAmount);
    ++FindCostumeInfo(row.id)->awake_level;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshCostumeAwakeInfo);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return true;
}

std::vector<const MetaCostumeInfo*> CostumeUtils::GetInOrder(CostumeType type)
{
    std::vector<const MetaCostumeInfo*> rows;
    for (const MetaCostumeInfo* row : MetaInfoManager::metaCostumeInfos)
        if (type == CostumeType::NONE || row->costumeType == type)
            rows.push_back(row);
    std::ranges::stable_sort(rows, {}, &MetaCostumeInfo::priority);
    return rows;
}

void CostumeUtils::ApplyOwnValuesToPlayerStat()
{
    for (const auto& [key, record] : CostumeInfoManager::Instance()->CurrServerInfos())
        if (const MetaCostumeInfo* row = FindMetaCostumeInfo(record->costumeId)) {
            PlayerStatUtils::AddStat(row->ownStatId, row->ownStatValue);
            ContentsOptionUtils::ApplyToPlayerStat(OptionOwner(*row));
            const auto awake = std::min<std::size_t>(record->awake_level.Get(), row->awakeStatIds.size());
            PlayerStatUtils::AddStats(std::span(row->awakeStatIds).first(awake), row->awakeStatValues);
        }
}
