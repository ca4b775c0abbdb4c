#pragma once
#include "battle/PlayerStatUtils.h"
#include "data/SkillTables.h"
#include "engine/FeatureCalls.h"
#include "framework/EventName.h"
#include "framework/RedDotUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/QuestGoals.h"
#include "tactics/TacticsInfo.h"
#include <array>

// Why a piece can't be raised; the first reason that holds.
enum class TacticsCheck { Allowed = 1, NoRow = -1, NotOwned = -2, Lacking = -3, Full = -4 };
enum class AlchemyCheck { Allowed = 1, NoTarget = -1, WrongMaterial = -2, TooFewPoints = -3 };

// Pieces of which copies are collected: how each stands. All of their rules build on this.
//
// A null row counts as a piece that nobody has: level 0, no copies, never full, and dearer than anything.
class CollectedPieces {
public:
    using Row = MetaTacticsInfo;
    using Rows = std::vector<const Row*>;

    virtual Rows All() const = 0; // in the table's order
    virtual const Row* FindMetaInfo(int id) const = 0;
    virtual const Row* FindMetaInfo(Name dataId) const = 0;
    virtual TacticsInfo* FindRecord(int id) const = 0;

    bool IsOwn(int id) const { return FindRecord(id); }
    bool OwnsAny() const;
    double GetAmount(int id) const; // spare copies
    double GetAmount(Name dataId) const;
    int GetLevel(int id) const;
    int GetAwakeLevel(int id) const;
    int GetAwakenLevel(const Row* row) const { return row ? GetAwakeLevel(row->id) : 0; }

    double GetMaxLevel(const Row* row) const; // rises with each awakening
    bool IsMaxLevel(const Row* row) const { return row && GetLevel(row->id) >= GetMaxLevel(row); }
    double GetLevelUpPriceAmount(const Row* row) const;
    TacticsCheck CanLevelUp(const Row* row) const;
    bool IsAwakeMaxLevel(const Row* row) const { return row && GetAwakenLevel(row) >= row->maxAwakenLevel; }

    virtual bool AddLevel(const Row* row) const = 0;               // one, and pays for it
    virtual double GetAwakenPriceAmount(const Row* row) const = 0; // in copies
    virtual TacticsCheck CanAwakeLevelUp(const Row* row) const = 0;
    virtual bool AddAwakenLevel(const Row* row) const = 0; // one, and pays for it
    bool CanAnyAwakeLevelUp() const;

    // What is worn in a preset. Places count from 0.
    virtual int PlaceCount() const = 0;
    virtual bool IsPlaceOpen(int place) const = 0;
    virtual int GetEquipDataId(int place, int preset) const = 0; // its number, -1: nothing
    virtual const Row* GetEquipMetaInfo(int place, int preset) const = 0;
    int GetEquippedIndex(const Row* row, int preset) const; // -1: nowhere
    bool IsEquipped(const Row* row, int preset) const { return GetEquippedIndex(row, preset) >= 0; }
    virtual void UnEquip(const Row* row, int preset) const = 0;
    void UnequipAll(int preset) const;
    Rows Worn(int preset) const;
    virtual void AutoEquip(int preset) const = 0;
    virtual Rows Chosen(int preset) const = 0; // by AutoEquip: one for each place it may fill, or as many as he owns that do something there
    bool IsUnequippedAllSlots(int preset) const;
    bool HasUnworn(int preset) const;
    bool IsBetterWaiting(int preset) const; // AutoEquip would bring a piece that isn't worn
    double GetWorth(const Row& row) const;  // of what it does while it is worn, at its level; the hero's own blows are worth 4
    double GetWorthOfNextLevel(const Row& row) const;
    Rows WorthRaising(int preset) const;      // of what is worn, the one first whose next level brings most for its price
    const Row* FindToRaise(int preset) const; // the first of these that can be paid, else any; null: there is none

    // What its effect is worth now; `parameter` counts from 0.
    double GetLevelParam(const Row& row, std::size_t parameter) const { return row.levelParams[parameter].GetValue(GetLevel(row.id)); }
    double GetAwakeParam(const Row& row, std::size_t parameter) const { return row.awakeParams[parameter].GetValue(GetAwakeLevel(row.id)); }
    static bool WorksWhileWorn(const Row& row) { return row.levelParams[0].GetValue(1) != 0; } // others help by being owned alone

    // What each piece brings by being owned. There are two, and either may lack its stat.
    struct OwnStat {
        StatId stat;
        double value = 0;
    };
    OwnStat GetOwnStat(const Row* row, int index) const;
    static std::string GetOwnStatDescText(const Row& row, int index, int level);

protected:
    constexpr CollectedPieces() = default;
    ~CollectedPieces() = default;
    virtual TacticsInfo& AddRecord(int id) const = 0;
    virtual double GetFirstWorth(const Row& row) const; // at its first level
    void TellAutoEquip(const char* success, const char* fail, const Rows& wornBefore, int preset) const;
    void Gain(const Row& row, double amount) const; // the first copy is the piece itself
    bool BuyLevel(const Row* row) const;            // if it can be raised
};

// The rules of active skills, and with the same code those of passives and pets: copies, levels, awakening, places in presets, fusion.
// A kind says in its Traits what sets it apart; see SkillUtils for how little that is.
//
// Every change is told at the end of the frame by the kind's events, and goes with the next save. Refusals of Equip and AutoEquip are
// told to the player, all others are the caller's to tell.
class TacticsRules : public CollectedPieces {
public:
    struct Traits {
        TacticsType type;
        AttackMethod attackMethod;             // of what strikes
        const char* deed;                      // as Deeds call it
        int places;                            // in each preset
        std::array<const char*, 6> placeLocks; // the content that opens each; null: open from the start
        const char* lock;                      // of the whole kind, whose dots stay off until it opens; null: there is none
        const char* mythLock;                  // of its myths, which aren't shown before; null: they always are
        EventName infoEvent, redDotEvent, equipEvent;
        std::string_view anyAwake, anyEquip; // its dots
        bool hasMythRule;                    // a myth needs two others of its element. The game doesn't take it off
        struct Texts {
            const char *placesOver, *autoSuccess, *autoFail, *mythFail, *mythUnequip, *mythCondition, *cantAwake, *lack;
        } texts;
        const char* levelSound;
        GuideQuestType equipQuest, levelQuest;
        int (*makeCost)(); // points for a copy of a myth; null: no fusion
        const char* fusionSave;
        void (*onEquip)(const Row& row); // before it takes its place in the preset in force; null: nothing
    };
    const Traits& Kind() const { return traits; }

    bool IsOpen() const;

    // --- copies, levels, awakening
    double GetSkillCount() const { return static_cast<double>(Owned().size()); }
    void AddAmount(Name dataId, double amount) const { AddAmount(FindMetaInfo(dataId), amount); }
    void AddAmount(const Row* row, double amount) const; // negative: they are spent
    bool AddLevel(const Row* row) const override;
    double GetAwakenPriceAmount(const Row* row) const override; // 0 at the last awakening
    TacticsCheck CanAwakeLevelUp(const Row* row) const override;
    bool AddAwakenLevel(const Row* row) const override;
    void AddAwakenAllLevel() const; // as far as the copies go

    // --- what others count
    bool GetAniLevelUp() const; // one has been raised
    int GetLevelSum() const;
    int GetAwakeLevelSum() const;
    int GetLevelSumWithElementType(ElementType elementType) const;
    int GetAwakeLefvelWithElementType(ElementType elementType) const;
    int GetMaxLevelSumWithElementType(ElementType elementType) const;             // that its mastery can reach
    std::pair<int, int> GetAwakeLevelSum(const std::vector<Name>& dataIds) const; // and how high it can get

    // --- what is worn in a preset
    int PlaceCount() const override { return traits.places; }
    bool IsPlaceOpen(int place) const override;
    int GetEquipDataId(int place, int preset) const override;
    bool IsEquippedAllSlots(int preset) const; // all that are open
    int GetCanEquipIndex(int preset) const;    // the first free one, open or not; -1: none

    enum class MythRule { Checked, Ignored };
    void Equip(const Row* row, int place, int preset, MythRule mythRule = MythRule::Checked) const;
    void UnEquip(const Row* row, int preset) const override;
    bool CanStand(const Row& row, int place, int preset) const; // a myth has company there, without what is worn in that place
    bool LacksCompany(const Row& row, int preset) const;        // wherever it would stand
    int FindPlaceFor(const Row& row, int preset) const;         // of what AutoEquip would leave out first, and no myth loses its company; -1: none
    void EquipAll(const Rows& wanted, int preset) const;        // these in place of all others, as many as there are places; who stays goes on as he was
    void AutoUnEquipMythSkill(int preset) const;                // takes out myths that have lost their company
    Rows GetAutoEquipInfo(Rows rows) const;                     // those that the game would choose, the best first
    void AutoEquip(int preset) const override;

    // --- fusion: copies of fully awakened pieces become points, and points copies of a myth
    struct Material {
        const Row* row = nullptr;
        double copies = 0;
    };
    using Materials = std::vector<Material>;
    static double GetAlchemyAddAmount(int rarityType); // points for a copy
    std::int64_t GetAlchemyAmount(int id) const;       // points gathered for it
    static std::int64_t ComputeAlchemyResultAmount(const Materials& materials);
    bool IsMaterialFor(const Row& target, const Row& row) const;
    Materials FindMaterials(const Row& target) const; // all copies that nothing awakens any more
    bool AreMythsOpen() const;
    bool IsFused(const Row& row) const;                     // it is a myth, which comes in no other way
    std::int64_t GetPointsInReach(const Row& target) const; // gathered, and by all these
    const Row* FindNextMyth() const;                        // that he lacks: for which he has most of them, and the best company; null: none
    const Row* FindToFuse() const;                          // the same as soon as they are enough
    AlchemyCheck CanAlchemy(const Row* target, const Materials& materials) const;
    bool Alchemy(const Row* target, const Materials& materials) const;

    // --- copies that nothing needs any more
    bool CanDisassemble(const Row* row) const { return IsAwakeMaxLevel(row) && GetAmount(row->id) >= 1; }
    bool CanAnyDisassemble() const;
    bool HasSpares() const;             // that no myth is made of, now or soon
    ItemAmounts DisassembleAll() const; // all of them at once; what they gave

    void ApplyOwnValuesToPlayerStat() const;
    void RefreshRedDots() const;
    void RefreshAnyEquipRedDot() const;

protected:
    constexpr explicit TacticsRules(const Traits& traits) : traits(traits) {}
    ~TacticsRules() = default;

    enum class Absent { Null, Added };
    virtual std::vector<const TacticsInfo*> Owned() const = 0;
    virtual TacticsEquipInfo* FindPlaces(int preset, Absent absent = Absent::Null) const = 0;
    virtual TacticsAlchemyInfo* FindAlchemy(int id, Absent absent = Absent::Null) const = 0;

private:
    double GetFirstWorth(const Row& row) const override;
    Rows Chosen(int preset) const override;
    Rows ChosenWith(const Rows& myths, Rows rows) const;
    bool CanStandTogether(const Rows& myths) const; // with others of their elements that he has
    int CountOpenPlaces() const;
    Rows WornMyths(int preset) const;
    int CountCompany(const Row& myth, int exceptPlace, int preset) const;
    void Awaken(const Row& row) const;
    void TellFight(const Row& row, int preset) const;
    void Put(const Row& row, int place, int preset) const;
    void TellEquipChange() const;
    void TellInfo(int id) const;

    const Traits& traits;
};

// Where a kind's rows and records are; `Alchemies` is void for a kind without fusion.
template<class RowType, const auto& rowsById, const auto& rowsByDataId, class Records, class Places, class Alchemies>
class TacticsRulesOf : public TacticsRules {
public:
    constexpr explicit TacticsRulesOf(const Traits& traits) : TacticsRules(traits) {}
    Rows All() const override { return { rowsById.begin(), rowsById.end() }; }
    const RowType* FindMetaInfo(int id) const override { return rowsById.Find(id); }
    const RowType* FindMetaInfo(Name dataId) const override { return rowsByDataId.Find(dataId); }
    const RowType* GetEquipMetaInfo(int place, int preset) const override { return FindMetaInfo(this->GetEquipDataId(place, preset)); }
    TacticsInfo* FindRecord(int id) const override { return Records::Instance()->Find(id); }

private:
    using Absent = TacticsRules::Absent;
    TacticsInfo& AddRecord(int id) const override { return Records::Instance()->FindOrAdd(id); }
    std::vector<const TacticsInfo*> Owned() const override
    {
        std::vector<const TacticsInfo*> owned;
        for (const auto& [key, record] : Records::Instance()->CurrServerInfos())
            owned.push_back(record.get());
        return owned;
    }
    TacticsEquipInfo* FindPlaces(int preset, Absent absent) const override
    {
        return absent == Absent::Added ? &Places::Instance()->FindOrAdd(preset) : Places::Instance()->Find(preset);
    }
    TacticsAlchemyInfo* FindAlchemy([[maybe_unused]] int id, [[maybe_unused]] Absent absent) const override
    {
        if constexpr (std::is_void_v<Alchemies>)
            return nullptr;
        else
            return absent == Absent::Added ? &Alchemies::Instance()->FindOrAdd(id) : Alchemies::Instance()->Find(id);
    }
};

// The kinds that there are: TacticsKinds::At(TacticsType::Skill)().
using TacticsKinds = FeatureCalls<TacticsType, const TacticsRules*()>;

void ShowTacticsInfo(const CollectedPieces& rules, const MetaTacticsInfo& row, std::string_view depth = UIUtils::DEPTH_50); // on a small sheet

// The pieces of a kind among all items.
template<const auto& rules>
ItemOwnerInfo OwnerOfPieces()
{
    return { .getAmount = [](Name dataId) { return rules.GetAmount(dataId); },
        .addAmount = [](Name dataId, double amount) { rules.AddAmount(rules.FindMetaInfo(dataId), amount); },
        .showInfo = [](Name dataId, std::string_view depth) { ShowTacticsInfo(rules, *rules.FindMetaInfo(dataId), depth); } };
}

// Everywhere else that a kind counts. One in its .cpp fills all these places.
template<const auto& rules>
struct TacticsEntries {
    struct Places {
        StatStep stats;
        ItemOwner owner;
        RedDotSource dots;
        PresetStep preset;
    };
    explicit TacticsEntries(const Places& places)
        : kind(rules.Kind().type, &Rules), stats(places.stats, &ApplyOwnValues), owner(places.owner, &OwnerOfPieces<rules>), dots(places.dots, &RefreshRedDots),
          preset(places.preset, &RefreshFreePlace), equipQuest(rules.Kind().equipQuest, &CountedSinceQuest), levelQuest(rules.Kind().levelQuest, &HasLevel)
    {
    }

private:
    static const TacticsRules* Rules() { return &rules; }
    static void ApplyOwnValues() { rules.ApplyOwnValuesToPlayerStat(); }
    static void RefreshRedDots() { rules.RefreshRedDots(); }
    static void RefreshFreePlace(int) { rules.RefreshAnyEquipRedDot(); }
    static double HasLevel(const MetaGuideQuestInfo&) { return rules.GetAniLevelUp(); }

    TacticsKinds::Fill kind;
    StatSources::Fill stats;
    ItemOwners::Fill owner;
    RedDotSources::Fill dots;
    PresetSteps::Fill preset;
    QuestGoals::Fill equipQuest, levelQuest;
};
