#include "quests/Advice.h"
#include "battle/ContentsRuns.h"
#include "battle/PlayerStatUtils.h"
#include "battle/StageUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/HeroTables.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "equipment/ContentsOptionUtils.h"
#include "equipment/EquipUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/CharacterUtils.h"
#include "growth/PromotionUtils.h"
#include "mastery/AjitoBuildUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "quests/GuideQuestUtils.h"
#include "summons/Summon.h"
#include "tactics/TacticsRules.h"
#include <algorithm>
#include <climits>
#include <cmath>
#include <map>
#include <span>

using enum GuideQuestType;

// --- lost fights ------------------------------------------------------------------------------------------------------

namespace {
struct Defeat { double strength = 0, at = 0; };
struct Defeats { std::map<std::optional<GuideQuestType>, Defeat> of; };
}

static bool IsStronger(std::optional<GuideQuestType> quest, double clearly = 1.1)
{
    const auto& defeats = State<Defeats>().of;
    const auto last = defeats.find(quest);
    return last == defeats.end() || PlayerStatUtils::CombatPoint.ComputeValue() >= last->second.strength * clearly;
}
static bool IsReadyAgain(std::optional<GuideQuestType> quest)
{
    constexpr double rest = 120; // seconds
    return IsStronger(quest) || GameTime::RealSeconds() >= State<Defeats>().of[quest].at + rest;
}

// --- where he can make a clear difference -----------------------------------------------------------------------------

template<const std::string_view& redDot> static bool IsLit(const GuideStep&) { return RedDotUtils::GetValue(redDot); }

static bool IsGear(const GuideStep& step, bool (*isSo)(EquipType type))
{
    const EquipType type = *EnumFromName<EquipType>(step.tab);
    return EquipUtils::IsOpen(type) && isSo(type);
}
static bool CanEquip(const GuideStep& step) { return IsGear(step, &EquipUtils::IsBetterWaiting); }
static bool CanMerge(const GuideStep& step) { return IsGear(step, &EquipUtils::IsMergeWorthwhile); }
static bool CanRaiseGear(const GuideStep& step) { return IsGear(step, [](EquipType type) { return EquipUtils::GetGainInReach(type) >= 1.2; }); }
static bool CanEarnMore(const GuideStep& step) { return IsGear(step, [](EquipType type) { return EquipUtils::GetGainInReach(type) >= 2; }); }

static const TacticsRules& RulesOf(const GuideStep& step) { return *TacticsKinds::At(*EnumFromName<TacticsType>(step.tab))(); }
static bool CanTakeAlong(const GuideStep& step) { return RulesOf(step).IsOpen() && RulesOf(step).IsBetterWaiting(PlayerUtils::GetCurrentStagePresetId()); }
static bool CanAwaken(const GuideStep& step) { return RulesOf(step).IsOpen() && RulesOf(step).CanAnyAwakeLevelUp(); }

static bool CanRaisePiece(const GuideStep& step) // that he wears
{
    const MetaTacticsInfo* next = RulesOf(step).IsOpen() ? RulesOf(step).FindToRaise(PlayerUtils::GetCurrentStagePresetId()) : nullptr;
    return next && RulesOf(step).IsEquipped(next, PlayerUtils::GetCurrentStagePresetId());
}

static const MetaCharacterStatInfo* FindStat(GuideQuestType quest)
{
    const auto& stats = MetaInfoManager::metaCharacterStatInfos;
    const auto stat = std::ranges::find_if(stats, [&](const auto* row) { return CharacterUtils::GetGuideQuestType(row) == quest; });
    return stat == stats.end() ? nullptr : *stat;
}
static bool CanTrain(const GuideStep& step)
{
    const MetaCharacterStatInfo* stat = FindStat(step.quest);
    const double levels = std::ceil(std::max(10.0, 0.25 * CharacterUtils::GetStatLevel(stat)));
    return CharacterUtils::CanLevelUp(stat) && ItemUtils::HasItem(stat->priceId, CharacterUtils::ComputeRequirePrice(stat, levels));
}

static std::vector<AnySummon> OpenSummons(const GuideStep& step)
{
    std::vector<AnySummon> open = step.subTab == "Common" ? Summons::Common() : Summons::Tactics();
    std::erase_if(open, [](const AnySummon& one) {
        return (*one->kind.lockId && !ContentsLockUtils::CanEnterContents(one->kind.lockId)) || !one->Refusal().empty();
    });
    return open;
}
static bool HasGift(const GuideStep& step)
{
    return std::ranges::any_of(OpenSummons(step), [](const AnySummon& one) { return static_cast<bool>(one->Gift().itemId); });
}

// With tickets. Once there are none, with diamonds the one that lags behind.
static bool CanSummon(const GuideStep& step)
{
    const std::vector<AnySummon> open = OpenSummons(step);
    const auto hasTickets = [](const AnySummon& one) { return ItemUtils::HasItem(one->TicketId(), std::max(one->Counts()[0], 10)); };
    const auto levelOf = [](const AnySummon& one) { return one->LevelCount() ? one->Gauge().level : INT_MAX; };
    const auto summon = std::ranges::find_if(open, [&](const AnySummon& one) { return one->kind.quest == step.quest; });
    if (summon == open.end())
        return false;
    const bool lagsBehind = std::ranges::none_of(open, hasTickets) && summon == std::ranges::min_element(open, {}, levelOf);
    return hasTickets(*summon) || (lagsBehind && (*summon)->IsEasilyPaid((*summon)->Counts()[1]));
}

static bool CanFight(const GuideStep& step)
{
    const auto dungeon = std::ranges::find_if(MetaInfoManager::metaContentsInfos, [&](const MetaContentsInfo* row) {
        return ContentsUtils::FindGuideQuest(*row) == step.quest;
    });
    const Name ticket = ContentsRuns::FindTicket(**dungeon), lock = ContentsUtils::GetLockId(**dungeon);
    const bool isOpen = ContentsLockUtils::CanEnterContents("MainUIButton_Dungeon") && (!lock || ContentsLockUtils::CanEnterContents(lock));
    return isOpen && (!ticket || ItemUtils::HasItem(ticket)) && IsStronger(step.quest, 3);
}

static bool CanReroll(const GuideStep&)
{
    const OptionOwner blood = OptionOwner::Blood(std::max(PromotionUtils::GetMaxPromotionId(), 0));
    if (!ContentsLockUtils::CanEnterContents("CharacterTraining_Blood") || !ItemUtils::HasItem("item_bloodStone", ContentsOptionUtils::GetRollPrice(blood)))
        return false;
    return std::ranges::none_of(ContentsOptionUtils::GetSlots(blood), [](const auto* slot) { return slot->Rarity() >= RarityType::Elite; }); // which he would lose
}

static bool IsHideoutReady(int minutes)
{
    using namespace AjitoBuildUtils;
    return ServerAjitoBuildInfos().empty() // before the first visit
        || std::ranges::any_of(ServerAjitoBuildInfos(), [=](const auto& building) { return CanReceiveReward(&building) && GetRewardMinutes(building) >= minutes; });
}
static bool CanCollect(const GuideStep&) { return ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Ajito") && IsHideoutReady(10); }

// Page after page, on each the most helpful first. A button that no quest of its own asks for carries stageClear while it has something to do.
struct Way { GuideStep step; bool (*isWorthwhile)(const GuideStep& step); };
static constexpr std::string_view training = "CharacterTrainingPopup", equipment = "EquipmentPopup", tactics = "TacticsPopup", shop = "ShopPopup", dungeons = "ContentsPopup";
static constexpr Way ways[] = {
    { { dungeons, "Common", "", clear_dungeon1, "ui_dungeon" }, &CanFight },
    { { dungeons, "Common", "", clear_dungeon2, "ui_dungeon" }, &CanFight },
    { { dungeons, "Common", "", clear_dungeon3, "ui_dungeon" }, &CanFight },
    { { dungeons, "Common", "", clear_dungeon4, "ui_dungeon" }, &CanFight },
    { { dungeons, "Common", "", clear_dungeon5, "ui_dungeon" }, &CanFight },
    { { shop, "Summon", "Common", stageClear, "ui_summon" }, &HasGift },
    { { shop, "Summon", "Tactics", stageClear, "ui_summon" }, &HasGift },
    { { shop, "Summon", "Common", summon_weapon, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Common", summon_armor, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Common", summon_ring, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Common", summon_sword, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Common", summon_altar, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Common", summon_wallet, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Common", summon_bell, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Tactics", summon_activeSkill, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Tactics", summon_passiveSkill, "ui_summon" }, &CanSummon },
    { { shop, "Summon", "Tactics", summon_pet, "ui_summon" }, &CanSummon },
    { { tactics, "Skill", "", autoEquip_activeSkill, "ui_skill" }, &CanTakeAlong },
    { { tactics, "PassiveSkill", "", autoEquip_passiveSkill, "ui_tabPassive" }, &CanTakeAlong },
    { { tactics, "Pet", "", autoEquip_pet, "ui_pet" }, &CanTakeAlong },
    { { tactics, "Skill", "", stageClear, "ui_skill" }, &CanAwaken },
    { { tactics, "PassiveSkill", "", stageClear, "ui_tabPassive" }, &CanAwaken },
    { { tactics, "Pet", "", stageClear, "ui_pet" }, &CanAwaken },
    { { tactics, "Skill", "", levelUP_activeSkill, "ui_skill" }, &CanRaisePiece },
    { { tactics, "PassiveSkill", "", levelUP_passiveSkill, "ui_tabPassive" }, &CanRaisePiece },
    { { tactics, "Pet", "", levelUP_pet, "ui_pet" }, &CanRaisePiece },
    { { equipment, "Weapon", "", autoEquip_weapon, "ui_weapon" }, &CanEquip },
    { { equipment, "Armor", "", autoEquip_armor, "ui_armour" }, &CanEquip },
    { { equipment, "Accessory", "", autoEquip_ring, "ui_accessory" }, &CanEquip },
    { { equipment, "Wallet", "", autoEquip_wallet, "ui_wallet" }, &CanEquip },
    { { equipment, "Bell", "", autoEquip_bell, "ui_bell" }, &CanEquip },
    { { equipment, "Weapon", "", stageClear, "ui_weapon" }, &CanMerge },
    { { equipment, "Armor", "", stageClear, "ui_armour" }, &CanMerge },
    { { equipment, "Accessory", "", stageClear, "ui_accessory" }, &CanMerge },
    { { equipment, "Sword", "", stageClear, "ui_sword" }, &CanMerge },
    { { equipment, "Weapon", "", levelUp_weapon, "ui_weapon" }, &CanRaiseGear },
    { { equipment, "Armor", "", levelUp_armor, "ui_armour" }, &CanRaiseGear },
    { { equipment, "Accessory", "", levelUp_ring, "ui_accessory" }, &CanRaiseGear },
    { { equipment, "Artifact", "", disassemble_artifact, "ui_artifact" }, &IsLit<RedDotUtils::ARTIFACT_MAKE_COMPLETE> },
    { { equipment, "Artifact", "", levelUp_artifact, "ui_artifact" }, &IsLit<RedDotUtils::ARTIFACT_LEVEL_UP> },
    { { equipment, "Artifact", "", summon_artifact, "ui_artifact" }, &IsLit<RedDotUtils::ARTIFACT_MAKEABLE> },
    { { equipment, "Wallet", "", levelUp_wallet, "ui_wallet" }, &CanEarnMore },
    { { equipment, "Bell", "", levelUp_bell, "ui_bell" }, &CanEarnMore },
    { { "AjitoPopup", "", "", getItem_building, "ui_hideout" }, &CanCollect },
    { { training, "4", "", stageClear, "ui_promotion" }, &IsLit<RedDotUtils::TRAINING_PROMOTION> },
    { { training, "1", "", atkUp_training, "ui_tempering" }, &CanTrain },
    { { training, "0", "", atkUp_practice, "ui_training" }, &CanTrain },
    { { training, "0", "", hpUp_practice, "ui_training" }, &CanTrain },
    { { training, "3", "", change_blood, "ui_bloodline" }, &CanReroll },
    { { training, "2", "", levelUp_altar, "ui_altar" }, &IsLit<RedDotUtils::TRAINING_ALTER> },
};

// From there on, and then from the top.
static const Way* FindWay(const Way* first = ways)
{
    for (const auto part : { std::span(first, std::end(ways)), std::span(ways, first) })
        if (const auto best = std::ranges::find_if(part, [](const Way& way) { return way.isWorthwhile(way.step); }); best != part.end())
            return &*best;
    return nullptr;
}

std::optional<GuideStep> Advice::FindBest()
{
    const Way* best = FindWay();
    return best ? std::optional(best->step) : std::nullopt;
}

// --- a round of steps ------------------------------------------------------------------------------------------------

namespace {
// For who was beaten or has fallen behind: three pages, each round from where the last one ended. Then he watches what they have brought.
struct Round {
    const Way* page = ways; // its first row
    int pagesLeft = -1;     // after this one; -1: it is over
    double begunAt = 0;
    int stage = 0; // the highest, and since when
    double reachedAt = 0;

    void Begin() { pagesLeft = 2, begunAt = GameTime::RealSeconds(); }
};
}

void Advice::RememberDefeat(std::optional<GuideQuestType> quest)
{
    State<Defeats>().of[quest] = { PlayerStatUtils::CombatPoint.ComputeValue(), GameTime::RealSeconds() };
    if (!quest)
        State<Round>().Begin();
}

static const Way* FindStepOfRound()
{
    constexpr double slow = 20, silence = 240; // seconds: for a stage, and between two rounds
    Round& round = State<Round>();
    const double now = GameTime::RealSeconds();
    if (const int stage = StageUtils::GetCurrentStageHighLevel(); stage != std::exchange(round.stage, stage))
        round.reachedAt = now;
    if (now > round.reachedAt + slow && now > round.begunAt + silence)
        round.Begin();

    const Way* next = round.pagesLeft < 0 ? nullptr : FindWay(round.page);
    if (next && next->step.popup == round.page->step.popup)
        return next;
    round.pagesLeft = next ? round.pagesLeft - 1 : -1;
    if (round.pagesLeft < 0)
        return nullptr;
    round.page = std::ranges::find(ways, next->step.popup, [](const Way& way) { return way.step.popup; });
    return next;
}

// Who gets on is left alone.
static std::optional<GuideStep> FindWayOn()
{
    if (!PlayerUtils::IsOnRoad())
        return {};
    if (const Way* step = FindStepOfRound())
        return step->step;
    if (GlobalValueUtils::IsStageBreak() || !IsReadyAgain({}))
        return {};
    return GuideStep{ .quest = clickOvercome, .title = "guideQuest_clickOvercome" };
}

// --- what the present quest needs -------------------------------------------------------------------------------------

// Nothing that he could touch there brings it on now.
static bool HasToWait(const MetaGuideQuestInfo& quest)
{
    switch (quest.questType) {
    case stageClear:
    case levelUp: return true;
    case getItem_building: return !IsHideoutReady(0);
    case bookActivate: return !RedDotUtils::GetValue(RedDotUtils::BOOK_ANY);
    case levelUp_bulidng: {
        const AjitoBuildUtils::Building* center = AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::CommandCenter);
        return AjitoBuildUtils::ComputeBuildingState(center) == std::string_view("Leveling");
    }
    default: break;
    }
    const MetaCharacterStatInfo* stat = FindStat(quest.questType);
    return stat ? !CharacterUtils::CanLevelUp(stat) : quest.isDungeon && !IsReadyAgain(quest.questType);
}

std::optional<GuideStep> Advice::FindNextStep()
{
    const MetaGuideQuestInfo* quest = GuideQuestUtils::GetCurrentQuestInfo();
    if (!quest || !quest->isFocus || GuideQuestUtils::CanReceiveGuideQuestReward(quest) || (quest->isDungeon && !PlayerUtils::IsOnRoad()))
        return {};
    if (HasToWait(*quest))
        return FindWayOn();
    const GuideQuestLinkInfo& link = GuideQuestUtils::GetLink(*quest);
    const auto way = std::ranges::find(ways, quest->questType, [](const Way& each) { return each.step.quest; }); // there are more tabs than links
    return way != std::end(ways) ? way->step : GuideStep{ link.popup, link.tab, link.subTab, quest->questType };
}

static const DeveloperCommand advice{ "advice", "what would make the hero stronger now, the best first", [](const Arguments&) {
    std::string text;
    for (const auto& [step, isWorthwhile] : ways)
        if (isWorthwhile(step))
            text += Format("{0} {1} {2}\n", std::string(step.popup), std::string(step.tab), EnumName(step.quest));
    return text;
} };
