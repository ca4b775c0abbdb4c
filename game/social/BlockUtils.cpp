#include "social/BlockUtils.h"
#include "framework/EventUtils.h"
#include "framework/ToastPopup.h"
#include "network/SocialRequests.h"

SERVER_TABLE(BlockInfoManager)

static BlockInfoManager& Blocked() { return *BlockInfoManager::Instance(); }

bool BlockUtils::IsBlockUser(const std::string& nickname) { return Blocked().Find(nickname); }

bool BlockUtils::AddBlockUser(const std::string& nickname)
{
    if (IsBlockUser(nickname))
        return false;
    Blocked().FindOrAdd(nickname);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshChat);
    return true;
}

Task<> BlockUtils::RemoveBlockUser(std::string nickname)
{
    const BlockInfo* record = Blocked().Find(nickname);
    if (!record)
        co_return;
    const bool isUnsaved = record->isChangedValue;
    Blocked().Remove(*record);
    const bool isRemoved = co_await NetworkAPI::RemoveBlockUser(nickname);
    if (isRemoved)
        ToastPopup::CreatePopup("block_user_cancel", { .isDone = true }).Forget();
    else
        Blocked().FindOrAdd(nickname).isChangedValue = isUnsaved; // the server has it still, or will with the next save
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshChat);
}
