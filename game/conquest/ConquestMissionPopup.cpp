#include "conquest/ConquestMissionPopup.h"
#include "conquest/ConquestMissionUtils.h"
#include "engine/Format.h"
#include "framework/EventUtils.h"
#include "framework/LocalUtils.h"
#include "framework/SlotGenerator.h"
#include "framework/UITabGroup.h"
#include "player/MissionDisplay.h"

POPUP(ConquestMissionPopup)

void ConquestMissionPopup::OnEnabled() { EventUtils::Listen(Shown(), EventName::RefreshConquestMission, { this, &ConquestMissionPopup::Refresh }); }
void ConquestMissionPopup::SetInfo()
{
    missionTabGroup->Init(true, true);
    Refresh();
}

static Mission MissionOf(const MetaContentsConquestMissionInfo& row)
{
    return { .picture = row.nodeId ? "icon/castle#9BD0FF" : "icon/crossed-swords#FF9A6E", .text = Format(LocalUtils::GetLocalText(row.descId.Text()), FormatNumber(row.requireAmount, "N0")),
             .progress = ConquestMissionUtils::GetMissionProgress(row.id), .required = row.requireAmount, .rewards = { { row.rewardItemId, row.rewardItemAmount } },
             .isClaimed = ConquestMissionUtils::GetIsMissionReceived(row.id) };
}

void ConquestMissionPopup::Refresh()
{
    missionSlotGenerator->Show<MissionDisplay>(ConquestMissionUtils::FindConquestMissionInfosForCurSeason(), [](MissionDisplay& slot, const MetaContentsConquestMissionInfo* row) {
        slot.SetInfo(MissionOf(*row), [row] { ConquestMissionUtils::ReceiveAll({ row }); });
    });
}

void ConquestMissionPopup::OnClickReceiveAll() { ConquestMissionUtils::ReceiveAll(ConquestMissionUtils::FindConquestMissionInfosForCurSeason()); }
