/*
 * Plays through what adverts give: blessings that raise a stat for an hour, and the doubling of a
 * reward for an absence. A developer command sets how adverts end, AdBuffUtils or the reward popup
 * starts one, and frames are run until it is over. Hours pass by moving the server time, and the
 * results are read from stats, item amounts and open popups. The fixture holds the first blessing,
 * with which the tests mostly work.
 */
#include "battle/BattlePointToastPopup.h"
#include "battle/OfflineRewardPopup.h"
#include "battle/PlayerStatUtils.h"
#include "battle/RewardItemSlot.h"
#include "data/MetaInfoManager.h"
#include "device/AdBuffUtils.h"
#include "engine/Audio.h"
#include "engine/DeveloperCommand.h"
#include "engine/Label.h"
#include "framework/GameUtils.h"
#include "framework/InputBlockers.h"
#include "framework/NumberUtils.h"
#include "framework/ToastPopup.h"
#include "growth/CharacterTrainingPopup.h"
#include "player/ItemUtils.h"
#include "shop/ShopInfo.h"
#include "shop/ShopUtils.h"
#include "tests/Guest.h"
#include "tests/TestGame.h"
#include <algorithm>

namespace {
struct Adverts : TestGame {
    const MetaAdBuffInfo* attack = nullptr;
    Adverts()
    {
        // The guest comes first, and the row is picked from the tables only after that.
        BeginAsGuest();
        GameUtils::SetServerTime(DateTime::Of(2025, 6, 2, 12));
        attack = MetaInfoManager::metaAdBuffInfos[0];
    }
    void Watch(const char* end)
    {
        // The end has to be set before the advert starts.
        DeveloperCommand::Run(std::string("ad ") + end);
        AdBuffUtils::WatchAd(attack);
        // This leaves the advert time to finish, so callers can check its result at once.
        Advance(10);
    }
    double Added()
    {
        Advance(0.1); // stats are summed up at the end of a frame
        return PlayerStatUtils::GetStat(attack->statId);
    }
};
}

TEST_CASE_FIXTURE(Adverts, "An advert seen to its end keeps its blessing up for an hour")
{
    Watch("success");
    CHECK(Added() == doctest::Approx(0.2));
    Watch("success"); // while it is up there is none to watch
    // Views are counted as an item, so an amount of 1 shows that the second call brought nothing.
    CHECK(ItemUtils::GetItemAmount(attack->priceId) == 1);

    GameUtils::SetServerTime(GameUtils::GetTime() + TimeSpan::Seconds(3600));
    CHECK(Added() == 0);
    // Neither end may bring the blessing or leave the loading indicator up.
    for (const char* end : { "cancel", "fail" }) {
        CAPTURE(end);
        Watch(end);
        CHECK(Added() == 0);
        CHECK(IndicatorUtils::GetIndicatorCount() == 0);
    }
}

TEST_CASE_FIXTURE(Adverts, "Who watches all adverts in a row is told once that their time is over, and again after a later one")
{
    const auto& blessings = MetaInfoManager::metaAdBuffInfos;
    DeveloperCommand::Run("ad success");
    const auto watch = [this](const MetaAdBuffInfo* blessing) {
        AdBuffUtils::WatchAd(blessing);
        Advance(30);
    };
    // The others are watched first and the attack blessing half an hour later. The first group
    // thus runs out about 30 minutes into the loop below and the attack blessing after 60, which
    // makes two messages, however many blessings the group has.
    for (const MetaAdBuffInfo* blessing : blessings)
        if (blessing != attack)
            watch(blessing);
    GameUtils::SetServerTime(GameUtils::GetTime() + TimeSpan{ 30 * TimeSpan::minute });
    watch(attack);

    int told = 0;
    // 65 minutes reach past the end of the later blessing, which has a full hour left when the
    // loop starts.
    for (int minute = 0; minute < 65; minute++) {
        // Sounds from before are taken out here, so the count below covers this minute alone.
        Audio::TakePlayed();
        GameUtils::SetServerTime(GameUtils::GetTime() + TimeSpan{ TimeSpan::minute });
        Advance(0.5);
        told += static_cast<int>(std::ranges::count(Audio::TakePlayed(), Name("sounds/Sfx_UI_ToastPopup"), &Audio::Played::sound));
    }
    CHECK(told == 2);
}

TEST_CASE_FIXTURE(Adverts, "Ten views raise a blessing, which is worth more from then on")
{
    // Nine views are one short of the price, so the first LevelUp must do nothing; the advert then
    // brings the tenth.
    ItemUtils::AddItemWithEvent(attack->priceId, 9);
    AdBuffUtils::LevelUp(attack);
    CHECK(AdBuffUtils::GetLevel(attack) == 0);
    Watch("success");
    AdBuffUtils::LevelUp(attack);
    CHECK(AdBuffUtils::GetLevel(attack) == 1);
    // The ten views are spent on the level.
    CHECK(ItemUtils::GetItemAmount(attack->priceId) == 0);
    CHECK(Added() == doctest::Approx(0.22));
}

TEST_CASE_FIXTURE(Adverts, "Without adverts a blessing rises each hour, and once for a longer absence")
{
    Watch("success");
    const auto rises = [this] { return ItemUtils::GetItemAmount(attack->priceId); };
    // The blessing runs out during this absence, before the product that replaces adverts is
    // there.
    GameUtils::SetServerTime(GameUtils::GetTime() + TimeSpan::Seconds(9 * 3600));
    Advance(1);
    ProductKeyManager::Instance()->FindOrAdd(ShopUtils::ProductKeySkipAd);
    AdBuffUtils::StartAdBuff();
    // One view came from the advert and one from the start. Nine hours away count once, not nine
    // times.
    CHECK(rises() == 2);
    for (const int hour : { 1, 2 }) {
        // One second more than an hour makes sure that the running blessing has ended.
        GameUtils::SetServerTime(GameUtils::GetTime() + TimeSpan::Seconds(3601));
        Advance(1);
        CHECK(rises() == 2 + hour);
    }
}

TEST_CASE_FIXTURE(Adverts, "Why he is weaker is read beside how much, also where a page puts both at one place")
{
    Watch("success");
    BattlePointToastPopup::ResetCachedBattlePoint();
    CharacterTrainingPopup::CreatePopup(CharacterTrainingType::Training).Forget();
    Advance(0.1);
    // The blessing ends here, which lowers the stat and brings up both messages, the reason and
    // the loss.
    GameUtils::SetServerTime(GameUtils::GetTime() + TimeSpan::Seconds(3600));
    Advance(0.5);
    const auto areaOf = [](const CommonPopup* popup, const char* part) {
        // REQUIRE stops the test here, before a popup that wasn't found is used.
        REQUIRE(popup);
        REQUIRE(popup->IsActive());
        return popup->Object().FindChild(part)->Rect()->World();
    };
    const PopupManager& popups = *PopupManager::Instance();
    CHECK_FALSE(areaOf(popups.FindPopup<BattlePointToastPopup>(), "panel").Overlaps(areaOf(popups.FindPopup<ToastPopup>(), "rectTransform")));
}

TEST_CASE_FIXTURE(Adverts, "The back key takes nothing away from whoever watches an advert")
{
    OfflineRewardPopup::OpenSample().Forget();
    Advance(1);
    // The reward is already paid out when the popup opens. Comparing with twice this amount works
    // because the guest had no gold before.
    const double once = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GOLD);
    const GameObject& list = *PopupManager::Instance()->FindPopup<OfflineRewardPopup>()->Object().FindChild("rewardSlotGenerator");
    const std::size_t kinds = list.GetAllInChildren<RewardItemSlot>().size();
    PopupManager::Instance()->FindPopup<OfflineRewardPopup>()->OnClickAdRewardButton();
    Advance(2);
    // This press comes while the advert is still running and must not close the popup or lose the
    // reward.
    PopupManager::Instance()->ClickBackButton();
    Advance(10);
    CHECK(ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GOLD) == doctest::Approx(2 * once));
    CHECK(list.GetAllInChildren<RewardItemSlot>().size() == kinds); // each with all that came of it
    CHECK(list.GetAllInChildren<RewardItemSlot>()[0]->Object().FindChild("amount")->Get<Label>()->Text()
          == NumberUtils::ComputeNumberString(ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GOLD), 1));
    // With the advert over, the same key closes the popup.
    PopupManager::Instance()->ClickBackButton();
    CHECK_FALSE(PopupManager::Instance()->IsOnPopup<OfflineRewardPopup>());
}

TEST_CASE_FIXTURE(Adverts, "A tap beside the reward for an absence doesn't cost the player its doubling")
{
    OfflineRewardPopup::OpenSample().Forget();
    Advance(1);
    // The path that the tap returns shows that it met the shade beside the popup and not something
    // on it.
    CHECK(robot.TapAt({ 540, 60 }).ends_with("OfflineRewardPopup/Shade"));
    CHECK(PopupManager::Instance()->IsOnPopup<OfflineRewardPopup>());
}

TEST_CASE_FIXTURE(Adverts, "Who leaves again before he has closed the reward for an absence can double both")
{
    OfflineRewardPopup::OpenSample().Forget();
    Advance(1);
    const double once = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GOLD);
    OfflineRewardPopup::OpenSample().Forget();
    Advance(1);
    PopupManager::Instance()->FindPopup<OfflineRewardPopup>()->OnClickAdRewardButton();
    Advance(12);
    // The second absence brings the gold to twice the first amount, and doubling both makes it
    // four times.
    CHECK(ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GOLD) == doctest::Approx(4 * once));
}
