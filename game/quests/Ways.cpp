#include "quests/Ways.h"
#include "displays/GrowthButton.h"
#include "engine/DeveloperCommand.h"
#include "engine/Format.h"
#include "engine/Task.h"
#include "equipment/EquipUtils.h"
#include "events/EventBoostingUtils.h"
#include "events/EventNewbieStageUtils.h"
#include "events/EventsPopup.h"
#include "framework/PopupManager.h"
#include "framework/RedDotUtils.h"
#include "framework/UITabGroup.h"
#include "growth/CharacterTrainingPopup.h"
#include "hud/MainUIButtonPopup.h"
#include "player/BoxUtils.h"
#include "player/ContentsLockUtils.h"
#include "player/ItemUtils.h"
#include "quests/Defeats.h"
#include "quests/Gains.h"
#include "quests/GuideQuestUtils.h"
#include "quests/NextDungeon.h"
#include "quests/TutorialEffect.h"
#include "tactics/TacticsRules.h"
#include <algorithm>
#include <functional>
#include <map>
#include <utility>

using enum GuideQuestType;
using namespace Gains;

template<const std::string_view& redDot, const double& gain = little>
static double TakeWhatIsLit(const GuideStep&)
{
    return RedDotUtils::GetValue(redDot) ? gain : nothing;
}

template<EventPage page, bool (*isWaiting)(), const double& gain = little>
static double TakeFromEvent(const GuideStep&)
{
    return isWaiting() && EventsUtils::CanOpenEventTab(EventsUtils::GetMetaEventTabInfo(page)) ? gain : nothing;
}
static constexpr double forDiamonds = 1.1; // which his strength doesn't tell
static bool HasFirstStep() { return RedDotUtils::GetValue(RedDotUtils::EVENT_NEWBIE_MISSION_ANY); }
static bool HasRoadReward() { return EventNewbieStageRewards.CanReceiveAny(); }
static bool CanStartBoost() { return !EventBoostingUtils::IsNormalBoostOn(); }

// --- all of them ------------------------------------------------------------------------------------------------------

namespace {
enum class Touch {
    Spends,
    Pours, // what the fight brings all the time: there is always a bit more
    Draws, // with tickets, which are good for nothing else
    IsFree,
    Takes, // for nothing, too: goods for all the others
    Fights // for what he can use then
};
struct Button {
    GuideQuestType quest;
    double (*gain)(const GuideStep& step);
    Touch touch = Touch::Spends;
};
struct Tab {
    GuideStep step;
    const char* lock;            // empty: it opens with its menu
    std::vector<Button> buttons; // what has to be done first stands before the others
};
}

using enum Touch;

template<auto isNext>
static double UseGear(const GuideStep& step)
{
    const EquipType type = *EnumFromName<EquipType>(step.tab);
    return isNext(type) ? Gains::OfGear(type) : nothing;
}

static double AwakenGear(const GuideStep& step)
{
    const EquipType type = *EnumFromName<EquipType>(step.tab);
    return EquipUtils::FindToAwaken(type) || (Ways::IsOn(step) && EquipUtils::IsAwakeningFirst(type)) ? little : nothing;
}
static double MergeRest(const GuideStep& step) { return Ways::IsOn(step) && EquipUtils::CanAllMerge(*EnumFromName<EquipType>(step.tab)) ? Ways::any : nothing; }

static Tab Gear(const char* tab, const char* title)
{
    const EquipKind& kind = EquipUtils::Kind(*EnumFromName<EquipType>(tab));
    return { { "EquipmentPopup", tab, "", {}, title }, kind.lockId,
        { { makesStronger, &AwakenGear, IsFree }, { makesStronger, &UseGear<&EquipUtils::FindMerged>, IsFree },
            { kind.equipQuest.value_or(makesStronger), &UseGear<&EquipUtils::IsBetterWaiting>, IsFree },
            { kind.levelQuest.value_or(makesStronger), &UseGear<&IsRaisedNow>, Pours }, { makesStronger, &RollGear }, { makesStronger, &MasterGear },
            { makesStronger, &MergeRest, IsFree } } };
}
static Tab Pieces(const char* tab, const char* title)
{
    const TacticsRules::Traits& kind = TacticsKinds::At(*EnumFromName<TacticsType>(tab))()->Kind();
    return { { "TacticsPopup", tab, "", {}, title }, kind.lock ? kind.lock : "",
        { { kind.equipQuest, &TakeAlong, IsFree }, { makesStronger, &Awaken, IsFree }, { makesStronger, &Fuse, IsFree },
            { makesStronger, &TakeSparesApart, IsFree }, { makesStronger, &TakeWhatIsLit<RedDotUtils::TACTICAL_BUILD_LEVEL_UP_ANY>, IsFree },
            { kind.levelQuest, &RaisePieces }, { makesStronger, &MasterPieces } } };
}
static Tab Growth(CharacterTrainingType tab, const char* title, const char* lock, Button button, const char* subTab = "")
{
    return { { "CharacterTrainingPopup", KeyOf(tab), subTab, {}, title }, lock, { button } };
}

// Nothing comes in there while he looks, so that he goes on from tab to tab for little, as within one.
static Tab Rewards(std::string_view popup, const char* tab, const char* title, const char* lock, double (*gain)(const GuideStep& step))
{
    return { { popup, "", tab, {}, title }, lock, { { makesStronger, gain, Takes } } };
}

static Tab Points(const char* kind) { return { { "ShopPopup", "Exchange", kind, {}, "Exchange" }, "", { { makesStronger, &ExchangePoints, Takes } } }; }

static const std::vector<Tab>& All()
{
    using enum CharacterTrainingType;
    using enum EventPage;
    static const std::vector<Tab> all = {
        Growth(Training, "ui_training", "", { makesStronger, &Train, Pours }),
        Growth(Tempering, "ui_tempering", "", { makesStronger, &Train, Pours }),
        Growth(Altar, "ui_altar", "CharacterTraining_Altar", { levelUp_altar, &RaiseAltars, IsFree }),
        Growth(Blood, "ui_bloodline", "CharacterTraining_Blood", { change_blood, &DrawBlood }),
        Growth(Promotion, "ui_promotion", "", { makesStronger, &Promote, IsFree }),
        Growth(Perk, "ui_perk", "", { makesStronger, &ChoosePerks, IsFree }),
        Growth(Offering, "ui_offering", "CharacterTraining_Offering", { makesStronger, &Offer }, "AtkRate"),
        Growth(Offering, "ui_offering", "CharacterTraining_Offering", { makesStronger, &Offer }, "HpRate"),
        Growth(Offering, "ui_offering", "CharacterTraining_Offering", { makesStronger, &Offer }, "HealRate"),
        { { "CharacterTrainingPopup", KeyOf(Alchemy), "", {}, "ui_alchemy" }, "CharacterTraining_PurifyBlood",
            { { makesStronger, &SweepForDrops, Takes }, { makesStronger, &Brew } } },
        Growth(Neidan, "ui_neidan", "CharacterTraining_Neidan", { makesStronger, &GrowNeidan }),
        Growth(Origins, "ui_origins", "CharacterTraining_Origins", { makesStronger, &RaiseOrigins }),
        Growth(Spirit, "ui_spirit", "CharacterTraining_Spirits", { makesStronger, &RaiseSpirits }),
        Gear("Weapon", "ui_weapon"),
        Gear("Armor", "ui_armour"),
        Gear("Accessory", "ui_accessory"),
        Gear("Sword", "ui_sword"),
        Gear("Wallet", "ui_wallet"),
        Gear("Bell", "ui_bell"),
        { { "EquipmentPopup", "Artifact", "", {}, "ui_artifact" }, "Equipment_Artifact",
            { { disassemble_artifact, &TakeArtifactsApart, IsFree }, { makesStronger, &WearArtifacts, IsFree }, { levelUp_artifact, &RaiseArtifacts },
                { summon_artifact, &MakeArtifacts } } },
        Pieces("Skill", "ui_skill"),
        Pieces("PassiveSkill", "ui_tabPassive"),
        Pieces("Pet", "ui_pet"),
        { { "TacticsPopup", "Stele", "", {}, "ui_stele" }, "Tactics_Stele",
            { { makesStronger, &WearSteles, IsFree }, { makesStronger, &Awaken, IsFree }, { makesStronger, &RaisePieces } } },
        { { "TacticsPopup", "Guardian", "", {}, "ui_guardian" }, "Tactics_Guardian",
            { { makesStronger, &CallGuardian, IsFree }, { makesStronger, &BlessGuardian } } },
        { { "ShopPopup", "Summon", "Common", {}, "ui_summon" }, "",
            { { makesStronger, &TakeGift, Takes }, { summon_weapon, &DrawPieces, Draws }, { summon_armor, &DrawPieces, Draws },
                { summon_ring, &DrawPieces, Draws }, { summon_sword, &DrawPieces, Draws }, { summon_altar, &DrawPieces, Draws },
                { summon_wallet, &DrawPieces, Draws }, { summon_bell, &DrawPieces, Draws } } },
        { { "ShopPopup", "Summon", "Tactics", {}, "ui_summon" }, "",
            { { makesStronger, &TakeGift, Takes }, { summon_activeSkill, &DrawPieces, Draws }, { summon_passiveSkill, &DrawPieces, Draws },
                { summon_pet, &DrawPieces, Draws }, { summon_stele, &DrawPieces, Draws } } },
        { { "ShopPopup", "Summon", "Event", {}, "ui_summon" }, "Summon_Event",
            { { summon_activeSkill, &DrawPieces, Draws }, { summon_passiveSkill, &DrawPieces, Draws }, { summon_pet, &DrawPieces, Draws },
                { summon_stele, &DrawPieces, Draws } } },
        { { "ShopPopup", "Asset", "Item", {}, "ui_tabAsset" }, "", { { makesStronger, &TakeWhatIsLit<RedDotUtils::SHOP_ITEM_ANI>, Takes } } }, // for nothing
        { { "ShopPopup", "Limited", "Event", {}, "ui_tabLimited" }, "", { { makesStronger, &TakeWhatIsLit<RedDotUtils::SHOP_EVENT_ANI>, Takes } } },
        { { "ShopPopup", "Exchange", "Advertisement", {}, "Advertisement" }, "", { { makesStronger, &WatchForGoods, Takes } } },
        Points("Summon"),
        Points("Mileage"),
        Points("Conquest"),
        Points("WorldBoss"),
        { { "AdBuffPopup", "", "", {}, "ui_advertBuffs" }, "", { { adBuff, &WatchAdverts, IsFree } } },
        { { "InventoryPopup", "", "", {}, "ui_inventory" }, "", { { makesStronger, &OpenBoxes, Takes } } },
        { { "PostPopup", "", "", {}, "ui_mail" }, "", { { makesStronger, &TakeWhatIsLit<RedDotUtils::MAIL_ANI, much>, Takes } } },
        { { "QuestLogPopup", "Mission", "", {}, "ui_mission" }, "", { { makesStronger, &TakeWhatIsLit<RedDotUtils::MISSION_ANY>, Takes } } },
        { { "QuestLogPopup", "Book", "", {}, "ui_codex" }, "", { { bookActivate, &ReadOn, IsFree } } },
        { { "AjitoPopup", "", "", {}, "ui_hideout" }, "MainUI_RightMenu_Ajito",
            { { getItem_building, &Collect, Takes }, { makesStronger, &TakeFromHideout, Takes }, { makesStronger, &StartResearch, Takes },
                { makesStronger, &RaiseBuildings, Takes } } },
        { { "ContentsPopup", "Common", "", {}, "ui_dungeon" }, "",
            { { clear_dungeon1, &Fight, Fights }, { clear_dungeon2, &Fight, Fights }, { clear_dungeon3, &Fight, Fights }, { clear_dungeon4, &Fight, Fights },
                { clear_dungeon5, &Fight, Fights }, { makesStronger, &FightElsewhere, Fights }, { makesStronger, &SweepElsewhere, Takes } } },
        { { "ContentsPopup", "Challenge", "", {}, "ui_dungeon" }, "",
            { { clear_boss, &Fight, Fights }, { clear_tower, &Climb, Fights }, { makesStronger, &FightElsewhere, Fights },
                { makesStronger, &SweepElsewhere, Takes } } },
        { { "ContentsPopup", "Season", "", {}, "ui_dungeon" }, "",
            { { makesStronger, &TakeWhatIsLit<RedDotUtils::CONQUEST_CLAIM_ANY, much>, Takes }, { makesStronger, &TakeFort, Fights },
                { makesStronger, &FightElsewhere, Fights }, { makesStronger, &SweepElsewhere, Takes } } },
        { { "EventsPopup", "EventBoosting", "", {}, "event_boosting_title" }, "",
            { { makesStronger, &TakeFromEvent<EventBoosting, &CanStartBoost, Ways::clearly>, Takes },
                { makesStronger, &TakeFromEvent<EventBoosting, &EventBoostingUtils::IsPassRewardWaiting>, Takes } } },
        { { "EventsPopup", "NewbieMission", "", {}, "event_NewbieMission" }, "",
            { { makesStronger, &TakeFromEvent<NewbieMission, &HasFirstStep, forDiamonds>, Takes } } },
        { { "EventsPopup", "EventNewbieStage", "", {}, "event_EventNewbieStage" }, "",
            { { makesStronger, &TakeFromEvent<EventNewbieStage, &HasRoadReward, forDiamonds>, Takes } } },
        Rewards("EventCollectionPopup", "event_collection_mission", "ui_festival", "MainUI_CollectionEvent", &TakeFestivalPoints),
        { { "EventCollectionPopup", "", "event_collection_contents", {}, "ui_festival" }, "MainUI_CollectionEvent",
            { { makesStronger, &FightElsewhere, Fights } } },
        Rewards("EventCollectionPopup", "event_collection_home", "ui_festival", "MainUI_CollectionEvent", &OpenFestivalBoxes),
        { { "GuildPopup", "", "GuildBuff", {}, "ui_guild" }, "MainUI_RightMenu_Guild", { { makesStronger, &PlayDrums, IsFree } } },
        Rewards("GuildPopup", "GuildAttendance", "ui_guild", "MainUI_RightMenu_Guild", &SignInToGuild),
        Rewards("GuildPopup", "GuildMission", "ui_guild", "MainUI_RightMenu_Guild", &TakeGuildMissions),
        { { "GuildPopup", "", "GuildRaid", {}, "ui_guild" }, "MainUI_RightMenu_Guild",
            { { makesStronger, &TakeWhatIsLit<RedDotUtils::GUILD_RAID_REWARD>, Takes }, { makesStronger, &FightWithGuild, Fights } } },
        Rewards("GuildPopup", "GuildShop", "ui_guild", "MainUI_RightMenu_Guild", &BuyInGuildShop),
        Rewards("GuildPopup", "GuildRank", "ui_guild", "MainUI_RightMenu_Guild", &TakeWhatIsLit<RedDotUtils::GUILD_RANK_REWARD_RED_DOT>),
        { { "DailyTimeRewardPopup", "", "", {}, "ui_timeBoxes" }, "MainUI_DailyTimeReward",
            { { makesStronger, &TakeWhatIsLit<RedDotUtils::DAILY_TIME_ANI, much>, Takes } } },
        { { "AccountInfoPopup", "ProfileTitle", "", {}, "ui_tabTitles" }, "", { { makesStronger, &ClaimLooks, Takes } } },
        { { "AccountInfoPopup", "ProfileIcon", "", {}, "ui_tabIcons" }, "", { { makesStronger, &ClaimLooks, Takes } } },
        { { "AccountInfoPopup", "ProfileFrame", "", {}, "ui_tabFrames" }, "", { { makesStronger, &ClaimLooks, Takes } } },
        { { "AttendancePopup", "", "", {}, "ui_attendance" }, "MainUI_RightMenu_Attendance",
            { { makesStronger, &TakeWhatIsLit<RedDotUtils::ATTENDANCE_ANI, much>, Takes } } },
    };
    return all;
}

static bool Has(const Tab& tab, Touch touch) { return std::ranges::find(tab.buttons, touch, &Button::touch) != tab.buttons.end(); }

static bool IsOnPage(const GuideStep& step) { return PopupManager::Instance()->IsOnPage(step.popup); }
static bool IsChosen(std::string_view popup, std::string_view tab)
{
    if (const std::string_view ofWindow = PopupManager::Instance()->FindTabOfWindow(popup); !ofWindow.empty())
        return tab.empty() || tab == ofWindow;
    const auto& popups = PopupManager::Instance()->Popups();
    const auto page = std::ranges::find_if(popups, [&](const Ref<CommonPopup>& one) { return one && one->KindName() == popup; });
    if (page == popups.end() || !PopupManager::Instance()->IsOnPage(popup))
        return false;
    const auto hidden = (*page)->IsActive() ? GameObject::Hidden::Skip : GameObject::Hidden::Include; // only one of its windows may be open
    const auto isOn = [&](const UITabGroupBase* tabs) {
        return tabs->GetKey() == tab && !tabs->Object().GetInParents<GrowthSteps>(); // "10" levels at once are no tab of the page
    };
    return tab.empty() || std::ranges::any_of((*page)->Object().GetAllInChildren<UITabGroupBase>(hidden), isOn);
}
static bool IsOnTab(const GuideStep& step) { return IsChosen(step.popup, step.tab); }
bool Ways::IsOn(const GuideStep& step) { return IsOnTab(step) && IsChosen(step.popup, step.subTab); }

static bool IsOpen(const Tab& tab) { return !MainUIButtonPopup::IsLocked(tab.step.popup) && (!*tab.lock || ContentsLockUtils::CanEnterContents(tab.lock)); }

// Levels that he buys just before a quest asks for some don't count for it.
static bool IsAskedForNext(GuideQuestType quest)
{
    const auto asks = [=](int after) {
        const MetaGuideQuestInfo* next = GuideQuestUtils::FindMetaGuideQuestInfo(GuideQuestUtils::GetCurrentQuestInfo()->id + after);
        return next && next->questType == quest;
    };
    return quest != makesStronger && GuideQuestUtils::AreQuestsClose() && (asks(1) || asks(2)); // else it is hours away
}

namespace {
struct Known { // until he may have changed
    struct Gain {
        double gain = nothing;
        std::vector<Name> goods; // that it depends on
    };
    std::map<const Button*, Gain> gains;
};
}
void Ways::LookAnew() { State<Known>().gains.clear(); }

static double GainOf(const Tab& tab, const Button& button)
{
    if (const auto known = State<Known>().gains.find(&button); known != State<Known>().gains.end())
        return known->second.gain;
    GuideStep step = tab.step;
    step.quest = button.quest;
    Known::Gain next;
    next.goods = ItemUtils::FindAskedBy([&] { next.gain = button.gain(step); });
    const bool isGreat = button.touch == IsFree && next.gain >= Ways::leap; // as wearing a piece that is much better
    if (!isGreat && IsAskedForNext(button.quest))
        next.gain = nothing;
    return (State<Known>().gains[&button] = std::move(next)).gain;
}

namespace {
struct Together { // what he does on several tabs. Those of gear share their stones
    double all = 1, ofGear = 1;
    void Add(const GuideStep& step, double gain) { step.popup == "EquipmentPopup" ? ofGear = std::max(ofGear, gain) : all *= gain; }
    double Gain() const { return all * ofGear; }
};
}

static double GainUpTo(Touch last)
{
    Together together;
    for (const Tab& tab : All())
        for (const Button& button : tab.buttons)
            if (button.touch <= last && IsOpen(tab))
                together.Add(tab.step, GainOf(tab, button));
    return together.Gain();
}
double Ways::GainOfUsing() { return GainUpTo(IsFree); }
double Ways::GainOfHaving(ItemAmounts goods, double times)
{
    for (ItemAmount& each : goods)
        each.amount *= times;
    goods = BoxUtils::Unpack(goods);
    const double before = GainUpTo(Draws);
    const Known known = State<Known>();
    const auto isMore = [&](Name item) { return std::ranges::find(goods, item, &ItemAmount::itemId) != goods.end(); };
    std::erase_if(State<Known>().gains, [&](const auto& each) { return std::ranges::any_of(each.second.goods, isMore); });
    const ItemUtils::Supposed held(goods);
    const double after = GainUpTo(Draws);
    State<Known>() = known;
    return std::max(after / before, little);
}

static constexpr double muchMore = 1.3;  // which comes before what waits to be taken
static constexpr double leftBusy = 1.08; // so much may be left while quests follow each other, and more comes in quickly

namespace {
struct Least { // gains that are worth a touch
    double spending = Ways::any, free = Ways::any, fighting = Ways::any;
    double pouring = GuideQuestUtils::AreQuestsClose() ? leftBusy : Ways::any;
    double drawing = little; // a few tickets may be left, too
    double Of(Touch touch) const
    {
        switch (touch) {
        case Spends: return spending;
        case Pours: return pouring;
        case Draws: return drawing;
        default: return free;
        }
    }
};
constexpr Least onlyFree(double least) { return { Ways::never, least, Ways::never, Ways::never, Ways::never }; }
}

static bool IsTower(const GuideStep& step) { return step.popup == "ContentsPopup" && step.tab == "Challenge"; } // which takes many minutes
static double GainPerTouch(const Advised& one)
{
    const bool areKeys = one.step.popup == "ContentsPopup" && one.step.tab == "Common" && NextDungeon::AreKeysFirst();
    const bool isLong = Ways::IsFight(one.step) || one.isSummon;
    return isLong && !areKeys ? 1 + (one.gain - 1) / 4 : one.gain;
}

namespace {
struct Visit {
    std::vector<GuideStep> finished; // new gold comes in all the time: until he has looked at the fight these aren't shown again
    std::optional<double> leftAt;    // in seconds; none: he is on a page, or in a fight that he began there
};
}

static bool IsFinished(const GuideStep& step) { return std::ranges::find(State<Visit>().finished, step) != State<Visit>().finished.end(); }

// The tabs where something helps, the best first: what has to be done there, and the most that it brings.
template<class Is>
static std::vector<Advised> FindTabs(const Least& least, Is is)
{
    std::vector<Advised> found;
    for (const Tab& tab : All()) {
        Advised one{ tab.step }, brought{ tab.step }; // brought: by all of them together
        const auto take = [](Advised& sum, const Button& button, double gain) {
            if (sum.gain == 1)
                sum.step.quest = button.quest;
            sum.gain = gain;
        };
        if (IsOpen(tab) && is(tab.step))
            for (const Button& button : tab.buttons) {
                const double gain = GainOf(tab, button);
                if (button.touch == Fights && gain > nothing)
                    take(brought, button, brought.gain * gain);
                else if (gain >= (button.touch == Pours && IsFinished(tab.step) ? Ways::clearly : least.Of(button.touch))) {
                    take(one, button, std::max(one.gain, gain));
                    one.bringsGoods |= button.touch == Takes;
                    one.isSummon |= button.touch == Draws && tab.step.popup == "ShopPopup";
                    one.isReady |= button.touch == IsFree ? gain >= much : button.touch == Pours && gain >= Ways::clearly; // as a rank
                }
            }
        if (brought.gain >= least.fighting && brought.gain > one.gain)
            one = { one.gain > 1 ? one.step : brought.step, brought.gain };
        if (one.gain > 1)
            found.push_back(one);
    }
    std::ranges::stable_sort(found, std::greater(), GainPerTouch);
    return found;
}

// Much has gathered on all tabs of a page: they count together, but for gifts, which he takes and goes.
static void CountByPage(std::vector<Advised>& tabs)
{
    std::map<std::string_view, Together> pages;
    for (const Advised& one : tabs)
        if (!Ways::IsFight(one.step))
            pages[one.step.popup].Add(one.step, one.gain);
    for (Advised& one : tabs)
        one.gain = Ways::IsFight(one.step) || one.bringsGoods ? one.gain : pages[one.step.popup].Gain();
    std::ranges::stable_sort(tabs, std::greater(), GainPerTouch);
}

// Goods, what lies ready, daily dungeons, whose goods he then uses with all others, what helps much, small gifts, summons, towers, what helps, what helps
// little. For whoever is stuck what makes him much stronger comes first.
static int GetPlaceInDay(const Advised& one, Ways::Order order)
{
    if (Ways::IsFight(one.step)) {
        if (Ways::IsAfterRoad(one))
            return 10;
        return IsTower(one.step) ? 7 : 3;
    }
    if (one.gain >= muchMore && !one.isSummon && order == Ways::Order::OfDefeat)
        return 0;
    if (one.bringsGoods)
        return one.gain >= some ? 1 : one.gain >= little ? 5 : 9;
    if (one.isReady)
        return GuideQuestUtils::AreQuestsClose() ? 1 : 2; // with time he first takes what he can use then
    return one.gain >= much ? 4 : one.isSummon ? 6 : one.gain >= some ? 8 : 9;
}

Advised Ways::FindBest(std::string_view popup, Order order, double least)
{
    auto tabs = FindTabs({}, [popup](const GuideStep& step) { return popup.empty() || step.popup == popup; });
    if (order != Order::OfRound)
        CountByPage(tabs);
    const double fighting = order == Order::OfRound && popup.empty() ? std::max(least, much) : least; // it keeps him from the road for minutes
    std::erase_if(tabs, [=](const Advised& one) { return one.gain < (IsFight(one.step) ? fighting : least); });
    const auto place = [order](const Advised& one) {
        if (order == Order::GoodsLast)
            return one.bringsGoods || IsFight(one.step) || one.gain < some ? 1 : 0;
        if (order == Order::OfRound)
            return one.bringsGoods && one.gain >= much ? 0 : IsFight(one.step) ? 2 : one.gain < some ? 3 : 1;
        return GetPlaceInDay(one, order);
    };
    return tabs.empty() ? Advised() : *std::ranges::min_element(tabs, {}, place);
}

static bool IsAny(const GuideStep&) { return true; }
std::optional<GuideStep> Ways::FindFree(double least, std::initializer_list<std::string_view> popups)
{
    const auto isThere = [=](const GuideStep& step) { return popups.size() == 0 || std::ranges::find(popups, step.popup) != popups.end(); };
    const auto found = FindTabs(onlyFree(least), isThere);
    return found.empty() ? std::nullopt : std::optional(found.front().step);
}

double Ways::GetGainOfAll()
{
    Together together;
    for (const Advised& one : FindTabs({}, IsAny))
        together.Add(one.step, one.gain);
    return together.Gain();
}

std::string_view Ways::FindPage()
{
    const auto tab = std::ranges::find_if(All(), [](const Tab& one) { return IsOnPage(one.step); });
    return tab == All().end() ? std::string_view() : tab->step.popup;
}

bool Ways::IsCovered(std::string_view popup)
{
    const auto lies = [](std::string_view page, std::string_view over) {
        const PopupRegistration *upper = PopupRegistration::Find(page), *lower = PopupRegistration::Find(over);
        return upper && lower && upper->kind->depthTag > lower->kind->depthTag;
    };
    return std::ranges::any_of(All(), [&](const Tab& tab) { return PopupManager::Instance()->IsOnPopup(tab.step.popup) && lies(tab.step.popup, popup); });
}

void Ways::EndVisit()
{
    constexpr double fading = 2; // after a dungeon's fight its page comes up again
    const double now = GameTime::RealSeconds(), leftAt = State<Visit>().leftAt.value_or(now);
    if (now - leftAt > fading)
        State<Visit>() = {};
    State<Visit>().leftAt = leftAt;
}
void Ways::FollowVisit() { State<Visit>().leftAt.reset(); }

static bool IsLeftBeside(const GuideStep& step) { return IsOnPage(step) && !Ways::IsOn(step); }

std::optional<GuideStep> Ways::FindGift(double spending)
{
    const bool isDrawing = PopupManager::Instance()->IsOnPopup("SummonResultPopup"); // he goes on while he has tickets
    const auto found = FindTabs({ spending, any, never, spending, isDrawing ? any : never }, Ways::IsOn);
    const auto gift = std::ranges::find_if(found, [=](const Advised& one) { return isDrawing || one.bringsGoods || one.isReady || one.gain >= spending; });
    if (gift != found.end())
        return gift->step;
    const auto beside = FindTabs({ spending, spending, never, spending, never }, IsLeftBeside);
    return beside.empty() ? std::nullopt : std::optional(beside.front().step);
}

// Merged a moment ago: he sees it there, and wants to wear it.
static bool IsNewcomerNext()
{
    return std::ranges::any_of(All(), [](const Tab& tab) {
        const auto type = tab.step.popup == "EquipmentPopup" && Ways::IsOn(tab.step) ? EnumFromName<EquipType>(tab.step.tab) : std::nullopt;
        return type && EquipUtils::IsNewcomerNext(*type);
    });
}

std::optional<GuideStep> Ways::FindRest(bool isExpected)
{
    if (const auto free = FindTabs(onlyFree(any), Ways::IsOn); !free.empty())
        return free.front().step; // it is only a touch away
    const auto isForKeys = [](const GuideStep& step) { return step.popup == "ContentsPopup" && step.tab == "Common" && IsLeftBeside(step); };
    if (const auto keys = NextDungeon::AreKeysFirst() ? FindTabs({}, isForKeys) : std::vector<Advised>(); !keys.empty())
        return keys.front().step;
    const bool isGear = PopupManager::Instance()->IsOnPopup("EquipmentPopup");
    // He leaves with a full purse only where he is expected, where more comes in all the time, or before he goes for the day's loot.
    const double left = NextDungeon::AreKeysFirst() ? muchMore : isGear || isExpected || !GuideQuestUtils::AreQuestsClose() ? any : leftBusy;
    const double spending = left, drawing = isExpected ? little : std::max(1.0001, left);
    const bool isAtKeys = Ways::IsOn({ "ContentsPopup", "Common" }); // which have no other use
    const double fighting = isExpected && !isAtKeys ? never : any;
    const Least least{ .spending = spending, .fighting = fighting, .drawing = drawing };
    const auto find = [](const Least& least, auto is) {
        auto tabs = FindTabs(least, is);
        constexpr double first = 1.2; // before fights that hardly help, as those for essences
        const auto prepared = [=](const Advised& one) { return one.gain < little ? first : PreparedFor(one.step.tab); };
        std::erase_if(tabs, [=](const Advised& one) { return IsFight(one.step) && FindBeforeFight(prepared(one)); });
        return tabs;
    };
    const double first = isGear ? nothing : muchMore;         // whose tabs share their stones
    const auto goAlong = [first](std::vector<Advised> tabs) { // one after the other, as he does them all: not to and fro
        std::ranges::stable_sort(tabs, {}, [first](const Advised& one) {
            const auto tab = std::ranges::find_if(All(), [&](const Tab& each) { return each.step.IsSameTab(one.step); });
            return one.gain < first ? 1 + (tab - All().begin()) : 0;
        });
        return tabs;
    };
    const auto inTab = find(least, [](const GuideStep& step) { return IsOnTab(step) && IsLeftBeside(step); });
    const auto beside = goAlong(find(isExpected ? Least{ much, little, never, much, much } : least, IsLeftBeside));
    const auto findRest = [&](double most) {
        return find({ std::max(spending, most), any, fighting, std::max(least.pouring, most), most < leap ? drawing : most }, Ways::IsOn);
    };
    if (const auto gifts = FindTabs(onlyFree(much), IsLeftBeside);
        !gifts.empty() && !IsNewcomerNext() && (gifts.front().gain >= leap || findRest(some).empty()))
        return FindTabs({ gifts.front().gain, much, never, never, never }, IsLeftBeside).front().step; // as a rank's rewards, and first its new blood
    if (const auto rest = findRest(nothing); !rest.empty())
        return rest.front().step;
    for (const Tab& tab : All())
        if (Ways::IsOn(tab.step) && Has(tab, Pours) && !IsFinished(tab.step))
            State<Visit>().finished.push_back(tab.step);
    const auto& next = inTab.empty() ? beside : inTab;
    return next.empty() ? std::nullopt : std::optional(next.front().step);
}

bool Ways::IsFight(const GuideStep& step)
{
    return std::ranges::any_of(All(), [&](const Tab& tab) { return tab.step.IsSameTab(step) && Has(tab, Fights); });
}
double Ways::PreparedFor(std::string_view dungeons)
{
    const bool hasTime = !GuideQuestUtils::AreQuestsClose(), areKeys = dungeons == "Common";
    if (hasTime && areKeys) // which come each day, and by then something always waits to be used
        return never;
    return hasTime || areKeys ? 2 * clearly : clearly;
}
std::optional<GuideStep> Ways::FindBeforeFight(double least)
{
    if (GainOfUsing() < least)
        return {};
    auto tabs = FindTabs({ .fighting = never }, IsAny);
    CountByPage(tabs);
    const auto best = std::ranges::find(tabs, false, &Advised::bringsGoods);
    return best != tabs.end() ? std::optional(best->step) : std::nullopt;
}
bool Ways::IsAfterRoad(const Advised& one)
{
    constexpr double worthLeaving = 1.3; // also a road on which he gets on
    return IsTower(one.step) && one.gain < worthLeaving && Defeats::IsRoadQuick() && !GuideQuestUtils::AreQuestsClose()
        && !PopupManager::Instance()->IsOnPage(one.step.popup);
}
bool Ways::IsOfUse(const GuideStep& step)
{
    return !FindTabs({}, [&](const GuideStep& tab) { return tab.IsSameTab(step); }).empty();
}

const char* Ways::FindReason(const GuideStep& step)
{
    const MetaGuideQuestInfo* asked = GuideQuestUtils::GetCurrentQuestInfo();
    if (asked && asked->questType == step.quest && step.quest != makesStronger)
        return "";
    for (const Tab& tab : All())
        for (const Button& button : tab.buttons)
            if (tab.step.IsSameTab(step) && button.quest == step.quest && GainOf(tab, button) > nothing)
                return button.touch == Takes ? "advice_gifts" : button.touch == Fights ? "advice_loot" : "advice_strength";
    return "";
}

std::optional<GuideStep> Ways::FindFor(GuideQuestType quest)
{
    const bool areGiftsGone = quest == levelUp_altar && !RedDotUtils::GetValue(RedDotUtils::TRAINING_ALTER); // used up before he was asked
    const GuideQuestType first = areGiftsGone ? summon_altar : quest;
    for (const Tab& tab : All())
        if (std::ranges::find(tab.buttons, first, &Button::quest) != tab.buttons.end())
            return GuideStep{ tab.step.popup, tab.step.tab, tab.step.subTab, first, tab.step.title };
    return {};
}

static const DeveloperCommand advice{ "advice", "what would make the hero stronger now, and how many times",
    [](const Arguments&) {
        Ways::LookAnew();
        std::string text;
        for (const Advised& one : FindTabs({ 1.001, 1.001, 1.001, 1.001 }, IsAny))
            text += Format("{0:F3} {1} {2}{3} {4}\n", one.gain, one.step.popup, one.step.tab, one.step.subTab, EnumName(one.step.quest));
        return text;
    } };
