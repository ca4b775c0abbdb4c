#include "growth/PromotionResultPopup.h"
#include "data/GrowthTables.h"
#include "displays/HeroDisplay.h"
#include "displays/StatLine.h"
#include "engine/Label.h"
#include "engine/Tween.h"
#include "equipment/CostumeUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SoundManager.h"
#include "framework/ToastPopup.h"
#include "growth/PromotionUtils.h"
#include "player/PlayerUtils.h"

POPUP(PromotionResultPopup)

Task<Ref<PromotionResultPopup>> PromotionResultPopup::CreatePopup(const MetaPromotionInfo* before, const MetaPromotionInfo* next)
{
    return PopupManager::ShowPopup<PromotionResultPopup>(before, next);
}
Task<> PromotionResultPopup::OpenSample() { co_await CreatePopup(PromotionUtils::FindMetaPromotionInfo(0), PromotionUtils::FindMetaPromotionInfo(1)); }

void PromotionResultPopup::SetInfo(const MetaPromotionInfo* before, const MetaPromotionInfo* next)
{
    if (!next)
        return;
    _nextMetaPromotionInfo = next;
    _hero->ShowPromotion(before ? before->id : next->id);
    _titleText->SetText(Text(next->localId));
    _slotGenerator->Show<StatLine>(next->statIds, [next](StatLine& line, const StatId& stat) {
        const std::size_t place = &stat - next->statIds.data();
        line.SetInfo(stat, place < next->statValues.size() ? next->statValues[place] : 0);
    });
    Reveal(this).Forget();
}

// It goes on when the player closes the popup: the new rank counts as seen.
Task<> PromotionResultPopup::Reveal(Ref<PromotionResultPopup> self)
{
    const MetaPromotionInfo* const next = self->_nextMetaPromotionInfo;
    self->_continer->Object().SetActive(false);
    self->_promotionEffectBack->SetActive(false);
    self->_promotionEffectFront->SetActive(false);
    self->_promotionEffectFront->SetActive(true);
    SoundManager::PlayUI("Sfx_UI_PromotionResultPopup");
    co_await GameTime::Delay(self->previewTime);
    PromotionUtils::SetFirstPromotionOpenInfo(*next, true);
    if (!self || self->_nextMetaPromotionInfo != next)
        co_return;
    self->_promotionEffectFront->SetActive(false);
    self->_promotionEffectBack->SetActive(true);
    self->_hero->ShowPromotion(next->id);
    self->_continer->Object().SetActive(true);
    self->_continer->alpha = 0;
    Tween::Start(self->Shown()).Append(To::Alpha(*self->_continer, 1, 0.3f));
    SoundManager::PlayUI("Sfx_UI_PromotionResultPopup_Eff");
}

void PromotionResultPopup::OnClickEquipCostumeBtn()
{
    for (const Name costume : { _nextMetaPromotionInfo->skin_armor, _nextMetaPromotionInfo->skin_weapon })
        if (const CostumeInfo* owned = CostumeUtils::FindCostumeInfo(costume))
            CostumeUtils::EquipCostume(owned->costumeId, PlayerUtils::GetCurrentStagePresetId());
    ToastPopup::CreatePopup("costume_equip", { .isDone = true }).Forget();
    OnClickCancelButton();
}
