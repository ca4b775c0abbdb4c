#include "tactics/TacticsRules.h"
#include "battle/ElementUtils.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StatKeyUtils.h"
#include "displays/GainItemPopup.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "player/ContentsLockUtils.h"
#include "player/Deeds.h"
#include "player/ServerSaveUtils.h"
#include "quests/Gains.h"
#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>
#include <ranges>
#include <set>

using Row = MetaTacticsInfo;

static constexpr double dearerThanAnything = std::numeric_limits<double>::max();

static bool IsMyth(const Row& row) { return row.rarityType == static_cast<int>(RarityType::Myth); }

// --- how a piece stands -----------------------------------------------------------------------------------------------

bool CollectedPieces::OwnsAny() const
{
    return std::ranges::any_of(All(), [this](const Row* row) { return IsOwn(row->id); });
}

double CollectedPieces::GetAmount(int id) const
{
    const TacticsInfo* record = FindRecord(id);
    return record ? record->amount.Get() : 0;
}
double CollectedPieces::GetAmount(Name dataId) const
{
    const Row* row = FindMetaInfo(dataId);
    return row ? GetAmount(row->id) : 0;
}
int CollectedPieces::GetLevel(int id) const
{
    const TacticsInfo* record = FindRecord(id);
    return record ? record->level.Get() : 0;
}
int CollectedPieces::GetAwakeLevel(int id) const
{
    const TacticsInfo* record = FindRecord(id);
    return record ? record->awakenLevel.Get() : 0;
}

double CollectedPieces::GetMaxLevel(const Row* row) const { return row ? row->maxLevelReinforceData.GetValue(GetAwakeLevel(row->id)) : 0; }
double CollectedPieces::GetLevelUpPriceAmount(const Row* row) const
{
    return row ? row->levelUpPriceReinforceData.GetValue(GetLevel(row->id)) : dearerThanAnything;
}

TacticsCheck CollectedPieces::CanLevelUp(const Row* row) const
{
    if (!row)
        return TacticsCheck::NoRow;
    if (!IsOwn(row->id))
        return TacticsCheck::NotOwned;
    if (!ItemUtils::HasItem(row->levelUpPriceId, GetLevelUpPriceAmount(row)))
        return TacticsCheck::Lacking;
    return IsMaxLevel(row) ? TacticsCheck::Full : TacticsCheck::Allowed;
}

void CollectedPieces::Gain(const Row& row, double amount) const
{
    if (TacticsInfo* record = FindRecord(row.id)) {
        record->amount += amount;
        return;
    }
    TacticsInfo& first = AddRecord(row.id);
    first.amount = amount - 1;
    first.level = 1;
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat); // it helps from now on, by being owned
}

bool CollectedPieces::BuyLevel(const Row* row) const
{
    if (CanLevelUp(row) != TacticsCheck::Allowed)
        return false;
    ItemUtils::AddItemWithEvent(row->levelUpPriceId, -GetLevelUpPriceAmount(row));
    ++FindRecord(row->id)->level;
    return true;
}

static CollectedPieces::OwnStat OwnStatAt(const CollectedPieces::Row& row, int index, double level)
{
    return index == 0 ? CollectedPieces::OwnStat{ row.ownStatId01, row.ownParam01.GetValue(level) }
                      : CollectedPieces::OwnStat{ row.ownStatId02, row.ownParam02.GetValue(level) };
}
CollectedPieces::OwnStat CollectedPieces::GetOwnStat(const Row* row, int index) const
{
    return row && (index == 0 || index == 1) ? OwnStatAt(*row, index, GetLevel(row->id)) : OwnStat();
}
std::string CollectedPieces::GetOwnStatDescText(const Row& row, int index, int level)
{
    const OwnStat own = OwnStatAt(row, index, level);
    return own.stat ? StatKeyUtils::GetDescWithParam(own.stat, own.value) : "";
}

bool CollectedPieces::CanAnyAwakeLevelUp() const
{
    return std::ranges::any_of(All(), [this](const Row* row) { return CanAwakeLevelUp(row) == TacticsCheck::Allowed; });
}

int CollectedPieces::GetEquippedIndex(const Row* row, int preset) const
{
    for (int place = 0; row && place < PlaceCount(); place++)
        if (GetEquipDataId(place, preset) == row->id)
            return place;
    return -1;
}
bool CollectedPieces::IsUnequippedAllSlots(int preset) const
{
    return std::ranges::all_of(std::views::iota(0, PlaceCount()), [&](int place) { return GetEquipDataId(place, preset) == -1; });
}
bool CollectedPieces::HasUnworn(int preset) const
{
    return std::ranges::any_of(All(), [&](const Row* row) { return IsOwn(row->id) && !IsEquipped(row, preset); });
}

void CollectedPieces::UnequipAll(int preset) const
{
    for (int place = 0; place < PlaceCount(); place++)
        UnEquip(GetEquipMetaInfo(place, preset), preset);
}
bool CollectedPieces::IsBetterWaiting(int preset) const
{
    return std::ranges::any_of(Chosen(preset), [&](const Row* row) { return !IsEquipped(row, preset); });
}

CollectedPieces::Rows CollectedPieces::Worn(int preset) const
{
    Rows worn;
    for (int place = 0; place < PlaceCount(); place++)
        if (const Row* row = GetEquipMetaInfo(place, preset))
            worn.push_back(row);
    return worn;
}

// By its rarity. What only raises an element comes behind all that strikes: first what raises the finest of these.
static double WorthOf(const Row& row)
{
    if (row.role != TacticsRole::RaisesElement)
        return 1 + row.rarityType;
    double worth = 0.1;
    TacticsKinds::ForEach([&](TacticsType, auto kind) {
        for (const Row* one : kind()->All())
            if (one->role == TacticsRole::Strikes && one->elementTypes == row.elementTypes && kind()->IsOwn(one->id))
                worth = std::max(worth, 0.2 + 0.1 * one->rarityType);
    });
    return worth + 0.01 * row.rarityType;
}

double CollectedPieces::GetWorth(const Row& row) const
{
    if (!WorksWhileWorn(row))
        return 0;
    const bool grows = row.role != TacticsRole::RaisesElement; // it adds some to the others, not as many times as much as its level says
    return GetFirstWorth(row) * (grows ? row.levelParams[0].GetValue(std::max(GetLevel(row.id), 1)) / row.levelParams[0].GetValue(1) : 1);
}

double CollectedPieces::GetFirstWorth(const Row& row) const { return WorthOf(row); }
double TacticsRules::GetFirstWorth(const Row& row) const
{
    return row.strikes > 0 ? PlayerStatUtils::GetWorthOfStrikes(row.strikes, traits.attackMethod, row.elementTypes) : WorthOf(row);
}

double CollectedPieces::GetWorthOfNextLevel(const Row& row) const
{
    const ReinforceData& effect = row.levelParams[0];
    const double level = GetLevel(row.id);
    return GetFirstWorth(row) * (effect.GetValue(level + 1) - effect.GetValue(level)) / effect.GetValue(1);
}

CollectedPieces::Rows CollectedPieces::WorthRaising(int preset) const
{
    Rows rows = Worn(preset);
    std::erase_if(rows, [](const Row* row) { return !WorksWhileWorn(*row); });
    std::ranges::stable_sort(rows, {}, [this](const Row* row) { return std::tuple(GetLevelUpPriceAmount(row) / GetWorthOfNextLevel(*row), -row->priority); });
    return rows;
}
const Row* CollectedPieces::FindToRaise(int preset) const
{
    using namespace PlayerStatUtils;
    const double present = CompareCombatPoint(nullptr, nullptr);
    StatChanges shares; // how many times stronger one more of each makes him
    const auto grown = [](const ReinforceData& effect, double level) { return effect.GetValue(level + 1) - effect.GetValue(level); };
    const auto gainForPrice = [&](const Row* row) {
        if (CanLevelUp(row) != TacticsCheck::Allowed)
            return 0.0;
        const double level = GetLevel(row->id);
        double gain = 0;
        for (const auto& [stat, effect] : { std::pair(row->ownStatId01, &row->ownParam01), std::pair(row->ownStatId02, &row->ownParam02) }) {
            const auto [share, isNew] = shares.try_emplace(stat);
            if (isNew) {
                const StatChanges one{ { stat, 1 } };
                share->second = CompareCombatPoint(&one, nullptr) / present - 1;
            }
            gain += share->second * grown(*effect, level);
        }
        if (row->role == TacticsRole::Strikes && WorksWhileWorn(*row) && IsEquipped(row, preset))
            gain += Gains::OfStrikes(GetWorthOfNextLevel(*row)) - 1;
        constexpr double worn = 2; // he expects to raise these, and some do more than his strength tells
        return gain / GetLevelUpPriceAmount(row) * PreferBegun(level) * (IsEquipped(row, preset) ? worn : 1);
    };
    return BestOf(All(), gainForPrice).value_or(nullptr);
}

// The finest that stays behind though it is finer than one of these: it only raises an element, with which little of his strikes.
static const Row* FindLeftOut(const CollectedPieces& pieces, const CollectedPieces::Rows& worn)
{
    const Row* left = nullptr;
    for (const Row* row : pieces.All())
        if (row->role == TacticsRole::RaisesElement && pieces.IsOwn(row->id) && std::ranges::find(worn, row) == worn.end()
            && std::ranges::any_of(worn, [row](const Row* one) { return one->rarityType < row->rarityType; }) && (!left || left->rarityType < row->rarityType))
            left = row;
    return left;
}

// The finer piece is chosen whatever its level. Where a raised one has given way to it, the player hears what to raise now.
void CollectedPieces::TellAutoEquip(const char* success, const char* fail, const Rows& wornBefore, int preset) const
{
    const Rows worn = Worn(preset);
    const auto levelOf = [this](const Row* row) { return GetLevel(row->id); };
    const auto without = [](Rows rows, const Rows& others) {
        std::erase_if(rows, [&](const Row* row) { return std::ranges::find(others, row) != others.end(); });
        return rows;
    };
    const Rows come = without(worn, wornBefore), gone = without(wornBefore, worn);
    const bool isNews = !come.empty() || !gone.empty();
    std::string text = LocalUtils::GetLocalText(worn.empty() ? fail : isNews ? success : "equipAutoSame");
    const Rows next = WorthRaising(preset);
    if (const auto myth = std::ranges::find_if(come, [](const Row* row) { return IsMyth(*row); }); myth != come.end())
        text += "\n" + Format(Text("tactics_mythJoins"), Text((*myth)->localId));
    else if (!next.empty() && !come.empty() && !gone.empty() && levelOf(next.front()) < levelOf(*std::ranges::max_element(gone, {}, levelOf)))
        text += "\n" + Format(Text("tactics_raiseNewcomer"), Text(next.front()->localId), GetLevel(next.front()->id));
    else if (const Row* left = FindLeftOut(*this, worn))
        text += "\n" + Format(Text("tactics_raisesOnly"), Text(left->localId), Text(ElementUtils::FindElementalInfo(left->elementTypes.front())->localId));
    ToastPopup::CreatePopup(text, { .place = ToastPlace::overList, .isDone = !worn.empty() }).Forget();
}

// --- copies, levels, awakening ----------------------------------------------------------------------------------------

void TacticsRules::TellInfo(int id) const { EventUtils::TriggerEventListenerEndOfFrame(traits.infoEvent, id); }

void TacticsRules::AddAmount(const Row* row, double amount) const
{
    if (!row)
        return;
    Gain(*row, amount);
    TellInfo(row->id);
    EventUtils::TriggerEventListenerEndOfFrame(traits.redDotEvent);
}

bool TacticsRules::AddLevel(const Row* row) const
{
    if (!BuyLevel(row))
        return false;
    Deeds::Report(Deed::LevelRaised, traits.deed);
    TellInfo(row->id);
    EventUtils::TriggerEventListenerEndOfFrame(traits.redDotEvent);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshGuideQuest); // one asks for it
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return true;
}

double TacticsRules::GetAwakenPriceAmount(const Row* row) const
{
    if (!row)
        return dearerThanAnything;
    return IsAwakeMaxLevel(row) ? 0 : row->requireAwakeAmount.GetValue(GetAwakeLevel(row->id));
}

TacticsCheck TacticsRules::CanAwakeLevelUp(const Row* row) const
{
    if (!row)
        return TacticsCheck::NoRow;
    if (!IsOwn(row->id))
        return TacticsCheck::NotOwned;
    if (GetAmount(row->id) < GetAwakenPriceAmount(row))
        return TacticsCheck::Lacking;
    return IsAwakeMaxLevel(row) ? TacticsCheck::Full : TacticsCheck::Allowed;
}

void TacticsRules::Awaken(const Row& row) const
{
    ItemUtils::AddItemWithEvent(row.dataId, -GetAwakenPriceAmount(&row)); // its own copies
    ++FindRecord(row.id)->awakenLevel;
}

bool TacticsRules::AddAwakenLevel(const Row* row) const
{
    if (CanAwakeLevelUp(row) != TacticsCheck::Allowed)
        return false;
    Awaken(*row);
    EventUtils::TriggerEventListener(traits.infoEvent, row->id);
    EventUtils::TriggerEventListenerEndOfFrame(traits.redDotEvent);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return true;
}

void TacticsRules::AddAwakenAllLevel() const
{
    for (const Row* row : All()) {
        const int before = GetAwakeLevel(row->id);
        while (CanAwakeLevelUp(row) == TacticsCheck::Allowed)
            Awaken(*row);
        if (GetAwakeLevel(row->id) > before)
            EventUtils::TriggerEventListener(traits.infoEvent, row->id);
    }
    ToastPopup::CreatePopup("awakeAll_success", { .place = ToastPlace::overList, .isDone = true }).Forget();
    EventUtils::TriggerEventListenerEndOfFrame(traits.redDotEvent);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

// --- what others count ------------------------------------------------------------------------------------------------

bool TacticsRules::GetAniLevelUp() const
{
    return std::ranges::any_of(Owned(), [](const TacticsInfo* record) { return record->level >= 2; });
}

template<class Things, class Value>
static int Sum(const Things& things, Value&& value)
{
    int sum = 0;
    for (const auto* thing : things)
        sum += value(*thing);
    return sum;
}
int TacticsRules::GetLevelSum() const
{
    return Sum(Owned(), [](const TacticsInfo& record) { return record.level.Get(); });
}
int TacticsRules::GetAwakeLevelSum() const
{
    return Sum(Owned(), [](const TacticsInfo& record) { return record.awakenLevel.Get(); });
}

static bool HasElement(const std::vector<ElementType>& elements, ElementType element) { return std::ranges::find(elements, element) != elements.end(); }
int TacticsRules::GetLevelSumWithElementType(ElementType elementType) const
{
    return Sum(All(), [&](const Row& row) { return HasElement(row.elementTypes, elementType) ? GetLevel(row.id) : 0; });
}
int TacticsRules::GetAwakeLefvelWithElementType(ElementType elementType) const
{
    return Sum(All(), [&](const Row& row) { return HasElement(row.elementTypes, elementType) ? GetAwakeLevel(row.id) : 0; });
}
int TacticsRules::GetMaxLevelSumWithElementType(ElementType elementType) const
{
    return Sum(MetaTacticsMasteryUtils::Infos,
        [&](const MetaTacticsMasteryInfo& row) { return row.type == traits.type && HasElement(row.elementTypes, elementType) ? row.maxLevel : 0; });
}
std::pair<int, int> TacticsRules::GetAwakeLevelSum(const std::vector<Name>& dataIds) const
{
    std::pair<int, int> sums;
    for (const Name dataId : dataIds)
        if (const Row* row = FindMetaInfo(dataId)) {
            sums.first += GetAwakeLevel(row->id);
            sums.second += row->maxAwakenLevel;
        }
    return sums;
}

// --- what is worn -----------------------------------------------------------------------------------------------------

int TacticsRules::GetEquipDataId(int place, int preset) const
{
    const TacticsEquipInfo* worn = FindPlaces(preset);
    return worn && place >= 0 && place < traits.places ? worn->places[static_cast<std::size_t>(place)].Get() : -1;
}

bool TacticsRules::IsPlaceOpen(int place) const
{
    const char* lock = traits.placeLocks[static_cast<std::size_t>(place)];
    return !lock || ContentsLockUtils::CanEnterContents(lock);
}

bool TacticsRules::IsEquippedAllSlots(int preset) const
{
    FindPlaces(preset, Absent::Added);
    for (int place = 0; place < traits.places && IsPlaceOpen(place); place++)
        if (GetEquipDataId(place, preset) == -1)
            return false;
    return true;
}

int TacticsRules::GetCanEquipIndex(int preset) const
{
    if (FindPlaces(preset))
        for (int place = 0; place < traits.places; place++)
            if (GetEquipDataId(place, preset) == -1)
                return place;
    return -1;
}

// Others of its element that aren't myths themselves.
int TacticsRules::CountCompany(const Row& myth, int exceptPlace, int preset) const
{
    int company = 0;
    for (int place = 0; place < traits.places; place++)
        if (const Row* other = GetEquipMetaInfo(place, preset); other && place != exceptPlace)
            company += !IsMyth(*other) && other->mainElement == myth.mainElement;
    return company;
}

void TacticsRules::TellEquipChange() const
{
    RefreshAnyEquipRedDot();
    EventUtils::TriggerEventListenerEndOfFrame(traits.equipEvent);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
}

static constexpr int companyOfMyth = 2;

void TacticsRules::Equip(const Row* row, int place, int preset, MythRule mythRule) const
{
    if (!row || place < 0)
        return;
    if (place >= traits.places)
        return ToastPopup::CreatePopup(traits.texts.placesOver, { ToastPlace::overPieces }).Forget();
    if (!IsOwn(row->id))
        return;
    if (!IsPlaceOpen(place))
        return ToastPopup::CreatePopup(ContentsLockUtils::GetLockMsg(traits.placeLocks[static_cast<std::size_t>(place)]), { ToastPlace::overPieces }).Forget();
    if (mythRule == MythRule::Checked && !CanStand(*row, place, preset))
        return ToastPopup::CreatePopup(traits.texts.mythFail, { ToastPlace::overPieces }).Forget();
    TellFight(*row, preset);
    Put(*row, place, preset);
}

// What is laid out for another fight changes nothing in the one that runs.
void TacticsRules::TellFight(const Row& row, int preset) const
{
    if (traits.onEquip && preset == PlayerUtils::GetCurrentPresetId())
        traits.onEquip(row);
}

void TacticsRules::Put(const Row& row, int place, int preset) const
{
    const int previous = GetEquipDataId(place, preset);
    TacticsEquipInfo& worn = *FindPlaces(preset, Absent::Added);
    UnEquip(&row, preset);
    worn.places[static_cast<std::size_t>(place)] = row.id;
    TellEquipChange();
    if (previous != -1)
        TellInfo(previous);
    TellInfo(row.id);
    Deeds::Report(Deed::Equipped, traits.deed);
}

bool TacticsRules::CanStand(const Row& row, int place, int preset) const
{
    return !traits.hasMythRule || !IsMyth(row) || CountCompany(row, place, preset) >= companyOfMyth;
}
bool TacticsRules::LacksCompany(const Row& row, int preset) const
{
    return std::ranges::none_of(std::views::iota(0, traits.places), [&](int place) { return CanStand(row, place, preset); });
}

void TacticsRules::EquipAll(const Rows& wanted, int preset) const
{
    const Rows before = Worn(preset);
    UnequipAll(preset);
    int place = 0;
    for (const Row* row : wanted) {
        if (place >= traits.places || !IsPlaceOpen(place))
            break;
        if (!CanStand(*row, place, preset))
            continue;
        if (std::ranges::find(before, row) == before.end())
            TellFight(*row, preset);
        Put(*row, place++, preset);
    }
}

void TacticsRules::UnEquip(const Row* row, int preset) const
{
    const int place = GetEquippedIndex(row, preset);
    if (place < 0)
        return;
    FindPlaces(preset)->places[static_cast<std::size_t>(place)] = -1;
    TellEquipChange();
    TellInfo(row->id);
}

void TacticsRules::AutoUnEquipMythSkill(int preset) const
{
    if (!traits.hasMythRule)
        return;
    for (int place = 0; place < traits.places; place++)
        if (const Row* row = GetEquipMetaInfo(place, preset); row && IsMyth(*row) && CountCompany(*row, place, preset) < companyOfMyth) {
            UnEquip(row, preset);
            ToastPopup::CreatePopup(Format(Text(traits.texts.mythUnequip), Text(row->localId)), { ToastPlace::overPieces }).Forget();
        }
}

TacticsRules::Rows TacticsRules::GetAutoEquipInfo(Rows rows) const
{
    if (traits.hasMythRule)
        std::erase_if(rows, [](const Row* row) { return IsMyth(*row); });
    const auto rank = [this](const Row* row) {
        return std::tuple(!IsOwn(row->id), !WorksWhileWorn(*row), -WorthOf(*row), -GetLevel(row->id), -row->priority, row->coolTime);
    };
    std::vector<std::pair<decltype(rank(nullptr)), const Row*>> ranked; // worked out once each: a worth takes long
    for (const Row* row : rows)
        ranked.emplace_back(rank(row), row);
    std::ranges::stable_sort(ranked, {}, [](const auto& one) { return one.first; });
    std::ranges::copy(ranked | std::views::values, rows.begin());
    return rows;
}

int TacticsRules::CountOpenPlaces() const
{
    int open = 0;
    while (open < traits.places && IsPlaceOpen(open))
        open++;
    return open;
}

TacticsRules::Rows TacticsRules::WornMyths(int preset) const
{
    Rows myths = Worn(preset);
    std::erase_if(myths, [](const Row* row) { return !IsMyth(*row); });
    return myths;
}

// The finest others in all places that these leave. The two finest of a myth's element are among them: without company it couldn't stay, or come.
TacticsRules::Rows TacticsRules::ChosenWith(const Rows& myths, Rows rows) const
{
    std::erase_if(rows, [this](const Row* row) { return !IsOwn(row->id); });
    const auto others = CountOpenPlaces() - std::ssize(myths);
    const auto isCompany = [&](Rows::iterator one) {
        const auto isOfIt = [&](const Row* row) { return row->mainElement == (*one)->mainElement; };
        return std::ranges::any_of(myths, isOfIt) && std::count_if(rows.begin(), one, isOfIt) < companyOfMyth;
    };
    for (auto last = rows.end(); last != rows.begin();)
        if (!isCompany(--last) && (!WorksWhileWorn(**last) || std::ssize(rows) > others))
            last = rows.erase(last);
    rows.insert(rows.end(), myths.begin(), myths.end());
    return rows;
}

bool TacticsRules::CanStandTogether(const Rows& myths) const
{
    std::set<ElementType> elements;
    for (const Row* myth : myths)
        elements.insert(myth->mainElement);
    const auto hasCompany = [this, all = All()](ElementType element) {
        return std::ranges::count_if(all, [&](const Row* row) { return !IsMyth(*row) && IsOwn(row->id) && row->mainElement == element; }) >= companyOfMyth;
    };
    return std::ssize(myths) + companyOfMyth * std::ssize(elements) <= CountOpenPlaces() && std::ranges::all_of(elements, hasCompany);
}

// Worn myths stay. Another joins them if it is worth more than what makes room for it and its company, all at the same level: it will be raised.
TacticsRules::Rows TacticsRules::Chosen(int preset) const
{
    const auto worthOf = [this](const Rows& rows) {
        return std::accumulate(rows.begin(), rows.end(), 0.0, [this](double sum, const Row* row) { return sum + GetFirstWorth(*row); });
    };
    const Rows worn = WornMyths(preset), ranked = GetAutoEquipInfo(All());
    Rows best = ChosenWith(worn, ranked);
    for (const Row* row : All())
        if (traits.hasMythRule && IsMyth(*row) && IsOwn(row->id) && !IsEquipped(row, preset)) {
            Rows myths = worn;
            myths.push_back(row);
            if (Rows next = ChosenWith(myths, ranked); CanStandTogether(myths) && worthOf(next) > worthOf(best))
                best = std::move(next);
        }
    return best;
}

int TacticsRules::FindPlaceFor(const Row& row, int preset) const
{
    Rows worn = Worn(preset), others = GetAutoEquipInfo(worn);
    worn.push_back(&row);
    for (const Row* last : others | std::views::reverse) {
        const int place = GetEquippedIndex(last, preset);
        if (std::ranges::all_of(worn, [&](const Row* one) { return CanStand(*one, place, preset); }))
            return place;
    }
    return -1;
}

// Who was worn before goes on as he is, wherever he stands now: a skill's cool time doesn't start anew. If nobody comes, his own order stays.
void TacticsRules::AutoEquip(int preset) const
{
    const Rows before = Worn(preset);
    Rows rows = IsBetterWaiting(preset) ? Chosen(preset) : Rows();
    std::erase_if(rows, [&](const Row* row) { return IsMyth(*row) && IsEquipped(row, preset); }); // these stay where they are
    auto next = rows.begin();
    for (int place = 0; place < traits.places && IsPlaceOpen(place) && next != rows.end(); place++)
        if (const Row* worn = GetEquipMetaInfo(place, preset); !worn || !IsMyth(*worn)) {
            const Row& row = **next++;
            if (std::ranges::find(before, &row) == before.end())
                TellFight(row, preset);
            Put(row, place, preset);
        }
    TellAutoEquip(traits.texts.autoSuccess, traits.texts.autoFail, before, preset);
    Deeds::Report(Deed::Equipped, traits.deed);
}

// --- fusion -----------------------------------------------------------------------------------------------------------

double TacticsRules::GetAlchemyAddAmount(int rarityType)
{
    constexpr double points[] = { 1, 1, 1, 10, 10, 100, 100, 0 };
    return rarityType >= 0 && static_cast<std::size_t>(rarityType) < std::size(points) ? points[rarityType] : 0;
}

// Numbers of copies have no bound; what a whole number can't hold stays at its end.
static std::int64_t Whole(double number)
{
    constexpr double end = 9.2e18;
    return static_cast<std::int64_t>(std::clamp(number, -end, end));
}

std::int64_t TacticsRules::GetAlchemyAmount(int id) const
{
    const TacticsAlchemyInfo* record = FindAlchemy(id);
    return record ? Whole(record->amount) : 0;
}

std::int64_t TacticsRules::ComputeAlchemyResultAmount(const Materials& materials)
{
    double points = 0;
    for (const auto& [row, copies] : materials)
        points += row ? std::trunc(copies) * GetAlchemyAddAmount(row->rarityType) : 0;
    return Whole(points);
}

bool TacticsRules::IsMaterialFor(const Row& target, const Row& row) const
{
    return row.rarityType < static_cast<int>(RarityType::Elite) || row.mainElement == target.mainElement;
}

TacticsRules::Materials TacticsRules::FindMaterials(const Row& target) const
{
    Materials spare;
    for (const Row* row : All())
        if (row->rarityType < static_cast<int>(RarityType::Myth) && CanDisassemble(row) && IsMaterialFor(target, *row))
            spare.push_back({ row, std::trunc(GetAmount(row->id)) });
    return spare;
}

bool TacticsRules::AreMythsOpen() const { return traits.makeCost && ContentsLockUtils::CanEnterContents(traits.mythLock); }
bool TacticsRules::IsFused(const Row& row) const { return traits.makeCost && IsMyth(row); }
std::int64_t TacticsRules::GetPointsInReach(const Row& target) const { return GetAlchemyAmount(target.id) + ComputeAlchemyResultAmount(FindMaterials(target)); }

// The best of its element that he has, worn or not; 0: it couldn't be worn.
static double GetWorthOfCompany(const TacticsRules& rules, const Row& myth)
{
    std::vector<double> worths;
    for (const Row* row : rules.All())
        if (!IsMyth(*row) && rules.IsOwn(row->id) && row->mainElement == myth.mainElement)
            worths.push_back(rules.GetWorth(*row));
    std::ranges::sort(worths, std::greater());
    return std::ssize(worths) < companyOfMyth ? 0 : std::accumulate(worths.begin(), worths.begin() + companyOfMyth, 0.0);
}

const Row* TacticsRules::FindNextMyth() const
{
    Rows lacking = All();
    std::erase_if(lacking, [this](const Row* row) { return !IsFused(*row) || IsOwn(row->id); });
    const auto next = std::ranges::max_element(lacking, {},
        [this](const Row* row) { return std::pair(std::min<std::int64_t>(GetPointsInReach(*row), traits.makeCost()), GetWorthOfCompany(*this, *row)); });
    return next == lacking.end() ? nullptr : *next;
}
const Row* TacticsRules::FindToFuse() const
{
    const Row* next = AreMythsOpen() ? FindNextMyth() : nullptr;
    return next && GetPointsInReach(*next) >= traits.makeCost() ? next : nullptr;
}

AlchemyCheck TacticsRules::CanAlchemy(const Row* target, const Materials& materials) const
{
    if (!target)
        return AlchemyCheck::NoTarget;
    for (const auto& [row, copies] : materials)
        if (!row || !IsMaterialFor(*target, *row) || !IsAwakeMaxLevel(row) || GetAmount(row->id) < copies)
            return AlchemyCheck::WrongMaterial;
    const int cost = traits.makeCost ? traits.makeCost() : 0;
    return cost > 0 && GetAlchemyAmount(target->id) + ComputeAlchemyResultAmount(materials) >= cost ? AlchemyCheck::Allowed : AlchemyCheck::TooFewPoints;
}

bool TacticsRules::Alchemy(const Row* target, const Materials& materials) const
{
    if (CanAlchemy(target, materials) != AlchemyCheck::Allowed)
        return false;
    for (const auto& [row, copies] : materials)
        AddAmount(row, -copies);
    const std::int64_t points = GetAlchemyAmount(target->id) + ComputeAlchemyResultAmount(materials), cost = traits.makeCost();
    FindAlchemy(target->id, Absent::Added)->amount = static_cast<double>(points % cost);
    const auto made = static_cast<double>(points / cost);
    AddAmount(target, made);
    GainItemPopup::CreatePopup(ItemAmounts{ { target->dataId, made } }, { .depthTag = UIUtils::DEPTH_40 }).Forget();
    EventUtils::TriggerEventListener(traits.infoEvent, target->id);
    ServerSaveUtils::UpdateServerInfos(traits.fusionSave);
    return true;
}

// --- copies that nothing needs any more -------------------------------------------------------------------------------

bool TacticsRules::CanAnyDisassemble() const
{
    return std::ranges::any_of(All(), [this](const Row* row) { return CanDisassemble(row); });
}

bool TacticsRules::HasSpares() const
{
    constexpr int soon = 20; // quests until he can fuse them: he would miss them then
    bool areFused = false;   // any of the kinds: the bell keeper tells him to keep them
    TacticsKinds::ForEach(
        [&](TacticsType, auto kind) { areFused |= kind()->traits.makeCost && ContentsLockUtils::OpensWithin(soon, kind()->traits.mythLock); });
    return CanAnyDisassemble() && !(areFused && traits.makeCost);
}

ItemAmounts TacticsRules::DisassembleAll() const
{
    ItemAmounts rewards;
    for (const Row* row : All()) {
        const double copies = GetAmount(row->id);
        if (!CanDisassemble(row))
            continue;
        ::AddAmount(rewards, { row->disassembleRewardItemId, copies * row->disassembleRewardItemAmount });
        ItemUtils::AddItemWithEvent(row->dataId, -copies);
    }
    ItemUtils::AddItems(rewards);
    if (!rewards.empty())
        ServerSaveUtils::UpdateServerInfos("Disassemble");
    return rewards;
}

// --- for others -------------------------------------------------------------------------------------------------------

void TacticsRules::ApplyOwnValuesToPlayerStat() const
{
    for (const Row* row : All())
        for (const int index : { 0, 1 })
            if (const OwnStat own = GetOwnStat(row, index); own.stat)
                PlayerStatUtils::AddStat(own.stat, own.value);
}

bool TacticsRules::IsOpen() const { return !traits.lock || ContentsLockUtils::CanEnterContents(traits.lock); }

void TacticsRules::RefreshRedDots() const
{
    RedDotUtils::ChangeValue(traits.anyAwake, IsOpen() && CanAnyAwakeLevelUp());
    RefreshAnyEquipRedDot();
}
void TacticsRules::RefreshAnyEquipRedDot() const
{
    const int preset = PlayerUtils::GetCurrentStagePresetId();
    RedDotUtils::ChangeValue(traits.anyEquip, IsOpen() && !IsEquippedAllSlots(preset) && IsBetterWaiting(preset)); // a free place, and something for it
}
