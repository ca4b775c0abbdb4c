#include "growth/OfferingCaseInitializer.h"
#include "displays/GrowthButton.h"
#include "displays/ItemDisplay.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/UITabGroup.h"
#include "framework/UIUtils.h"
#include "growth/CharacterTrainingPopup.h"
#include "growth/OfferingUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(OfferingBurner)
COMPONENT(OfferingCaseInitializer)
TAB_PAGE(GrowthPages, CharacterTrainingType::Offering, OfferingCaseInitializer, "templates/growth/OfferingPage")

void OfferingBurner::SetInfo(int grade, int place)
{
    constexpr float seconds = 0.25f, small = 0.36f, sideX = 370, foot = -234;
    gradeText->SetText(std::to_string(grade));
    moving.Kill();
    moving = Tween::Start(Alive())
                 .Append(To::Anchored(*Object().Rect(), { sideX * static_cast<float>(place), foot }, seconds))
                 .Join(To::Scale(Object(), place == 0 ? 1 : small, seconds));
}

void OfferingBurner::ShowLevel()
{
    constexpr double betweenSparks = 0.1; // a held button would be one long flash
    if (GameTime::RealSeconds() < nextSpark)
        return;
    nextSpark = GameTime::RealSeconds() + betweenSparks;
    success->Play();
}

void OfferingBurner::Flare()
{
    flaring.Kill();
    flaring = Tween::Start(Alive()).Append(To::Scale(*fire, 2, 0.15f)).Append(To::Scale(*fire, 1, 0.25f));
}

void OfferingCaseInitializer::OnCreated()
{
    typeTabs->SetOnSetTab({ this, &OfferingCaseInitializer::OnClickTab });
    TutorialEffectGenerator::LeadToTabs(*typeTabs, "CharacterTrainingPopup", KeyOf(CharacterTrainingType::Offering));
    for (std::size_t i = 0; i < burners.size(); i++)
        burners[i]->onChoose.Add([this, i] { typeTabs->SetTab(EnumName(static_cast<OfferingType>(i + 1))); });
    button->onChange.Add({ this, &OfferingCaseInitializer::Refresh });
}

void OfferingCaseInitializer::Init(std::string) { typeTabs->Init({ .needFirstKeyInit = true }); }

void OfferingCaseInitializer::OnClickTab(const std::string& key)
{
    offeringType = EnumFromName<OfferingType>(key).value_or(OfferingType::AtkRate);
    const auto read = [type = offeringType] {
        const bool isLast = OfferingUtils::IsMaxGradeAndMaxLevel(type);
        return Growth{ .level = isLast ? 1.0 : 0.0, .maxLevel = isLast ? 1.0 : 0.0, .priceId = OfferingUtils::GetRequireLevelUpPriceItemInfo(type).first };
    };
    button->SetInfo(OfferingUtils::FindMetaInfo(offeringType, 0),
        { .read = read,
            .price = [type = offeringType](double) { return OfferingUtils::GetRequireLevelUpPriceItemInfo(type).second; },
            .buy = [this](double) { return LevelUp(); },
            .fullMessage = "max_grade",
            .toastPlace = ToastPlace::middle,
            .quest = makesStronger });
}

bool OfferingCaseInitializer::LevelUp()
{
    const int grade = OfferingUtils::GetOfferingGrade(offeringType);
    if (!OfferingUtils::LevelUp(offeringType))
        return false;
    OfferingBurner& burner = *burners[static_cast<std::size_t>(offeringType) - 1];
    burner.ShowLevel();
    UIUtils::Jump(levelStatText->Object());
    if (OfferingUtils::GetOfferingGrade(offeringType) != grade) {
        UIUtils::Jump(gradeStatText->Object());
        burner.Flare();
        SoundManager::PlayUI("Sfx_UI_OfferingUpgrade");
    }
    return true;
}

void OfferingCaseInitializer::Refresh()
{
    const auto [grade, level] = OfferingUtils::GetOfferingGradeAndLevel(offeringType);
    const MetaOfferingInfo* row = OfferingUtils::FindMetaInfo(offeringType, grade);
    if (!row)
        return;
    nameText->SetText(Text(row->localId));
    purse->SetInfo(row->levelUpPriceItemId);
    gradeText->SetText(Format(Text("grade"), grade));
    const std::string gradeStat = OfferingUtils::GetCurGradeStatText(offeringType);
    gradeStatText->SetText(gradeStat);
    gradeStatText->Object().SetActive(!gradeStat.empty());
    const auto [now, next] = OfferingUtils::GetCurLevelStatText(offeringType);
    levelStatText->SetText(now);
    nextStatText->SetText(next.empty() ? "" : "› " + next);
    levelGauge->SetInfo(level, next.empty() ? 0 : row->levelUpStatReinforceData.maxLv); // the last grade has no levels
    levelUpRedDot->SetActive(OfferingUtils::CanLevelUp(offeringType) == OfferingUtils::Allowed);
    for (int i = 1, side = -1; i <= 3; i++) {
        const auto type = static_cast<OfferingType>(i);
        const bool isChosen = type == offeringType;
        typeTabs->FindTab(EnumName(type))->SetRedDotOn(OfferingUtils::CanLevelUp(type) == OfferingUtils::Allowed);
        burners[static_cast<std::size_t>(i) - 1]->SetInfo(OfferingUtils::GetOfferingGrade(type), isChosen ? 0 : side);
        side = isChosen ? side : 1;
    }
}
