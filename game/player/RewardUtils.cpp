#include "player/RewardUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"

ItemAmounts RewardUtils::Add(const ItemAmounts& goods, std::string saveReason)
{
    const ItemAmounts added = ItemUtils::AddItems(goods);
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->isChangedValue = true; // gold and experience alone don't ask for a save
    ServerSaveUtils::UpdateServerInfos(std::move(saveReason));
    return added;
}

void RewardUtils::Give(const ItemAmounts& goods, std::string saveReason, GainItemPopup::Options options)
{
    GainItemPopup::CreatePopup(Add(goods, std::move(saveReason)), std::move(options)).Forget();
}
