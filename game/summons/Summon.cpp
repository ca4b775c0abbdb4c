#include "summons/Summon.h"
#include "data/JsonUtils.h"
#include "data/MissionTables.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Context.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/OneAtATime.h"
#include "framework/ToastPopup.h"
#include "growth/AltarUtils.h"
#include "network/GrowthRequests.h"
#include "player/Deeds.h"
#include "player/ItemUtils.h"
#include "player/QuestGoals.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "shop/SpecialShopUtils.h"
#include "summons/SummonEquipmentUtils.h"
#include "summons/SummonInfo.h"
#include "summons/SummonRedDotUtils.h"
#include "summons/SummonTacticsUtils.h"
#include "tactics/SteleInfo.h"
#include <algorithm>

using enum GuideQuestType;
using enum SpecialShopCondition;

static const QuestGoals::Fill goals[] = {
    { summon_weapon, &CountedSinceQuest },
    { summon_armor, &CountedSinceQuest },
    { summon_ring, &CountedSinceQuest },
    { summon_wallet, &CountedSinceQuest },
    { summon_bell, &CountedSinceQuest },
    { summon_sword, &CountedSinceQuest },
    { summon_activeSkill, &CountedSinceQuest },
    { summon_passiveSkill, &CountedSinceQuest },
    { summon_pet, &CountedSinceQuest },
};

namespace {
constexpr Color32 cinnabar{ 0xA8, 0x50, 0x3C, 255 }, blue{ 0x3C, 0x6E, 0xA0, 255 }, violet{ 0x6A, 0x4A, 0xA0, 255 }, jade{ 0x2A, 0x7E, 0x6E, 255 },
    gold{ 0xB8, 0x72, 0x2A, 255 }, rose{ 0x8A, 0x3A, 0x6A, 255 }, stone{ 0x5E, 0x6E, 0x78, 255 };

const SummonKind equipmentKinds[] = {
    // by EquipType
    { "weapon", "Summon_Equip_Weapon", cinnabar, RarityType::Legend, OnFirstEquipmentAcquired, summon_weapon },
    { "armor", "Summon_Equip_Armor", blue, RarityType::Legend, OnFirstEquipmentAcquired, summon_armor },
    { "accessory", "Summon_Equip_Ring", violet, RarityType::Legend, OnFirstEquipmentAcquired, summon_ring },
    { "wallet", "Summon_Equip_Wallet", gold, RarityType::Legend, OnFirstEquipmentAcquired, summon_wallet },
    { "bell", "Summon_Equip_Bell", jade, RarityType::Legend, OnFirstEquipmentAcquired, summon_bell },
    { "sword", "Summon_Equip_Sword", rose, RarityType::Legend, OnFirstEquipmentAcquired, summon_sword },
};
static_assert(std::size(equipmentKinds) == enumCount<EquipType> - 1); // None has no row
const SummonKind tacticsKinds[] = {
    // by TacticsType
    { "skill", "", violet, RarityType::Epic, OnFirstActiveSkillAcquired, summon_activeSkill },
    { "passiveSkill", "Summon_Tactic_PassiveSkill", blue, RarityType::Epic, OnFirstPassiveSkillAcquired, summon_passiveSkill },
    { "pet", "Summon_Tactic_Pet", jade, RarityType::Epic, OnFirstPetAcquired, summon_pet },
    { "costume", "", rose, RarityType::Epic, None },
    { "stele", "Summon_Tactic_Stele", stone, RarityType::Epic, OnFirstSteleAcquired, summon_stele },
};
static_assert(std::size(tacticsKinds) == enumCount<TacticsType>);
const SummonKind altarKind{ "altar", "Summon_Equip_Altar", stone, RarityType::Legend, None, summon_altar };

// --- what the server draws --------------------------------------------------------------------------------------------

class DrawnSummon : public Summon {
public:
    using Summon::Summon;
    std::string Title() const override { return Text(Row().localId); }
    Name Picture() const override { return Row().imgPath; }
    Name TicketId() const override { return Row().ticketId; }
    std::array<int, 3> Counts() const override { return { Row().smallCount, Row().largeCount, Row().hugeCount }; }
    PriceData Price(int count) const override
    {
        const SummonRules::Price price = FullPrice(count);
        return { price.itemId, price.amount };
    }
    std::vector<SummonChance> Chances(int level) const override
    {
        const MetaSummonInfo& row = RowOf(level);
        std::vector<SummonChance> chances;
        for (std::size_t i = 0; i < std::min(row.rewardList.size(), row.ratioList.size()); i++)
            if (const MetaImageInfo* piece = FindPiece(row.rewardList[i]); piece && row.ratioList[i] > 0)
                chances.push_back({ piece->dataId, row.ratioList[i] });
        return chances;
    }
    Task<std::optional<SummonResult>> Draw(int count) const override;

protected:
    SummonRules::Price FullPrice(int count) const { return SummonRules::ComputePrice(Row(), count, ItemUtils::GetItemAmount(Row().ticketId)); }
    virtual const MetaSummonInfo& Row() const = 0; // of the present level
    virtual bool IsOver() const { return false; }  // what it was for has ended, while its result stayed open
    virtual const MetaSummonInfo& RowOf(int /*level*/) const { return Row(); }
    virtual const MetaImageInfo* FindPiece(int id) const = 0;
    virtual Task<bool> Ask(int count, const OnReply& onReply) const = 0;
    virtual void StoreProgress(const Json& answer) const = 0;
    virtual const char* SaveReason() const = 0;
};

Task<std::optional<SummonResult>> DrawnSummon::Draw(int count) const
{
    if (IsOver()) {
        ToastPopup::CreatePopup("pick_up_end_alert").Forget();
        co_return std::nullopt;
    }
    SummonRules::Price price = FullPrice(count);
    if (!ItemUtils::HasItem(price.itemId, price.amount)) {
        ToastPopupWithImage::CreatePopupWithLackMsg(price.itemId).Forget();
        co_return std::nullopt;
    }
    Json answer;
    co_await Ask(count, [&answer](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            answer = reply.returnValue;
    });
    if (!answer)
        co_return std::nullopt;
    if (const std::string& paidItemId = answer["paidItemId"].String(); !paidItemId.empty()) // tickets that came meanwhile go before diamonds
        price = SummonRules::ComputePrice(Row(), count, paidItemId == TicketId().Text() ? count : 0);
    SummonResult result{ .mileage = price.mileage, .isPaidWithTickets = price.itemId == TicketId() };
    StoreProgress(answer);
    ItemAmounts gained; // hundreds of pieces are few kinds
    for (const int id : JsonUtils::GetIntList(answer, "reward_list"))
        if (const MetaImageInfo* piece = FindPiece(id)) {
            result.pieces.push_back({ piece->dataId, 1 });
            AddAmount(gained, result.pieces.back());
        }
    if (result.mileage > 0)
        ItemUtils::AddItemWithEvent(ItemUtils::ITEM_ID_FREE_MILEAGE, result.mileage);
    ItemUtils::AddItemWithEvent(price.itemId, -price.amount);
    ItemUtils::AddItems(gained);

    SummonRedDotUtils::RefreshRedDot();
    Deeds::Report(Deed::Summoned, kind.deed, count);
    SpecialShopUtils::CheckConditionInfo(kind.offer);
    ServerSaveUtils::UpdateServerInfos(SaveReason());
    co_return result;
}

class EquipmentSummon : public DrawnSummon {
public:
    explicit EquipmentSummon(EquipType type) : DrawnSummon(equipmentKinds[static_cast<int>(type)]), type(type) {}
    SummonGauge Gauge() const override
    {
        return { .level = SummonEquipmentUtils::ComputeLevel(type),
            .current = SummonEquipmentUtils::ComputeRemainExp(type),
            .maximum = SummonEquipmentUtils::GetMaxExp(type),
            .drawn =
                SummonEquipmentUtils::ComputeRemainExp(type) + (SummonEquipmentUtils::ComputeLevel(type) > 1 ? SummonEquipmentUtils::GetMaxExp(type) : 0) };
    }
    int LevelCount() const override { return static_cast<int>(SummonRules::GetLevels(type).Count()); }
    ItemAmount Gift() const override { return SummonEquipmentUtils::GetLevelRewardItem(type); }
    void ClaimGift() const override { SummonEquipmentUtils::ReceiveLevelReward(type); }
    LevelGift GiftOf(int level) const override
    {
        const MetaSummonEquipmentInfo* passed = SummonEquipmentUtils::FindMetaInfo(type, level - 1);
        return passed ? LevelGift{ { passed->levelRewardItemId, passed->levelRewardItemAmount }, SummonEquipmentUtils::IsLevelRewardReceived(type, level - 1) }
                      : LevelGift{};
    }

protected:
    const MetaSummonInfo& RowOf(int level) const override { return *SummonEquipmentUtils::FindMetaInfo(type, level); }
    const MetaSummonInfo& Row() const override { return *SummonEquipmentUtils::GetCurrentMetaInfo(type); }
    const MetaImageInfo* FindPiece(int id) const override { return SummonRules::FindPiece(type, id); }
    Task<bool> Ask(int count, const OnReply& onReply) const override { return NetworkAPI::SummonEquipment(type, count, onReply); }
    void StoreProgress(const Json& answer) const override
    {
        SummonEquipmentInfoManager::Instance()->FindOrAdd(type).SetServerInfo(answer["summonInfo"]);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshEquipmentSummon);
    }
    const char* SaveReason() const override { return "SummonEquipment"; }

private:
    EquipType type;
};

class TacticsSummon : public DrawnSummon {
public:
    TacticsSummon(const MetaSummonTacticsInfo& row, std::string key)
        : DrawnSummon(tacticsKinds[row.tactics_type]), row(row), type(static_cast<TacticsType>(row.tactics_type)), key(std::move(key))
    {
    }
    SummonGauge Gauge() const override
    {
        const int exp = SummonTacticsUtils::GetSummonExp(type, key);
        if (row.pickupItemId < 0)
            return { .current = static_cast<double>(exp - SummonTacticsUtils::GetReceiveCount(type, key) * row.requireLevelUpExp),
                .maximum = static_cast<double>(row.requireLevelUpExp),
                .text = Format(Text("notice_pitygauge_epic"), BestRarity()),
                .drawn = static_cast<double>(exp) };
        const int goal = SummonTacticsUtils::GetNextPickupGoal(type, key);
        return { .current = static_cast<double>(exp), .maximum = static_cast<double>(goal), .text = goal ? Text("notice_summon_pickup") : "" };
    }

protected:
    const MetaSummonInfo& Row() const override { return row; }
    bool IsOver() const override
    {
        const auto isThis = [this](const SummonPickup& pickup) { return pickup.recordKey == key; };
        return !key.empty() && std::ranges::none_of(SummonTacticsUtils::FindPickups(), isThis);
    }
    const MetaImageInfo* FindPiece(int id) const override { return SummonRules::FindPiece(type, id); }
    Task<bool> Ask(int count, const OnReply& onReply) const override { return NetworkAPI::SummonTactics(type, key, row.pickupItemId, count, onReply); }
    void StoreProgress(const Json& answer) const override
    {
        SummonTacticsInfoManager::Instance()->FindOrAdd(type, key).SetServerInfo(answer["summonInfo"]);
        if (const Json& choice = answer["steleSelectInfo"])
            SteleSelectInfoManager::Instance()->SetServerInfo(choice);
        EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshTacticsSummon);
    }
    const char* SaveReason() const override { return "SummonTactics"; }

private:
    std::string BestRarity() const // there are no passives as fine as the best skills
    {
        const auto rarityOf = [this](int id) { return FindPiece(id)->rarityType; };
        const int best = rarityOf(std::ranges::max(row.rewardList, {}, rarityOf));
        return Text(ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(best))->rarityNameId);
    }

    const MetaSummonTacticsInfo& row;
    TacticsType type;
    std::string key;
};

// --- gifts for the altars ---------------------------------------------------------------------------------------------

class AltarSummon : public Summon {
public:
    AltarSummon() : Summon(altarKind) {}
    std::string Title() const override { return Text(Grade() == 1 ? "summon_alter_local_id" : "summon_alter2_local_id"); }
    Name Picture() const override { return First().imgPath; }
    Name TicketId() const override { return First().altarSummonTicketId; }
    std::array<int, 3> Counts() const override { return { 1, AltarUtils::ALTAR_LARGE_SUMMON_AMOUNT, AltarUtils::ALTAR_HUGE_SUMMON_AMOUNT }; }
    PriceData Price(int count) const override
    {
        const auto [priceId, amount] = AltarUtils::ComputeSummonPriceData(&First(), count);
        return { priceId, amount };
    }
    bool IsOffered(int count) const override { return AltarUtils::GetCanSummonAltarMaterialNumber(Rows()) >= count; }
    std::string Refusal() const override { return IsOffered(1) ? "" : Grade() == 1 ? "altar_max_level" : "altar2_max_level"; }
    std::vector<SummonChance> Chances(int) const override
    {
        const auto weightOf = [](const MetaAltarInfo* row) { return AltarUtils::GetCanSummonAltarMaterialNumber(row) > 0 ? row->rateWeight : 0; };
        float total = 0;
        for (const MetaAltarInfo* row : Rows())
            total += weightOf(row);
        std::vector<SummonChance> chances;
        if (total > 0)
            for (const MetaAltarInfo* row : Rows())
                chances.push_back({ row->priceId, weightOf(row) / total });
        return chances;
    }
    Task<std::optional<SummonResult>> Draw(int count) const override
    {
        const auto drawn = co_await AltarUtils::SummonAltarMaterial(count, Rows());
        if (!drawn)
            co_return std::nullopt;
        co_return SummonResult{ drawn->items, drawn->mileage, drawn->isPaidWithTickets };
    }

private:
    // The high altars follow once the others are complete and all their gifts are there.
    static int Grade()
    {
        return AltarUtils::IsAllAltarMaxLevel(1) && AltarUtils::GetCanSummonAltarMaterialNumber(AltarUtils::GetMetaAltarInfosByGrade(1)) <= 0 ? 2 : 1;
    }
    static AltarUtils::Rows Rows() { return AltarUtils::GetMetaAltarInfosByGrade(Grade()); }
    static const MetaAltarInfo& First() { return *Rows().front(); }
};
}

using Turn = OneAtATime<Summon>;
bool Summon::IsEasilyPaid(int count) const
{
    const double kept = GuideQuestUtils::AreQuestsClose() ? 300 : 0; // for what the next ones ask
    const auto [priceId, amount] = Price(count);
    return ItemUtils::HasItem(priceId, amount + (priceId == TicketId() ? 0 : kept));
}

bool Summon::IsPieceNear() const
{
    const SummonGauge gauge = Gauge();
    const int few = Counts()[0];
    return few > 1 && LevelCount() == 0 && gauge.maximum > 0 && gauge.maximum - gauge.current <= few && IsEasilyPaid(few);
}

bool Summon::IsUnderWay() { return Turn::IsUnderWay(); }
Task<std::optional<SummonResult>> Summon::Start(AnySummon summon, int count)
{
    const Turn turn;
    if (!turn)
        co_return std::nullopt;
    co_return co_await summon->Draw(count);
}

std::vector<AnySummon> Summons::Common()
{
    std::vector<AnySummon> all;
    for (int type = 0; type < static_cast<int>(EquipType::None); type++)
        if (SummonEquipmentUtils::GetCurrentMetaInfo(static_cast<EquipType>(type)))
            all.push_back(Of(static_cast<EquipType>(type)));
    all.push_back(std::make_shared<AltarSummon>());
    return all;
}

std::vector<AnySummon> Summons::Tactics()
{
    std::vector<AnySummon> all;
    for (const TacticsType type : { TacticsType::Skill, TacticsType::PassiveSkill, TacticsType::Pet, TacticsType::Stele })
        if (const MetaSummonTacticsInfo* row = SummonRules::FindMetaInfo(type, -1))
            all.push_back(std::make_shared<TacticsSummon>(*row, ""));
    return all;
}

AnySummon Summons::Of(EquipType equipType) { return std::make_shared<EquipmentSummon>(equipType); }
AnySummon Summons::OfPickup(TacticsType tacticsType, int pickupItemId, const std::string& key)
{
    const MetaSummonTacticsInfo* row = SummonRules::FindMetaInfo(tacticsType, pickupItemId);
    return row ? std::make_shared<TacticsSummon>(*row, key) : nullptr;
}
