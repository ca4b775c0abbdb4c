#pragma once
#include "data/MetaImageInfo.h"
#include "data/SharedEnums.h"
#include "engine/Geometry.h"
#include "engine/Task.h"
#include <array>
#include <memory>
#include <optional>

enum class GuideQuestType : int;
enum class SpecialShopCondition : int;

struct PriceData {
    Name priceId;
    double priceAmount = 0;
};

// What sets a kind of summon apart for those who count it, lead to it and show it.
struct SummonKind {
    const char* deed;                      // as Deeds call it
    const char* lockId;                    // empty: it is open from the start
    Color32 ground;                        // of its card
    RarityType greatFrom;                  // pieces from this rarity on announce themselves
    SpecialShopCondition offer;            // that its first pieces may bring
    std::optional<GuideQuestType> quest{}; // that asks for it
};

struct SummonGauge {
    int level = 0;                                                              // 0: it has none
    double current = 0, maximum = 0;                                            // a maximum of 0: the last step is reached
    std::string text = {};                                                      // what a full one brings
    double drawn = 0;                                                           // so far, more or less
    bool IsEmpty() const { return level == 0 && current <= 0 && maximum <= 0; } // it has nothing to count
};
struct SummonChance {
    Name pieceId;
    float ratio = 0; // 0: it can't come now
};
struct SummonResult {
    ItemAmounts pieces; // in the order in which they came
    double mileage = 0;
    bool isPaidWithTickets = false;
};

// One of the summons that there are: of a kind of equipment, of skills, of a piece that an event favours, of gifts for the altars. Cards,
// results and chances ask it for all they show, and so look and work the same for each.
class Summon {
public:
    explicit Summon(const SummonKind& kind) : kind(kind) {}
    virtual ~Summon() = default;
    const SummonKind& kind;

    virtual std::string Title() const = 0;
    virtual Name Picture() const = 0;
    virtual Name TicketId() const = 0;
    virtual std::array<int, 3> Counts() const = 0; // of the small, the large and the huge summon
    virtual PriceData Price(int count) const = 0;  // tickets, while there are enough of them: never both
    bool IsEasilyPaid(int count) const;            // with tickets, or with diamonds of which some are left
    virtual SummonGauge Gauge() const { return {}; }
    bool IsPieceNear() const; // a few draws more, and a fine one is certain: they are worth their diamonds
    virtual bool IsOffered(int /*count*/) const { return true; }
    virtual std::string Refusal() const { return ""; } // why it has nothing to offer at all
    virtual int LevelCount() const { return 0; }       // 0: it has no levels
    virtual std::vector<SummonChance> Chances(int level) const = 0;
    virtual ItemAmount Gift() const { return {}; } // a reward for a level, which waits to be claimed
    virtual void ClaimGift() const {}
    struct LevelGift {
        ItemAmount item;
        bool isClaimed = false;
    };
    virtual LevelGift GiftOf(int /*level*/) const { return {}; } // for reaching it

    // Pays, adds what came and saves. None when it was refused, which the player has been told. One at a time: ask IsUnderWay first.
    static bool IsUnderWay();
    static Task<std::optional<SummonResult>> Start(std::shared_ptr<const Summon> summon, int count);

protected:
    virtual Task<std::optional<SummonResult>> Draw(int count) const = 0;
};
using AnySummon = std::shared_ptr<const Summon>;

namespace Summons {
std::vector<AnySummon> Common();  // equipment and the altars
std::vector<AnySummon> Tactics(); // skills, passives, pets, steles
AnySummon Of(EquipType equipType);
AnySummon OfPickup(TacticsType tacticsType, int pickupItemId, const std::string& key);
}
