/*
 * Runs the neidan page, where base options are raised until the neidan itself can go up a level.
 * Init hands each card and the level-up button a set of callbacks that read state, price and
 * purchase from NeidanUtils, so the page keeps no levels of its own. Raising a base option plays
 * RunLight, and raising the neidan plays Form. Refresh updates buttons and cards, while the pearl
 * and its texts change only in ShowCore, which lets Form hold the old pearl until the flash.
 */
#include "mastery/NeidanCaseInitializer.h"
#include "displays/GrowthSlot.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Particles.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/UIUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "mastery/NeidanOptionPopup.h"
#include "mastery/NeidanUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(NeidanCaseInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Neidan, NeidanCaseInitializer, "templates/mastery/NeidanPage")

using namespace NeidanUtils;

static Growth GrowthOf(const BaseOption& row)
{
    // Without a neidan the highest level is 0 and the lock text names the neidan with id 1, the
    // one that opens the cards. If that row is missing too, the lock text stays empty.
    const Row *neidan = CurNeidan(), *first = FindMetaNeidanInfoWithId(1);
    return { .level = static_cast<double>(GetNeidanBaseOptionLevel(&row)),
        .maxLevel = neidan ? neidan->neidanBaseOptionMaxLevel : 0.0,
        .priceId = row.levelUpPriceItemId,
        .lock = neidan || !first ? "" : Format(Text("neidanOptUnlock"), Text(first->localId)),
        .picture = row.imgPath,
        .name = row.localId,
        .worth = "+" + GetNeidanBaseOptionStatText(&row),
        .hasRedDot = CanNeidanBaseOptionLevelUp(&row) == BaseOptionCheck::Allowed };
}
static GrowthRules RulesOf(const BaseOption* row)
{
    // The callbacks keep the row pointer and work out the values at each call, so a card shows the
    // current level after a purchase. The row has to outlive the card.
    return { .read = [row] { return GrowthOf(*row); },
        .price = [row](double) { return GetNeidanBaseOptionLevelUpPriceAmount(row); },
        .buy = [row](double) { return NeidanBaseOptionLevelUp(row); },
        .fullMessage = "max_level_msg",
        .toastPlace = ToastPlace::underTitle,
        .quest = makesStronger };
}

void NeidanCaseInitializer::OnCreated()
{
    for (const auto& card : neidanBaseOptions)
        card->Object().GetInChildren<GrowthButton>()->onRaised.Add([this](double) { RunLight(); });
    levelUpBtn->onRaised.Add([this](double) { Form(); });
    levelUpBtn->onChange.Add({ this, &NeidanCaseInitializer::Refresh });
}

void NeidanCaseInitializer::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshNeidan, { this, &NeidanCaseInitializer::Refresh }); }

void NeidanCaseInitializer::Init(std::string)
{
    // Init also clears what a forming cut short could leave behind: the flag that hides the
    // level-up button, visible light or flash, and a pearl swollen up to 1.25.
    isForming = false;
    meridians->SetAlpha(0);
    flash->SetAlpha(0);
    pearl->Object().SetLocalScale({ 1, 1, 1 });
    std::size_t place = 0;
    // Rows beyond the number of cards on the page are not shown.
    for (const BaseOption* row : MetaInfoManager::metaNeidanBaseOptionInfosWithId)
        if (place < neidanBaseOptions.size())
            neidanBaseOptions[place++]->SetInfo(row, RulesOf(row));
    levelUpBtn->SetInfo(this,
        { .read = [] { return Growth{ .priceId = GetNeidanLevelPriceAmount().first }; },
            .price = [](double) { return GetNeidanLevelPriceAmount().second; },
            .buy = [](double) { return NeidanLevelUp(); },
            .sound = "Sfx_UI_NeidanUpgrade",
            .toastPlace = ToastPlace::underTitle,
            .quest = makesStronger });
    ShowCore();
    Refresh();
}

void NeidanCaseInitializer::Refresh()
{
    const bool isComplete = IsCheckNeidanBaseOption();
    levelUpBtn->Object().SetActive(isComplete && !isForming);
    levelUpRedDotGbj->SetActive(isComplete && !isForming && CanNeidanLevelUp() == LevelUpCheck::Allowed);
    // The columns fade when the neidan is ready to rise, but not before the first one, when there
    // is no current neidan.
    for (const auto& column : baseOptionCards)
        column->alpha = isComplete && !isForming && CurNeidan() ? 0.55f : 1;
    for (const auto& card : neidanBaseOptions)
        card->Object().GetInChildren<GrowthButton>()->Refresh();
}

void NeidanCaseInitializer::ShowCore()
{
    const Row* neidan = CurNeidan();
    nameplate->SetActive(neidan);
    neidanSprite->Object().SetActive(neidan);
    coreGlow->Object().SetActive(neidan);
    pearl->color = Color32{ 74, 52, 112 };
    if (!neidan)
        return;
    // Spreads the colours evenly over all neidans. With 20 neidans and 5 colours, id 1 gives 0, id
    // 5 gives 4 * 5 / 20 = 1 and id 20 gives 95 / 20 = 4. The multiplication has to come first, as
    // 4 / 20 alone would round to 0. The max avoids a division by zero in an empty table, and the
    // min below holds an id above the count to the last colour.
    const std::size_t place = static_cast<std::size_t>(neidan->id - 1) * coreColors.size() / std::max<std::size_t>(MetaInfoManager::metaNeidanInfos.Count(), 1);
    pearl->color = coreColors[std::min(place, coreColors.size() - 1)];
    coreGlow->color = pearl->color;
    neidanSprite->SetPicture(neidan->imgPath);
    neidanNameText->SetText(Text(neidan->localId));
    neidanStatText->SetText(GetNeidanStatText(neidan));
}

// From the lap to the crown of the head. A held button doesn't begin it anew.
void NeidanCaseInitializer::RunLight()
{
    // The light takes 0.6 seconds in all; raises during that time don't make the pearl jump
    // either.
    if (light.IsPlaying())
        return;
    meridians->fillAmount = 0;
    meridians->SetAlpha(1);
    light =
        Tween::Start(Shown()).Append(To::Field<&Image::fillAmount>(*meridians, 1.0f, 0.3f, Ease::Linear)).Append(To::Alpha(*meridians, 0, 0.3f, Ease::InQuad));
    UIUtils::Jump(pearl->Object());
}

// The old pearl drinks the light and swells, then the new one lies there.
LifeTask NeidanCaseInitializer::Form()
{
    constexpr float gather = 0.45f, burst = 0.6f;
    // The flag has to be set before Refresh, which then hides the level-up button and its red dot
    // while the light gathers.
    isForming = true;
    Refresh();
    // The light drives the same alpha as the tween below, so it is stopped first. It may have
    // stopped half filled, hence the full fill.
    light.Kill();
    meridians->fillAmount = 1;
    meridians->SetAlpha(0);
    flash->SetAlpha(0);
    flash->Object().SetLocalScale({ 0.4f, 0.4f, 1 });
    forming.Kill();
    forming =
        Tween::Start(Shown())
            .Append(To::Alpha(*meridians, 1, gather))
            .Join(To::Scale(pearl->Object(), 1.25f, gather, Ease::InCubic))
            .Join(To::Alpha(*flash, 1, gather, Ease::InCubic));
    // Waits as long as the first tween takes, so the picture, colour and texts change when the
    // flash is at its brightest.
    co_await GameTime::Delay(gather);
    ShowCore();
    sparks->Restart();
    forming =
        Tween::Start(Shown())
            .Append(To::Scale(flash->Object(), 2.6f, burst))
            .Join(To::Alpha(*flash, 0, burst, Ease::InQuad))
            .Join(To::Alpha(*meridians, 0, burst))
            .Join(To::Scale(pearl->Object(), 1, burst, Ease::OutBack));
    UIUtils::Jump(*nameplate);
    // The button may come back as the burst begins; the new pearl still settles for 0.6 seconds.
    isForming = false;
    Refresh();
}

void NeidanCaseInitializer::OnClickNeidanOptionBtn() { NeidanOptionPopup::CreatePopup().Forget(); }
void NeidanCaseInitializer::OnClickNeidanListBtn() { NeidanDescPopup::CreatePopup().Forget(); }
