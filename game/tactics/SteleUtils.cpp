#include "tactics/SteleUtils.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "player/ContentsLockUtils.h"
#include "tactics/SteleInfo.h"
#include <algorithm>
#include <climits>
#include <numeric>

// How steles are collected and worn. What they do stands in SteleEffects.cpp.

SERVER_TABLE(SteleInfoManager)
SERVER_TABLE(SteleEquipInfoManager)
SERVER_TABLE(SteleSelectInfoManager)

constinit const SteleRules SteleUtils;

static const StatSources::Fill owned{ StatStep::Steles, +[] { SteleUtils.ApplyOwnValuesToPlayerStat(); } };
static const StatSources::Fill worn{ StatStep::EquippedSteles, +[] { SteleUtils.ApplyEquipValuesToPlayerStat(); } };
static const RedDotSources::Fill dots{ RedDotSource::Steles, +[] { SteleUtils.RefreshRedDots(); } };
static const ItemOwners::Fill owner{ ItemOwner::Stele, &OwnerOfPieces<SteleUtils> };

const SteleSelectInfo& SteleSelectInfoManager::SetServerInfo(const Json& row)
{
    SteleSelectInfo next;
    ForEachField(next, [&](std::string_view column, auto& field) { RecordField::Read(row, column, field); });
    SteleSelectInfo& kept = FindOrAdd(next.event_key);
    if (kept.reset_time <= next.reset_time)
        kept = next;
    kept.isChangedValue = false;
    return kept;
}

static void TellInfo(int id) { EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSteleInfo, id); }
static void TellEquipChange()
{
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSteleEquip);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

SteleRules::Rows SteleRules::All() const { return { MetaInfoManager::metaSteleInfos.begin(), MetaInfoManager::metaSteleInfos.end() }; }
TacticsInfo* SteleRules::FindRecord(int id) const { return SteleInfoManager::Instance()->Find(id); }
TacticsInfo& SteleRules::AddRecord(int id) const { return SteleInfoManager::Instance()->FindOrAdd(id); }

// --- copies, levels, awakening ----------------------------------------------------------------------------------------

void SteleRules::AddAmount(const Row* row, double amount) const
{
    if (!row)
        return;
    Gain(*row, amount);
    TellInfo(row->id);
    RefreshRedDots();
}

bool SteleRules::AddLevel(const Row* row) const
{
    if (!BuyLevel(row))
        return false;
    TellInfo(row->id);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return true;
}

TacticsCheck SteleRules::CanAwakeLevelUp(const Row* row) const
{
    if (!row)
        return TacticsCheck::NoRow;
    const double price = GetAwakenPriceAmount(row);
    if (IsAwakeMaxLevel(row) || price <= 0)
        return TacticsCheck::Full;
    return GetAmount(row->id) >= price ? TacticsCheck::Allowed : TacticsCheck::Lacking;
}

bool SteleRules::AddAwakenLevel(const Row* row) const
{
    if (CanAwakeLevelUp(row) != TacticsCheck::Allowed)
        return false;
    TacticsInfo& record = *FindRecord(row->id);
    record.amount -= GetAwakenPriceAmount(row);
    ++record.awakenLevel;
    EventUtils::TriggerEventListener(EventName::RefreshSteleInfo, row->id);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    RefreshRedDots();
    return true;
}

int SteleRules::AddAwakenAllLevel() const
{
    int awakened = 0;
    for (const Row* row : All()) {
        const int before = GetAwakeLevel(row->id);
        while (AddAwakenLevel(row)) {}
        awakened += GetAwakeLevel(row->id) > before;
    }
    if (awakened > 0)
        ToastPopup::CreatePopup("awakeAll_success", { .place = ToastPlace::overList, .isDone = true }).Forget();
    return awakened;
}

// --- what is worn -----------------------------------------------------------------------------------------------------

int SteleRules::GetEquipSteleId(int place, int preset) const
{
    const SteleEquipInfo* record = SteleEquipInfoManager::Instance()->Find(preset);
    return record && place >= 0 && place < EQUIP_SLOT_COUNT ? record->places[static_cast<std::size_t>(place)].Get() : -1;
}

bool SteleRules::IsEquipSlotOpen(int place) const
{
    if (place < 0 || place >= EQUIP_SLOT_COUNT)
        return false;
    const Name lock = ContentsLockUtils::GetSteleEquipLockDataId(place);
    return lock.IsEmpty() || ContentsLockUtils::CanEnterContents(lock);
}

int SteleRules::GetCanEquipIndex(int preset) const
{
    for (int place = 0; place < EQUIP_SLOT_COUNT; place++)
        if (IsEquipSlotOpen(place) && GetEquipSteleId(place, preset) == -1)
            return place;
    return -1;
}

void SteleRules::Equip(const Row* row, int place, int preset) const
{
    if (!row)
        return;
    if (place < 0 || place >= EQUIP_SLOT_COUNT)
        return ToastPopup::CreatePopup("passive_skill_slot_over", { ToastPlace::overPieces }).Forget();
    if (!IsOwn(row->id))
        return;
    if (!IsEquipSlotOpen(place))
        return ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(ContentsLockUtils::GetSteleEquipLockDataId(place)), { ToastPlace::overPieces }).Forget();
    const int previous = GetEquipSteleId(place, preset);
    if (previous == row->id)
        return;
    auto& places = SteleEquipInfoManager::Instance()->FindOrAdd(preset).places;
    if (const int old = GetEquippedIndex(row, preset); old >= 0)
        places[static_cast<std::size_t>(old)] = -1;
    places[static_cast<std::size_t>(place)] = row->id;
    TellEquipChange();
    if (previous != -1)
        TellInfo(previous);
    TellInfo(row->id);
}

void SteleRules::UnEquip(const Row* row, int preset) const
{
    const int place = GetEquippedIndex(row, preset);
    if (place < 0)
        return;
    SteleEquipInfoManager::Instance()->Find(preset)->places[static_cast<std::size_t>(place)] = -1;
    TellEquipChange();
    TellInfo(row->id);
}

// A worn piece, and how many times as much it does with steles: those for its kind or element add up, and its own one multiplies that.
namespace {
struct ServedPiece {
    const MetaTacticsInfo* row;
    TacticsType type;
    double shared = 1, own = 1;

    double* FactorOf(const MetaSteleInfo& stele) // null: it does nothing for this piece
    {
        const auto has = [](const auto& list, auto value) { return std::ranges::find(list, value) != list.end(); };
        if (stele.autoEquipTacticDataId)
            return stele.autoEquipTacticDataId == row->dataId ? &own : nullptr;
        const bool isOfElement = stele.targetElement == ElementType::None || has(row->elementTypes, stele.targetElement);
        return isOfElement && has(stele.targetTacticsTypes, type) ? &shared : nullptr;
    }
};
}

static std::vector<ServedPiece> FindServed(int preset)
{
    std::vector<ServedPiece> worn;
    TacticsKinds::ForEach([&](TacticsType type, auto kind) {
        const CollectedPieces& pieces = *kind();
        CollectedPieces::Rows rows = pieces.Worn(preset);
        if (rows.empty()) // he fills a preset in any order
            rows = pieces.Chosen(preset);
        for (const MetaTacticsInfo* row : rows)
            worn.push_back({ row, type });
    });
    return worn;
}

static void Serve(std::vector<ServedPiece>& pieces, const MetaSteleInfo& stele, double rate)
{
    for (ServedPiece& piece : pieces)
        if (double* factor = piece.FactorOf(stele))
            *factor += rate;
}

// One after the other, each time the one that adds most to all worn pieces together.
SteleRules::Rows SteleRules::Chosen(int preset) const
{
    std::vector<ServedPiece> worn = FindServed(preset);
    struct Owned {
        const MetaSteleInfo* row;
        double rate, gain = 0;
    };
    std::vector<Owned> steles;
    for (const MetaSteleInfo* row : MetaInfoManager::metaSteleInfos)
        if (IsOwn(row->id))
            steles.push_back({ row, GetRate(*row) });
    std::ranges::stable_sort(steles, {}, [](const Owned& stele) { return stele.row->autoEquipPriority > 0 ? stele.row->autoEquipPriority : INT_MAX; });
    const auto gainOf = [&](const Owned& stele) {
        double sum = 0;
        for (ServedPiece& piece : worn)
            if (const double* factor = piece.FactorOf(*stele.row))
                sum += piece.shared * piece.own / *factor;
        return sum * stele.rate;
    };
    Rows chosen;
    for (int place = 0; place < EQUIP_SLOT_COUNT && !steles.empty(); place++)
        if (IsEquipSlotOpen(place)) {
            for (Owned& stele : steles)
                stele.gain = gainOf(stele);
            const auto best = std::ranges::max_element(steles, {}, &Owned::gain);
            Serve(worn, *best->row, best->rate);
            chosen.push_back(best->row);
            steles.erase(best);
        }
    return chosen;
}

double SteleRules::GetGainOfAutoEquip(int preset) const
{
    const auto sum = [&](const Rows& steles) { // with his own blows
        std::vector<ServedPiece> pieces = FindServed(preset);
        for (const Row* row : steles)
            Serve(pieces, *FindMetaInfo(row->id), GetRate(*row));
        return std::accumulate(pieces.begin(), pieces.end(), 1.0, [](double all, const ServedPiece& piece) { return all + piece.shared * piece.own; });
    };
    return IsBetterWaiting(preset) ? sum(Chosen(preset)) / sum(Worn(preset)) : 1;
}

void SteleRules::AutoEquip(int preset) const
{
    const Rows chosen = IsBetterWaiting(preset) ? Chosen(preset) : Rows(), before = Worn(preset); // else all stay where they are
    auto next = chosen.begin();
    for (int place = 0; place < EQUIP_SLOT_COUNT && next != chosen.end(); place++)
        if (IsEquipSlotOpen(place))
            Equip(*next++, place, preset);
    TellAutoEquip("passive_skill_auto_success", "passive_skill_auto_fail", before, preset);
}

// --- for others -------------------------------------------------------------------------------------------------------

void SteleRules::ApplyOwnValuesToPlayerStat() const
{
    for (const Row* row : All())
        for (const int index : { 0, 1 })
            if (const OwnStat own = GetOwnStat(row, index); own.stat && IsOwn(row->id))
                PlayerStatUtils::AddStat(own.stat, own.value);
}

void SteleRules::RefreshRedDots() const
{
    RedDotUtils::ChangeValue(RedDotUtils::STELE_ANY_AWAKE, ContentsLockUtils::CanEnterContents("Tactics_Stele") && CanAnyAwakeLevelUp());
}
