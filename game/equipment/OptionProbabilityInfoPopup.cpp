#include "equipment/OptionProbabilityInfoPopup.h"
#include "data/GrowthTables.h"
#include "displays/StatLine.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "player/ItemUtils.h"
#include <algorithm>

POPUP(OptionProbabilityInfoPopup)

void OptionProbabilityInfoPopup::OnCreated()
{
    CommonPopup::OnCreated();
    _tabGroup->SetOnSetTab({ this, &OptionProbabilityInfoPopup::OnClickTab });
}

void OptionProbabilityInfoPopup::SetInfo(const OptionOwner& owner)
{
    _owner = owner;
    const auto& ratios = MetaInfoManager::metaContentsOptionRarityRatioInfos;
    for (std::size_t i = 0; i < std::min(_rarityRatioTexts.size(), ratios.Count()); i++)
        _rarityRatioTexts[i]->SetText(FormatNumber(ratios[i]->ratio * 100, "0.###") + "%");
    MoveTo(owner.optionIndex);
}

void OptionProbabilityInfoPopup::MoveTo(int optionIndex)
{
    const auto& ranks = MetaInfoManager::metaPromotionInfos;
    const int last = static_cast<int>(ranks.Count()) - 1;
    const bool isBlood = _owner.type == ContentsOptionType::Blood;
    if (isBlood)
        _owner.optionIndex = std::clamp(optionIndex, 0, last);
    _titleText->SetText(Text(isBlood ? ranks[static_cast<std::size_t>(_owner.optionIndex)]->localId : "option_probability_info"));
    _btnLeftArrow->SetActive(isBlood && _owner.optionIndex > 0);
    _btnRightArrow->SetActive(isBlood && _owner.optionIndex < last);
    _tabGroup->Init({ .needFirstKeyInit = true });
}

void OptionProbabilityInfoPopup::OnClickTab(const std::string& key)
{
    const auto rarity = EnumFromName<RarityType>(key);
    if (!rarity)
        return;
    const MetaItemRarityInfo* look = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, *rarity);
    rarityDescText->SetText(look ? Format(Text("ui_withRarity"), Text(look->rarityNameId)) : "");
    _slotGenerator->Show<StatLine>(ContentsOptionUtils::GetOptions(_owner), [&](StatLine& line, const MetaContentsOptionInfo* option) {
        line.SetInfo(option->effectId, "+" + ContentsOptionUtils::GetContentsOptionValueString(*option, *rarity));
    });
}
