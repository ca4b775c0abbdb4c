#include "companions/MainUIGuardianInfo.h"
#include "companions/GuardianSkills.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/NumberUtils.h"
#include <algorithm>
#include <cmath>

COMPONENT(MainUIGuardianInfo)

void MainUIGuardianInfo::OnFrame()
{
    const GuardianSkillManager* guardians = GuardianSkillManager::ExistingInstance();
    const MetaGuardianInfo* next = guardians ? guardians->CurMetaGuardianInfo() : nullptr;
    if (std::exchange(row, next) != next && next)
        icon->SetPicture(next->imgPath);
    shown->SetActive(next);
    if (!next)
        return;
    const float left = std::max(guardians->GetRemainCoolTime(), 0.0f);
    cover->fillAmount = std::min(left / guardians->GetCoolTime(), 1.0f);
    const int tenths = static_cast<int>(std::round(left * 10));
    if (std::exchange(shownTenths, tenths) != tenths)
        seconds->SetText(CacheText::GetCacheCoolTimeText(left));
}
