#include "device/ReviewUtils.h"
#include "data/GameConstantUtils.h"
#include "engine/Device.h"
#include "framework/ToastPopup.h"
#include "missions/PostManager.h"
#include "network/SocialRequests.h"
#include "player/UserUtils.h"

Task<> ReviewUtils::RequestReview()
{
    bool isAnswered = false;
    if (co_await NetworkAPI::RequestReviewReward([&](const NetworkReturnObject&) { isAnswered = true; })) {
        ToastPopup::CreatePopup("review_reward_toast_localId", { .isDone = true }).Forget();
        PostManager::RefreshPostInfos(NetworkHelper::unseen).Forget(); // it comes as a letter
    }
    if (!isAnswered) // he is asked again, and gets his gift then
        co_return;
    if (std::optional account = UserUtils::AccountInfo()) { // he isn't asked again
        account->isReview = true;
        UserUtils::SetAccountInfo(std::move(*account));
    }
    Device::OpenAddress(GameConstantUtils::GetStoreReviewLink());
}
