#include "player/ContentsLockUtils.h"
#include "engine/FirstOf.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include "quests/GuideQuestUtils.h"

const MetaContentsLockInfo* ContentsLockUtils::FindMetaInfo(Name dataId) { return MetaInfoManager::metaContentsLockInfoDic.Find(dataId); }

bool ContentsLockUtils::CanEnterContents(Name dataId) { return OpensWithin(0, dataId); }
bool ContentsLockUtils::OpensWithin(int quests, Name dataId)
{
    const MetaContentsLockInfo* row = FindMetaInfo(dataId);
    return row && GuideQuestUtils::IsReceivedGuideQuest(row->openCondition_guideQuest - quests);
}

bool ContentsLockUtils::IsContentLocked(Name dataId) { return FindMetaInfo(dataId) && !CanEnterContents(dataId); }
bool ContentsLockUtils::IsMainUIContentLocked(std::string_view name) { return IsContentLocked(std::string(MainUIPrefix).append(name)); }

int ContentsLockUtils::GetCondition(Name dataId)
{
    const MetaContentsLockInfo* row = FindMetaInfo(dataId);
    return row ? row->openCondition_guideQuest : 0;
}

Name ContentsLockUtils::GetSteleEquipLockDataId(int index)
{
    return index >= 3 && index <= 11 ? Name("Tactics_Stele_Equip" + std::to_string(index + 1)) : Name();
}

bool ContentsLockUtils::IsLockTypeHide(Name dataId)
{
    const MetaContentsLockInfo* row = FindMetaInfo(dataId);
    return row && row->lockType.Text() == LockType_Hide;
}

static std::string TextOf(Name dataId, Name MetaContentsLockInfo::* text)
{
    const MetaContentsLockInfo* row = ContentsLockUtils::FindMetaInfo(dataId);
    return row ? Format(Text((row->*text)), row->openCondition_guideQuest) : "";
}
std::string ContentsLockUtils::GetLockText(Name dataId) { return TextOf(dataId, &MetaContentsLockInfo::lockText); }
std::string ContentsLockUtils::GetLockMsg(Name dataId) { return TextOf(dataId, &MetaContentsLockInfo::lockMessage); }

const MetaContentsAlarmInfo* ContentsAlarmUtils::FindMetaInfoWithId(int id) { return MetaInfoManager::metaContentsAlarmDic.Find(id); }

const MetaContentsAlarmInfo* ContentsAlarmUtils::FindMetaInfoWithGuideQuestId(int guideQuestId)
{
    return FirstOf(MetaInfoManager::metaContentsAlarmDic, [=](const MetaContentsAlarmInfo* row) {
        return row->showCondition_guideQuestStart <= guideQuestId && guideQuestId <= row->showCondition_guideQuestEnd;
    });
}
