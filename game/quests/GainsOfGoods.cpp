/*
 * Rates each way of getting goods as a factor on the hero's strength, where 1 means that nothing
 * is to be had there now. The usual path gathers what he could take at once into ItemAmounts and
 * lets Ways::GainOfHaving weigh it; fixed floors such as little and some speak for what strength
 * doesn't show. Summons take a longer way: OpenSummons filters them, CountDraws tells how many
 * draws tickets and diamonds allow, and GainOfDraws or CountMyths turns draws into a gain. While a
 * summon's results are on show, FindUnderWay holds him there and the other summon steps give way.
 * The choice for diamonds and the visit to the adverts are kept in State between calls.
 */
#include "battle/ContentsRuns.h"
#include "battle/PlayerStatUtils.h"
#include "dungeons/ContentsChallenge.h"
#include "dungeons/ContentsPopup.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Context.h"
#include "equipment/EquipUtils.h"
#include "events/EventCollectionMissionUtils.h"
#include "events/EventCollectionUtils.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "growth/AlchemyRewardPopup.h"
#include "guild/GuildMissionUtils.h"
#include "guild/GuildRaidUtils.h"
#include "guild/GuildShopUtils.h"
#include "guild/GuildUtils.h"
#include "mastery/AjitoBuildUtils.h"
#include "player/BoxUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/NextDungeon.h"
#include "quests/TutorialEffect.h"
#include "quests/Ways.h"
#include "shop/ShopUtils.h"
#include "summons/SummonResultPopup.h"
#include "summons/SummonTacticsUtils.h"
#include "tactics/TacticsRules.h"
#include <algorithm>
#include <cmath>

using namespace Gains;

// Two locks apply to a favoured piece: the pickup's own is checked here, that of the summon's kind
// later in IsOpen. A pickup for which no summon is found is left out, so callers may dereference
// each entry.
static std::vector<AnySummon> FavouringSummons()
{
    std::vector<AnySummon> summons;
    for (const SummonPickup& pickup : SummonTacticsUtils::FindPickups())
        if (const AnySummon summon = Summons::OfPickup(pickup.tacticsType, pickup.pickupItemId, pickup.recordKey);
            summon && ContentsLockUtils::CanEnterContents(SummonTacticsUtils::GetLockId(pickup)))
            summons.push_back(summon);
    return summons;
}
// An empty lockId means that no lock applies, but the pointer itself must not be null, as its
// first character is read. Refusal gives an empty text when the summon may be used.
static bool IsOpen(const Summon& summon)
{
    return (!*summon.kind.lockId || ContentsLockUtils::CanEnterContents(summon.kind.lockId)) && summon.Refusal().empty();
}
// Whatever tab is neither Common nor Tactics gets the favouring summons, so a mistyped name shows
// up as those and not as an empty list.
static std::vector<AnySummon> OpenSummons(std::string_view tab)
{
    std::vector<AnySummon> open = tab == "Common" ? Summons::Common() : tab == "Tactics" ? Summons::Tactics() : FavouringSummons();
    std::erase_if(open, [](const AnySummon& one) { return !IsOpen(*one); });
    return open;
}

// Gear waits to be raised while he holds tickets for a large summon of the same type, since a
// better piece may come out of it. A quest that asks for levels overrides this, and a type without
// a summon never waits.
bool Gains::IsRaisedNow(EquipType type)
{
    const AnySummon summon = Summons::Of(type);
    const bool areOthersNear = summon && IsOpen(*summon) && ItemUtils::GetItemAmount(summon->TicketId()) >= summon->Counts()[1];
    return EquipUtils::CanRaise(type) && (!areOthersNear || GuideQuestUtils::IsAskedFor(EquipUtils::Kind(type).levelQuest));
}

// By all that so many draws bring on average, merged, raised and worn.
static double GainOfDraws(const Summon& summon, double count)
{
    // Splits the draws over the summon's levels, as the chances change with each. With a gauge at
    // 30 of 100 and 250 draws, 70 count at this level, 100 at the next and 80 at the one after;
    // the last level takes all that remain. Later levels are reckoned with the present gauge's
    // maximum, which makes it an estimate.
    ItemAmounts drawn;
    const SummonGauge gauge = summon.Gauge();
    double ofLevel = gauge.maximum - gauge.current; // each draws finer pieces
    for (int level = gauge.level; count > 0; level++, ofLevel = gauge.maximum) {
        // The lower bound of 1 keeps the loop moving: with a full gauge ofLevel is 0, and without
        // it this round would use up no draws.
        const double draws = level < summon.LevelCount() ? std::min(count, std::max(ofLevel, 1.0)) : count;
        count -= draws;
        for (const auto& [piece, ratio] : summon.Chances(level))
            AddAmount(drawn, { piece, draws * ratio });
    }
    // Only whole pieces count: an average of 2.7 becomes 2, and one of 0.8 none at all, so that a
    // rare piece isn't valued as if he had it.
    for (ItemAmount& piece : drawn)
        piece.amount = std::floor(piece.amount);
    // The first piece stands for all, so a summon has to bring gear of a single type. Where it
    // isn't gear, piece stays null and the altars are rated instead.
    const MetaEquipmentInfo* piece = drawn.empty() ? nullptr : EquipUtils::FindEquipmentInfo(drawn.front().itemId);
    if (piece && !EquipUtils::IsOpen(piece->type))
        return nothing;
    const auto gain = [piece] { return piece ? EquipUtils::GetGainInReach(piece->type) : OfAltars(); };
    // The order matters: the gain is taken once with what he has and again while held lets the
    // drawn pieces count as his. It has to be a named object that lives until the second call.
    const double before = gain();
    const ItemUtils::Supposed held(drawn);
    return gain() / before;
}

// Pieces can't tell the worth of these two, so FindForDiamonds passes them by and DrawPieces rates
// them by the number of draws alone.
static bool BringsGoods(const Summon& summon) { return summon.kind.quest == GuideQuestType::summon_wallet || summon.kind.quest == GuideQuestType::summon_bell; }

namespace {
// Starting at -1 makes the first look miss even when he has no diamonds. An empty quest is an
// answer, too: no summon beat the bar, and this is remembered like a find.
struct BestBuy { // until he has more diamonds, or another strength
    double diamonds = -1, strength = 0;
    std::optional<GuideQuestType> quest;
};
}
// The comparison serves as the index: counts of 1, 10 and 30 give 10, and so do counts of 10, 30
// and 100.
static int LeastCount(const Summon& summon) { return summon.Counts()[summon.Counts()[0] == 1]; } // one by one isn't worth his touches
static double CountFor(double diamonds, const Summon& summon)
{
    // Only full batches count: at 300 diamonds for 10 draws, 1000 diamonds give 30 draws. A summon
    // that is paid for with something else gives 0.
    const int least = LeastCount(summon);
    const auto [priceId, price] = summon.Price(least);
    return priceId == ItemUtils::ITEM_ID_DIA ? least * std::floor(diamonds / price) : 0;
}

// How much of what is missing for the next myth so many draws bring on average. They are worth as much of its gain.
static constexpr double gainOfMyth = 1.5; // once it is raised
// Asks each kind of tactics, but only one with the summon's deed and a next myth sets the result.
// If a myth costs 1000 points, 800 are in reach and a draw brings 0.5 on average, 100 draws make
// 50 of the missing 200, thus 0.25 myths.
static double CountMyths(const Summon& summon, double draws)
{
    double myths = 0;
    TacticsKinds::ForEach([&](TacticsType, auto kind) {
        const TacticsRules& rules = *kind();
        const MetaTacticsInfo* myth = rules.Kind().deed == std::string_view(summon.kind.deed) && rules.AreMythsOpen() ? rules.FindNextMyth() : nullptr;
        if (!myth)
            return;
        double points = 0; // that a draw brings
        // Only pieces that are fully awakened and fit as material for this myth bring points; the
        // others are kept for their own growth and add nothing here.
        for (const auto& [piece, ratio] : summon.Chances(0))
            if (const MetaTacticsInfo* row = rules.FindMetaInfo(piece); rules.IsAwakeMaxLevel(row) && rules.IsMaterialFor(*myth, *row))
                points += ratio * TacticsRules::GetAlchemyAddAmount(row->rarityType);
        const auto missing = static_cast<double>(rules.Kind().makeCost() - rules.GetPointsInReach(*myth));
        // Once the points in reach cover the cost, further draws bring that myth no nearer and
        // count 0. The test also keeps the division from a zero.
        if (missing > 0 && points > 0)
            myths = draws * points / missing;
    });
    return myths;
}
static std::optional<GuideQuestType> FindForDiamonds()
{
    const double diamonds = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA), strength = PlayerStatUtils::CompareCombatPoint(nullptr, nullptr);
    BestBuy& known = State<BestBuy>();
    // Weighing all open summons is costly, and this is asked for every summon that has diamonds
    // enough, so the last answer holds while both numbers are the same.
    if (diamonds == known.diamonds && strength == known.strength)
        return known.quest;
    // Assigning the pair also empties quest. As known refers to the stored state, the finds below
    // are remembered without a further step.
    known = { diamonds, strength };
    double most = GuideQuestUtils::AreQuestsClose() ? 1.25 : nothing; // there are soon enough for that
    constexpr double luck = 0.7;                                      // pieces may not come; the altars' gifts always help
    // The power tones down what chance may spoil: a gain of 1.5 counts as about 1.33, while the
    // altars keep theirs in full. Each find raises the bar for the next, so on a tie the earlier
    // one stays.
    for (const AnySummon& one : OpenSummons("Common"))
        if (const double count = BringsGoods(*one) ? 0 : CountFor(diamonds, *one); count > 0)
            if (const double gain = std::pow(GainOfDraws(*one, count), one->kind.quest == GuideQuestType::summon_altar ? 1 : luck); gain > most) {
                most = gain;
                known.quest = one->kind.quest;
            }
    // Here the batches aren't rounded down, so that saving shows: 500 diamonds at 1000 for 30
    // draws count as 15. Half a myth gives about 1.22, which stays under the bar of 1.25 while
    // quests are close.
    for (const AnySummon& one : OpenSummons("Tactics")) // for which he also saves
        if (const auto [priceId, price] = one->Price(one->Counts()[2]); priceId == ItemUtils::ITEM_ID_DIA)
            if (const double gain = std::pow(gainOfMyth, CountMyths(*one, diamonds * one->Counts()[2] / price)); gain > most) {
                most = gain;
                known.quest = one->kind.quest;
            }
    return known.quest;
}

// What is free comes before diamonds.
static bool AreTicketsLeft()
{
    // Only tickets for a large summon hold diamonds back; a handful that is too few for one
    // doesn't.
    const auto isAny = [](const AnySummon& one) {
        const int large = one->Counts()[1];
        return one->IsOffered(large) && ItemUtils::GetItemAmount(one->TicketId()) >= large;
    };
    return std::ranges::any_of(OpenSummons("Common"), isAny) || std::ranges::any_of(OpenSummons("Tactics"), isAny);
}

// So many he can draw for tickets. Diamonds go where they make him strongest, and not a few at a time.
static double CountDraws(const Summon& summon, bool isUnderWay)
{
    // Tickets for a large summon are counted alone, without diamonds. Below that, with a least
    // count of 10 and a large one of 30, 12 tickets count as 12 and 7 as none, and diamonds may
    // add their batches.
    const double tickets = ItemUtils::GetItemAmount(summon.TicketId()), diamonds = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_DIA);
    const int large = summon.Counts()[1];
    if (const int least = LeastCount(summon); !summon.IsOffered(least)) // the altars are nearly full
        return 0;
    else if (tickets >= large)
        return tickets;
    else {
        const bool isBusy = GuideQuestUtils::AreQuestsClose(); // else they have no other use
        const bool isNear = isUnderWay || PopupManager::Instance()->IsOnPopup("ShopPopup");
        const double worthIt = !isBusy ? 150 : isNear || Defeats::IsBossAhead() ? 1500 : 2500; // who has lost needs it more
        // The amount is compared first, since the other two tests go through the summons.
        const bool isForDiamonds = diamonds >= worthIt && FindForDiamonds() == summon.kind.quest && !AreTicketsLeft();
        return (tickets >= least ? tickets : 0) + (isForDiamonds ? CountFor(diamonds, summon) : 0);
    }
}

// Whoever draws goes on there.
static const SummonKind* FindUnderWay()
{
    // Present may give null even while the popup is active. He is held there as long as he can
    // draw more or a piece is near; as under way, the lower bar for diamonds applies to him.
    const auto* results = PopupManager::Instance()->FindPopup<SummonResultPopup>();
    const Summon* summon = results && results->Object().IsActive() ? results->Present() : nullptr;
    return summon && (CountDraws(*summon, true) > 0 || summon->IsPieceNear()) ? &summon->kind : nullptr;
}

// Gifts of all open summons on the tab are weighed together, and an itemId of 0 means that a
// summon has none. They wait while he is drawing, so as not to call him away.
double Gains::TakeGift(const GuideStep& step)
{
    ItemAmounts gifts;
    for (const AnySummon& one : OpenSummons(step.subTab))
        if (const ItemAmount gift = one->Gift(); gift.itemId)
            gifts.push_back(gift);
    return FindUnderWay() || gifts.empty() ? nothing : Ways::GainOfHaving(std::move(gifts));
}

static double CountDrawn(const Summon& summon)
{
    for (const AnySummon& one : Summons::Tactics()) // a favoured piece's summon counts only its own, but brings the others, too
        if (one->kind.quest == summon.kind.quest)
            return one->Gauge().drawn;
    return summon.Gauge().drawn;
}

double Gains::DrawPieces(const GuideStep& step)
{
    // Exactly the step of the summon under way gets a high rating and all others none, otherwise
    // he would be sent from one summon to another between draws.
    if (const SummonKind* underWay = FindUnderWay())
        return underWay->quest == step.quest ? much : nothing;
    const auto open = OpenSummons(step.subTab);
    const auto found = std::ranges::find(open, std::optional(step.quest), [](const AnySummon& one) { return one->kind.quest; });
    const double draws = found != open.end() ? CountDraws(**found, false) : 0;
    if (draws <= 0)
        return nothing;
    const Summon& summon = **found;
    // With 30 draws in a large summon, 60 draws rate as much, 30 as some and 12 as little, or as
    // nothing while quests are close.
    const double large = draws / summon.Counts()[1]; // so many large summons
    const double few = GuideQuestUtils::AreQuestsClose() ? nothing : little;
    const double inSight = large >= 2 ? much : large >= 1 ? some : few; // lying about they disturb him
    if (BringsGoods(summon))
        return inSight;
    constexpr double luck = 0.4;
    if (step.subTab == "Common")
        return std::max(GainOfDraws(summon, draws), inSight);
    // Early draws change the most: 30 draws after 20 give 2 to the power of 0.4, about 1.32, but
    // after 290 only about 1.04. The 10 also keeps the first draw from dividing by zero. Myths are
    // capped at one, so this part gives 1.5 at most.
    return std::max({ std::pow(1 + draws / (CountDrawn(summon) + 10), luck), std::pow(gainOfMyth, std::min(CountMyths(summon, draws), 1.0)), inSight });
}

static double SweepOf(const MetaContentsInfo* dungeon)
{
    if (!dungeon || !NextDungeon::IsToSweep(*dungeon))
        return nothing;
    // The result is dereferenced unchecked: IsToSweep may be true only for a dungeon in which
    // FindSweep finds something.
    const auto sweep = *ContentsChallenge::FindSweep(*dungeon);
    return Ways::GainOfHaving(sweep.rewards, ItemUtils::GetItemAmount(sweep.ticket));
}
static double FightIn(const MetaContentsInfo* dungeon)
{
    if (!dungeon || !NextDungeon::IsToFight(*dungeon))
        return nothing;
    ItemAmounts goods = ContentsChallenge::GetRewards(*dungeon);
    if (dungeon->enterItemId) // each day's tickets are there to be used
        return std::max(Ways::GainOfHaving(std::move(goods), ItemUtils::GetItemAmount(ContentsRuns::FindTicket(*dungeon))),
            GuideQuestUtils::AreQuestsClose() ? nothing : some);
    // The sweeps that the win opens are added for all tickets he holds: a reward of 5 with 3
    // tickets adds 15.
    if (const auto sweep = ContentsChallenge::FindSweep(*dungeon)) // which comes after it
        for (const ItemAmount& reward : sweep->rewards)
            goods.push_back({ reward.itemId, reward.amount * ItemUtils::GetItemAmount(sweep->ticket) });
    const double gain = Ways::GainOfHaving(std::move(goods));
    const bool isForLater = dungeon->contentsType == ContentsType::ElementTower && gain <= little; // essences, of which he needs many more
    return !isForLater ? gain : PopupManager::Instance()->IsOnPage("ContentsPopup") ? Ways::any : nothing;
}
// Both ratings give nothing for a null dungeon, so a quest without a fitting one needs no test
// here.
double Gains::Fight(const GuideStep& step)
{
    const MetaContentsInfo* dungeon = NextDungeon::FindFor(step.quest);
    return std::max(FightIn(dungeon), SweepOf(dungeon));
}
static const MetaContentsInfo* OtherOn(const GuideStep& step)
{
    // A tab whose name is no ContentsCategory falls back to the event collection.
    return NextDungeon::FindOther(EnumFromName<ContentsCategory>(step.tab).value_or(ContentsCategory::EventCollection));
}
double Gains::FightElsewhere(const GuideStep& step) { return FightIn(OtherOn(step)); }
double Gains::FightWithGuild(const GuideStep&) { return GuildRaidUtils::IsToFight() && !GuideQuestUtils::AreQuestsClose() ? some : nothing; }
double Gains::SweepElsewhere(const GuideStep& step) { return SweepOf(OtherOn(step)); }

double Gains::Climb(const GuideStep& step) // once he is above all floors that quests ask for: they share them out
{
    const auto isAhead = [&](const MetaGuideQuestInfo* quest) {
        return quest->questType == step.quest && GuideQuestUtils::GetGuideQuestProgress(quest) < quest->clearAmount;
    };
    constexpr double outgrown = 4; // he would hardly notice those floors
    // FindFor is dereferenced here, so the step's quest must be one that has a dungeon. The quests
    // are searched only if he hasn't outgrown the floors.
    const bool isFree =
        Defeats::HasOutgrown(*NextDungeon::FindFor(step.quest), outgrown) || std::ranges::none_of(MetaInfoManager::metaGuideQuestInfos, isAhead);
    const double gain = isFree ? Fight(step) : nothing;
    constexpr double forDiamonds = 1.3; // which his strength doesn't tell
    // The floor of 1.3 lifts only a climb that is worth something. SweepForDrops relies on this,
    // as it takes any rating above nothing as a sign that he may still climb.
    return gain > nothing ? std::max(gain, forDiamonds) : gain;
}

// One building with enough minutes is enough. No buildings at all count as ready, whatever the
// minutes.
bool Gains::IsHideoutReady(int minutes) // also before the first visit
{
    using namespace AjitoBuildUtils;
    return ServerAjitoBuildInfos().empty() || std::ranges::any_of(ServerAjitoBuildInfos(), [=](const Building& building) {
        return CanReceiveReward(&building) && GetRewardMinutes(building) >= minutes;
    });
}
double Gains::Collect(const GuideStep&)
{
    ItemAmounts goods;
    for (const AjitoBuildUtils::Building& building : AjitoBuildUtils::ServerAjitoBuildInfos())
        std::ranges::move(AjitoBuildUtils::ComputeStoredRewards(building), std::back_inserter(goods));
    const PopupManager& popups = *PopupManager::Instance();
    const bool isBusy = GuideQuestUtils::AreQuestsClose();
    // Once he is in the hideout 1 minute is enough while quests are close, else 10; to come from
    // outside it takes 20 or 60. The wider gap keeps him from being called back right after he
    // left.
    const int worthIt = isBusy ? 1 : 10, worthComing = popups.IsOnPopup("AjitoPopup") ? worthIt : isBusy ? 20 : 60; // minutes
    const bool isInBuilding = popups.IsInWindowOf("AjitoPopup");                                                    // where he finishes first
    if (isInBuilding || !IsHideoutReady(worthComing))
        return nothing;
    constexpr int many = 240; // whatever it brings, he sees how much lies there
    // IsHideoutReady is also true without buildings, so the test for an empty list keeps a first
    // visit from passing as four hours of stores.
    const bool areFull = !AjitoBuildUtils::ServerAjitoBuildInfos().empty() && IsHideoutReady(many);
    return std::max(Ways::GainOfHaving(std::move(goods)), areFull ? some : little);
}

double Gains::SweepForDrops(const GuideStep&)
{
    const double tickets = ItemUtils::GetItemAmount(AlchemyRewardPopup::SWEEP_TICKET_KEY);
    // The step is made up with just a quest, which is all that Climb and Fight read of it.
    const bool mayClimb = NextDungeon::AreKeysFirst() || Climb({ .quest = GuideQuestType::clear_tower }) > nothing; // higher floors pay more
    if (tickets < 1 || !AlchemyRewardPopup::IsOpen() || mayClimb)
        return nothing;
    return Ways::GainOfHaving(AlchemyRewardPopup::FindRewards(tickets));
}

double Gains::OpenBoxes(const GuideStep&)
{
    ItemAmounts goods;
    bool isAny = false, isPiece = false;
    double chests = 0;
    for (const MetaBoxInfo* box : MetaInfoManager::metaBoxInfos)
        if (BoxUtils::IsToOpen(*box)) {
            isAny = true;
            // A single box of another type than StageBox lifts the whole rating to at least much,
            // however many plain chests lie beside it.
            isPiece |= box->boxType != BoxType::StageBox;
            const double held = ItemUtils::GetItemAmount(box->dataId);
            chests += held;
            goods.push_back({ box->dataId, held });
        }
    if (!isAny)
        return nothing;
    constexpr double many = 100; // as in the hideout
    const double gain = std::max(Ways::GainOfHaving(std::move(goods)), chests >= many ? some : little);
    return isPiece ? std::max(gain * OfStrikes(10), much) : gain; // a rare one
}

double Gains::OpenFestivalBoxes(const GuideStep&)
{
    constexpr double many = 50; // as after a fight there: he sees them
    const ItemAmounts rewards = EventCollectionUtils::GetRewardsInReach();
    const double boxes = EventCollectionUtils::CountBoxes();
    // Rewards in reach count even without a box, and boxes even if their rewards would bring him
    // nothing.
    return boxes >= 1 || !rewards.empty() ? std::max(Ways::GainOfHaving(rewards), boxes >= many ? some : little) : nothing;
}

static constexpr int manyMissions = 5; // one by one they would call him to and fro

double Gains::TakeFestivalPoints(const GuideStep&)
{
    if (!EventCollectionUtils::isOnGoingEvent() || !RedDotUtils::GetValue(RedDotUtils::EVENT_COLLECTION_WEEK_ANY))
        return nothing;
    return EventCollectionMissionUtils::CountRewards() >= manyMissions ? little : Ways::any;
}

double Gains::SignInToGuild(const GuideStep& step)
{
    if (!RedDotUtils::GetValue(RedDotUtils::GUILD_ATTENDANCE_REWARD))
        return nothing;
    // The coins he would get count as his while PlayDrums is rated, so the object has to outlive
    // that call. If today's were already received, 0 are added, though the red dot may still be
    // lit.
    const ItemUtils::Supposed coins({ { ItemUtils::ITEM_ID_GUILD_BUFF_COIN, GuildUtils::IsReceivedTodayAttendance() ? 0.0 : 4.0 } });
    return std::max(PlayDrums(step), some);
}

double Gains::TakeGuildMissions(const GuideStep&)
{
    return !RedDotUtils::GetValue(RedDotUtils::GUILD_MISSION_REWARD_RED_DOT) ? nothing : GuildMissionUtils::CountRewards() >= manyMissions ? little : Ways::any;
}

double Gains::ExchangePoints(const GuideStep& step)
{
    // The bar falls as he comes nearer: 10 exchanges from elsewhere, 5 on the popup's page and 1
    // on the tab itself. The first product that passes decides, and later ones aren't weighed.
    const int many = Ways::IsOn(step) ? 1 : PopupManager::Instance()->IsOnPage(step.popup) ? 5 : 10; // a few times aren't worth the way
    for (const MetaProductInfo* row : ShopUtils::GetCanCreateProductInfos(ShopUtils::ShopTypeExchange, step.subTab))
        if (ShopUtils::IsToExchange(row, many))
            return std::max(Ways::GainOfHaving(ShopUtils::GetGoods(row, ShopUtils::GetCanBuyCount(row))), some);
    return nothing;
}

namespace {
struct SeenAdverts {
    bool wasThere = false; // whoever has left some wants no more
};
}
double Gains::WatchForGoods(const GuideStep& step) // once he has used what he has; then all of them, not one and off to use that
{
    // While he is on the tab the rating holds until no advert is left. Once he has been there and
    // gone, it stays at nothing from elsewhere for as long as the state lasts.
    const bool isThere = Ways::IsOn(step), wasThere = State<SeenAdverts>().wasThere;
    State<SeenAdverts>().wasThere |= isThere;
    const bool isAny = std::ranges::any_of(ShopUtils::GetCanCreateProductInfos(ShopUtils::ShopTypeExchange, step.subTab), &ShopUtils::IsToWatch);
    return isAny && !GuideQuestUtils::AreQuestsClose() && (isThere || (!wasThere && Ways::GainOfUsing() < some)) ? little : nothing;
}

double Gains::BuyInGuildShop(const GuideStep&)
{
    constexpr double many = 300; // a few coins wait until there are more
    double coins = ItemUtils::GetItemAmount(ItemUtils::ITEM_ID_GUILD_COIN);
    if (coins < many || (PopupManager::Instance()->IsOnPopup("GuildPopup") && GuildUtils::IsAnyRewardWaiting())) // first those that pay more of them
        return nothing;
    ItemAmounts goods;
    // The coins are spent in the order of FindUseful, so earlier rows come first. With 500 coins,
    // a row at 200 with 2 left takes 400, and one at 50 then gets 2 at most.
    for (const MetaGuildShopInfo* row : GuildShopUtils::FindUseful())
        if (const double count = std::min<double>(GuildShopUtils::GetRemainBuyCount(*row), std::floor(coins / row->priceAmount)); count >= 1) {
            goods.push_back({ row->itemId, row->itemAmount * count });
            coins -= row->priceAmount * count;
        }
    return goods.empty() ? nothing : Ways::GainOfHaving(std::move(goods));
}
