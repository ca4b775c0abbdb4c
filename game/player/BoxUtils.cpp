#include "player/BoxUtils.h"
#include "battle/EnemyUtils.h"
#include "battle/StageUtils.h"
#include "data/MetaTableMake.h"
#include "framework/PopupManager.h"
#include "framework/RandomUtils.h"
#include "framework/RedDotUtils.h"
#include "player/ItemUtils.h"
#include "shop/SpecialShopUtils.h"
#include <algorithm>
#include <iterator>
#include <numeric>

namespace MetaInfoManager {
static const MetaMap boxRows{ META_BOX_INFO, &MetaBoxInfo::dataId, Repeats::KeepFirst };
}
const MetaBoxInfo* BoxUtils::FindBoxInfo(Name dataId) { return MetaInfoManager::boxRows.Find(dataId); }

ItemAmount BoxUtils::GetRandomItem(const MetaBoxInfo& box)
{
    const std::size_t place = RandomUtils::PickRandomIndex(box.itemRatios);
    return place < std::min(box.itemIds.size(), box.itemAmounts.size()) ? ItemAmount{ box.itemIds[place], box.itemAmounts[place] } : ItemAmount{};
}

ItemAmounts BoxUtils::OpenBox(const MetaBoxInfo* box, double amount)
{
    if (!box || amount <= 0)
        return {};
    if (box->boxType == BoxType::StageBox)
        return GetStageBoxResult(*box, amount);
    ItemAmounts found;
    for (double opened = 0; opened < amount; opened++)
        AddAmount(found, GetRandomItem(*box));
    return found;
}

ItemAmounts BoxUtils::GetStageBoxResult(const MetaBoxInfo& box, double amount)
{
    const MetaStageInfo* stage = StageUtils::GetMetaStageInfo(StageUtils::GetCurrentStageHighLevel());
    if (box.boxType != BoxType::StageBox || !stage)
        return {};
    const MetaEnemyInfo enemy = EnemyUtils::FindEnemyInfo(stage->_level);
    const std::size_t drops = std::min({ enemy.dropItemIds.size(), enemy.dropItemMinAmounts.size(), enemy.dropItemRatios.size() });
    ItemAmounts found;
    for (const ItemAmount& item : JoinAmounts(box.itemIds, box.itemAmounts))
        for (std::size_t i = 0; i < drops; i++)
            if (enemy.dropItemIds[i] == item.itemId)
                if (const double each = enemy.dropItemMinAmounts[i] * enemy.dropItemRatios[i]; each * item.amount * amount > 0)
                    AddAmount(found, { item.itemId, item.amount * each * amount });
    return found;
}

ItemAmounts BoxUtils::Unpack(const ItemAmounts& goods)
{
    ItemAmounts all;
    for (const ItemAmount& each : goods) {
        const MetaBoxInfo* box = FindBoxInfo(each.itemId);
        std::ranges::move(box && box->boxType == BoxType::StageBox ? GetStageBoxResult(*box, each.amount) : ItemAmounts{ each }, std::back_inserter(all));
    }
    return all;
}

bool BoxUtils::IsToOpen(const MetaBoxInfo& box)
{
    const double held = ItemUtils::GetItemAmount(box.dataId);
    if (box.boxType != BoxType::StageBox || PopupManager::Instance()->IsOnPopup("InventoryPopup"))
        return held >= 1;
    const double someMinutes = 3 * StageUtils::GetCurrentStageHighLevel(); // of the fight, in enemies
    return held * std::accumulate(box.itemAmounts.begin(), box.itemAmounts.end(), 0.0) >= someMinutes;
}

void BoxUtils::CheckOffers(Name boxId)
{
    using enum SpecialShopCondition;
    static const std::pair<Name, SpecialShopCondition> offers[] = {
        { BOX_ID_SKILL, OnFirstActiveSkillAcquired },
        { ItemUtils::ITEM_ID_SKILL_SELECT_TICKET, OnFirstActiveSkillAcquired },
        { BOX_ID_PASSIVE, OnFirstPassiveSkillAcquired },
        { ItemUtils::ITEM_ID_PASSIVE_SKILL_SELECT_TICKET, OnFirstPassiveSkillAcquired },
        { BOX_ID_PET, OnFirstPetAcquired },
        { ItemUtils::ITEM_ID_PET_SELECT_TICKET, OnFirstPetAcquired },
        { BOX_ID_STELE, OnFirstSteleAcquired },
    };
    for (const auto& [id, condition] : offers)
        if (id == boxId)
            SpecialShopUtils::CheckConditionInfo(condition);
}

void BoxUtils::RefreshRedDot()
{
    const auto isHeld = [](const MetaBoxInfo* box) { return ItemUtils::GetItemAmount(box->dataId) > 0; };
    RedDotUtils::ChangeValue(RedDotUtils::INVENTORY_ANI, std::ranges::any_of(MetaInfoManager::metaBoxInfos, isHeld));
}

static const RedDotSources::Fill source{ RedDotSource::Boxes, &BoxUtils::RefreshRedDot };
static const ItemWatchers::Fill watcher{ ItemWatcher::Boxes,
    +[](Name dataId, double) {
        if (BoxUtils::FindBoxInfo(dataId))
            BoxUtils::RefreshRedDot();
    } };
