#include "equipment/EquipmentMasteryPanel.h"
#include "battle/StatKeyUtils.h"
#include "displays/GrowthButton.h"
#include "displays/ItemDisplay.h"
#include "displays/ToastPopupWithImage.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "equipment/EquipmentMasteryUtils.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SoundManager.h"
#include "framework/SuccessMotion.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "quests/TutorialEffect.h"

COMPONENT(EquipmentMasteryPanel)

using namespace EquipmentMasteryUtils;

void EquipmentMasteryPanel::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshEquipment, { this, &EquipmentMasteryPanel::Refresh }); }

void EquipmentMasteryPanel::SetInfo(EquipType next)
{
    type = next;
    metaInfo = nullptr;
    Refresh();
}

static Growth GrowthOf(const Row& row)
{
    return { .level = static_cast<double>(GetReinforceLv(row.type)), .maxLevel = static_cast<double>(row.levelMax), .priceId = row.priceItemId };
}

void EquipmentMasteryPanel::Refresh()
{
    const Row* row = FindMetaInfo(type);
    if (!row)
        return;
    if (row != metaInfo) // another kind, or the next rarity
        _reinforcebutton->SetInfo(row,
            { .read = [row] { return GrowthOf(*row); },
                .price = [row](double) { return GetReinforcePriceAmount(*row); },
                .buy =
                    [this, row](double) {
                        const bool isRaised = BuyLevel(row->type);
                        if (isRaised)
                            success->Play();
                        return isRaised;
                    },
                .finish = [](double) { ServerSaveUtils::UpdateServerInfos("EquipmentMasteryReinforce"); },
                .toastPlace = ToastPlace::underTitle,
                .quest = makesStronger });
    metaInfo = row;
    const int level = GetReinforceLv(type);
    _titleText->SetText(Format(Text(row->localId), GetAwakeLv(type), level));
    const StatId stats[] = { row->statId1, row->statId2 };
    const double values[] = { row->statReinforceData1.GetValue(level), row->statReinforceData2.GetValue(level) };
    _statText->SetText(StatKeyUtils::GetDescList(std::span(stats).first(row->statId2 ? 2 : 1), values));
    _gaugeDisplay->SetInfo(level, row->levelMax);
    _awakeLvPrice->SetInfo(row->priceItemId, row->awakePriceAmount);
    const bool isReady = IsMaxLevel(*row) && !IsMaxAwake(*row);
    _reinforcebutton->Object().SetActive(!isReady);
    _awakeButton->Object().SetActive(isReady);
}

void EquipmentMasteryPanel::OnClickAwakeLv()
{
    if (!ItemUtils::HasItem(metaInfo->priceItemId, metaInfo->awakePriceAmount))
        return ToastPopupWithImage::CreatePopupWithLackMsg(metaInfo->priceItemId, { ToastPlace::underTitle }).Forget();
    if (!BuyLevel(type))
        return;
    success->Play();
    SoundManager::PlayUI("Sfx_UI_LevelUp");
    ServerSaveUtils::UpdateServerInfos("EquipmentMasteryAwake");
}
