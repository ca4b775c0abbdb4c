#include "growth/CharacterTrainingInitializer.h"
#include "battle/StatKeyUtils.h"
#include "data/GlobalValueUtils.h"
#include "data/HeroTables.h"
#include "displays/GrowthSlot.h"
#include "displays/HeroDisplay.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/CharacterUtils.h"
#include "growth/PaidReset.h"
#include "growth/PromotionMissionUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/GuideQuestUtils.h"
#include "quests/TutorialEffect.h"
#include "quests/Ways.h"
#include <algorithm>

COMPONENT(CharacterTrainingInitializer)
COMPONENT(CharacterTemperingInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Training, CharacterTrainingInitializer, "templates/growth/TrainingPage")
TAB_PAGE(GrowthPages, CharacterTrainingType::Tempering, CharacterTemperingInitializer, "templates/growth/TemperingPage")

using Row = MetaCharacterStatInfo;

// --- what both share --------------------------------------------------------------------------------------------------

static std::string WorthOf(const Row& row, double level)
{
    return row.statId.Key() == "defense_Practice"
             ? StatKeyUtils::GetDamageReduction(row.statReinforceData.GetValue(level)) + "%"
             : row.statReinforceData.GetDisplayValue(level);
}

static std::string AimOf(const Row& row)
{
    const double asked = PromotionMissionUtils::GetLevelAsked(row);
    return asked > 0 ? " / " + FormatNumber(asked, "N0") + " " + Text("ui_promotion") : "";
}

static Growth GrowthOf(const Row& row)
{
    const double level = CharacterUtils::GetStatLevel(&row);
    const bool isTempering = row.statType == CharacterUtils::Tempering;
    return { .level = level,
        .maxLevel = row.statReinforceData.maxLv,
        .priceId = row.priceId,
        .lock = CharacterUtils::IsShowStat(&row) ? "" : Format(Text(row.needLevelLocalId), FormatNumber(std::max(row.needLevelSum, row.needLevelMin), "N0")),
        .picture = row.imgPath,
        .name = row.localId,
        .tooltip = row.tooltip,
        .worth = (isTempering ? "+" : "") + WorthOf(row, level),
        .aim = AimOf(row),
        .isFaint = !isTempering && level == 0,
        .hasRedDot = isTempering && CharacterUtils::CanLevelUp(&row) };
}

void StatPage::Init(std::string)
{
    Get<GrowthSteps>()->Init(std::to_string(StatType()));
    ShowRows();
}

void StatPage::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshLevelStat, { this, &StatPage::ShowRows });
    EventUtils::Listen(Shown(), EventName::RefreshGuideQuest, { this, &StatPage::LeadOn });
}

std::optional<GuideQuestType> StatPage::QuestOf(const Row& row) const
{
    const auto quest = CharacterUtils::GetGuideQuestType(&row);
    return GuideQuestUtils::IsAskedFor(quest) ? quest : &row == best ? std::optional(makesStronger) : std::nullopt;
}

void StatPage::ShowRows()
{
    best = CharacterUtils::FindToRaise(StatType());
    slots->Show<GrowthSlot>(CharacterUtils::GetCanShowStatInfos(StatType()), [this](GrowthSlot& slot, const Row* row) {
        slot.SetInfo(row,
            { .read = [row] { return GrowthOf(*row); },
                .price = [row](double levels) { return CharacterUtils::ComputeRequirePrice(row, levels); },
                .buy =
                    [row, this](double levels) {
                        const bool isRaised = CharacterUtils::BuyStatLevel(row, levels);
                        if (isRaised) {
                            OnRaised(levels);
                            LeadOn();
                        }
                        return isRaised;
                    },
                .finish = [](double) { EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshLevelStat); }, // others may have opened
                .quest = QuestOf(*row) });
    });
}

// A hold ends where another one comes first.
void StatPage::LeadOn()
{
    best = CharacterUtils::FindToRaise(StatType(), best);
    const std::vector<const Row*> rows = CharacterUtils::GetCanShowStatInfos(StatType());
    for (std::size_t i = 0; i < std::min(rows.size(), slots->GetSlots().size()); i++)
        slots->GetSlots()[i]->Get<GrowthSlot>()->SetQuest(QuestOf(*rows[i]));
}

// --- training ---------------------------------------------------------------------------------------------------------

int CharacterTrainingInitializer::StatType() const { return CharacterUtils::Training; }

void CharacterTrainingInitializer::OnEnabled()
{
    StatPage::OnEnabled();
    SetStruck(false); // it may have been left in the middle of a blow
}

void CharacterTrainingInitializer::OnRaised(double levels)
{
    constexpr double betweenBlows = 0.25; // however fast the finger is
    if (GameTime::RealSeconds() < nextBlow)
        return;
    nextBlow = GameTime::RealSeconds() + betweenBlows;
    success->Play("+" + FormatNumber(levels, "N0"));
    Strike();
}

LifeTask CharacterTrainingInitializer::Strike()
{
    trainee->Strike();
    SetStruck(true);
    co_await GameTime::DelayReal(0.1);
    SetStruck(false);
}

void CharacterTrainingInitializer::SetStruck(bool isStruck)
{
    struckPost->SetActive(isStruck);
    post->SetActive(!isStruck);
}

// --- tempering --------------------------------------------------------------------------------------------------------

int CharacterTemperingInitializer::StatType() const { return CharacterUtils::Tempering; }

static bool IsAnyTempered()
{
    return std::ranges::any_of(MetaInfoManager::metaCharacterStatInfos,
        [](const Row* row) { return row->statType == CharacterUtils::Tempering && CharacterUtils::GetStatLevel(row) > 0; });
}

void CharacterTemperingInitializer::Init(std::string key)
{
    StatPage::Init(std::move(key));
    levelResourceDisplay->SetInfo(ItemUtils::ITEM_ID_LEVEL);
    expStatInitPriceDisplay->SetInfo(ItemUtils::ITEM_ID_DIA, GlobalValueUtils::GetMetaValue("levelStatusResetDiaCost", 0));
    RefreshLevel();
}

void CharacterTemperingInitializer::OnEnabled()
{
    StatPage::OnEnabled();
    EventUtils::Listen(Shown(), EventName::LevelUp, { this, &CharacterTemperingInitializer::RefreshLevel });
    EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &CharacterTemperingInitializer::RefreshLevel });
    EventUtils::Listen(Shown(), EventName::RefreshExp, { this, &CharacterTemperingInitializer::RefreshExpGauge });
}

void CharacterTemperingInitializer::RefreshLevel()
{
    playerLevelText->SetText(Format("Lv.{0:N0}", PlayerUtils::ComputeLevel()));
    levelResourceDisplay->Refresh(ItemUtils::ITEM_ID_LEVEL);
    CharacterUtils::RefreshLevelStatRedDot();
    const auto rows = CharacterUtils::GetCanShowStatInfos(StatType());
    for (const auto& tab : Object().GetInChildren<UITabGroupBase>()->Tabs())
        tab->SetRedDotOn(std::ranges::any_of(rows, [held = std::stod(tab->GetKey())](const Row* row) {
            return CharacterUtils::IsShowStat(row) && !CharacterUtils::IsStatMaxLevel(row) && ItemUtils::HasItem(row->priceId, held);
        }));
    expStatInitializeButton->SetRefusing(!IsAnyTempered());
    RefreshExpGauge();
}

void CharacterTemperingInitializer::RefreshExpGauge()
{
    const double need = PlayerUtils::ComputeCurrentRequireExp();
    expGaugeDisplay->SetInfo(std::min(PlayerUtils::ComputeCurrentExp(), need), need);
}

void CharacterTemperingInitializer::ClickExpInitialize()
{
    AskForReset(
        { .question = "expStatInitializeDesc", .price = GlobalValueUtils::GetMetaValue("levelStatusResetDiaCost", 0), .hasLevels = &IsAnyTempered, .reset = [] {
             CharacterUtils::ResetExpStat();
             ServerSaveUtils::UpdateServerInfos("ExpReset");
             EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshLevelStat); // some have closed again
         } });
}
