#pragma once
#include "data/EquipmentTables.h"
#include "data/MissionTables.h"
#include "player/ServerManager.h"
#include <optional>

// A piece that the player owns. The first copy is the piece itself; `amount` counts the spare ones.
class EquipmentItemInfo : public ServerInfo {
public:
    int itemId = 0;
    Saved<double> amount, level, awakeLevel;
    EquipType equipType{};
    FIELDS(ServerInfo, itemId, amount, level, awakeLevel, equipType)
};
class EquipmentItemInfoManager : public ServerManager<EquipmentItemInfoManager, EquipmentItemInfo, &EquipmentItemInfo::equipType, &EquipmentItemInfo::itemId> {
};

// What is worn of each kind. All presets wear the same.
class EquipInfo : public ServerInfo {
public:
    EquipType equip_type{};
    Saved<int> curr_equip_id; // 0: nothing
    FIELDS(ServerInfo, equip_type, curr_equip_id)
};
class EquipInfoManager : public ServerManager<EquipInfoManager, EquipInfo, &EquipInfo::equip_type> {};

// What sets the six kinds apart. All their rules are the same.
struct EquipKind {
    const char* deed;              // as Deeds call it
    const char* lockId;            // the content that opens it; empty: open from the start
    std::string_view dot, mythDot; // something to do; a myth can be made
    std::optional<GuideQuestType> levelQuest, equipQuest;
};

enum class MythCheck { Allowed, AwakenFirst, Lacking };

// Weapons, armour, accessories, wallets, bells and swords. Copies of a piece merge into the next one or awaken it; all pieces that are
// owned add their stats, the worn one of each kind adds more.
namespace EquipUtils {
using Row = MetaEquipmentInfo;
using Rows = std::vector<const Row*>;

const EquipKind& Kind(EquipType type);
bool IsOpen(EquipType type);
const Row* FindEquipmentInfo(Name dataId);
const Row* FindEquipmentInfo(EquipType type, int id);
MetaRows<Row> FindEquipmentInfos(EquipType type); // the weakest first
std::string GetRarityName(const Row& row);        // with its grade: "Elite High"
Rows FindShowEquipmentInfos(EquipType type);      // without those that wait for another one
const Row* FindNextEquipmentInfo(const Row& row); // what a merge makes; null after the last

// --- how a piece stands
bool IsOwnEquipment(const Row& row);
double GetEquipmentAmount(const Row& row); // spare copies
double GetEquipmentLevel(const Row& row);
double GetEquipmentMaxLevel(const Row& row); // rises with each awakening
bool IsMaxLevelEquip(const Row& row);
double GetEquipmentAwakeLevel(const Row& row);
int GetEquipRarityTypeCount(EquipType type, RarityType rarity); // different pieces that are owned
double ComputeEquipLevelSum(EquipType type);

// --- copies, levels, awakening
void AddEquipment(const Row& row, double amount); // negative: copies are spent
double GetEquipmentLevelUpPrice(const Row& row);
void AddEquipmentLevel(const Row& row); // pays nothing
bool BuyEquipmentLevel(const Row& row);
bool IsMaxAwakeLevel(const Row& row);
bool CanAwakeLevelUp(const Row& row);
bool CanAnyEquipAwake(EquipType type);
bool AddEquipmentAwakeLevel(const Row& row);    // one, and pays for it
void AddEquipmentAllAwakeLevel(EquipType type); // as far as the copies go

// --- merging, and the myths, which are made of the piece before them
bool LeadsToMerge(const Row& row); // once there are copies enough; from the best Legend on only a make leads further
bool CanEquipMerge(const Row& row, double times = 1);
bool CanAllMerge(EquipType type);        // any piece of it
bool CanAnyEquipMerge();                 // of all kinds
const Row* FindToAwaken(EquipType type); // the worn one, once it can grow no further otherwise
bool IsAwakeningFirst(EquipType type);   // all of them: it helps the codex, and merging still makes as many of the worn piece and of finer ones
const Row* FindToRoll(EquipType type);   // the worn one, if new options would make him stronger
const Row* FindMerged(EquipType type);   // the finest that merging makes; null: none finer than the worn one
void MergeEquip(const Row& row, double times, ItemAmounts& gained);
ItemAmounts MergeAll(EquipType type); // from the weakest up, so that one merge feeds the next
MythCheck CanMakeRarityMyth(const Row& row);
void MakeRarityMythEquip(const Row& row);
bool CanDisassemble(const Row& row);
void Disassemble(const Row& row, double amount); // spare copies become materials

// --- what is worn
int GetCurrEquipId(EquipType type); // 0: nothing
const Row* GetCurrentEquipInfo(EquipType type);
bool IsEquipped(const Row& row);
void SetEquipInfo(const Row& row);
const Row* ComputeAutoEquip(EquipType type); // the best that is owned; null: none
bool IsBetterWaiting(EquipType type);
void AutoEquip(EquipType type); // and says so
// The piece to which his stones bring most, by the stats that it gives to who owns it and who wears it; null: he can't pay a level of any, or another
// kind gains much more. `present`: is raised now.
const Row* FindToRaise(EquipType type, const Row* present = nullptr);
bool CanRaise(EquipType type);         // any piece
bool IsNewcomerNext(EquipType type);   // a finer piece, which will be better than the worn one
double GetGainInReach(EquipType type); // so many times as much of its stats once all is merged, all stones are used and the best is worn
// What the pointer serves on a kind's buttons. Swords have no quests of their own: there it goes from merging to wearing to raising.
std::optional<GuideQuestType> StepToEquip(EquipType type);
std::optional<GuideQuestType> StepToRaise(const Row& row); // none: another piece comes first

void ApplyEquipValuesToPlayerStat();
void TriggerRefreshRedDots(EquipType type); // once at the end of the frame, however many copies come
}
