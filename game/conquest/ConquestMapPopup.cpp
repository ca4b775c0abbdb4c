#include "conquest/ConquestMapPopup.h"
#include "conquest/ConquestBuffPopup.h"
#include "conquest/ConquestMissionPopup.h"
#include "conquest/ConquestNodeDetailPopup.h"
#include "conquest/ConquestRankPopup.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "data/ConquestRules.h"
#include "data/ConstantTables.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/LocalUtils.h"
#include "framework/NumberUtils.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SpriteChanger.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "quests/TutorialEffect.h"
#include "shop/PremiumPackageUtils.h"
#include "tactics/ElementSlot.h"
#include <cmath>

POPUP(ConquestMapPopup)
COMPONENT(ConquestMapNode)
COMPONENT(ConquestMapMyInfoNodeSlot)

// How a rank looks: none yet, within the fort's places, beyond them.
enum class Standing { Counting, Paid, Beyond };
static Standing StandingOn(int nodeId)
{
    return !ConquestUtils::GetMyRankInfo(nodeId) ? Standing::Counting : ConquestUtils::IsOverMaxDominance(nodeId) ? Standing::Beyond : Standing::Paid;
}

// --- a fort on the map -----------------------------------------------------------------------------------------------

void ConquestMapNode::SetInfo(const MetaContentsConquestInfo& row)
{
    constexpr Color dull{ 0.5f, 0.52f, 0.54f }, usual{ 0.965f, 0.933f, 0.863f };
    constexpr Color cloths[] = { { 0.957f, 0.745f, 0.208f }, { 0.184f, 0.749f, 0.576f }, { 0.776f, 0.239f, 0.173f } };
    constexpr Color ranks[] = { usual, { 0.525f, 0.922f, 0.741f }, { 1, 0.604f, 0.51f } };
    _metaContentsConquestInfo = &row;
    Get<TutorialEffectGenerator>()->SetLeads(makesStronger, ConquestUtils::FindFreeFort() == &row);
    const DateTime now = GameUtils::GetKstTime();
    const bool isOpen = ConquestRules::IsNodeOpen(now, row.opentime), isHeld = ConquestUtils::IsOccupying(row.nodeId);
    const auto standing = static_cast<std::size_t>(StandingOn(row.nodeId));

    Object().Rect()->SetAnchoredPosition({ row.mapX, row.mapY });
    fort->SetPicture(row.imgPath);
    fort->color = isOpen ? Color{} : dull;
    if (const MetaItemRarityInfo* rarity = ItemRarityUtils::FindMetaItemRarity(RarityGroup::Basic, static_cast<RarityType>(row.rarityType)))
        raritySprite->ChangeSprite(rarity->rarityiconLargeImgPath);
    nodeNameText->SetText(Text(row.localId));
    flag->SetActive(isHeld);
    flagCloth->color = cloths[standing];
    rankText->Object().SetActive(isOpen || isHeld);
    rankText->SetText(isHeld ? ConquestUtils::GetRankText(row.nodeId) : ConquestUtils::GetPlacesText(row));
    rankText->color = isHeld ? ranks[standing] : usual;
    closedGbj->SetActive(!isOpen && !isHeld);
    if (!isOpen)
        remainTimeUntilEntry->SetInfo(ConquestRules::GetNodeOpenTime(now, row.opentime).ticks);
    for (const auto& mark : buffAreaGbj)
        mark->SetActive(ConquestUtils::IsCurrentBuffArea(row.nodeId));
}

void ConquestMapNode::OnClickEnter()
{
    if (ConquestRules::IsNodeOpen(GameUtils::GetKstTime(), _metaContentsConquestInfo->opentime))
        ConquestNodeDetailPopup::CreatePopup(_metaContentsConquestInfo).Forget();
    else
        ToastPopup::CreatePopup("conquest_node_not_open", { ToastPlace::underTitle }).Forget();
}

// --- the player's forts ----------------------------------------------------------------------------------------------

void ConquestMapMyInfoNodeSlot::SetInfo(const MetaContentsConquestInfo* row)
{
    constexpr Color ranks[] = { { 0.416f, 0.365f, 0.271f }, { 0.071f, 0.412f, 0.31f }, { 0.69f, 0.165f, 0.106f } };
    _metaContentsConquestInfo = row;
    occupySwitch->SetCase(row ? "OCCUPIED" : "OCCUPYAVAILABLE");
    if (!row)
        return;
    const bool isRunning = ConquestRules::GetIsStartSeason(GameUtils::GetKstTime()); // else no night brings medals any more
    const Standing standing = StandingOn(row->nodeId);
    const ConquestUtils::DailyMedals medals = ConquestUtils::GetDailyMedals(*row);
    fort->SetPicture(row->imgPath);
    nodeNameText->SetText(Text(row->localId));
    rankText->SetText(ConquestUtils::GetRankText(row->nodeId));
    rankText->color = ranks[static_cast<std::size_t>(isRunning ? standing : Standing::Counting)];
    expectedPointText->SetText(isRunning ? Format(Text("ui_perDay"), NumberUtils::ComputeNumberString(medals.amount, 2)) : Text("conquest_seasonOver"));
    rewardBonusText->SetText(isRunning && medals.bonus > 0 ? "+" + NumberUtils::ComputeNumberString(medals.bonus, 2) : "");
    cancelOccupyBtn->SetRefusing(ConquestUtils::FindRetreatRefusal(row->nodeId));
    cancelOccupyBtnRedDotGbj->SetActive(isRunning && standing == Standing::Beyond);
}

void ConquestMapMyInfoNodeSlot::OnClickCancelOccupy()
{
    ConquestNodeDetailPopup::AskToRetreat(_metaContentsConquestInfo->nodeId, "conquest_cancel_occupy_confirm");
}

// --- the whole -------------------------------------------------------------------------------------------------------

static Task<> AskServer(bool isForced)
{
    co_await ConquestUtils::RefreshMyConquestRanks(isForced);
    co_await ConquestUtils::GetAllConquestAvailableReward(NetworkHelper::casual);
}

Task<Ref<ConquestMapPopup>> ConquestMapPopup::CreatePopup()
{
    co_await AskServer(false);
    co_return co_await PopupManager::ShowPopup<ConquestMapPopup>();
}

void ConquestMapPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshConquest, { this, &ConquestMapPopup::Refresh });
    ContentsTimerUtils::FollowDays(*this, [this] { Renew().Forget(); }).Forget();
    FollowHours().Forget();
}

// From an hour in the evening on nobody gives up a place that he is paid for.
LifeTask ConquestMapPopup::FollowHours()
{
    for (;;) {
        co_await GameTime::Until([hour = GameUtils::GetKstTime().Hour()] { return GameUtils::GetKstTime().Hour() != hour; });
        EventUtils::TriggerEventListener(EventName::RefreshConquest);
    }
}

// The ranks have been counted, other forts open, or a season begins.
LifeTask ConquestMapPopup::Renew()
{
    co_await AskServer(true);
    EventUtils::TriggerEventListener(EventName::RefreshConquest);
}

void ConquestMapPopup::SetInfo() { Refresh(); }

void ConquestMapPopup::Refresh()
{
    nodeSlotGenerator->Show<ConquestMapNode>(MetaInfoManager::metaContentsConquestInfos.Under(ConquestUtils::GetCurrentSet()),
        [](ConquestMapNode& slot, const MetaContentsConquestInfo* row) { slot.SetInfo(*row); });

    myNodeSlotGenerator->Show<ConquestMapMyInfoNodeSlot>(ConquestUtils::GetMyNodes(), [](auto& slot, const auto* row) { slot.SetInfo(row); });

    if (const MetaContentsConquestBlessInfo* bless = ConquestUtils::FindBlessMetaInfo())
        blessElementSlot->SetInfo(bless->seasonBufElement);
    ShowNextCounting(*aggregationRemainTimer, [this] { Renew().Forget(); });

    const double medals = ConquestUtils::AvailableRewardAmount();
    takeRewardText->SetText(Text("ui_claim") + (medals > 0 ? " " + NumberUtils::ComputeNumberString(medals, 2) : ""));
    const bool canTake = ConquestUtils::IsRewardWaiting();
    takeRewardRedDot->SetActive(canTake);
    takeRewardButton->SetRefusing(!canTake);
    const TimeSpan package = PremiumPackageUtils::GetRemainTime();
    const DateTime now = GameUtils::GetKstTime();
    limitedProductInfoSwitch->SetCase(package.ticks > 0 ? "Bought" : ConquestRules::GetIsStartSeason(now) ? "NotBuy" : "SeasonOver");
    seasonStartTimer->SetInfo(ConquestRules::GetRemainStartSeasonTime(now).ticks);
    if (package.ticks > 0)
        limitedProductRemainTimer->SetInfo((GameUtils::GetTime() + package).ticks);
    const double bonus = std::nearbyint(MetaInfoManager::metaGameConstantInfo->conquestProductBonus * 100);
    limitedProductBonusText->SetText(Format("{0} +{1}%", Text("product_Limited_Normal_conquest_30d"), bonus));
}

void ConquestMapPopup::OnClickBuffs() { ConquestBuffPopup::CreatePopup().Forget(); }
void ConquestMapPopup::OnClickTakeReward() { ConquestUtils::TakeAllConquestReward().Forget(); }
void ConquestMapPopup::OnClickRanks() { ConquestWeeklyRankPopup::CreatePopup().Forget(); }
void ConquestMapPopup::OnClickMissions() { ConquestMissionPopup::CreatePopup().Forget(); }
void ConquestMapPopup::OnClickExchange() { PopupManager::Instance()->LeadTo("ShopPopup", "Exchange", "Conquest"); }
