#include "equipment/ContentsOptionInfoPopup.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "equipment/EquipUtils.h"
#include "equipment/OptionRoller.h"
#include "framework/LocalUtils.h"
#include "player/ItemUtils.h"
#include <algorithm>

POPUP(ContentsOptionInfoPopup)

Task<> ContentsOptionInfoPopup::OpenSample()
{
    const auto& pieces = MetaInfoManager::metaEquipmentInfos;
    const auto found = std::ranges::find_if(pieces, [](const MetaEquipmentInfo* row) { return row->optionCount > 2; });
    if (found != pieces.end())
        co_await CreatePopup(OptionOwner(**found));
}

void ContentsOptionInfoPopup::SetInfo(const OptionOwner& owner)
{
    _navigationList = ContentsOptionUtils::GetNeighbours(owner);
    _navigationIndex = static_cast<int>(std::ranges::find(_navigationList, owner) - _navigationList.begin());
    leftArrowButton->SetActive(_navigationIndex > 0);
    rightArrowButton->SetActive(_navigationIndex + 1 < static_cast<int>(_navigationList.size()));

    optionItemTitle->SetText(ContentsOptionUtils::GetTypeText(owner));
    if (const MetaImageInfo* row = ContentsOptionUtils::FindRow(owner)) {
        nameText->SetText(Text(row->localId));
        icon->SetPicture(row->imgPath);
        if (const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(row->rarityType))) {
            frame->SetPicture(rarity->rarityBackImgPath);
            const MetaEquipmentInfo* equipment = EquipUtils::FindEquipmentInfo(row->dataId);
            rarityText->SetText(equipment ? EquipUtils::GetRarityName(*equipment) : Text(rarity->rarityNameId));
            nameText->color = rarityText->color = rarity->rarityTextColor;
        }
    }
    Get<OptionRoller>()->SetInfo(owner);
}

void ContentsOptionInfoPopup::MoveBy(int step)
{
    const int next = _navigationIndex + step;
    if (next >= 0 && next < static_cast<int>(_navigationList.size()))
        SetInfo(OptionOwner(_navigationList[static_cast<std::size_t>(next)]));
}
