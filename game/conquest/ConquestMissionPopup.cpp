#include "conquest/ConquestMissionPopup.h"
#include "conquest/ConquestMissionUtils.h"
#include "conquest/ConquestNodeDetailPopup.h"
#include "conquest/ConquestRanks.h"
#include "conquest/ConquestUtils.h"
#include "displays/BuyItemSlot.h"
#include "displays/MissionDisplay.h"
#include "displays/RankBoard.h"
#include "engine/Format.h"
#include "engine/Image.h"
#include "framework/EventUtils.h"
#include "framework/GaugeDisplay.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/SwitchComponent.h"
#include "framework/ToastPopup.h"
#include "framework/UITabGroup.h"
#include "guild/GuildUtils.h"

POPUP(ConquestMissionPopup)
POPUP(ConquestGuildMissionRankPopup)
COMPONENT(ConquestGuildMissionSlot)

void ConquestMissionPopup::OnCreated()
{
    CommonPopup::OnCreated();
    missionTabGroup->SetOnSetTab([this](const std::string& key) { SetMissionTab(key).Forget(); });
}
void ConquestMissionPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshConquestMission, { this, &ConquestMissionPopup::Refresh });
    EventUtils::Listen(
        Shown(), EventName::RefreshConquest, [this] { SetMissionTab(missionTabGroup->GetKey()).Forget(); }); // from the map below, after each counting
}
void ConquestMissionPopup::SetInfo() { missionTabGroup->Init({ .needFirstKeyInit = true }); }

static Mission MissionOf(const MetaContentsConquestMissionInfo& row)
{
    return { .picture = row.nodeId ? "icon/castle#9BD0FF" : "icon/crossed-swords#FF9A6E",
        .text = Format(Text(row.descId), FormatNumber(row.requireAmount, "N0")),
        .progress = ConquestMissionUtils::GetMissionProgress(row.id),
        .required = row.requireAmount,
        .rewards = { { row.rewardItemId, row.rewardItemAmount } },
        .isClaimed = ConquestMissionUtils::GetIsMissionReceived(row.id) };
}

void ConquestMissionPopup::Refresh()
{
    missionSlotGenerator->Show<MissionDisplay>(
        ConquestMissionUtils::FindConquestMissionInfosForCurSeason(), [](MissionDisplay& slot, const MetaContentsConquestMissionInfo* row) {
            slot.SetInfo(MissionOf(*row), [row] { ConquestMissionUtils::ReceiveAll({ row }); });
        });
}

void ConquestMissionPopup::OnClickReceiveAll() { ConquestMissionUtils::ReceiveAll(ConquestMissionUtils::FindConquestMissionInfosForCurSeason()); }

// The guild's page shows once its members' ranks have come, unless the player has gone back meanwhile.
LifeTask ConquestMissionPopup::SetMissionTab(std::string key)
{
    if (key == "Guild") {
        co_await GuildUtils::RefreshMyGuildInfo();
        const bool isTold = co_await ConquestUtils::RefreshGuildNodeRanks();
        if (missionTabGroup->GetKey() != key)
            co_return;
        if (!isTold)
            co_return missionTabGroup->SetTab("Season");
        guildMissionSlotGenerator->Show<ConquestGuildMissionSlot>(MetaInfoManager::metaContentsConquestGuildMissionInfos.Rows(),
            [](ConquestGuildMissionSlot& slot, const MetaContentsConquestGuildMissionInfo* row) { slot.SetInfo(*row); });
    }
    pages->SetCase(key);
    Refresh();
}

static const MetaContentsConquestInfo* FindNode(int nodeId) { return ConquestUtils::FindMetaInfo(ConquestUtils::GetCurrentSet(), nodeId); }

void ConquestGuildMissionSlot::SetInfo(const MetaContentsConquestGuildMissionInfo& row)
{
    metaGuildMissionInfo = &row;
    const MetaContentsConquestInfo* node = FindNode(row.nodeId);
    itemSlot->SetInfo(row.rewardItemId, row.rewardItemAmount);
    descText->SetText(node ? Format(Text(row.descId), Text(node->localId)) : "");
    const auto members = static_cast<double>(ConquestUtils::GetGuildNodeRankList(row.nodeId).size());
    progressDisplay->SetInfo(std::min<double>(members, row.maxAmount), row.maxAmount);
}
void ConquestGuildMissionSlot::OnClickShowRankInfos()
{
    if (GuildUtils::IsMyGuildExist())
        ConquestGuildMissionRankPopup::CreatePopup(metaGuildMissionInfo->nodeId).Forget();
    else
        ToastPopup::CreatePopup("error_my_guild_info_empty").Forget();
}

Task<Ref<ConquestGuildMissionRankPopup>> ConquestGuildMissionRankPopup::CreatePopup(int nodeId)
{
    co_await ConquestUtils::RefreshConquestNodeRanks(nodeId); // for the own row
    co_return co_await PopupManager::ShowPopup<ConquestGuildMissionRankPopup>(nodeId);
}
void ConquestGuildMissionRankPopup::OnEnabled()
{
    EventUtils::Listen(Shown(), EventName::RefreshConquest, [this] { Renew().Forget(); }); // after each counting
}
LifeTask ConquestGuildMissionRankPopup::Renew()
{
    co_await ConquestUtils::RefreshGuildNodeRanks();
    co_await ConquestUtils::RefreshConquestNodeRanks(nodeId);
    SetInfo(nodeId);
}
void ConquestGuildMissionRankPopup::SetInfo(int ofNode)
{
    nodeId = ofNode;
    const MetaContentsConquestInfo* node = FindNode(nodeId);
    if (!node)
        return;
    nodeNameText->SetText(Text(node->localId));
    fort->SetPicture(node->imgPath);
    maxDominancePlayerText->SetText(Format(Text("dominance_player_max"), ConquestUtils::GetPlacesText(*node)));
    ConquestNodeDetailPopup::ShowRanks(*Get<RankBoard>(), *node, &ConquestUtils::GetGuildNodeRankList(nodeId));
}
