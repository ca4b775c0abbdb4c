#include "settings/CouponPopup.h"
#include "data/JsonUtils.h"
#include "engine/Format.h"
#include "engine/TextField.h"
#include "framework/ConfirmPopup.h"
#include "framework/LocalUtils.h"
#include "framework/ToastPopup.h"
#include "network/SocialRequests.h"
#include "player/RewardUtils.h"
#include "player/ServerSaveUtils.h"

POPUP(CouponPopup)

void CouponPopup::Show()
{
    CommonPopup::Show();
    couponField->SetText("");
}

void CouponPopup::ClickConfirmButton()
{
    if (couponField->Text().empty())
        return ToastPopup::CreatePopup("couponStringEmpty").Forget();
    NetworkAPI::UseCoupon(couponField->Text(), &ProcessUseCoupon).Forget();
}

void CouponPopup::ProcessUseCoupon(const NetworkReturnObject& reply)
{
    if (ServerSaveUtils::IsMaintenance(reply) || ServerSaveUtils::IsBlockUser(reply) || ServerSaveUtils::IsTokenAuthFailed(reply))
        return;
    if (!reply.isSuccess) {
        const std::string reason = Format("coupon_error_{0}", reply.errorCode);
        const bool isKnown = LocalUtils::GetLocalText(reason) != reason;
        return ConfirmPopup::CreatePopup(isKnown ? reason : "request_refused").Forget();
    }
    ItemAmounts goods;
    const auto ids = JsonUtils::GetStringList(reply.returnValue, "rewardIds");
    const auto amounts = JsonUtils::GetDoubleList(reply.returnValue, "rewardAmounts");
    for (std::size_t i = 0; i < std::min(ids.size(), amounts.size()); i++)
        goods.push_back({ ids[i], amounts[i] });
    RewardUtils::Give(std::move(goods), "Coupon");
}
