#pragma once
#include "data/EquipmentTables.h"
#include "data/OptionTables.h"
#include "data/SkillTables.h"
#include "engine/Task.h"
#include "player/PlayerUtils.h"
#include "player/ServerManager.h"
#include <functional>

class CollectedPieces;

// One slot of random options.
class ContentsOptionInfo : public ServerInfo {
public:
    int itemId = 0;
    ContentsOptionType optionType{};
    int optionPresetId = 1, optionIndex = 0, slotIndex = 0;
    Saved<int> optionId, optionRarity; // 0: nothing has been drawn for it yet
    Saved<bool> isLocked;              // rerolls leave it alone
    double settledUntil = 0;           // in real seconds: so long nobody asks him to turn back the lock that he chose for this line
    RarityType Rarity() const { return static_cast<RarityType>(optionRarity.Get()); }
    FIELDS(ServerInfo, itemId, optionType, optionPresetId, optionIndex, slotIndex, optionId, optionRarity, isLocked)
};
class ContentsOptionInfoManager
    : public ServerManager<ContentsOptionInfoManager, ContentsOptionInfo, &ContentsOptionInfo::optionType, &ContentsOptionInfo::optionPresetId,
          &ContentsOptionInfo::optionIndex, &ContentsOptionInfo::itemId, &ContentsOptionInfo::slotIndex> {
public:
    void RefreshServerInfo() override;
};

NAMED_ENUM(TacticOptionCategory, Skill, PassiveSkill, Pet, Stele)

// Who has random options: a piece of equipment, a costume, something of the tactics, or the blood of a rank.
struct OptionOwner {
    ContentsOptionType type{};
    int optionIndex = 0; // of the list from which its options are drawn, and of their price
    int itemId = 0;      // its number among all of its type
    int count = 0;       // of slots

    OptionOwner() = default;
    explicit OptionOwner(const MetaEquipmentInfo& row);
    explicit OptionOwner(const MetaCostumeInfo& row);
    OptionOwner(TacticOptionCategory category, const MetaTacticsInfo& row);
    static OptionOwner Blood(int promotionId);
    friend bool operator==(const OptionOwner&, const OptionOwner&) = default;

    // What the number says.
    static constexpr int unit = 10000;
    int Kind() const { return itemId / unit; } // an EquipType or a TacticOptionCategory
    int Id() const { return type == ContentsOptionType::Costume ? itemId : itemId % unit; }
};

// Random options: stats that are drawn anew for a price, until the player likes them. The server draws. All slots exist three times,
// in presets of their own, of which one is in force.
namespace ContentsOptionUtils {
using Option = MetaContentsOptionInfo;
inline constexpr int presetCount = 3;

const MetaImageInfo* FindRow(const OptionOwner& owner);          // his own; null for blood
std::vector<OptionOwner> GetNeighbours(const OptionOwner& like); // all that the player can go through, of the same type
std::string GetTypeText(const OptionOwner& owner);               // "Weapon Options"

const Option* FindMetaContentsOptionInfo(const OptionOwner& owner, int optionId);
MetaRows<Option> GetOptions(const OptionOwner& owner); // that can be drawn for it

// An owner's slots. Those that don't exist yet are made, empty.
std::vector<ContentsOptionInfo*> GetSlots(const OptionOwner& owner, int preset = PlayerUtils::GetContentsOptionPresetId());
void InitPresetIfEmpty(int preset); // for all that the player owns
void ChoosePreset(int preset);

double ComputeOptionValue(const Option& option, RarityType rarity); // 0.05 for 5 %
std::string GetContentsOptionValueString(const Option& option, RarityType rarity);
struct Drawn {
    int optionId = 0;
    RarityType rarity{};
};
Drawn GetRandomOptionInfo(const OptionOwner& owner, RarityType highest); // for the show while it rolls

const MetaContentsOptionPriceInfo* FindMetaContentsOptionPriceInfo(const OptionOwner& owner);
double GetRollPrice(const OptionOwner& owner); // of one roll, with its locked slots

// --- whether he should roll
double GetGain(const Option& option, RarityType rarity); // of his strength, by the stats that he has now: 0.05 for 5 %
bool IsPrecious(const ContentsOptionInfo& slot);         // it isn't lost unasked
inline constexpr double mostRolls = 20;                  // at a touch
inline constexpr double aVisit = 3600;                   // seconds: he remembers which lines he has locked
struct Plan {
    double gain = 1;                         // how many times stronger it is likely to make him
    double price = 0;                        // of all its rolls; 0: he can't pay any
    std::vector<ContentsOptionInfo*> toTurn; // whose lock is turned before the next one, the finest first
    double GainForPrice() const { return price > 0 ? (gain - 1) / price : 0; }
};
// By what each line is worth to him now, and what luck brings on average: the next roll and its locks with the most gain for their price. Blood may
// get several, for its stones are good for nothing else.
Plan PlanRolls(const OptionOwner& owner);
bool CanFillBlood(int rank);                  // its lines are still empty, and he can pay the first ones
std::optional<OptionOwner> FindBloodToRoll(); // the rank where that is most; none: his lines are better than what he can pay would bring
double ExpectGainOfBlood();                   // in all ranks, as far as his stones go

bool RefusesChange(); // and says why: in the fight for the next stage while that has a preset of its own

// Asks the server for up to so many rolls of what isn't locked, and pays for those that it took. None when it refuses or can't be
// reached: then nothing has changed. It goes on without the screen that asked. The hero's strength would give the result away: it
// follows once `show` has ended.
struct Rolled {
    std::vector<int> slots;
    int rolls = 0;
};
Task<Rolled> ChangeContentsOption(OptionOwner owner, int rolls, std::function<Task<>(const Rolled&)> show = {});

void ApplyToPlayerStat(const OptionOwner& owner);                                                                               // the preset in force
void ForEachOwnedTactics(const std::function<void(const OptionOwner&, const CollectedPieces&, const MetaTacticsInfo&)>& visit); // that has options
}
