/*
 * Titles, icons and frames are earned, claimed, worn and turned into stats here. Some conditions
 * are counted from deeds into saved records, others are read live from the player's progress, and
 * GetCondition hides the difference. A row that is complete but not yet owned is ready, and ready
 * rows are what light the red dot of their type. AddProfile makes a row owned; from then on its
 * stat counts, worn or not. What is worn is one id per type in PlayerInfo. The Fill constants hook
 * these functions into loading, stats, habits, item owning and red dots.
 */
#include "social/OwnProfiles.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageUtils.h"
#include "data/MetaTableMake.h"
#include "data/SkillTables.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/ToastPopup.h"
#include "growth/PromotionUtils.h"
#include "player/AutoPlay.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "start/LoadingLayer.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsRules.h"
#include <algorithm>

SERVER_TABLE(ProfileInfoManager)
SERVER_TABLE(ProfileConditionInfoManager)

namespace MetaInfoManager {
static const MetaGroups profilesByType{ META_PROFILE_INFO, &MetaProfileInfo::profileType };
}

static const MetaProfileInfo* FindRow(Name dataId) { return FirstOf(MetaInfoManager::metaProfileInfos, dataId, &MetaProfileInfo::dataId); }
MetaRows<MetaProfileInfo> ProfileUtils::FindProfileInfos(ProfileType type) { return MetaInfoManager::profilesByType.Find(type); }

// --- what is ready ----------------------------------------------------------------------------------------------------

namespace {
struct ProfileDot {
    ProfileType type;
    std::string_view dot;
} constexpr dots[] = { { ProfileType::Title, RedDotUtils::PROFILE_TITLE }, { ProfileType::Icon, RedDotUtils::PROFILE_ICON },
    { ProfileType::Frame, RedDotUtils::PROFILE_FRAME } };

// After a count only those that are off can change, after a claim only those that are on.
void RefreshRedDots(bool isOn)
{
    // A dot flips only if its present value is isOn and the rows disagree. With isOn false, a dark
    // title dot and one ready title give false != true, so the dot goes on. Dots in the other
    // state are skipped before their rows are searched, which keeps frequent counting cheap.
    for (const auto& [type, dot] : dots)
        if (RedDotUtils::GetValue(dot) == isOn
            && isOn != std::ranges::any_of(ProfileUtils::FindProfileInfos(type), [](const MetaProfileInfo* row) { return ProfileUtils::IsReady(*row); })) {
            RedDotUtils::ChangeValue(dot, !isOn);
            EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshProfile);
        }
}

// Records are keyed by the condition's enum name, the same key GetCondition looks up, so renaming
// an enumerator would orphan saved progress. The sum becomes a whole number before it is stored,
// so fractions do not build up from call to call.
void Count(int condition, Name, double amount)
{
    auto& record = ProfileConditionInfoManager::Instance()->FindOrAdd(Name(EnumName(static_cast<ProfileCondition>(condition))));
    record.progress = ToInteger(record.progress.Get() + amount);
    RefreshRedDots(false);
}
constexpr int Of(ProfileCondition condition) { return static_cast<int>(condition); }
const DeedTable counted{ DeedCounter::Profile, &Count,
    { { Deed::MinutePlayed, "", Of(ProfileCondition::Time) }, { Deed::DiamondsSpent, "", Of(ProfileCondition::DiaUse) },
        { Deed::EnemyKilled, "", Of(ProfileCondition::EnemyKill) }, { Deed::AdGoodsTaken, "", Of(ProfileCondition::WatchAD) } } };

// Adds up, over the tactics kinds, the awakening levels each one reports for this element.
int AwakeningsOf(ElementType element)
{
    int sum = 0;
    TacticsKinds::ForEach([&](TacticsType, auto rules) { sum += rules()->GetAwakeLefvelWithElementType(element); });
    return sum;
}
int AwakeningOfPet(Name pet)
{
    // A pet that is not in the table counts as awakened 10000 times, which fulfils any smaller
    // amount. If the table knows the pet but there are no rules for pets, the result is 0.
    constexpr int unknown = 10000;
    const MetaPetInfo* row = MetaInfoManager::metaPetInfos2.Find(pet);
    const auto pets = TacticsKinds::At(TacticsType::Pet);
    return !row ? unknown : pets ? pets()->GetAwakenLevel(row) : 0;
}
}

int ProfileUtils::GetCondition(ProfileCondition condition, Name param)
{
    using enum ProfileCondition;
    // Nothing is created by asking: a condition without a record simply stands at 0.
    const auto counted = [&] {
        const auto* record = ProfileConditionInfoManager::Instance()->Find(Name(EnumName(condition)));
        return record ? record->progress.Get() : 0;
    };
    switch (condition) {
    // Minutes are counted, and the integer division drops the rest: 119 gives 1, 120 gives 2.
    case Time: return counted() / 60; // whole hours
    case StageClear: return PlayerUtils::IsServerInfo() ? PlayerUtils::CurrServerInfo()->currentHighLevel.Get() : 0;
    case Promotion: return PromotionUtils::GetMaxPromotionId();
    case TacticAwakePhysical: return AwakeningsOf(ElementType::Physical);
    case TacticAwakeMagical: return AwakeningsOf(ElementType::Magical);
    case TacticAwakeFire: return AwakeningsOf(ElementType::Fire);
    case TacticAwakeWater: return AwakeningsOf(ElementType::Water);
    case TacticAwakeWind: return AwakeningsOf(ElementType::Wind);
    case TacticAwakeThunder: return AwakeningsOf(ElementType::Thunder);
    case TacticAwakeEarth: return AwakeningsOf(ElementType::Earth);
    // The one case that uses param, as the pet to look at.
    case PetAwake: return AwakeningOfPet(param);
    case SteleAwakeSum: {
        int sum = 0;
        for (const MetaTacticsInfo* row : SteleUtils.All())
            sum += SteleUtils.GetAwakenLevel(row);
        return sum;
    }
    // Conditions without a case of their own are plain counts, such as spent diamonds, killed
    // enemies and watched ads.
    default: return counted();
    }
}

// Ownership is asked first, so a claimed row stays complete even if the live value is lower later.
// Reaching the amount exactly is enough.
bool ProfileUtils::IsConditionComplete(const MetaProfileInfo& row) { return IsOwnProfile(row) || row.conditionAmount <= GetCondition(row); }
std::string ProfileUtils::ConditionText(const MetaProfileInfo& row)
{
    const auto write = [&](double amount) { // stages are known by their names
        return row.conditionId == ProfileCondition::StageClear ? StageUtils::GetStageSimpleString(ToInteger(amount)) : FormatNumber(amount, "N0");
    };
    // The needed amount is the first argument of the localized text and the reached one the
    // second. The reached value is not capped, so it may exceed the needed one.
    return Format(Text(row.conditionLocalId), write(row.conditionAmount), write(GetCondition(row)));
}

// --- owning -----------------------------------------------------------------------------------------------------------

bool ProfileUtils::IsOwnProfile(const MetaProfileInfo& row) { return ProfileInfoManager::Instance()->Find(static_cast<int>(row.profileType), row.id); }

// Does not check the condition: Init and the item owner hand out rows directly, so whoever wants a
// claim to be earned must ask IsReady first.
bool ProfileUtils::AddProfile(const MetaProfileInfo& row, bool showToastMsg)
{
    // Indexed by the number of the profile type, so the order here has to follow the enum.
    static constexpr const char* texts[] = { "titleReceiveDesc", "profile_icon_receive_desc", "profile_frame_receive_desc" };
    if (IsOwnProfile(row))
        return false;
    // Must come before RefreshRedDots, which asks IsOwnProfile: without the record this row would
    // still look ready and keep its dot lit.
    ProfileInfoManager::Instance()->FindOrAdd(static_cast<int>(row.profileType), row.id);
    if (showToastMsg)
        ToastPopup::CreatePopup(texts[static_cast<int>(row.profileType)], { .place = ToastPlace::underTitle, .isDone = true }).Forget();
    RefreshRedDots(true);
    EventUtils::TriggerEventListener(EventName::RefreshProfile);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshStat);
    return true;
}

namespace {
// Everybody has a face.
Task<> Init()
{
    PlayerInfo* player = PlayerUtils::CurrServerInfo();
    if (!player)
        co_return;
    // Titles are missing on purpose: a player may go without one, but -1 for the icon or frame is
    // replaced at loading. As UnEquippedProfile also writes -1, a part taken off comes back as the
    // first one; AddProfile then returns false, and the id is set all the same.
    const std::pair<Saved<int>*, const char*> first[] = { { &player->equipIconId, "Icon_Promotion_00" }, { &player->equipFrameId, "Frame_Promotion_00" } };
    for (const auto& [worn, dataId] : first)
        if (const MetaProfileInfo* row = *worn == -1 ? FindRow(dataId) : nullptr) {
            ProfileUtils::AddProfile(*row, false);
            *worn = row->id;
        }
}
void ApplyOwnValuesToPlayerStat()
{
    // Goes through what is owned, not what is worn. Records whose row is no longer in the table,
    // and rows without a stat, add nothing.
    for (const auto& [key, record] : ProfileInfoManager::Instance()->CurrServerInfos())
        if (const MetaProfileInfo* row = ProfileUtils::FindProfileInfo(static_cast<ProfileType>(record->profile_type), record->profile_id); row && row->ownStat)
            PlayerStatUtils::AddStat(row->ownStat, row->ownValue);
}
ItemOwnerInfo Owner()
{
    // To the item system a profile is an item he has 1 or 0 of. The amount given is ignored, so
    // receiving five of a frame is the same as receiving one, and receiving it again changes
    // nothing.
    return { +[](Name dataId) -> double {
                const MetaProfileInfo* row = FindRow(dataId);
                return row && ProfileUtils::IsOwnProfile(*row);
            },
        +[](Name dataId, double) {
            if (const MetaProfileInfo* row = FindRow(dataId))
                ProfileUtils::AddProfile(*row, true);
        } };
}
const LoadSteps::Fill load{ LoadStep::Profile, &Init };
const StatSources::Fill stats{ StatStep::Profile, &ApplyOwnValuesToPlayerStat };

// A plain player shows his newest title, portrait and frame.
const Habits::Fill showing{ Habit::Titles,
    +[] {
        // Each ready row is claimed and put on in table order, so the last one stays on: with rows
        // 3 and 7 ready, both become owned and 7 is worn. A dark dot spares the search through its
        // type.
        for (const auto& [type, dot] : dots)
            if (RedDotUtils::GetValue(dot))
                for (const MetaProfileInfo* row : ProfileUtils::FindProfileInfos(type))
                    if (ProfileUtils::IsReady(*row) && ProfileUtils::AddProfile(*row, true))
                        ProfileUtils::EquipProfile(*row);
    } };
const ItemOwners::Fill owner{ ItemOwner::Profile, &Owner };
const RedDotSources::Fill redDots{ RedDotSource::Profile, +[] { RefreshRedDots(false); } };

// Gives the saved field itself, so assigning to the result changes what is worn. A current player
// info must exist. Whatever is neither title nor icon is taken for a frame.
Saved<int>& Worn(ProfileType type)
{
    PlayerInfo& player = *PlayerUtils::CurrServerInfo();
    return type == ProfileType::Title ? player.equipTitleId : type == ProfileType::Icon ? player.equipIconId : player.equipFrameId;
}
void Wear(ProfileType type, int id)
{
    // Stored before the event, so that listeners asking IsEquipped get the new answer.
    Worn(type) = id;
    EventUtils::TriggerEventListener(EventName::RefreshProfile);
}
}

bool ProfileUtils::IsEquipped(const MetaProfileInfo& row) { return Worn(row.profileType) == row.id; }
void ProfileUtils::EquipProfile(const MetaProfileInfo& row) { Wear(row.profileType, row.id); }
// Takes off whatever is worn of this type, without comparing it to the row's id; -1 means nothing.
void ProfileUtils::UnEquippedProfile(const MetaProfileInfo& row) { Wear(row.profileType, -1); }
