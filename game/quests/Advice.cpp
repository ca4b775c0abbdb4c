#include "quests/Advice.h"
#include "battle/PlayerStatUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/HeroTables.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "equipment/EquipUtils.h"
#include "framework/RedDotUtils.h"
#include "growth/CharacterUtils.h"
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

using enum GuideQuestType;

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
static bool CanRaisePiece(const GuideStep& step) { return RulesOf(step).IsOpen() && RulesOf(step).FindToRaise(PlayerUtils::GetCurrentStagePresetId()); }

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

// With tickets; with diamonds the one that lags behind.
static bool CanSummon(const GuideStep& step)
{
    std::vector<AnySummon> open = step.subTab == "Common" ? Summons::Common() : Summons::Tactics();
    std::erase_if(open, [](const AnySummon& one) { return (*one->kind.lockId && !ContentsLockUtils::CanEnterContents(one->kind.lockId)) || !one->Refusal().empty(); });
    const auto summon = std::ranges::find_if(open, [&](const AnySummon& one) { return one->kind.quest == step.quest; });
    const auto levelOf = [](const AnySummon& one) { return one->LevelCount() ? one->Gauge().level : INT_MAX; };
    return summon != open.end() && (ItemUtils::HasItem((*summon)->TicketId(), std::max((*summon)->Counts()[0], 10))
        || (ItemUtils::HasItem(ItemUtils::ITEM_ID_DIA, 300) && summon == std::ranges::min_element(open, {}, levelOf)));
}

static bool IsHideoutReady(int minutes)
{
    using namespace AjitoBuildUtils;
    return ServerAjitoBuildInfos().empty() // before the first visit
        || std::ranges::any_of(ServerAjitoBuildInfos(), [=](const auto& building) { return CanReceiveReward(&building) && GetRewardMinutes(building) >= minutes; });
}
static bool CanCollect(const GuideStep&) { return ContentsLockUtils::CanEnterContents("MainUI_RightMenu_Ajito") && IsHideoutReady(10); }

// The most helpful first. A button that no quest of its own asks for carries stageClear while it has something to do.
struct Way { GuideStep step; bool (*isWorthwhile)(const GuideStep& step); };
static constexpr std::string_view training = "CharacterTrainingPopup", equipment = "EquipmentPopup", tactics = "TacticsPopup", shop = "ShopPopup";
static constexpr Way ways[] = {
    { { training, "4", "", stageClear, "ui_promotion" }, &IsLit<RedDotUtils::TRAINING_PROMOTION> },
    { { equipment, "Weapon", "", autoEquip_weapon, "ui_weapon" }, &CanEquip },
    { { equipment, "Armor", "", autoEquip_armor, "ui_armour" }, &CanEquip },
    { { equipment, "Accessory", "", autoEquip_ring, "ui_accessory" }, &CanEquip },
    { { equipment, "Wallet", "", autoEquip_wallet, "ui_wallet" }, &CanEquip },
    { { equipment, "Bell", "", autoEquip_bell, "ui_bell" }, &CanEquip },
    { { tactics, "Skill", "", autoEquip_activeSkill, "ui_skill" }, &CanTakeAlong },
    { { tactics, "PassiveSkill", "", autoEquip_passiveSkill, "ui_tabPassive" }, &CanTakeAlong },
    { { tactics, "Pet", "", autoEquip_pet, "ui_pet" }, &CanTakeAlong },
    { { equipment, "Weapon", "", stageClear, "ui_weapon" }, &CanMerge },
    { { equipment, "Armor", "", stageClear, "ui_armour" }, &CanMerge },
    { { equipment, "Accessory", "", stageClear, "ui_accessory" }, &CanMerge },
    { { equipment, "Sword", "", stageClear, "ui_sword" }, &CanMerge },
    { { tactics, "Skill", "", stageClear, "ui_skill" }, &CanAwaken },
    { { tactics, "PassiveSkill", "", stageClear, "ui_tabPassive" }, &CanAwaken },
    { { tactics, "Pet", "", stageClear, "ui_pet" }, &CanAwaken },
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
    { { equipment, "Weapon", "", levelUp_weapon, "ui_weapon" }, &CanRaiseGear },
    { { equipment, "Armor", "", levelUp_armor, "ui_armour" }, &CanRaiseGear },
    { { equipment, "Accessory", "", levelUp_ring, "ui_accessory" }, &CanRaiseGear },
    { { tactics, "Skill", "", levelUP_activeSkill, "ui_skill" }, &CanRaisePiece },
    { { tactics, "PassiveSkill", "", levelUP_passiveSkill, "ui_tabPassive" }, &CanRaisePiece },
    { { tactics, "Pet", "", levelUP_pet, "ui_pet" }, &CanRaisePiece },
    { { training, "2", "", levelUp_altar, "ui_altar" }, &IsLit<RedDotUtils::TRAINING_ALTER> },
    { { equipment, "Artifact", "", disassemble_artifact, "ui_artifact" }, &IsLit<RedDotUtils::ARTIFACT_MAKE_COMPLETE> },
    { { equipment, "Artifact", "", levelUp_artifact, "ui_artifact" }, &IsLit<RedDotUtils::ARTIFACT_LEVEL_UP> },
    { { equipment, "Artifact", "", summon_artifact, "ui_artifact" }, &IsLit<RedDotUtils::ARTIFACT_MAKEABLE> },
    { { equipment, "Wallet", "", levelUp_wallet, "ui_wallet" }, &CanEarnMore },
    { { equipment, "Bell", "", levelUp_bell, "ui_bell" }, &CanEarnMore },
    { { "AjitoPopup", "", "", getItem_building, "ui_hideout" }, &CanCollect },
    { { training, "1", "", atkUp_training, "ui_tempering" }, &CanTrain },
    { { training, "0", "", atkUp_practice, "ui_training" }, &CanTrain },
    { { training, "0", "", hpUp_practice, "ui_training" }, &CanTrain },
};

std::optional<GuideStep> Advice::FindBest()
{
    const auto best = std::ranges::find_if(ways, [](const Way& way) { return way.isWorthwhile(way.step); });
    return best == std::end(ways) ? std::nullopt : std::optional(best->step);
}

// --- lost fights ------------------------------------------------------------------------------------------------------

namespace {
struct Defeat { double strength = 0, at = 0; };
struct Defeats { std::map<std::optional<GuideQuestType>, Defeat> of; };
}

void Advice::RememberDefeat(std::optional<GuideQuestType> quest)
{
    State<Defeats>().of[quest] = { PlayerStatUtils::CombatPoint.ComputeValue(), GameTime::RealSeconds() };
}

static bool IsReadyAgain(std::optional<GuideQuestType> quest)
{
    constexpr double clearly = 1.1, rest = 120; // seconds
    const auto& defeats = State<Defeats>().of;
    const auto last = defeats.find(quest);
    return last == defeats.end() || PlayerStatUtils::CombatPoint.ComputeValue() >= last->second.strength * clearly || GameTime::RealSeconds() >= last->second.at + rest;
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
    case levelUp_bulidng: return AjitoBuildUtils::ComputeBuildingState(AjitoBuildUtils::GetAjitoBuildServerInfo(BuildType::CommandCenter)) == std::string_view("Leveling");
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
    if (HasToWait(*quest)) {
        if (PlayerUtils::IsOnRoad() && !GlobalValueUtils::IsStageBreak() && IsReadyAgain({}))
            return GuideStep{ .quest = clickOvercome, .title = "guideQuest_clickOvercome" };
        // There is always more to train: that has a quarter of each minute, and leaves the rest to him.
        const auto best = FindBest();
        return best && FindStat(best->quest) && std::fmod(GameTime::RealSeconds(), 60) >= 15 ? std::nullopt : best;
    }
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
