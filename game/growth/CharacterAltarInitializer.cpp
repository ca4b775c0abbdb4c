#include "growth/CharacterAltarInitializer.h"
#include "displays/GrowthSlot.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/PopupManager.h"
#include "framework/SlotGenerator.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "growth/AltarUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"
#include <algorithm>

COMPONENT(CharacterAltarInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Altar, CharacterAltarInitializer, "templates/growth/AltarPage")

static Growth GrowthOf(const MetaAltarInfo& row)
{
    return { .level = AltarUtils::GetAltarLevel(row.id),
        .maxLevel = row.valueReinforceData.maxLv,
        .priceId = row.priceId,
        .picture = row.imgPath,
        .name = row.localId,
        .worth = Text(row.descId) + " +" + AltarUtils::ComputeAltarDisplayValue(&row),
        .hasRedDot = AltarUtils::CanAltarLevelUp(&row) };
}

// What sets the grades apart.
struct GradeLook {
    const char *stone, *summon, *levelSum;
};
static const GradeLook& LookOf(int grade)
{
    static constexpr GradeLook looks[] = { { "pictures/growth/altar-stone", "summon_alter_local_id", "altar_level_sum" },
        { "pictures/growth/altar-stone-high", "summon_alter2_local_id", "altar2_level_sum" } };
    return looks[grade == 1 ? 0 : 1];
}

void CharacterAltarInitializer::OnCreated() { _gradeTabGroup->SetOnSetTab({ this, &CharacterAltarInitializer::OnClickGradeTab }); }
void CharacterAltarInitializer::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshAltar, { this, &CharacterAltarInitializer::RefreshTotal }); }

void CharacterAltarInitializer::Init(std::string)
{
    summonButton->SetActive(PopupRegistration::Find("ShopPopup"));
    RefreshGrade2TabVisible();
    Refresh();
}

void CharacterAltarInitializer::Refresh()
{
    stone->SetPicture(LookOf(currentGrade).stone);
    altarSummonMoveText->SetText(Text(LookOf(currentGrade).summon));
    slots->Show<GrowthSlot>(AltarUtils::GetMetaAltarInfosByGrade(currentGrade), [](GrowthSlot& slot, const MetaAltarInfo* row) {
        slot.SetInfo(row,
            { .read = [row] { return GrowthOf(*row); },
                .price = [row](double) { return AltarUtils::ComputeAltarPrice(row); },
                .buy = [row](double) { return AltarUtils::BuyAltarLevel(row); },
                .sound = "Sfx_UI_AltarLevelUp",
                .quest = GuideQuestType::levelUp_altar });
    });
    RefreshTotal();
}

void CharacterAltarInitializer::RefreshTotal()
{
    _totalLevelText->SetText(Text(LookOf(currentGrade).levelSum) + "  Lv." + FormatNumber(AltarUtils::GetTotalLevel(currentGrade), "N0"));
    for (const int grade : { 1, 2 }) {
        const bool canRaise = std::ranges::any_of(AltarUtils::GetMetaAltarInfosByGrade(grade), AltarUtils::CanAltarLevelUp);
        UITabBase* tab = _gradeTabGroup->FindTab(std::to_string(grade));
        tab->SetRedDotOn(canRaise);
        tab->Object().GetOrAdd<TutorialEffectGenerator>().SetLeads(GuideQuestType::levelUp_altar, canRaise && grade != currentGrade);
        if (grade == currentGrade)
            altarAllLevelUp->SetRefusing(!canRaise);
    }
    RefreshGrade2TabVisible();
}

// The high altars show once the others are complete, and stay.
void CharacterAltarInitializer::RefreshGrade2TabVisible()
{
    const bool isOffered = AltarUtils::IsAllAltarMaxLevel(1);
    if (isOffered == _gradeTabGroup->Object().IsActiveSelf())
        return;
    _gradeTabGroup->Object().SetActive(isOffered);
    _gradeTabGroup->InitAt(std::to_string(currentGrade));
}

void CharacterAltarInitializer::OnClickGradeTab(const std::string& key)
{
    const int grade = key == "2" ? 2 : 1;
    if (std::exchange(currentGrade, grade) != grade)
        Refresh();
}

void CharacterAltarInitializer::ClickAltarAllLevelUp() { AltarUtils::AddAllAlterLevel(AltarUtils::GetMetaAltarInfosByGrade(currentGrade)); }
