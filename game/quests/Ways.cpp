#include "quests/Ways.h"
#include "battle/ContentsRuns.h"
#include "battle/PlayerStatUtils.h"
#include "companions/GuardianUtils.h"
#include "data/HeroTables.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsPopup.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "equipment/ArtifactUtils.h"
#include "equipment/ContentsOptionUtils.h"
#include "equipment/EquipUtils.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "events/EventBoostingUtils.h"
#include "events/EventNewbieStageUtils.h"
#include "events/EventsPopup.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "growth/AlchemyUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/CharacterUtils.h"
#include "growth/OfferingUtils.h"
#include "growth/PerkUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "hud/MainUIButtonPopup.h"
#include "mastery/AjitoBuildUtils.h"
#include "mastery/NeidanUtils.h"
#include "player/BoxUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "quests/Defeats.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include "summons/SummonResultPopup.h"
#include "tactics/SteleUtils.h"
#include "tactics/TacticsBuildUtils.h"
#include "tactics/TacticsRules.h"
#include <algorithm>
#include <cmath>
#include <ranges>

using enum GuideQuestType;

template<const std::string_view& redDot> static bool IsLit(const GuideStep&) { return RedDotUtils::GetValue(redDot); }

static bool IsGear(const GuideStep& step, bool (*isSo)(EquipType type))
{
    const EquipType type = *EnumFromName<EquipType>(step.tab);
    return EquipUtils::IsOpen(type) && isSo(type);
}
static bool CanEquip(const GuideStep& step) { return IsGear(step, &EquipUtils::IsBetterWaiting); }
static bool CanMerge(const GuideStep& step) { return IsGear(step, &EquipUtils::IsMergeWorthwhile); }
static bool CanGain(const GuideStep& step, double times) // by stones
{
    const EquipType type = *EnumFromName<EquipType>(step.tab);
    return EquipUtils::IsOpen(type) && EquipUtils::CanRaise(type) && EquipUtils::GetGainInReach(type) >= times;
}
static bool OnlyEarns(const GuideStep& step) { return step.tab == "Wallet" || step.tab == "Bell"; }
static bool CanRaiseGear(const GuideStep& step) // all kinds share the stones: who is there uses them up
{
    return CanGain(step, OnlyEarns(step) ? 2 : PopupManager::Instance()->IsOnPopup(step.popup) ? 1.06 : 1.2);
}
static bool CanDoubleGear(const GuideStep& step) { return !OnlyEarns(step) && CanGain(step, 2); }

static bool CanMaster(const GuideStep& step) { return IsGear(step, &EquipmentMasteryUtils::CanBuyLevel); }

static bool AreArtifactsReady() // those that he has ordered only together: one by one he would be led to and fro
{
    const bool areAllMade = RedDotUtils::GetValue(RedDotUtils::ARTIFACT_MAKE_COMPLETE) && ArtifactUtils::GetReservedMakeCount() == 0;
    return areAllMade || RedDotUtils::GetValue(RedDotUtils::ARTIFACT_EQUIP);
}
static bool CanSortArtifacts(const GuideStep&)
{
    constexpr std::size_t many = 20; // taken apart, they raise the worn ones
    return AreArtifactsReady() || ArtifactUtils::GetUnwornArtifacts().size() >= many;
}

static bool AnyArtifactPart(bool (*isSo)(int part)) { return std::ranges::any_of(std::views::iota(0, ArtifactUtils::EQUIP_ARTIFACT_SLOT_COUNT), isSo); }
static bool CanFillPart(const GuideStep&)
{
    return AreArtifactsReady() && AnyArtifactPart([](int part) { return !ArtifactUtils::GetEquipped(part); });
}
static bool CanRaiseArtifact(const GuideStep&) // that he wears
{
    return AnyArtifactPart([](int part) { return ArtifactUtils::GetEquipped(part) && ArtifactUtils::CanLevelUpArtifactPart(part); });
}

static const TacticsRules& RulesOf(const GuideStep& step) { return *TacticsKinds::At(*EnumFromName<TacticsType>(step.tab))(); }
static bool CanFillPlace(const GuideStep& step)
{
    const int preset = PlayerUtils::GetCurrentStagePresetId();
    return RulesOf(step).IsOpen() && !RulesOf(step).IsEquippedAllSlots(preset) && RulesOf(step).IsBetterWaiting(preset);
}
static bool CanTakeAlong(const GuideStep& step) // a pet gains a fifth with each level: a rarer one that he has yet to raise is no help in its place
{
    const bool isWorthTrading = step.quest != autoEquip_pet && RulesOf(step).IsOpen() && RulesOf(step).IsBetterWaiting(PlayerUtils::GetCurrentStagePresetId());
    return isWorthTrading || CanFillPlace(step);
}
static bool CanWearSteles(const GuideStep&)
{
    return ContentsLockUtils::CanEnterContents("Tactics_Stele") && SteleUtils.IsBetterWaiting(PlayerUtils::GetCurrentStagePresetId());
}
static bool CanFillNiche(const GuideStep& step) { return SteleUtils.GetCanEquipIndex(PlayerUtils::GetCurrentStagePresetId()) >= 0 && CanWearSteles(step); }
static bool CanAwaken(const GuideStep& step) { return RulesOf(step).IsOpen() && RulesOf(step).CanAnyAwakeLevelUp(); }

static bool CanRaiseBuilds(const GuideStep& step) // one alone brings little, unless he is there
{
    return TacticsBuildUtils::CountRisingBuilds() >= (PopupManager::Instance()->IsOnPopup(step.popup) ? 1 : 2);
}

static bool CanRaisePiece(const GuideStep& step) // that he wears, by several levels
{
    constexpr double levels = 10;
    const MetaTacticsInfo* next = RulesOf(step).IsOpen() ? RulesOf(step).FindToRaise(PlayerUtils::GetCurrentStagePresetId()) : nullptr;
    return next && TacticsRules::WorksWhileWorn(*next) && RulesOf(step).IsEquipped(next, PlayerUtils::GetCurrentStagePresetId())
        && ItemUtils::HasItem(next->levelUpPriceId, levels * RulesOf(step).GetLevelUpPriceAmount(next));
}

// Damage also brings him on between the bosses. Life has its turn once the same one has killed him twice.
const MetaCharacterStatInfo* Ways::FindToTemper()
{
    using namespace PlayerStatUtils;
    if (Defeats::CountDeathsBeforeBoss() >= 2) {
        const MetaCharacterStatInfo* life = CharacterUtils::FindMetaCharacterStatInfo("level_hpAndHealRate"); // opens late
        return CharacterUtils::IsShowStat(life) ? life : CharacterUtils::FindMetaCharacterStatInfo("level_hpRate");
    }
    const double critical = CriDmgRate1.ComputeValue() - 1, chance = CriRate1.ComputeValue(), average = 1 + chance * critical;
    const std::pair<const char*, double> worths[] = {
        // of the stat's next hundredth, as a share of his damage
        { CharacterUtils::CharcterStatKey_TrainingAtkUpKey, 1 / (1 + GetStat(StatId("atkRate"))) },
        { "level_criRate", critical / average },
        { "level_criDmgRate", chance / average },
        { "level_dmgRate", 1 / (1 + GetStat(StatId("dmgRateAll_Training"))) },
    };
    const MetaCharacterStatInfo* best = nullptr;
    double most = 0;
    for (const auto& [stat, worth] : worths) {
        const MetaCharacterStatInfo* row = CharacterUtils::FindMetaCharacterStatInfo(stat);
        if (!CharacterUtils::IsShowStat(row) || CharacterUtils::IsStatMaxLevel(row))
            continue;
        const double level = CharacterUtils::GetStatLevel(row),
                     gain = worth * (row->statReinforceData.GetValue(level + 1) - row->statReinforceData.GetValue(level));
        if (gain > most)
            best = row, most = gain;
    }
    return best;
}

const MetaCharacterStatInfo* Ways::FindToRaise(int statType)
{
    constexpr double patience = 3;
    return statType == CharacterUtils::Training ? CharacterUtils::FindToTrain(patience) : FindToTemper();
}

static const MetaCharacterStatInfo* FindStat(GuideQuestType quest)
{
    const auto& stats = MetaInfoManager::metaCharacterStatInfos;
    const auto stat = std::ranges::find_if(stats, [&](const auto* row) { return CharacterUtils::GetGuideQuestType(row) == quest; });
    return stat == stats.end() ? nullptr : *stat;
}
static bool CanTrainBy(const GuideStep& step, double share, double fewest, double most) // of the present levels
{
    const MetaCharacterStatInfo* stat =
        Ways::FindToRaise(step.tab == KeyOf(CharacterTrainingType::Training) ? CharacterUtils::Training : CharacterUtils::Tempering);
    if (!CharacterUtils::CanLevelUp(stat))
        return false;
    const bool isTempering = stat->statType == CharacterUtils::Tempering; // where one purse pays for all
    const double present = isTempering ? CharacterUtils::ComputeLevelPointStatLevelSum() : CharacterUtils::GetStatLevel(stat);
    const double levels = std::ceil(std::clamp(share * present, fewest, most));
    return ItemUtils::HasItem(stat->priceId, CharacterUtils::ComputeRequirePrice(stat, levels));
}
static bool CanTrain(const GuideStep& step) // who is there uses it up: the next enemies bring more
{
    return PopupManager::Instance()->IsOnPopup(step.popup) ? CanTrainBy(step, 0.04, 3, 60) : CanTrainBy(step, 0.15, 10, 60);
}
static bool CanTrainTwice(const GuideStep& step) { return CanTrainBy(step, 1, 50, INFINITY); }

static bool IsRankWaiting(const GuideStep&) { return PromotionMissionUtils::IsRankWaiting(); }

static bool CanFillPerk(const GuideStep&) // a level alone brings little
{
    const int preset = PerkUtils::GetSelectPerkPreset();
    const MetaPerkInfo* next = PerkUtils::FindNext();
    return next && PerkUtils::GetRemainPerPoint(preset) >= (next->maxLevel - PerkUtils::GetSkillLevel(preset, next->id)) * next->levelUpPrice;
}

namespace {
struct Refused {
    bool isGuardian = false;
};
}
void Ways::RefuseGuardian() { State<Refused>().isGuardian = true; }
static int FindGuardian() { return GuardianUtils::GetEquipGuardianId(PlayerUtils::GetCurrentStagePresetId()); }
static bool CanCallGuardian(const GuideStep&)
{
    using namespace GuardianUtils;
    const int worn = FindGuardian();
    const Row* next = FindMetaInfo(worn < 0 ? GetFirstContractId() : worn);
    return ContentsLockUtils::CanEnterContents("Tactics_Guardian")
        && ((CanContract(next) == Check::Allowed && !State<Refused>().isGuardian) || CanLevelUp(next) == Check::Allowed
            || (worn < 0 && IsContracted(next->id)));
}
static bool CanCallFirstGuardian(const GuideStep& step) { return FindGuardian() < 0 && CanCallGuardian(step); }
static bool CanBlessGuardian(const GuideStep&) { return GuardianStatUtils::CanBless(GuardianUtils::FindMetaInfo(FindGuardian())); }

// Neidan and offering: five percent of attack a level, which costs a little more each time. So many make him a tenth stronger.
static bool IsTenthInReach(Name priceId, double price, int level) { return ItemUtils::HasItem(priceId, price * (2 + 0.1 * level)); }

static bool CanGrowNeidanMuch(const GuideStep&)
{
    using namespace NeidanUtils;
    const BaseOption* attack = MetaInfoManager::metaNeidanBaseOptionInfosWithId.Find(1);
    return RedDotUtils::GetValue(RedDotUtils::NEIDAN_ANY)
        && (!CurNeidan()
            || (CanNeidanBaseOptionLevelUp(attack) == BaseOptionCheck::Allowed
                && IsTenthInReach(attack->levelUpPriceItemId, GetNeidanBaseOptionLevelUpPriceAmount(attack), GetNeidanBaseOptionLevel(attack))));
}

static bool CanOffer(const GuideStep& step)
{
    return ContentsLockUtils::CanEnterContents("CharacterTraining_Offering")
        && OfferingUtils::CanLevelUp(*EnumFromName<OfferingType>(step.subTab)) == OfferingUtils::Allowed;
}
static bool CanOfferMuch(const GuideStep& step)
{
    const OfferingType type = *EnumFromName<OfferingType>(step.subTab);
    const auto [grade, level] = OfferingUtils::GetOfferingGradeAndLevel(type);
    const auto [priceId, price] = OfferingUtils::GetRequireLevelUpPriceItemInfo(type);
    return type == OfferingType::AtkRate && CanOffer(step) && IsTenthInReach(priceId, price, 10 * grade + level);
}

static bool CanBrewMuch(const GuideStep& step)
{
    constexpr int much = 10; // levels
    return IsLit<RedDotUtils::ALCHEMY_ANY>(step) && AlchemyUtils::GetMaxAffordableLevelUpCount(much) == much;
}

static std::vector<AnySummon> OpenSummons(const GuideStep& step)
{
    std::vector<AnySummon> open = step.subTab == "Common" ? Summons::Common() : Summons::Tactics();
    std::erase_if(
        open, [](const AnySummon& one) { return (*one->kind.lockId && !ContentsLockUtils::CanEnterContents(one->kind.lockId)) || !one->Refusal().empty(); });
    return open;
}

// Diamonds are left to him: only quests lead to summons for them.
static bool HasTickets(const Summon& summon, int count) { return ItemUtils::HasItem(summon.TicketId(), count); }

// Whoever draws stays there while his tickets pay for the largest number.
static const SummonKind* FindUnderWay()
{
    const auto* results = PopupManager::Instance()->FindPopup<SummonResultPopup>();
    const Summon* summon = results && results->Object().IsActive() ? results->Present() : nullptr;
    return summon && HasTickets(*summon, summon->Counts()[2]) ? &summon->kind : nullptr;
}
static bool HasGift(const GuideStep& step)
{
    const auto hasGift = [](const AnySummon& one) { return static_cast<bool>(one->Gift().itemId); };
    return !FindUnderWay() && std::ranges::any_of(OpenSummons(step), hasGift);
}

static bool CanSummon(const GuideStep& step)
{
    constexpr int fewest = 10; // that are worth a visit
    if (const SummonKind* underWay = FindUnderWay())
        return underWay->quest == step.quest;
    return std::ranges::any_of(OpenSummons(step), [&](const AnySummon& one) { return one->kind.quest == step.quest && HasTickets(*one, fewest); });
}

static bool CanSummonSteles(const GuideStep&)
{
    return ContentsLockUtils::CanEnterContents("Summon_Tactic_Stele") && ItemUtils::HasItem("item_ticket_stele", 10);
}
static bool CanHaveFirstSteles(const GuideStep& step) { return !SteleUtils.OwnsAny() && CanSummonSteles(step); }

static bool CanEnter(const MetaContentsInfo& dungeon)
{
    const Name ticket = ContentsRuns::FindTicket(dungeon), lock = ContentsUtils::GetLockId(dungeon);
    const bool isOpen = ContentsLockUtils::CanEnterContents("MainUIButton_Dungeon") && (!lock || ContentsLockUtils::CanEnterContents(lock));
    return isOpen && !ContentsChallenge::IsDone(dungeon) && (!ticket || ItemUtils::HasItem(ticket));
}
static bool IsWorthFighting(const MetaContentsInfo& dungeon) { return CanEnter(dungeon) && Defeats::IsStrongerSince(&dungeon, 3); }
bool Ways::HasKeysHere()
{
    const auto* page = PopupManager::Instance()->IsOnPopup<ContentsPopup>() ? PopupManager::Instance()->FindPopup<ContentsPopup>() : nullptr;
    return page && std::ranges::any_of(MetaInfoManager::metaContentsInfos, [=](const MetaContentsInfo* row) {
        return row->category == page->Category() && ContentsRuns::FindTicket(*row) && CanEnter(*row);
    });
}
static const MetaContentsInfo* FindDungeon(GuideQuestType quest)
{
    return FirstOf(MetaInfoManager::metaContentsInfos, [=](const MetaContentsInfo* row) { return ContentsUtils::FindGuideQuest(*row) == quest; });
}
static bool CanFight(const GuideStep& step)
{
    const MetaContentsInfo* dungeon = FindDungeon(step.quest);
    return dungeon && IsWorthFighting(*dungeon);
}
static bool CanFightForArtifacts(const GuideStep& step) { return ContentsLockUtils::CanEnterContents("Equipment_Artifact") && CanFight(step); }

static bool CanClimb(const GuideStep& step) // once the quests no longer lead there, which share out its floors
{
    const auto isAhead = [&](const MetaGuideQuestInfo* quest) { return quest->questType == step.quest && !GuideQuestUtils::IsReceivedGuideQuest(quest->id); };
    return std::ranges::none_of(MetaInfoManager::metaGuideQuestInfos, isAhead) && CanFight(step);
}

const MetaContentsInfo* Ways::FindOtherDungeon()
{
    return FirstOf(MetaInfoManager::metaContentsInfos, [](const MetaContentsInfo* row) {
        return ContentsUtils::IsNormalDungeon(row->dataId) && !ContentsUtils::FindGuideQuest(*row) && IsWorthFighting(*row);
    });
}
static bool CanFightElsewhere(const GuideStep&) { return Ways::FindOtherDungeon(); }

static bool CanReroll(const GuideStep&)
{
    const OptionOwner blood = OptionOwner::Blood(std::max(PromotionUtils::GetMaxPromotionId(), 0));
    if (!ContentsLockUtils::CanEnterContents("CharacterTraining_Blood") || !ItemUtils::HasItem("item_bloodStone", ContentsOptionUtils::GetRollPrice(blood)))
        return false;
    return std::ranges::none_of(
        ContentsOptionUtils::GetSlots(blood), [](const auto* slot) { return slot->Rarity() >= RarityType::Elite; }); // which he would lose
}

static bool IsBloodEmpty(const GuideStep& step) // as after each promotion
{
    const OptionOwner blood = OptionOwner::Blood(std::max(PromotionUtils::GetMaxPromotionId(), 0));
    return CanReroll(step) && std::ranges::none_of(ContentsOptionUtils::GetSlots(blood), [](const auto* slot) { return slot->optionId > 0; });
}

static bool CanReadOn(const GuideStep&) { return ContentsLockUtils::CanEnterContents("MainUIButton_QuestLog") && RedDotUtils::GetValue(RedDotUtils::BOOK_ANY); }

static bool IsHideoutFull(int minutes)
{
    using namespace AjitoBuildUtils;
    return std::ranges::any_of(
        ServerAjitoBuildInfos(), [=](const auto& building) { return CanReceiveReward(&building) && GetRewardMinutes(building) >= minutes; });
}
static bool IsHideoutReady(int minutes) { return AjitoBuildUtils::ServerAjitoBuildInfos().empty() || IsHideoutFull(minutes); } // empty: before the first visit
static bool CanCollect(const GuideStep&) { return ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Ajito") && IsHideoutReady(10); }
static bool CanCollectMuch(const GuideStep&) { return IsHideoutFull(180); } // as each morning

static bool CanOpenBoxes(const GuideStep&)
{
    return std::ranges::any_of(MetaInfoManager::metaBoxInfos, [](const MetaBoxInfo* box) { return BoxUtils::IsWorthOpening(*box); });
}

static bool CanOpenMuch(const GuideStep&) // pieces, or what many enemies leave
{
    return std::ranges::any_of(
        MetaInfoManager::metaBoxInfos, [](const MetaBoxInfo* box) { return box->boxType != BoxType::TreasureBox && BoxUtils::IsWorthOpening(*box, 3); });
}

// Gifts that wait on a page of their own.
static bool HasEventGift(EventPage page, bool isWaiting) { return isWaiting && EventsUtils::CanOpenEventTab(EventsUtils::GetMetaEventTabInfo(page)); }
static bool HasFirstStep(const GuideStep&) { return HasEventGift(EventPage::NewbieMission, RedDotUtils::GetValue(RedDotUtils::EVENT_NEWBIE_MISSION_ANY)); }
static bool HasRoadReward(const GuideStep&) { return HasEventGift(EventPage::EventNewbieStage, EventNewbieStageRewards.CanReceiveAny()); }
static bool CanStartBoost(const GuideStep&) { return HasEventGift(EventPage::EventBoosting, !EventBoostingUtils::IsNormalBoostOn()); }
static bool HasDayChest(const GuideStep&)
{
    return ContentsLockUtils::CanEnterContents("MainUI_DailyTimeReward") && RedDotUtils::GetValue(RedDotUtils::DAILY_TIME_ANI);
}

namespace {
using Rule = bool (*)(const GuideStep& step);
struct Button {
    std::optional<GuideQuestType> quest;
    Rule isWorthwhile, isBig = nullptr; // by now so much that it doesn't wait for its turn; null: it never is
};
struct Way {
    GuideStep step;
    Rule isWorthwhile, isBig;
};
}

// First what makes him several times stronger; then page after page and tab after tab, on each the most helpful first. What only brings goods comes late.
static const std::vector<Way>& All()
{
    static const std::vector<Way> all = [] {
        using enum CharacterTrainingType;
        std::vector<Way> ways;
        const auto add = [&](GuideStep tab, std::initializer_list<Button> buttons) {
            for (const auto& [quest, isWorthwhile, isBig] : buttons) {
                tab.quest = quest.value_or(makesStronger);
                ways.push_back({ tab, isWorthwhile, isBig });
            }
        };
        add({ "CharacterTrainingPopup", KeyOf(Promotion), "", {}, "ui_promotion" },
            { { makesStronger, &IsLit<RedDotUtils::TRAINING_PROMOTION>, &IsRankWaiting } });
        add({ "CharacterTrainingPopup", KeyOf(Alchemy), "", {}, "ui_alchemy" }, { { makesStronger, &IsLit<RedDotUtils::ALCHEMY_ANY>, &CanBrewMuch } });
        add({ "ShopPopup", "Summon", "Common", {}, "ui_summon" },
            { { makesStronger, &HasGift }, { summon_weapon, &CanSummon }, { summon_armor, &CanSummon }, { summon_ring, &CanSummon },
                { summon_sword, &CanSummon }, { summon_altar, &CanSummon }, { summon_wallet, &CanSummon }, { summon_bell, &CanSummon } });
        add({ "ShopPopup", "Summon", "Tactics", {}, "ui_summon" },
            { { makesStronger, &HasGift }, { summon_activeSkill, &CanSummon }, { summon_passiveSkill, &CanSummon }, { summon_pet, &CanSummon },
                { summon_stele, &CanSummonSteles, &CanHaveFirstSteles } });
        add({ "ContentsPopup", "Common", "", {}, "ui_dungeon" },
            { { clear_dungeon1, &CanFight }, { clear_dungeon2, &CanFight }, { clear_dungeon3, &CanFight }, { clear_dungeon4, &CanFight },
                { clear_dungeon5, &CanFight }, { makesStronger, &CanFightElsewhere } });
        add({ "ContentsPopup", "Challenge", "", {}, "ui_dungeon" }, { { clear_tower, &CanClimb }, { clear_boss, &CanFightForArtifacts } });
        constexpr struct {
            TacticsType type;
            const char *tab, *title;
        } pieces[] = {
            { TacticsType::Skill, "Skill", "ui_skill" },
            { TacticsType::PassiveSkill, "PassiveSkill", "ui_tabPassive" },
            { TacticsType::Pet, "Pet", "ui_pet" },
        };
        for (const auto& [type, tab, title] : pieces) {
            const auto& kind = TacticsKinds::At(type)()->Kind();
            add({ "TacticsPopup", tab, "", {}, title },
                { { makesStronger, &CanAwaken }, { kind.equipQuest, &CanTakeAlong, &CanFillPlace }, { kind.levelQuest, &CanRaisePiece } });
        }
        add({ "TacticsPopup", "Skill", "", {}, "ui_builds" }, { { makesStronger, &CanRaiseBuilds } });
        add({ "TacticsPopup", "Stele", "", {}, "ui_stele" }, { { makesStronger, &CanWearSteles, &CanFillNiche } });
        add({ "TacticsPopup", "Guardian", "", {}, "ui_guardian" },
            { { makesStronger, &CanCallGuardian, &CanCallFirstGuardian }, { makesStronger, &CanBlessGuardian } });
        constexpr struct {
            EquipType type;
            const char *tab, *title;
        } gear[] = {
            { EquipType::Weapon, "Weapon", "ui_weapon" },
            { EquipType::Armor, "Armor", "ui_armour" },
            { EquipType::Accessory, "Accessory", "ui_accessory" },
            { EquipType::Sword, "Sword", "ui_sword" },
            { EquipType::Wallet, "Wallet", "ui_wallet" },
            { EquipType::Bell, "Bell", "ui_bell" },
        };
        for (const auto& [type, tab, title] : gear) {
            const EquipKind& kind = EquipUtils::Kind(type);
            add({ "EquipmentPopup", tab, "", {}, title },
                { { makesStronger, &CanMerge }, { kind.equipQuest, &CanEquip }, { kind.levelQuest, &CanRaiseGear, &CanDoubleGear },
                    { makesStronger, &CanMaster } });
        }
        add({ "EquipmentPopup", "Artifact", "", {}, "ui_artifact" },
            { { disassemble_artifact, &CanSortArtifacts, &CanFillPart }, { levelUp_artifact, &CanRaiseArtifact },
                { summon_artifact, &IsLit<RedDotUtils::ARTIFACT_MAKEABLE> } });
        add({ "CharacterTrainingPopup", KeyOf(Perk), "", {}, "ui_perk" }, { { makesStronger, &CanFillPerk } });
        add({ "CharacterTrainingPopup", KeyOf(Tempering), "", {}, "ui_tempering" }, { { makesStronger, &CanTrain, &CanTrainTwice } });
        add({ "CharacterTrainingPopup", KeyOf(Training), "", {}, "ui_training" }, { { makesStronger, &CanTrain } });
        add({ "CharacterTrainingPopup", KeyOf(Neidan), "", {}, "ui_neidan" }, { { makesStronger, &IsLit<RedDotUtils::NEIDAN_ANY>, &CanGrowNeidanMuch } });
        for (const char* track : { "AtkRate", "HpRate", "HealRate" })
            add({ "CharacterTrainingPopup", KeyOf(Offering), track, {}, "ui_offering" }, { { makesStronger, &CanOffer, &CanOfferMuch } });
        add({ "CharacterTrainingPopup", KeyOf(Blood), "", {}, "ui_bloodline" }, { { change_blood, &CanReroll, &IsBloodEmpty } });
        add({ "CharacterTrainingPopup", KeyOf(Altar), "", {}, "ui_altar" },
            { { levelUp_altar, &IsLit<RedDotUtils::TRAINING_ALTER>, &IsLit<RedDotUtils::TRAINING_ALTER> } });
        add({ "QuestLogPopup", "Book", "", {}, "ui_codex" }, { { bookActivate, &CanReadOn } });
        add({ "AjitoPopup", "", "", {}, "ui_hideout" }, { { getItem_building, &CanCollect, &CanCollectMuch } });
        add({ "InventoryPopup", "", "", {}, "ui_inventory" }, { { makesStronger, &CanOpenBoxes, &CanOpenMuch } });
        add({ "EventsPopup", "EventBoosting", "", {}, "event_boosting_title" }, { { makesStronger, &CanStartBoost } });
        add({ "EventsPopup", "NewbieMission", "", {}, "event_NewbieMission" }, { { makesStronger, &HasFirstStep } });
        add({ "EventsPopup", "EventNewbieStage", "", {}, "event_EventNewbieStage" }, { { makesStronger, &HasRoadReward } });
        add({ "DailyTimeRewardPopup", "", "", {}, "ui_timeBoxes" }, { { makesStronger, &HasDayChest } });
        return ways;
    }();
    return all;
}

namespace {
struct Waits {
    std::vector<double> seconds = std::vector<double>(All().size());
};
}
// Since it began to help; below 0 it rests.
static double& WaitOf(const Way& way) { return State<Waits>().seconds[static_cast<std::size_t>(&way - All().data())]; }
static bool IsWorthwhile(const Way& way) { return !MainUIButtonPopup::IsLocked(way.step.popup) && way.isWorthwhile(way.step); }
static bool Helps(const Way& way) { return WaitOf(way) >= 0 && IsWorthwhile(way); }

bool Ways::IsFight(const GuideStep& step) { return step.popup == "ContentsPopup"; }

template<class Is> static std::optional<GuideStep> Find(Is is)
{
    const auto first = std::ranges::find_if(All(), is);
    return first == All().end() ? std::nullopt : std::optional(first->step);
}
std::optional<GuideStep> Ways::FindOnTab(const GuideStep& of) // where one thing makes room for another, none rests
{
    return Find([&](const Way& way) { return way.step.popup == of.popup && way.step.tab == of.tab && way.step.subTab == of.subTab && IsWorthwhile(way); });
}
std::optional<GuideStep> Ways::FindHere()
{
    const auto here = Find([](const Way& way) { return PopupManager::Instance()->IsOnPopup(way.step.popup) && Helps(way); });
    return here ? FindOnTab(*here) : here; // the one that the pointer keeps to once he is on that tab, or it would jump
}
std::optional<GuideStep> Ways::FindBig()
{
    const auto big = Find([](const Way& way) { return way.isBig && way.isBig(way.step) && Helps(way); });
    return big ? FindOnTab(*big) : big;
}
std::optional<GuideStep> Ways::FindBest()
{
    const auto big = FindBig();
    return big ? big : Find(&Helps);
}

void Ways::CountTime(double seconds)
{
    constexpr double rest = 120; // seconds after it was used: the fight brings more of it at once, which would lead him back and forth
    for (const Way& way : All())
        if (double& wait = WaitOf(way); wait < 0)
            wait = std::min(wait + seconds, 0.0);
        else if (IsWorthwhile(way))
            wait += seconds;
        else if (wait > 0)
            wait = -rest;
}

std::optional<GuideStep> Ways::FindMostUnused()
{
    auto helpful = All() | std::views::filter(&Helps);
    const auto most = std::ranges::max_element(helpful, {}, [](const Way& way) { return std::pair(!IsFight(way.step), WaitOf(way)); }); // a fight takes minutes
    return most == helpful.end() ? std::nullopt : std::optional(most->step);
}

static bool CanRaiseAltar() { return RedDotUtils::GetValue(RedDotUtils::TRAINING_ALTER); }
static bool CanSummonForAltars()
{
    return std::ranges::any_of(Summons::Common(), [](const AnySummon& one) { return one->kind.quest == summon_altar && one->IsEasilyPaid(one->Counts()[1]); });
}

std::optional<GuideStep> Ways::FindFor(GuideQuestType quest)
{
    const GuideQuestType first = quest == levelUp_altar && !CanRaiseAltar() ? summon_altar : quest; // he may have used up all gifts before he was asked
    return Find([=](const Way& way) { return way.step.quest == first; });
}

bool Ways::CanServe(const MetaGuideQuestInfo& quest)
{
    switch (quest.questType) {
    case monsterKill:
    case stageClear:
    case levelUp: return false; // the fight does
    case getItem_building: return IsHideoutReady(0);
    case bookActivate: return RedDotUtils::GetValue(RedDotUtils::BOOK_ANY);
    case disassemble_artifact:
        return AreArtifactsReady() || RedDotUtils::GetValue(RedDotUtils::ARTIFACT_MAKEABLE) || !ArtifactUtils::GetUnwornArtifacts().empty();
    case levelUp_altar: return CanRaiseAltar() || CanSummonForAltars();
    case levelUp_bulidng: {
        const std::string_view state = AjitoBuildUtils::ComputeBuildingState(AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::CommandCenter));
        return state == "LevelUpStart" ? !AjitoBuildUtils::FindMissingPrice(*AjitoBuildUtils::CurrentRow(BuildType::CommandCenter)) : state != "Leveling";
    }
    default: break;
    }
    for (const auto& [name, type] : EnumValues<EquipType>())
        if (type != EquipType::None && EquipUtils::Kind(type).levelQuest == quest.questType)
            return EquipUtils::CanRaise(type);
    const MetaCharacterStatInfo* stat = FindStat(quest.questType);
    return stat ? CharacterUtils::CanLevelUp(stat) : !quest.isDungeon || Defeats::IsReadyAgain(FindDungeon(quest.questType));
}

static const DeveloperCommand advice{ "advice", "what would make the hero stronger now, and for how many seconds it has lain ready",
    [](const Arguments&) {
        std::string text;
        for (std::size_t i = 0; i < All().size(); i++)
            if (const Way& way = All()[i]; IsWorthwhile(way))
                text += Format("{0} {1} {2} {3}{4}\n", std::string(way.step.popup), std::string(way.step.tab), EnumName(way.step.quest),
                    std::floor(State<Waits>().seconds[i]), way.isBig && way.isBig(way.step) ? " at once" : "");
        return text;
    } };
