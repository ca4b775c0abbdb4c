#include "equipment/CostumeAwakePopup.h"
#include "battle/PlayerSpawn.h"
#include "displays/HeroDisplay.h"
#include "displays/ItemDisplay.h"
#include "displays/StatLine.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "equipment/CostumeUtils.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SuccessMotion.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include <algorithm>

COMPONENT(CostumeAwakeSlot)
POPUP(CostumeAwakePopup)

using Row = MetaCostumeInfo;

void CostumeAwakeSlot::SetInfo(int place, StatId stat, double value, int awakening)
{
    enum { Reached, Next, Later };
    constexpr struct {
        const char *row, *step;
        Color color;
    } looks[] = {
        { "pictures/ui/row", "pictures/ui/step-on", { 1, 0.914f, 0.69f } },
        { "pictures/ui/row-chosen", "pictures/ui/step-next", {} },
        { "pictures/ui/row", "pictures/ui/step-off", { 0.894f, 0.863f, 0.796f } },
    };
    const auto state = place < awakening ? Reached : place == awakening ? Next : Later;
    row->SetPicture(looks[state].row);
    row->color = looks[state].color;
    step->SetPicture(looks[state].step);
    _awakeLevel->SetText(std::to_string(place + 1));
    Get<StatLine>()->SetInfo(stat, value);
    reached->SetActive(state == Reached);
    lockImage->SetActive(state == Later);
}

void CostumeAwakeSlot::PlayParticle() { success->Play(); }

Task<> CostumeAwakePopup::OpenSample()
{
    for (const Row* row : CostumeUtils::GetInOrder())
        if (!CostumeUtils::IsNonAwake(*row)) {
            co_await CreatePopup(*row);
            break;
        }
}

void CostumeAwakePopup::OnEnabled()
{
    CommonPopup::OnEnabled();
    EventUtils::Listen(Shown(), EventName::RefreshCostumeAwakeInfo, { this, &CostumeAwakePopup::Refresh });
}

void CostumeAwakePopup::SetInfo(const Row* row)
{
    _costumeList = CostumeUtils::GetInOrder();
    const auto canAwake = [](const Row& each) { return !CostumeUtils::IsNonAwake(each) && CostumeUtils::IsOwnCostume(each.id); };
    std::erase_if(_costumeList, [&](const Row* each) { return each != row && !canAwake(*each); });
    _currentIndex = static_cast<std::size_t>(std::ranges::find(_costumeList, row) - _costumeList.begin());
    Refresh();
}

void CostumeAwakePopup::Refresh()
{
    const Row& row = *_costumeList[_currentIndex];
    const bool isGarment = row.costumeType == CostumeType::ARMOR;
    const int awakening = CostumeUtils::GetAwakeLevel(row.id);
    titleText->SetText(Text(row.localId));
    look->Object().SetActive(isGarment);
    costumeSprite->Object().SetActive(!isGarment);
    if (isGarment)
        look->ShowCostume(row.id, PlayerUtils::GetSwordSkinId());
    else
        costumeSprite->SetPicture(row.imgPath);
    if (const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Costume, static_cast<RarityType>(row.rarityType))) {
        rarityText->SetText(Text(rarity->rarityNameId));
        rarityText->color = rarity->rarityTextColor;
    }
    awakeText->SetText(awakening > 0 ? "+" + std::to_string(awakening) : "");
    equipObject->SetActive(CostumeUtils::IsEquippedCostume(&row, PlayerUtils::GetCurrentStagePresetId()));

    const auto lines = awakeSlotGenerator->CreateSlots<CostumeAwakeSlot>(row.awakeStatIds.size());
    for (std::size_t i = 0; i < lines.size(); i++)
        lines[i]->SetInfo(static_cast<int>(i), row.awakeStatIds[i], i < row.awakeStatValues.size() ? row.awakeStatValues[i] : 0, awakening);
    leftArrowButton->SetActive(_currentIndex > 0);
    rightArrowButton->SetActive(_currentIndex + 1 < _costumeList.size());
    const bool isFull = awakening >= row.maxAwake;
    _awakePriceDisplay->Object().SetActive(static_cast<bool>(row.awakePriceItemId) && !isFull);
    _awakePriceDisplay->SetInfo(row.awakePriceItemId, row.awakePriceItemAmount);
    buttonText->SetText(Text(isFull ? "ui_max" : "ui_awaken"));
    awakeButton->SetRefusing(isFull || !CostumeUtils::IsOwnCostume(row.id));
}

void CostumeAwakePopup::MoveBy(int step)
{
    _currentIndex += static_cast<std::size_t>(step); // there is no arrow at the end
    Refresh();
}

void CostumeAwakePopup::OnClickAwake()
{
    const Row& row = *_costumeList[_currentIndex];
    if (!CostumeUtils::IsOwnCostume(row.id))
        return ToastPopup::CreatePopup("costumeLack").Forget();
    if (!CostumeUtils::AwakeLevelUp(row))
        return;
    ServerSaveUtils::UpdateServerInfos("CostumeAwakeLevelUp");
    Refresh();
    awakeParticleSystem->Play();
    const auto lines = awakeSlotGenerator->CreateSlots<CostumeAwakeSlot>(row.awakeStatIds.size());
    for (std::size_t i = 0; i < std::min<std::size_t>(lines.size(), static_cast<std::size_t>(CostumeUtils::GetAwakeLevel(row.id))); i++)
        lines[i]->PlayParticle();
}
