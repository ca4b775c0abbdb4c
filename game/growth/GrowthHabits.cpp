#include "battle/PlayerController.h"
#include "battle/StageManager.h"
#include "battle/StageUtils.h"
#include "data/HeroTables.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "equipment/ContentsOptionUtils.h"
#include "equipment/EquipUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "growth/AlchemyRewardPopup.h"
#include "growth/AlchemyUtils.h"
#include "growth/AltarUtils.h"
#include "growth/BookUtils.h"
#include "growth/CharacterUtils.h"
#include "growth/OfferingUtils.h"
#include "growth/PerkUtils.h"
#include "growth/PromotionMissionUtils.h"
#include "growth/PromotionResultPopup.h"
#include "growth/PromotionUtils.h"
#include "player/AutoPlay.h"
#include "player/ContentsLockUtils.h"
#include "player/PlayerUtils.h"
#include "tactics/TacticsRules.h"
#include <algorithm>
#include <cmath>

// What a plain player does with gold, points and materials.

namespace {
struct Lesson {
    int stage = 0;
    bool hasDied = false; // by the boss of this stage
};
}

// The cheapest level first; attack above all, until the boss has killed him.
static const Habits::Fill training{ Habit::Training,
    +[] {
        Lesson& lesson = State<Lesson>();
        if (const int stage = StageUtils::GetCurrentStageHighLevel(); stage != lesson.stage)
            lesson = { .stage = stage };
        const PlayerController* hero = State<PlayerValues>().playerController.Get();
        lesson.hasDied |= hero && hero->GetIsDeath() && StageManager::Instance()->CurrentStageType() == StageManager::Type::Boss;

        for (bool isRaised = true; isRaised;) {
            const MetaCharacterStatInfo* row = CharacterUtils::FindToTrain(lesson.hasDied ? 0.6 : 1.5);
            if (!row)
                return;
            const double affordable = ItemUtils::GetItemAmount(row->priceId) / CharacterUtils::ComputeRequirePrice(row, 1);
            isRaised = false;
            for (double many = std::max(1.0, std::floor(affordable / 20)); many >= 1 && !isRaised; many = std::floor(many / 2)) // each is dearer than the last
                isRaised = CharacterUtils::BuyStatLevel(row, many);
        }
    } };

static const Habits::Fill tempering{ Habit::Tempering,
    +[] {
        constexpr std::pair<const char*, int> shares[] = { { "level_atkRate", 5 }, { "level_hpRate", 3 }, { "level_healRate", 1 }, { "level_criRate", 2 },
            { "level_criDmgRate", 2 }, { "level_dmgRate", 20 }, { "level_hpAndHealRate", 20 } };
        std::vector<std::pair<const MetaCharacterStatInfo*, int>> open;
        int sum = 0;
        for (const auto& [stat, share] : shares)
            if (const MetaCharacterStatInfo* row = CharacterUtils::FindMetaCharacterStatInfo(stat);
                CharacterUtils::IsShowStat(row) && !CharacterUtils::IsStatMaxLevel(row))
                open.emplace_back(row, share), sum += share;
        const double points = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_LEVEL);
        for (const auto& [row, share] : open)
            if (const double levels = std::floor(points * share / sum); levels > 0)
                CharacterUtils::BuyStatLevel(row, levels);
    } };

static const Habits::Fill promotion{ Habit::Promotion,
    +[] {
        if (auto* result = PopupManager::Instance()->FindPopup<PromotionResultPopup>(); result && result->Object().IsActive())
            return result->OnClickEquipCostumeBtn();
        for (const MetaPromotionMissionInfo* mission : PromotionMissionUtils::GetDisplayMissions())
            if (PromotionMissionUtils::CanReceive(mission))
                return PromotionMissionUtils::ReceiveMissionReward(*mission);
    } };

static const Habits::Fill perks{ Habit::Perks,
    +[] {
        if (const MetaPerkInfo* next = PerkUtils::FindNext())
            PerkUtils::TryLevelUp(next);
    } };

static const Habits::Fill book{ Habit::Book,
    +[] {
        if (ContentsLockUtils::CanEnterContents("MainUIButton_QuestLog") && RedDotUtils::GetValue(RedDotUtils::BOOK_ANY))
            for (const auto& [name, type] : EnumValues<BookType>())
                for (const MetaBookInfo* entry : BookUtils::GetEntries(type))
                    BookUtils::AddBookLevel(BookUtils::FindBookCurrentLevelInfo(entry->id));
    } };

static bool Draw(const OptionOwner& owner)
{
    const ContentsOptionUtils::Plan plan = ContentsOptionUtils::PlanRolls(owner);
    if (plan.gain <= 1)
        return false;
    for (ContentsOptionInfo* slot : plan.toTurn)
        slot->isLocked = !slot->isLocked;
    ContentsOptionUtils::ChangeContentsOption(owner, 1).Forget();
    return true;
}

static const Habits::Fill options{ Habit::Blood,
    +[] {
        if (ContentsLockUtils::CanEnterContents("CharacterTraining_Blood"))
            if (const auto blood = ContentsOptionUtils::FindBloodToRoll(); blood && Draw(*blood))
                return;
        for (const auto& [name, type] : EnumValues<EquipType>())
            if (const MetaEquipmentInfo* worn = type == EquipType::None ? nullptr : EquipUtils::FindToRoll(type); worn && Draw(OptionOwner(*worn)))
                return;
        if (!ContentsLockUtils::CanEnterContents("Tactic_Options"))
            return;
        bool isDrawn = false;
        ContentsOptionUtils::ForEachOwnedTactics([&](const OptionOwner& owner, const CollectedPieces& pieces, const MetaTacticsInfo& row) {
            const bool hasOptions = pieces.GetLevel(row.id) >= row.optionOpenLevel && pieces.IsEquipped(&row, PlayerUtils::GetCurrentStagePresetId());
            isDrawn = isDrawn || (hasOptions && Draw(owner));
        });
    } };

static const Habits::Fill altar{ Habit::Altar,
    +[] {
        const AltarUtils::Rows altars = AltarUtils::GetCanShowInfos();
        if (ContentsLockUtils::CanEnterContents("CharacterTraining_Altar") && std::ranges::any_of(altars, &AltarUtils::CanAltarLevelUp))
            AltarUtils::AddAllAlterLevel(altars);
    } };

static const Habits::Fill offering{ Habit::Offering,
    +[] {
        if (ContentsLockUtils::CanEnterContents("CharacterTraining_Offering"))
            for (const auto& [name, track] : EnumValues<OfferingType>())
                OfferingUtils::LevelUp(track);
    } };

static Task<> SweepTower()
{
    const auto rewards = co_await AlchemyRewardPopup::CreatePopup();
    rewards->ClickSweep();
}

static const Habits::Fill alchemy{ Habit::Alchemy,
    +[] {
        if (!ContentsLockUtils::CanEnterContents("CharacterTraining_PurifyBlood"))
            return;
        if (const int levels = AlchemyUtils::GetMaxAffordableLevelUpCount(100); levels > 0)
            AlchemyUtils::LevelUp(levels);
        else if (ItemUtils::HasItem(AlchemyRewardPopup::SWEEP_TICKET_KEY)
                 && ContentsTowerUtils::GetClearFloor(ContentsTowerType::Normal) >= AlchemyRewardPopup::neededFloors)
            SweepTower().Forget();
    } };
