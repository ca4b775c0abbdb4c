#include "player/RewardUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"

void RewardUtils::Add(const ItemAmounts& goods, std::string saveReason)
{
    ItemUtils::AddItems(goods);
    if (PlayerInfo* player = PlayerUtils::CurrServerInfo())
        player->isChangedValue = true; // gold and experience alone don't ask for a save
    ServerSaveUtils::UpdateServerInfos(std::move(saveReason));
}

void RewardUtils::Give(const ItemAmounts& goods, std::string saveReason, GainItemPopup::Options options)
{
    Add(goods, std::move(saveReason));
    GainItemPopup::CreatePopup(goods, std::move(options)).Forget();
}
