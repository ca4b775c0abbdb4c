#include "summons/SummonProbPopup.h"
#include "displays/BuyItemSlot.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "equipment/EquipUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "player/ItemUtils.h"
#include <algorithm>

COMPONENT(SummonProbSlot)
POPUP(SummonProbPopup)

// Equipment of one kind differs in rarity and grade, everything else in its name.
static std::string NameOf(Name pieceId)
{
    const MetaEquipmentInfo* equipment = EquipUtils::FindEquipmentInfo(pieceId);
    return equipment ? EquipUtils::GetRarityName(*equipment) : ItemUtils::GetItemName(pieceId);
}

void SummonProbSlot::SetInfo(const SummonChance& chance)
{
    itemSlot->SetInfo(chance.pieceId);
    _rarityText->SetText(NameOf(chance.pieceId));
    if (const auto rarity = static_cast<std::size_t>(ItemUtils::GetItemRarityType(chance.pieceId)); rarity < rarityColors.size())
        _rarityText->color = rarityColors[rarity];
    _probText->SetText(FormatNumber(chance.ratio * 100, "0.###") + "%");
    notNow->SetActive(chance.ratio == 0);
}

Task<> SummonProbPopup::OpenSample() { co_await CreatePopup(Summons::Of(EquipType::Weapon)); }

void SummonProbPopup::SetInfo(AnySummon next)
{
    summon = std::move(next);
    _TitleText->SetText(summon->Title());
    ShowLevel(summon->Gauge().level);
}

void SummonProbPopup::ShowLevel(int nextLevel)
{
    const int last = summon->LevelCount();
    level = nextLevel;
    levelRow->SetActive(last > 0);
    _levelText->SetText("Lv. " + std::to_string(level));
    _nextLevelButton->SetActive(level < last);
    _prevLevelButton->SetActive(level > 1);

    const auto [gift, isClaimed] = summon->GiftOf(level);
    _levelRewardRow->SetActive(static_cast<bool>(gift.itemId));
    if (gift.itemId) {
        _levelRewardSlot->SetInfo(gift.itemId, gift.amount);
        _levelRewardDescText->SetText(Format(Text("summon_level_reward"), level));
        _levelRewardNameText->SetText(NameOf(gift.itemId));
        claimed->SetActive(isClaimed);
    }
    const auto chances = summon->Chances(level);
    constexpr float most = 1338, row = 172; // a long list ends within a row, so that one sees it go on; the arrows of all levels have one place
    const float head = last > 0 ? 570 : 300;
    window->SetSize({ window->Size().x, std::min(most, head + row * static_cast<float>((chances.size() + 1) / 2)) });
    _probSlotGenerator->Show<SummonProbSlot>(chances, [](SummonProbSlot& slot, const SummonChance& chance) { slot.SetInfo(chance); });
    _emptyText->SetText(LocalUtils::GetLocalText(
        !summon->Refusal().empty() ? summon->Refusal()
        : level < last             ? "ui_summonChance_levels"
                                   : "ui_summonChance_desc"));
}
