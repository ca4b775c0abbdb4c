#include "conquest/WorldBossPopup.h"
#include "battle/MapUtils.h"
#include "battle/StageManager.h"
#include "conquest/RankPopup.h"
#include "conquest/WorldBossRecords.h"
#include "data/GuildTables.h"
#include "displays/BuyItemSlot.h"
#include "displays/HeroDisplay.h"
#include "displays/ItemDisplay.h"
#include "displays/RankBoard.h"
#include "displays/ToastPopupWithImage.h"
#include "dungeons/ContentsSwitches.h"
#include "dungeons/ContentsUtils.h"
#include "engine/Figure.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/OneAtATime.h"
#include "framework/RemainTimer.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UIButton.h"
#include "framework/UITabGroup.h"
#include "network/GrowthRequests.h"
#include "player/ContentsTimerUtils.h"
#include "player/ItemUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerRefusal.h"
#include "quests/NextDungeon.h"
#include "quests/TutorialEffect.h"

POPUP(WorldBossPopup)
POPUP(ContentsWorldBossDetailPopup)
POPUP(ContentsWorldBossRankPopup)
COMPONENT(WorldBossHolder)
COMPONENT(ContentsWorldBossSlot)

static constexpr const char* cardPath = "templates/conquest/WorldBossCard";
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<ContentsWorldBossSlot>(cardPath) }; } };
static const ContentsCards::Fill card{ ContentsPlace::WorldBoss,
    +[] {
        const MetaContentsInfo* row = ContentsUtils::FindMetaInfo("dungeon_worldboss");
        return ContentsCardInfo{ "dungeon_worldboss", cardPath, row && row->isShowDungeon };
    } };

static constexpr Color good{ 0.525f, 0.922f, 0.741f }; // of what has fallen

static Name PictureOf(const WorldBossUtils::Node& node) { return WorldBossRecords::IsSubjugated(node.nodeId) ? node.nodeImgPathDemo : node.nodeImgPath; }

// --- the land ---------------------------------------------------------------------------------------------------------

void WorldBossHolder::OnEnabled()
{
    if (const MetaEnemyThemeInfo* theme = WorldBossUtils::FindBossThemeInfo(nodeId); theme && !boss->Data())
        boss->SetFigure(theme->spineDataPath);
    EventUtils::Listen(Shown(), EventName::RefreshWorldBoss, { this, &WorldBossHolder::Refresh });
    Refresh();
}

void WorldBossHolder::Refresh()
{
    const WorldBossUtils::Node* node = WorldBossUtils::FindNodeInfo(nodeId);
    if (!node)
        return;
    constexpr Color dull{ 0.48f, 0.46f, 0.5f }, muted{ 0.66f, 0.7f, 0.73f };
    const DateTime now = GameUtils::GetKstTime();
    const auto days = WorldBossUtils::FindOpenDays(*node);
    const bool isOver = days && days->end <= now, isOpen = days && !isOver && days->start <= now, isFallen = WorldBossRecords::IsSubjugated(nodeId);
    building->SetPicture(PictureOf(*node));
    building->color = isOpen || isFallen ? Color{} : dull;
    for (const auto& name : nodeNameText)
        name->SetText(Text(node->localId));
    for (const auto& mark : openMarks)
        mark->SetActive(isOpen);
    boss->Object().SetActive(!isFallen);
    const bool canFight = WorldBossUtils::CanFight(*node);
    arrow->SetActive(canFight);
    Object().GetInChildren<TutorialEffectGenerator>(GameObject::Hidden::Include)->SetLeads(makesStronger, canFight);
    stateSwitchComponent->SetCase(isOver ? "worldboss_clear" : isOpen ? "worldboss_open" : "worldboss_lock");
    endMark->SetActive(isFallen);
    endText->SetText(WorldBossRecords::AreTotalsKnown() ? Text(isFallen ? "worldboss_raidCleared" : "worldboss_raidFailed") : "-");
    endText->color = isFallen ? good : muted;
    if (isOpen)
        openTimer->SetInfo(days->end.ticks, { this, &WorldBossHolder::Refresh });
    else if (days && !isOver)
        remainTimer->SetInfo(days->start.ticks, { this, &WorldBossHolder::Refresh });
    else
        remainTimer->SetStaticLocalText("worldboss_time_end");
}

void WorldBossHolder::OnClickHolder()
{
    const WorldBossUtils::Node* node = WorldBossUtils::FindNodeInfo(nodeId);
    if (node && WorldBossUtils::IsNodeOpen(*node))
        ContentsWorldBossDetailPopup::CreatePopup(node).Forget();
    else
        ToastPopup::CreatePopup("worldboss_node_not_open", { ToastPlace::underTitle }).Forget();
}

Task<> WorldBossPopup::CreatePopup()
{
    co_await PopupManager::CreatePopup<WorldBossPopup>();
    co_await WorldBossRecords::RefreshRecordInfos();
    co_await WorldBossRecords::RefreshTotalInfos(false);
}

void WorldBossPopup::OnEnabled()
{
    ContentsTimerUtils::FollowDays(*this, [this] { BeginDay().Forget(); }).Forget();
}

// Another one opens, and on Monday all begin anew.
LifeTask WorldBossPopup::BeginDay()
{
    EventUtils::TriggerEventListener(EventName::RefreshWorldBoss);
    co_await WorldBossRecords::RefreshTotalInfos(true);
    co_await WorldBossRecords::RefreshRecordInfos();
}

void WorldBossPopup::OnClickRanks() { ContentsWorldBossRankPopup::CreatePopup().Forget(); }

// --- a boss -----------------------------------------------------------------------------------------------------------

Task<> ContentsWorldBossDetailPopup::CreatePopup(const WorldBossUtils::Node* node) { co_await PopupManager::ShowPopup<ContentsWorldBossDetailPopup>(node); }

void ContentsWorldBossDetailPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshWorldBoss, { this, &ContentsWorldBossDetailPopup::RefreshUI });
    ContentsTimerUtils::FollowDays(*this, { this, &ContentsWorldBossDetailPopup::RefreshUI }).Forget();
}

void ContentsWorldBossDetailPopup::SetInfo(const WorldBossUtils::Node* node)
{
    curNodeInfo = node;
    curMetaContentInfo = node ? WorldBossUtils::FindContentsMetaInfo(*node) : nullptr;
    if (!curMetaContentInfo)
        return PopupManager::Instance()->HidePopup(this);
    RefreshUI();
}

static void ShowRewards(SlotGenerator& slots, const ItemAmounts& rewards)
{
    slots.Show<BuyItemSlot>(
        rewards, [](BuyItemSlot& slot, const ItemAmount& reward) { slot.SetInfo(reward.itemId, ItemUtils::WithGainRate(reward.itemId, reward.amount)); });
}

void ContentsWorldBossDetailPopup::RefreshUI()
{
    if (!curNodeInfo)
        return;
    const int nodeId = curNodeInfo->nodeId;
    titleText->SetText(WorldBossUtils::GetNodeName(*curNodeInfo));
    scene->SetPicture(curMetaContentInfo->imgPath3);
    if (const MetaEnemyThemeInfo* theme = WorldBossUtils::FindBossThemeInfo(nodeId)) {
        const bool isCastle = nodeId == WorldBossUtils::castle;
        const int level = isCastle && WorldBossRecords::AreTotalsKnown() ? WorldBossRecords::GetDefeatRewardLevel() : 0;
        const std::string buff = isCastle ? WorldBossRecords::GetCastleBuff() : curNodeInfo->clearBuffStatValue.GetDisplayValue(1);
        stand->SetInfo(theme->spineDataPath, level > 0 ? Format("Lv.{0} {1}", level, Text(theme->localId)) : Text(theme->localId),
            Format(Text(curNodeInfo->typeDescId), buff), {});
        const float size = isCastle ? 0.8f : 1.15f; // a king is as wide as the screen
        stand->Object().FindChild("boss")->SetLocalScale({ -size, size, 1 });
    }
    recordText->SetText(
        Format(Text("worldBoss_myRecord"), WorldBossRecords::AreRecordsKnown() ? std::to_string(WorldBossRecords::Find(nodeId).recordLevel) : "-"));
    const WorldBossRecords::Remain remain = WorldBossRecords::GetSubjugationRemain(nodeId);
    gauge->SetInfo(remain.amount, remain.total);
    progressText->SetText(WorldBossRecords::AreTotalsKnown() ? Format("{0:N0} / {1:N0} ({2}%)", remain.amount, remain.total, remain.percent) : "-");
    clearObject->SetActive(remain.percent < 1);
    ShowRewards(*rewards, curMetaContentInfo->rewardItemInfos);
    const bool isWon = nodeId == WorldBossUtils::castle || WorldBossRecords::IsSubjugated(nodeId); // the castle never falls, but pays by its level
    const bool hasFought = WorldBossRecords::Find(nodeId).recordLevel > 0;
    clearRewardsText->SetText(Text(!isWon ? "ui_whenItFalls" : hasFought ? "ui_dueMonday" : "ui_forAllWhoFought"));
    ShowRewards(*clearRewards, WorldBossRecords::GetRewards(*curNodeInfo));
    preset->SetInfo(*curMetaContentInfo);
    enterPrice->SetInfo(WorldBossUtils::GetEnterTicketId(nodeId), 1);
    challengeButton->SetRefusing(!WorldBossUtils::IsNodeOpen(*curNodeInfo));
    challengeButton->Get<TutorialEffectGenerator>()->SetLeads(makesStronger, WorldBossUtils::CanFight(*curNodeInfo));
}

void ContentsWorldBossDetailPopup::OnClickRanks() { ContentsWorldBossRankPopup::CreatePopup(curNodeInfo->nodeId).Forget(); }

void ContentsWorldBossDetailPopup::OnClickChallenge()
{
    const Name ticket = WorldBossUtils::GetEnterTicketId(curNodeInfo->nodeId);
    if (!WorldBossUtils::IsNodeOpen(*curNodeInfo))
        ToastPopup::CreatePopup("worldboss_node_not_open").Forget();
    else if (!PlayerUtils::IsOnRoad())
        ToastPopup::CreatePopup("unableJoinDungeon").Forget();
    else if (!ItemUtils::HasItem(ticket, 1))
        ToastPopupWithImage::CreatePopupWithLackMsg(ticket).Forget();
    else if (StageManager::Instance()->StartContents(curMetaContentInfo, 1))
        PopupManager::Instance()->HidePopup(this);
}

// --- the ranking ------------------------------------------------------------------------------------------------------

void ContentsWorldBossRankPopup::OnCreated()
{
    CommonPopup::OnCreated();
    nodeTabGroup->SetOnSetTab({ this, &ContentsWorldBossRankPopup::ClickNodeTab });
}

void ContentsWorldBossRankPopup::OnEnabled()
{
    ContentsTimerUtils::FollowDays(*this, [this] { Refresh(shownNode).Forget(); }).Forget();
}

void ContentsWorldBossRankPopup::SetInfo(int nodeId)
{
    shownNode = 0; // all is read anew, also of the one that was shown
    nodeTabGroup->InitAt(std::to_string(nodeId));
}

void ContentsWorldBossRankPopup::ClickNodeTab(const std::string& key)
{
    const WorldBossUtils::Node* node = WorldBossUtils::FindNodeInfo(std::stoi(key));
    if (!node || node->nodeId == shownNode)
        return;
    shownNode = node->nodeId;
    titleText->SetText(Format(Text("worldboss_rank_title"), WorldBossUtils::GetNodeName(*node)));
    building->SetPicture(node->nodeImgPath);
    if (const MetaEnemyThemeInfo* theme = WorldBossUtils::FindBossThemeInfo(shownNode))
        boss->SetFigure(theme->spineDataPath);
    rankInfoTabGroup->Init({ .needFirstKeyInit = true });
    rankInfoTabGroup->SetTabVisible("RewardInfo", shownNode == WorldBossUtils::castle);
    rankInfoTabGroup->Object().SetActive(shownNode == WorldBossUtils::castle); // a single tab is no choice
    rewards->Show<RankRewardSlot>(
        MetaInfoManager::metaRankWorldbossSeasonRewardInfos.Rows(), [](RankRewardSlot& slot, const MetaRankRewardInfo* row) { slot.SetInfo(*row); });
    Refresh(shownNode).Forget();
}

LifeTask ContentsWorldBossRankPopup::Refresh(int nodeId)
{
    rankAggregationRemainTimer->SetInfo(GameUtils::GetKstNextWeekTicks());
    ShowRanks();
    co_await WorldBossRecords::RefreshSeasonRanks(nodeId, NetworkHelper::inPassing);
    if (nodeId == shownNode)
        ShowRanks();
}

void ContentsWorldBossRankPopup::ShowRanks()
{
    const WorldBossUtils::Node* node = WorldBossUtils::FindNodeInfo(shownNode);
    emptyText->SetText(Text(node && WorldBossUtils::IsNodeOpen(*node) ? "ranks_empty" : "worldboss_node_not_open"));
    Get<RankBoard>()->Show(
        WorldBossRecords::GetSeasonRankList(shownNode), WorldBossRecords::GetSeasonMyRank(shownNode),
        [](double level) { return Format(Text("dungeon_level"), static_cast<int>(level)); }, std::to_string(shownNode));
}

// --- the card ---------------------------------------------------------------------------------------------------------

static std::string CastleLevel() { return WorldBossRecords::AreTotalsKnown() ? Format(Text("dungeon_level"), WorldBossRecords::GetDefeatRewardLevel()) : "-"; }
static std::string RestOf(const WorldBossUtils::Node& fort)
{
    return WorldBossRecords::AreTotalsKnown() ? std::to_string(WorldBossRecords::GetSubjugationRemain(fort.nodeId).percent) + "%" : "-";
}

void ContentsWorldBossSlot::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshWorldBoss, { this, &ContentsWorldBossSlot::RefreshNodeArea });
    TickNodeRefresh().Forget();
}

LifeTask ContentsWorldBossSlot::TickNodeRefresh()
{
    constexpr double seconds = 600;
    for (;;) {
        co_await GameTime::Delay(seconds);
        co_await WorldBossRecords::RefreshTotalInfos(true);
    }
}

void ContentsWorldBossSlot::SetInfo(const MetaContentsInfo& row)
{
    _name->SetText(Text(row.localId));
    NextDungeon::LeadToCard(row, Object().GetInChildren<TutorialEffectGenerator>()->Object());
    RefreshNodeArea();
    WorldBossRecords::RefreshTotalInfos(false).Forget();
}

void ContentsWorldBossSlot::RefreshNodeArea()
{
    std::size_t place = 0;
    for (const WorldBossUtils::Node* node : MetaInfoManager::metaContentsWorldBossNodeInfos) {
        if (place == nodePictures.size())
            break;
        const bool isCastle = node->nodeId == WorldBossUtils::castle, isFallen = !isCastle && WorldBossRecords::IsSubjugated(node->nodeId);
        nodePictures[place]->SetPicture(PictureOf(*node));
        nodeTexts[place]->color = isFallen ? good : Color{};
        nodeTexts[place++]->SetText(isCastle ? CastleLevel() : isFallen ? Text("worldboss_raidCleared") : RestOf(*node));
    }
    worldbossStatus->SetText(CastleLevel());
    const WorldBossUtils::Node* next = WorldBossUtils::FindCurrentOrNextOpenNode();
    _enterPriceDisplay->SetInfo(WorldBossUtils::GetEnterTicketId(next ? next->nodeId : 0), 1);
    const MetaEnemyThemeInfo* theme = next ? WorldBossUtils::FindBossThemeInfo(next->nodeId) : nullptr;
    if (theme && theme->spineDataPath != shownBoss)
        boss->SetFigure(shownBoss = theme->spineDataPath);
    _worldbossSeasonTimer->SetInfo(GameUtils::GetKstNextWeekTicks());
}

void ContentsWorldBossSlot::OnClickChallenge()
{
    if (!PlayerUtils::IsOnRoad())
        ToastPopup::CreatePopup("unableJoinDungeon").Forget();
    else
        Enter().Forget();
}

LifeTask ContentsWorldBossSlot::Enter()
{
    static constexpr const char* gate = "Contents_WorldBoss"; // as the server calls it
    const OneAtATime<ContentsWorldBossSlot> turn;
    if (!turn)
        co_return;
    const bool isOpen = co_await NetworkAPI::CanEnterContents(gate, [](const NetworkReturnObject& reply) {
        if (!EndsGame(reply) && !reply.isSuccess)
            ToastPopup::CreatePopup("openYet").Forget();
    });
    if (isOpen)
        WorldBossPopup::CreatePopup().Forget();
}
