#include "summons/SummonInfo.h"

SERVER_TABLE(SummonEquipmentInfoManager)
SERVER_TABLE(SummonTacticsInfoManager)

void SummonProgress::SetServerInfo(const Json& row)
{
    const int exp = static_cast<int>(row["summon_exp"].Integer()), claims = static_cast<int>(row["receive_count"].Integer());
    const bool isClaimUnsaved = exp >= summon_exp && claims < receive_count;
    summon_exp = exp;
    if (!isClaimUnsaved)
        receive_count = claims;
    isChangedValue = isClaimUnsaved;
}
void SummonTacticsInfo::SetServerInfo(const Json& row)
{
    SummonProgress::SetServerInfo(row);
    selectedPickupItemId = static_cast<int>(row["selectedPickupItemId"].Integer());
}
