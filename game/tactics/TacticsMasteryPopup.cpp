#include "tactics/TacticsMasteryPopup.h"
#include "displays/GrowthButton.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/UIUtils.h"
#include "quests/TutorialEffect.h"
#include "tactics/TacticsMasteryUtils.h"
#include "tactics/TacticsRules.h"
#include <algorithm>

COMPONENT(TacticsMasterySlot)
POPUP(TacticsMasteryPopup)

using namespace TacticsMasteryUtils;

void TacticsMasterySlot::SetInfo(TacticsType type)
{
    const int most = TacticsKinds::At(type)()->GetMaxLevelSumWithElementType(elementType);
    levelText->SetText(Format("Lv.{0}", std::min(GetReinforceLvSumByElement(elementType, type), most)));
    statText->SetText(GetStatText(type, elementType));
}

void TacticsMasteryPopup::SetInfo(TacticsType type)
{
    tacticsType = type;
    const Row* row = GetFirstMetaInfo(type);
    titleText->SetText(Text(row->localId));
    bookSprite->SetPicture(row->imgPath);
    light->SetAlpha(0);
    TooltipClose();
    reinforceLevelButton->SetInfo(row,
        { .read =
                [row] {
                    return Growth{
                        .level = static_cast<double>(GetReinforceLv(row->type)), .maxLevel = static_cast<double>(row->maxLevel), .priceId = row->priceItemId
                    };
                },
            .price = [row](double) { return GetReinforcePriceAmount(row->type); },
            .buy =
                [this, row](double) {
                    if (!BuyReinforceLevel(row->type))
                        return false;
                    save.Begin();
                    Refresh();
                    Shine();
                    return true;
                },
            .toastPlace = ToastPlace::underTitle,
            .quest = makesStronger });
    Refresh();
}

void TacticsMasteryPopup::Refresh()
{
    masteryLevelText->SetText(
        Format(Text("tactics_mastery_level"), GetReinforceLv(tacticsType)) + " / " + std::to_string(GetFirstMetaInfo(tacticsType)->maxLevel));
    for (const auto& slot : slots)
        slot->SetInfo(tacticsType);
}

// From the book out to the ring. A held button doesn't begin it anew.
void TacticsMasteryPopup::Shine()
{
    if (shining.IsPlaying())
        return;
    constexpr float way = 0.3f;
    light->SetAlpha(1);
    light->Object().SetLocalScale({ 0.3f, 0.3f, 1 });
    UIUtils::Jump(bookSprite->Object());
    shining = Tween::Start(Alive()).Append(To::Scale(light->Object(), 1, way)).Join(To::Alpha(*light, 0, way, Ease::InQuad)).OnComplete([this] {
        for (const auto& slot : slots)
            UIUtils::Jump(slot->Object());
    });
}

void TacticsMasteryPopup::TooltipOpen() { tooltipCloseButton->SetActive(true); }
void TacticsMasteryPopup::TooltipClose() { tooltipCloseButton->SetActive(false); }
