#include "data/GlobalValueUtils.h"
#include "data/ShopTables.h"
#include "engine/DeveloperCommand.h"
#include "engine/Files.h"
#include "framework/ConfirmPopup.h"
#include "framework/FadePopup.h"
#include "framework/GameUtils.h"
#include "network/NetworkAPI.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerInfo.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"
#include "shop/PremiumPackageUtils.h"
#include "shop/ShopInfo.h"
#include "shop/ShopPopup.h"
#include "shop/ShopUtils.h"
#include "shop/SpecialShopPopup.h"
#include "shop/SpecialShopUtils.h"
#include "shop/Store.h"
#include "start/LoadingLayer.h"
#include "summons/SummonEquipmentUtils.h"
#include "summons/SummonInfo.h"
#include "summons/SummonResultPopup.h"
#include "tests/Guest.h"
#include "tests/network/TestServer.h"
#include <filesystem>

namespace {
struct Customer : TestGame {
    Customer()
    {
        BeginAsGuest();
        DeveloperCommand::Run("clock 2026-01-01 12:00:00");
        PlayerUtils::CurrServerInfo()->currentHighLevel = 400;
    }
    static const MetaProductInfo* Row(const char* key) { return ShopUtils::FindMetaProductInfo(key); }
    static double Held(Name item) { return ItemUtils::GetItemAmount(item); }
    void Give(Name item, double amount) { ItemUtils::AddItemWithEvent(item, amount - Held(item)); }
    void Ask(const char* key)
    {
        ShopUtils::Buy(Row(key));
        Advance(0.5);
    }
};
}

TEST_CASE_FIXTURE(Customer, "With money for one purchase the second is refused, also when the money goes while the player looks at the goods")
{
    Give("item_dia", 150);
    Ask("Asset_Item_gold");
    Tap("purchaseBtn");
    CHECK(Held("item_goldBox") == 10);
    CHECK(Held("item_dia") == 50);
    Ask("Asset_Item_gold");
    CHECK(Held("item_dia") == 50);
    Tap("label");

    Give("item_dia", 100);
    Ask("Asset_Item_gold");
    Give("item_dia", 30);
    Tap("purchaseBtn");
    CHECK(Held("item_goldBox") == 10);
    CHECK(Held("item_dia") == 30);
}

TEST_CASE_FIXTURE(Customer, "A limit starts anew with its day, and what is sold once stays sold")
{
    const MetaProductInfo *daily = Row("Asset_Item_gift"), *once = Row("Limited_Event_Lantern_1");
    ShopUtils::BuyProduct(daily, {});
    ShopUtils::BuyProduct(once, {});
    CHECK(ShopUtils::ComputeBuyState(daily) == BuyState::NeedMoreBuyCount);
    CHECK(ShopUtils::GetCanCreateProductInfos("Asset", "Item").front() == daily); // and keeps its place
    ContentsTimerUtils::InitDailyContents();
    CHECK(ShopUtils::ComputeBuyState(daily) == BuyState::CanBuy);
    CHECK_FALSE(ShopUtils::IsRemainBuyCount(once));
    // The bundle of a day and its parts: the one or the others.
    CHECK(ShopUtils::IsRemainBuyCount(Row("Package_Daily_all")));
    ShopUtils::BuyProduct(Row("Package_Daily_gold"), {});
    CHECK_FALSE(ShopUtils::IsRemainBuyCount(Row("Package_Daily_all")));
    CHECK(ShopUtils::GetBuyCountString(Row("Package_Daily_all")).ends_with("1/1")); // it was never bought itself
    CHECK(ShopUtils::IsRemainBuyCount(Row("Package_Daily_exp")));
}

TEST_CASE_FIXTURE(Customer, "Without adverts one tap takes all that they pay for, once a day")
{
    ProductKeyManager::Instance()->FindOrAdd(ShopUtils::ProductKeySkipAd);
    const MetaProductInfo* tickets = Row("Exchange_Ad_weapon");
    Ask("Exchange_Ad_weapon");
    CHECK(Held("item_ticket_weapon") == tickets->buyCount * tickets->itemCounts[0]);
    CHECK_FALSE(ShopUtils::IsRemainBuyCount(tickets));
}

TEST_CASE_FIXTURE(Customer, "What is sold out keeps its place until the player comes again")
{
    const auto come = [this] {
        ShopPopup::CreatePopup("Package", "WeeklyMonthly").Forget();
        Advance(1);
    };
    come();
    const std::string name = Read("offered/nameText");
    ShopUtils::BuyProduct(Row("Package_Weekly_hour"), {});
    Advance(0.5);
    CHECK(Read("offered/nameText") == name);
    come();
    CHECK(Read("soldOut/nameText") == name);
}

TEST_CASE_FIXTURE(Customer, "The offer on show stays while another ends, and the first follows once it is bought")
{
    const auto open = [](SpecialShopCondition condition, const char* time, int which = 1) {
        SpecialShopInfo& record = SpecialShopInfoManager::Instance()->FindOrAdd(static_cast<int>(condition), which);
        record.open_special_shop_time = DateTime::Parse(time);
        record.shop_type = SpecialShopUtils::SHOP_TYPE_START;
    };
    open(SpecialShopCondition::GuideQusetOpen_Tutorial, "2026-01-01 00:05:00"); // for twelve hours
    open(SpecialShopCondition::GuideQusetOpen_JumpProduct, "2026-01-01 11:00:00");
    SpecialShopPopup::CreatePopup(SpecialShopUtils::SHOP_TYPE_START, SpecialShopPopup::First::Latest).Forget();
    Advance(1);
    const std::string shown = Read("TitleBar/titleText");
    CHECK(robot.Sees("numbers"));
    DeveloperCommand::Run("clock 2026-01-01 12:05:01");
    Advance(0.2);
    CHECK_FALSE(robot.Sees("numbers"));
    CHECK(Read("TitleBar/titleText") == shown);

    open(SpecialShopCondition::GuideQusetOpen_Tutorial, "2026-01-01 12:00:00");
    open(SpecialShopCondition::GuideQusetOpen_JumpProduct, "2026-01-01 12:01:00", 2);
    EventUtils::TriggerEventListener(EventName::RefreshSpecialShop);
    CHECK(Read("TitleBar/titleText") == shown);
    for (int i = 0; i < 2; i++) {
        Tap("rightArrow");
        Advance(0.5);
    }
    CHECK_FALSE(robot.Sees("rightArrow"));
    Tap("cashObject");
    Advance(1);
    Tap("buyText");
    Advance(2);
    CHECK_FALSE(robot.Sees("leftArrow"));
}

TEST_CASE_FIXTURE(Customer, "A rich player can buy as much as a number holds")
{
    Give("item_mileage", 1e15);
    CHECK(ShopUtils::GetCanBuyCount(Row("Exchange_Mileage_skill")) == Row("Exchange_Mileage_skill")->buyCount);
    Give("item_cash", 1e15);
    CHECK(ShopUtils::GetCanBuyCount(Row("Limited_Normal_conquest_30d")) > 0);
}

TEST_CASE_FIXTURE(Customer, "The store asks before it takes money: whoever leaves its sheet has bought nothing")
{
    const MetaProductInfo* once = Row("popup_JUMP1_cash");
    Store::Purchase(once);
    Advance(1);
    PopupManager::Instance()->ClickBackButton();
    Advance(3);
    CHECK(ShopUtils::GetBuyCount(once->productKey) == 0);
}

TEST_CASE_FIXTURE(Customer, "Where no payment can be noted the store asks for none, and what was paid before comes all the same")
{
    UserAccountInfo account;
    account.user_account_id = std::string(240, 'p'); // a second file beside his notes would have too long a name
    UserUtils::SetAccountInfo(account);
    REQUIRE(Files::Write("payments/other.json", R"([{"product":"popup_JUMP1_cash","count":0}])" + std::string(2000, ' ')));
    std::filesystem::rename(Files::Path("payments/other.json"), Files::Path("payments/" + account.user_account_id + ".json"));
    DeveloperCommand::Run("purchase success");
    Store::Purchase(Row("Asset_Cash_1"));
    Advance(3);
    CHECK(robot.Sees("ConfirmPopup"));
    CHECK(ShopUtils::GetBuyCount("Asset_Cash_1") == 0);
    Store::TakeUpPayments();
    CHECK(ShopUtils::GetBuyCount("popup_JUMP1_cash") == 1);
}

TEST_CASE_FIXTURE(Customer, "What the store is slow to confirm is paid for once and comes once, also when the game begins anew meanwhile")
{
    const MetaProductInfo* once = Row("popup_JUMP1_cash");
    DeveloperCommand::Run("purchase late");
    Store::Purchase(once);
    Advance(3);
    CHECK(ShopUtils::GetBuyCount(once->productKey) == 0);
    Store::Purchase(once);
    Store::TakeUpPayments(); // as each start does
    Store::TakeUpPayments();
    CHECK(ShopUtils::GetBuyCount(once->productKey) == 1);
    Advance(40);
    CHECK(ShopUtils::GetBuyCount(once->productKey) == 1);
}

TEST_CASE_FIXTURE(FakeServer, "What was paid for without a connection is asked for until the server knows of it")
{
    BeginAsGuest();
    State<NetworkSession>().playerId = "p7";
    ServerSaveUtils::SetSaveable(true);
    answer = [] { return Status(503); };
    bool isStored = false;
    ShopUtils::BuyProduct(ShopUtils::FindMetaProductInfo("popup_JUMP1_cash"), { .isRealMoney = true, .onStored = [&isStored] { isStored = true; } });
    Advance(12);
    CHECK_FALSE(isStored);
    answer = [] { return Reply({ { "isSuccess", true }, { "code", 201 } }); };
    Advance(12);
    CHECK(isStored);
    CHECK(requests.back().url.ends_with("GetPrivateInbox.php")); // the goods come by mail
}

TEST_CASE_FIXTURE(FakeServer, "A payment counts once when the game starts again, whatever another device has bought meanwhile")
{
    BeginAsGuest();
    State<NetworkSession>().playerId = "p7";
    ServerSaveUtils::SetSaveable(true);
    DeveloperCommand::Run("purchase success");
    const Name product = "Asset_Cash_1";
    const auto countAfterStart = [&] {
        Store::Purchase(ShopUtils::FindMetaProductInfo(product));
        Advance(3);
        ProductKeyManager::Instance()->ReadRows(Json::Parse(R"([{"productType":0,"productId":"Asset_Cash_1","buyCount":1}])"));
        LoadSteps::At(LoadStep::SpecialShop)().Forget();
        Store::TakeUpPayments();
        return ShopUtils::GetBuyCount(product);
    };
    SUBCASE("the other has signed in, so the server took nothing from this one")
    {
        answer = [] { return Reply({ { "isSuccess", false }, { "errorCode", 400 } }); };
        CHECK(countAfterStart() == 2);
    }
    SUBCASE("the server was out of reach")
    {
        answer = [] { return Status(503); };
        CHECK(countAfterStart() == 2);
        answer = [] { return Reply({ { "isSuccess", true }, { "code", 201 } }); };
        Advance(12);
    }
    SUBCASE("the server took it, and its answer was lost")
    {
        answer = [this] { return requests.size() == 1 ? Reply({ { "isSuccess", true }, { "code", 201 } }) : Status(503); };
        CHECK(countAfterStart() == 1);
    }
}

TEST_CASE_FIXTURE(Customer, "An offer opens with what it asks for, ends with its time or either of its two prices, and comes again unbought")
{
    const auto open = [](int type) { return SpecialShopUtils::GetActivateSpecialShopInfos(type).size(); };
    DeveloperCommand::Run("quest 60");
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::GuideQusetOpen);
    REQUIRE(open(SpecialShopUtils::SHOP_TYPE_OFFER) == 1);
    const SpecialShopUtils::Offer offer = SpecialShopUtils::GetActivateSpecialShopInfos(SpecialShopUtils::SHOP_TYPE_OFFER)[0];
    GameUtils::SetServerTime(offer.endTime);
    CHECK(SpecialShopUtils::IsShowOpenInfo(offer));
    GameUtils::SetServerTime(offer.endTime + TimeSpan{ TimeSpan::second });
    CHECK_FALSE(SpecialShopUtils::IsShowOpenInfo(offer));
    GameUtils::SetServerTime(offer.endTime.AddDays(offer.row->popupAgainDay));
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::GuideQusetOpen);
    CHECK(open(SpecialShopUtils::SHOP_TYPE_OFFER) == 1);
    ShopUtils::BuyProduct(offer.product, {});
    CHECK(open(SpecialShopUtils::SHOP_TYPE_OFFER) == 0);
}

TEST_CASE_FIXTURE(Customer, "One thing for sale comes up by itself a day")
{
    const auto comesUp = [this] {
        SpecialShopUtils::CheckFirstAcquisitionShop();
        Advance(0.5);
        const bool isUp = PopupManager::Instance()->IsOnPopup<SpecialShopPopup>();
        PopupManager::Instance()->HidePopup<SpecialShopPopup>();
        return isUp;
    };
    DeveloperCommand::Run("quest 80");
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::GuideQusetOpen);
    CHECK_FALSE(SpecialShopUtils::CanComeUnasked()); // what is new goes before reminders
    FadePopup::CreatePopup().Forget();
    CHECK_FALSE(comesUp()); // a fight ends, and perhaps a page opens behind the curtain
    PopupManager::Instance()->HidePopup<FadePopup>();
    CHECK(comesUp());
    ItemUtils::AddItemWithEvent("weapon_9", 1);
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::OnFirstEquipmentAcquired);
    CHECK_FALSE(comesUp());
    CHECK_FALSE(SpecialShopUtils::CanComeUnasked());
    GameUtils::SetServerTime(GameUtils::GetTime().AddDays(1));
    CHECK(SpecialShopUtils::CanComeUnasked());
}

TEST_CASE_FIXTURE(Customer, "A new offer comes up itself, also while one of the other kind still runs")
{
    const auto comesUp = [this](SpecialShopCondition condition, const char* time) {
        DeveloperCommand::Run(std::string("clock ") + time);
        SpecialShopUtils::CheckConditionInfo(condition);
        SpecialShopUtils::CheckFirstAcquisitionShop();
        Advance(0.5);
        return PopupManager::Instance()->IsOnPopup<SpecialShopPopup>();
    };
    DeveloperCommand::Run("quest 80");
    CHECK(comesUp(SpecialShopCondition::GuideQusetOpen_Tutorial, "2026-01-01 20:00:00"));
    CHECK_FALSE(robot.Sees("categories")); // only the usual ones have them
    PopupManager::Instance()->HidePopup<SpecialShopPopup>();
    CHECK(comesUp(SpecialShopCondition::GuideQusetOpen, "2026-01-02 06:00:00"));
    CHECK(robot.Sees("categories"));
}

TEST_CASE_FIXTURE(Customer, "A new offer stands behind the older ones, wherever its row is")
{
    ItemUtils::AddItemWithEvent("weapon_9", 1);
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::OnFirstEquipmentAcquired);
    GameUtils::SetServerTime(GameUtils::GetTime().AddDays(1));
    DeveloperCommand::Run("quest 60");
    SpecialShopUtils::CheckConditionInfo(SpecialShopCondition::GuideQusetOpen);
    const auto offers = SpecialShopUtils::GetActivateSpecialShopInfos(SpecialShopUtils::SHOP_TYPE_OFFER);
    REQUIRE(offers.size() == 2);
    CHECK(offers.back().row->conditionKey == "GuideQusetOpen");
}

TEST_CASE_FIXTURE(Customer, "Daily tickets are paid for by days, and six months are the most")
{
    for (int month = 1; month <= 6; month++) {
        CHECK(ShopUtils::IsRemainBuyCount(Row("Limited_Normal_daily_ticket_30d")));
        ShopUtils::BuyProduct(Row("Limited_Normal_daily_ticket_30d"), {});
    }
    CHECK_FALSE(ShopUtils::IsRemainBuyCount(Row("Limited_Normal_daily_ticket_30d")));
    CHECK(PremiumPackageUtils::GetDailyTicket30RewardRemainReceiveCount() == PremiumPackageUtils::MAX_DAILY_RECEIVE_COUNT);
}

TEST_CASE_FIXTURE(FakeServer, "Who asks for his daily tickets without a connection plays on and gets them later")
{
    BeginAsGuest();
    PremiumPackageUtils::Extend(ShopUtils::ProductKeyDailyTicket30d);
    answer = [] { return Status(503); };
    PremiumPackageUtils::ReceiveDailyTicket().Forget();
    Advance(70);
    CHECK_FALSE(robot.Sees("ConfirmPopup"));
    CHECK(PremiumPackageUtils::CanReceiveDailyTicket30Reward());
}

TEST_CASE_FIXTURE(Customer, "The reply to a summon takes back no reward that was claimed meanwhile")
{
    const auto reply = [](int exp, int claims) {
        SummonEquipmentInfoManager::Instance()->FindOrAdd(EquipType::Weapon).SetServerInfo(Json::Object{ { "summon_exp", exp }, { "receive_count", claims } });
    };
    reply(100, 0); // level 3
    CHECK(SummonEquipmentUtils::ComputeLevel(EquipType::Weapon) == 3);
    SummonEquipmentUtils::ReceiveLevelReward(EquipType::Weapon);
    reply(110, 0);
    const SummonEquipmentInfo& record = *SummonEquipmentInfoManager::Instance()->Find(EquipType::Weapon);
    CHECK(record.receive_count == 1);
    CHECK(record.isChangedValue);
    SummonEquipmentUtils::ReceiveLevelReward(EquipType::Weapon);
    CHECK_FALSE(SummonEquipmentUtils::CanReceiveLevelReward(EquipType::Weapon));
}

TEST_CASE_FIXTURE(Customer, "Summons that go on by themselves show every piece before the next ones come, also when the best is the last")
{
    const AnySummon steles = Summons::Tactics().back();
    PopupManager::ShowPopup<SummonResultPopup>(steles, SummonResult()).Forget(); // a player's first one takes longer
    PopupManager::Instance()->HidePopup<SummonResultPopup>();

    SummonResult result;
    for (const SummonChance& chance : steles->Chances(0))
        result.pieces.push_back({ chance.pieceId, 1 });
    std::ranges::stable_sort(result.pieces, {}, [](const ItemAmount& piece) { return ItemUtils::GetItemRarityType(piece.itemId); });
    result.pieces.erase(result.pieces.begin(), result.pieces.end() - 50);
    const std::string best = ItemUtils::GetItemName(result.pieces.back().itemId);
    State<GlobalValues>()._isAutoSummon = true;
    PopupManager::ShowPopup<SummonResultPopup>(steles, result).Forget();
    Advance(SummonResultPopup::AUTO_SUMMON_INTERVAL - 0.3);
    CHECK(Read("SummonResultPopup/sheet/bestObject/nameText") == best);
}

TEST_CASE_FIXTURE(Customer, "Summons that go on by themselves end with a message, which may say that nothing can be saved")
{
    SummonResultPopup::OpenSample().Forget();
    Advance(3);
    Tap("autoToggles");
    CHECK(State<GlobalValues>()._isAutoSummon);
    ConfirmPopup::CreatePopup("save_refused").Forget();
    CHECK_FALSE(State<GlobalValues>()._isAutoSummon);
}

TEST_CASE_FIXTURE(Customer, "The card of a summoned piece goes when the next ones come: it would wait behind them until the result is closed")
{
    const AnySummon skills = Summons::Tactics().front();
    const SummonResult result{ .pieces = { { skills->Chances(0).front().pieceId, 1 } } };
    PopupManager::ShowPopup<SummonResultPopup>(skills, result).Forget();
    Advance(3);
    const Box piece = robot.Read("slots/Area/contents").area;
    Tap("slots/Area/contents");
    Advance(0.5);
    CHECK(PopupManager::Instance()->IsOnPopup("TacticsSimpleInfoPopup"));
    PopupManager::ShowPopup<SummonResultPopup>(skills, result).Forget();
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup("TacticsSimpleInfoPopup"));
    robot.TapAt(piece.Middle()); // it has yet to come
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup("TacticsSimpleInfoPopup"));
}
