#include "shop/Store.h"
#include "data/ShopTables.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Files.h"
#include "engine/FirstOf.h"
#include "engine/Image.h"
#include "engine/Json.h"
#include "engine/KeptJson.h"
#include "framework/ConfirmPopup.h"
#include "framework/EventUtils.h"
#include "framework/InputBlockers.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/OneAtATime.h"
#include "framework/ToastPopup.h"
#include "network/ConnectionScreens.h"
#include "player/ItemUtils.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "shop/ShopUtils.h"
#include "start/LoadingLayer.h"
#include <algorithm>
#include <cerrno>
#include <stdexcept>

POPUP(StorePopup)

namespace {
NAMED_ENUM(PurchaseEnd, ask, success, cancel, fail, late)
struct StandIn {
    PurchaseEnd end = PurchaseEnd::ask;
};

const DeveloperCommand command{ "purchase", "success|cancel|fail|late|ask: how the next purchases for real money end; at first the player is asked",
    [](const Arguments& arguments) {
        const auto end = EnumFromName<PurchaseEnd>(arguments.Text(0));
        if (!end)
            throw std::runtime_error("A purchase ends with success, cancel, fail or late, or asks the player");
        State<StandIn>().end = *end;
    } };

// --- what was paid ----------------------------------------------------------------------------------------------------

struct Payment {
    Name product;
    int count = 0; // of the product's purchases, with this one; 0: no save can have told of it yet
};
std::string FileName() { return "payments/" + UserUtils::GetPlayerId() + ".json"; }

std::vector<Payment> Payments()
{
    std::vector<Payment> payments;
    for (const Json& payment : ReadKeptJson(FileName()).Items())
        payments.push_back({ payment["product"].String(), static_cast<int>(payment["count"].Integer()) });
    return payments;
}

// Always as long: where they stand there is room for the next ones.
std::string Noted(const std::vector<Payment>& payments)
{
    constexpr std::size_t length = 2000; // of some forty payments
    Json stored = Json::EmptyArray();
    for (const Payment& payment : payments)
        stored.Add(Json::Object{ { "product", payment.product.Text() }, { "count", payment.count } });
    std::string text = stored.Text();
    text.resize(std::max(text.size(), length), ' ');
    return text;
}

bool Keep(const std::vector<Payment>& payments)
{
    const std::string text = Noted(payments);
    return Files::Write(FileName(), text) || Files::Overwrite(FileName(), text);
}

void Add(Name product)
{
    std::vector<Payment> payments = Payments();
    payments.push_back({ product });
    Keep(payments);
}

// All with their counts, for a save that tells of them. None while the counts can't be written down: after another start the goods would come twice.
std::vector<Payment> CountedPayments()
{
    std::vector<Payment> payments = Payments();
    bool isNoted = true;
    for (Payment& payment : payments) {
        if (payment.count > 0)
            continue;
        int count = ShopUtils::GetBuyCount(payment.product);
        for (const Payment& open : payments)
            if (open.product == payment.product)
                count = std::max(count, open.count);
        payment.count = count + 1;
        isNoted = false;
    }
    return isNoted || Keep(payments) ? payments : std::vector<Payment>();
}

// The server has the product bought so often.
void Settle(Name product, int count)
{
    std::vector<Payment> payments = Payments();
    if (std::erase_if(payments, [&](const Payment& payment) { return payment.product == product && payment.count > 0 && payment.count <= count; }))
        Keep(payments);
}

Task<> Ask(const MetaProductInfo* product)
{
    constexpr double answerSeconds = 1.5, lateSeconds = 20;
    PurchaseEnd end = State<StandIn>().end;
    const std::string player = UserUtils::GetPlayerId();
    if (end == PurchaseEnd::ask)
        end = co_await StorePopup::Ask(product) ? PurchaseEnd::success : PurchaseEnd::cancel;
    if (end == PurchaseEnd::cancel)
        co_return;
    co_await IndicatorUtils::Create();
    co_await GameTime::DelayReal(answerSeconds);
    co_await IndicatorUtils::HideIndicator();
    if (end == PurchaseEnd::fail)
        ToastPopup::CreatePopup("ui_purchaseFailed").Forget();
    if (end == PurchaseEnd::fail || UserUtils::GetPlayerId() != player)
        co_return;
    Add(product->productKey);
    EventUtils::TriggerEventListenerEndOfFrame(EventName::RefreshSpecialShop); // an offer may be over with it
    if (end == PurchaseEnd::late) {
        ToastPopup::CreatePopup("ui_purchasePending").Forget();
        co_await GameTime::DelayReal(lateSeconds);
    }
    // Whoever has signed in on another device hears so now, while the payment has no count: what is bought there would be taken for it. A server
    // out of reach can't tell him yet.
    ServerSaveUtils::UpdateServerInfos("Purchase");
    co_await ServerSaveUtils::ShowIndicator();
    const auto isOver = [player] { return UserUtils::GetPlayerId() != player || IsEndTold(); };
    if (!ServerSaveUtils::IsLastAccepted() && !isOver())
        ToastPopup::CreatePopup("ui_purchasePending").Forget();
    co_await GameTime::Until([isOver] { return ServerSaveUtils::IsLastAccepted() || isOver(); });
    if (!isOver())
        Store::TakeUpPayments();
}
}

// The counts that were loaded are the server's own.
static const LoadSteps::Fill settle{ LoadStep::SpecialShop,
    +[]() -> Task<> {
        for (const Payment& payment : Payments())
            Settle(payment.product, ShopUtils::GetBuyCount(payment.product));
        co_return;
    } };

bool Store::IsUnderWay(Name product) { return std::ranges::count(Payments(), product, &Payment::product); }

void Store::Purchase(const MetaProductInfo* product)
{
    // What is sold once may be paid for already, while its goods aren't here yet.
    if (product->buyCount > 0 && std::ranges::count(Payments(), product->productKey, &Payment::product) >= ShopUtils::GetRemainBuyCount(product))
        return ToastPopup::CreatePopup("ui_purchasePending").Forget();
    if (!Files::Write(FileName(), Noted(Payments()))) // then a payment couldn't be noted either
        return ConfirmPopup::CreatePopup(errno == ENOSPC ? "save_diskFull" : "ui_purchaseFailed").Forget();
    Ask(product).Forget();
}

void Store::TakeUpPayments()
{
    for (const Payment& payment : CountedPayments()) {
        const int missing = payment.count - ShopUtils::GetBuyCount(payment.product);
        const MetaProductInfo* product = ShopUtils::FindMetaProductInfo(payment.product);
        if (product && missing > 0)
            ShopUtils::BuyProduct(product, { .count = missing, .isRealMoney = true, .onStored = [payment] { Settle(payment.product, payment.count); } });
    }
}

// --- the sheet --------------------------------------------------------------------------------------------------------

Task<> StorePopup::OpenSample()
{
    co_await PopupManager::ShowPopup<StorePopup>(FirstOf(MetaInfoManager::metaProductInfos, PriceType::CASH, &MetaProductInfo::priceType));
}

Task<bool> StorePopup::Ask(const MetaProductInfo* product)
{
    const OneAtATime<struct Asking> turn;
    if (!turn)
        co_return false;
    const Ref<StorePopup> sheet = co_await PopupManager::ShowPopup<StorePopup>(product);
    co_await PopupManager::UntilHidden(sheet);
    co_return sheet && sheet->isBought;
}

void StorePopup::SetInfo(const MetaProductInfo* product)
{
    isBought = false;
    picture->SetPicture(product->imgPath);
    ItemAmounts goods = ShopUtils::GetGoods(product);
    std::erase_if(goods, [](const ItemAmount& item) { return item.itemId == ItemUtils::ITEM_ID_MILEAGE; }); // it comes with all that costs money
    const bool areMany = goods.size() == 1 && goods.front().amount > 1;
    nameText->SetText(Text(product->localId) + (areMany ? " ×" + NumberUtils::ComputeNumberString(goods.front().amount) : ""));
    buyText->SetText(Text("ui_buy") + " " + ShopUtils::GetCashPriceText(product));
}

void StorePopup::OnClickBuy()
{
    isBought = true;
    PopupManager::Instance()->HidePopup(this);
}
