#include "growth/PromotionUtils.h"
#include "battle/PlayerStatUtils.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "equipment/CostumeUtils.h"
#include "framework/EventUtils.h"
#include "framework/RedDotUtils.h"
#include "framework/SaveUtils.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "player/UserUtils.h"

using Row = MetaPromotionInfo;

SERVER_TABLE(PromotionInfoManager)
static const StatSources::Fill source{ StatStep::Promotions, &PromotionUtils::ApplyOwnValuesToPlayerStat };

const Row* PromotionUtils::FindMetaPromotionInfo(int id) { return FirstOf(MetaInfoManager::metaPromotionInfos, id, &Row::id); }
bool PromotionUtils::HasPromotion(int id) { return PromotionInfoManager::Instance()->Find(id); }

// The place of the highest rank held in the table; -1 for none.
static int HighestPlace()
{
    // Before a player's data are there, he only seems to hold none.
    if (PromotionInfoManager::Instance()->CurrServerInfos().IsEmpty() && PlayerUtils::IsServerInfo())
        PromotionUtils::AddPromotion(0);
    int place = static_cast<int>(MetaInfoManager::metaPromotionInfos.Count()) - 1;
    while (place >= 0 && !PromotionUtils::HasPromotion(MetaInfoManager::metaPromotionInfos[place]->id))
        place--;
    return place;
}
const Row* PromotionUtils::GetMaxPromotionInfo()
{
    const int place = HighestPlace();
    return place >= 0 ? MetaInfoManager::metaPromotionInfos[place] : nullptr;
}
const Row* PromotionUtils::GetBeforeMaxPromotionInfo()
{
    const int place = HighestPlace();
    return place >= 1 ? MetaInfoManager::metaPromotionInfos[place - 1] : nullptr;
}
int PromotionUtils::GetMaxPromotionId()
{
    const Row* row = GetMaxPromotionInfo();
    return row ? row->id : -1;
}
std::string PromotionUtils::ComputePromotionDataId(int id) { return Format("Promotion_{0:D2}", id); }

void PromotionUtils::AddPromotion(int id)
{
    const Row* row = FindMetaPromotionInfo(id);
    if (!row || HasPromotion(id))
        return;
    PromotionInfoManager::Instance()->FindOrAdd(id);
    CostumeUtils::AddCostume(row->skin_armor);
    CostumeUtils::AddCostume(row->skin_weapon);
    for (const EventName event : { EventName::RefreshPromotion, EventName::RefreshSkin, EventName::RefreshStat })
        EventUtils::TriggerEventListenerEndOfFrame(event);
    ServerSaveUtils::UpdateServerInfos("PromotionUpgrade");
}

void PromotionUtils::ApplyOwnValuesToPlayerStat()
{
    for (const auto& [key, record] : PromotionInfoManager::Instance()->CurrServerInfos())
        if (const Row* row = FindMetaPromotionInfo(record->promotionId))
            PlayerStatUtils::AddStats(row->statIds, row->statValues);
}

static std::string OpenKey(const Row& row) { return UserUtils::GetUserId() + row.dataId.Text(); }
void PromotionUtils::SetFirstPromotionOpenInfo(const Row& row, bool isOpen)
{
    SaveUtils::Set(OpenKey(row), isOpen ? row.id : 0);
    RedDotUtils::Refresh(RedDotSource::PromotionMissions);
}
bool PromotionUtils::GetFirstPromotionOpen(const Row& row) { return SaveUtils::Get(OpenKey(row), 0) != 0; }
