#pragma once
#include "data/GrowthTables.h"
#include "engine/FeatureCalls.h"
#include "player/ServerManager.h"

// A rank that the player holds.
class PromotionInfo : public ServerInfo {
public:
    int promotionId = 0;
    Saved<bool> isBodySelect, isSpearSelect, isHammerSelect;
    FIELDS(ServerInfo, promotionId, isBodySelect, isSpearSelect, isHammerSelect)
};
class PromotionInfoManager : public ServerManager<PromotionInfoManager, PromotionInfo, &PromotionInfo::promotionId> {};

// The hero's rank. All ranks that he holds add their stats, and each brings a garment and a weapon of its own.
namespace PromotionUtils {
const MetaPromotionInfo* FindMetaPromotionInfo(int id);
bool HasPromotion(int id);
const MetaPromotionInfo* GetMaxPromotionInfo(); // a player without any gets the first one by this question
int GetMaxPromotionId();                        // -1: none
const MetaPromotionInfo* GetBeforeMaxPromotionInfo();
std::string ComputePromotionDataId(int id); // by which missions name a rank
void AddPromotion(int id);
void ApplyOwnValuesToPlayerStat();

// A rank that was reached and not yet looked at on the page of bloodlines.
void SetFirstPromotionOpenInfo(const MetaPromotionInfo& row, bool isOpen);
bool GetFirstPromotionOpen(const MetaPromotionInfo& row);
}
