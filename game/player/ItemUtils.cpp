#include "player/ItemUtils.h"
#include "data/ItemTables.h"
#include "engine/DeveloperCommand.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"

static Reactive<double>* FindMoney(Name dataId)
{
    static const Name gold = "item_gold", exp = "item_exp", dia = "item_dia";
    PlayerInfo& player = *PlayerUtils::CurrServerInfo();
    return dataId == gold ? &player.gold : dataId == exp ? static_cast<Reactive<double>*>(&player.exp) : dataId == dia ? &player.dia : nullptr;
}

double ItemUtils::GetItemAmount(Name dataId)
{
    const Reactive<double>* money = FindMoney(dataId);
    return money ? money->Get() : (NotBuilt("ItemUtils::GetItemAmount"), 0);
}

double ItemUtils::AddItemWithEvent(Name dataId, double amount)
{
    if (Reactive<double>* money = FindMoney(dataId))
        *money = *money + amount;
    else
        NotBuilt("ItemUtils::AddItemWithEvent");
    return amount;
}

std::pair<RarityType, Name> ItemUtils::FindDropItemInfo(Name dataId)
{
    for (const MetaItemInfo* row : MetaInfoManager::metaItemInfos)
        if (row->dataId == dataId)
            return { static_cast<RarityType>(row->rarityType), row->dropItemPath };
    return {};
}
