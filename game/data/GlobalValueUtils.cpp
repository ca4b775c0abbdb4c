/*
 * Looks up single numbers by id, with the caller's default for a missing row, and keeps the
 * stage-break switch both in State and in the saved settings.
 */
#include "data/GlobalValueUtils.h"
#include "data/ConstantTables.h"
#include "framework/SaveUtils.h"

static constexpr std::string_view stageBreakKey = "GlobalValueUtils_IsStageBreak";

void GlobalValueUtils::Init()
{
    GlobalValues& values = State<GlobalValues>();
    values._isStageBreak = SaveUtils::Get(stageBreakKey, true);
    // Not saved, so a new sign-in starts on the road.
    values._curContentsId = -1;
}

double GlobalValueUtils::GetMetaValue(Name dataId, double defaultValue)
{
    const MetaGlobalInfo* row = MetaInfoManager::metaGlobalInfos.Find(dataId);
    return row ? row->value : defaultValue;
}

bool GlobalValueUtils::IsStageBreak() { return State<GlobalValues>()._isStageBreak; }
void GlobalValueUtils::SetStageBreak(bool isOn)
{
    State<GlobalValues>()._isStageBreak = isOn;
    SaveUtils::Set(stageBreakKey, isOn);
}
