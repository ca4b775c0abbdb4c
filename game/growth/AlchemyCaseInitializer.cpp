#include "growth/AlchemyCaseInitializer.h"
#include "battle/StatKeyUtils.h"
#include "displays/GrowthButton.h"
#include "displays/ItemDisplay.h"
#include "engine/Graphic.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "growth/AlchemyRewardPopup.h"
#include "growth/AlchemyUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "player/ServerSaveUtils.h"
#include "quests/Gains.h"
#include "quests/TutorialEffect.h"
#include "quests/Ways.h"

COMPONENT(AlchemySlot)
COMPONENT(AlchemyCaseInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Alchemy, AlchemyCaseInitializer, "templates/growth/AlchemyPage")

// --- a vessel ---------------------------------------------------------------------------------------------------------

void AlchemySlot::SetInfo(const MetaAlchemyInfo* row, Color liquidColor)
{
    metaAlchemyInfo = row;
    _prevLevel = AlchemyUtils::GetLevel(row->id);
    icon->SetPicture(row->imgPath);
    liquid->color = liquidColor;
    Refresh();
}

void AlchemySlot::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshAlchemyInfo, { this, &AlchemySlot::Refresh }); }

void AlchemySlot::Refresh()
{
    const int level = AlchemyUtils::GetLevel(metaAlchemyInfo->id);
    if (std::exchange(_prevLevel, level) < level)
        success->Play();
    levelText->SetText(AlchemyUtils::IsMaxLevel(metaAlchemyInfo) ? Text("ui_max") : "Lv." + std::to_string(level));
    const std::string value = StatKeyUtils::GetDescValueWithParam(metaAlchemyInfo->statId, AlchemyUtils::GetStatValue(metaAlchemyInfo));
    statDescText->SetText(StatKeyUtils::GetDescName(metaAlchemyInfo->statId) + "\n+" + value);
    const double most = AlchemyUtils::GetMaxLevel(metaAlchemyInfo);
    rising.Kill();
    rising = Tween::Start(Shown()).Append(To::Field<&Image::fillAmount>(*liquid, most > 0 ? static_cast<float>(level / most) : 0.0f, 0.3f));
}

// --- the page ---------------------------------------------------------------------------------------------------------

static Growth GrowthOfAll()
{
    return { .level = static_cast<double>(AlchemyUtils::GetTotalLevel()),
        .maxLevel = static_cast<double>(AlchemyUtils::GetTotalMaxLevel()),
        .priceId = AlchemyUtils::GetLevelUpPriceId() };
}

// Batches are bought whole: the price isn't the same for all of their levels.
static GrowthRules BatchRules()
{
    return { .read = &GrowthOfAll,
        .price = [](double levels) { return AlchemyUtils::CalcTotalLevelUpCost(static_cast<int>(levels)); },
        .buy =
            [](double levels) {
                if (AlchemyUtils::LevelUp(static_cast<int>(levels)).empty())
                    return false;
                ServerSaveUtils::UpdateServerInfos("AlchemyReinforce lv." + std::to_string(static_cast<int>(levels)));
                return true;
            },
        .fullMessage = "this_is_max_level" };
}

void AlchemyCaseInitializer::Init(std::string)
{
    std::size_t place = 0;
    slots->Show<AlchemySlot>(std::vector(MetaInfoManager::metaAlchemyInfos.begin(), MetaInfoManager::metaAlchemyInfos.end()),
        [&](AlchemySlot& slot, const MetaAlchemyInfo* row) { slot.SetInfo(row, liquids[place++ % liquids.size()]); });
    levelUpButton1->SetInfo(this, BatchRules());
    GrowthRules asMany = BatchRules();
    asMany.quest = makesStronger; // the pointer leads to the one that takes all he can pay
    levelUpButton100->SetInfo(this, std::move(asMany));
    Refresh();
}

void AlchemyCaseInitializer::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshAlchemyInfo, { this, &AlchemyCaseInitializer::Refresh });
    EventUtils::Listen(
        Shown(), EventName::RefreshItemAmount, Handler<Name>([this](Name) { ShowWhetherRewarded(); })); // a floor that he clears brings something
}

void AlchemyCaseInitializer::Refresh()
{
    const MetaAlchemyGradeInfo *grade = AlchemyUtils::GetCurrentGradeInfo(), *next = AlchemyUtils::GetNextGradeInfo();
    const int level = AlchemyUtils::GetTotalLevel(), from = grade ? grade->levelsum : 0, to = next ? next->levelsum : AlchemyUtils::GetTotalMaxLevel();
    gradeStatDescText->SetText(grade ? StatKeyUtils::GetDescList(grade->gradeStatIds, grade->gradeStatValues) : "");
    _gaugeDisplay->SetInfo(grade ? level - from : 0, level < to ? to - from : 0);
    purse->SetInfo(AlchemyUtils::GetLevelUpPriceId());
    ShowWhetherRewarded();
}
void AlchemyCaseInitializer::ShowWhetherRewarded()
{
    const bool isOpen = AlchemyRewardPopup::IsOpen();
    rewardButton->alpha = isOpen ? 1 : 0.5f;                                                            // a tap says what is missing
    rewardButton->Get<TutorialEffectGenerator>()->SetUsable(Gains::SweepForDrops({}) > Gains::nothing); // not before he has climbed on
}

void AlchemyCaseInitializer::ClickReward()
{
    if (AlchemyRewardPopup::IsOpen())
        AlchemyRewardPopup::CreatePopup().Forget();
    else
        ToastPopup::CreatePopup("tower_clear_required").Forget();
}
