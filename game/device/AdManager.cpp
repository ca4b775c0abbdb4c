#include "device/AdManager.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "engine/Label.h"
#include "engine/Loop.h"
#include "framework/EventUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/OneAtATime.h"
#include "framework/ToastPopup.h"
#include "player/Deeds.h"
#include "shop/ShopUtils.h"

COMPONENT(AdvertWords)
POPUP(AdvertPopup)

namespace {
NAMED_ENUM(AdvertEnd, success, cancel, fail)
struct Adverts {
    AdvertEnd end = AdvertEnd::success;
};

const DeveloperCommand command{ "ad", "success|cancel|fail: how the next adverts end",
    [](const Arguments& arguments) {
        const auto end = EnumFromName<AdvertEnd>(arguments.Text(0));
        if (!end)
            throw std::runtime_error("An advert ends with success, cancel or fail");
        State<Adverts>().end = *end;
    } };

void Earn(const Handler<>& onEarned)
{
    Deeds::Report(Deed::AdWatched);
    onEarned();
}

Task<> Show(Handler<> onEarned)
{
    const OneAtATime<struct Watching> turn;
    if (!turn || !co_await AdvertPopup::Watch())
        co_return;
    co_await IndicatorUtils::Create();
    co_await GameTime::DelayReal(2); // the service still has to confirm it
    co_await IndicatorUtils::HideIndicator();
    Earn(onEarned);
}
}

void AdManager::ShowRewardAd(Handler<> onEarned) { ShopUtils::IsAdRemove() ? Earn(onEarned) : Show(std::move(onEarned)).Forget(); }

void AdvertWords::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::BuyProduct, { this, &AdvertWords::Refresh });
    Refresh();
}

void AdvertWords::Refresh()
{
    for (const auto& part : watched)
        part->SetActive(!ShopUtils::IsAdRemove());
    taken->SetActive(ShopUtils::IsAdRemove());
}

Task<bool> AdvertPopup::Watch()
{
    constexpr int seconds = 3;
    const AdvertEnd end = State<Adverts>().end;
    if (end == AdvertEnd::fail) {
        ToastPopup::CreatePopup("ui_advertNone").Forget();
        co_return false;
    }
    const Ref<AdvertPopup> advert = co_await PopupManager::CreatePopup<AdvertPopup>();
    for (int left = seconds; left > (end == AdvertEnd::cancel ? 2 : 0); left--) {
        if (!advert || !advert->Object().IsActive()) // the player has left it
            co_return false;
        advert->countText->SetText(Format(Text("ui_advertCounting"), left));
        co_await GameTime::DelayReal(1);
    }
    PopupManager::Instance()->HidePopup(advert.Get());
    co_return end == AdvertEnd::success;
}
