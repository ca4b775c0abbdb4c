#include "player/ProfileDisplay.h"
#include "battle/PlayerStatUtils.h"
#include "data/MissionTables.h"
#include "engine/Image.h"
#include "engine/Label.h"
#include "framework/EventUtils.h"
#include "framework/GameUtils.h"
#include "framework/NumberUtils.h"
#include "framework/SpriteChanger.h"
#include "player/ContentsBlockUtils.h"

COMPONENT(ProfileDisplay)
COMPONENT(CombatPointDisplay)
COMPONENT(ContentsBlocker)

static const MetaProfileInfo* FindProfile(ProfileType type, int id)
{
    const MetaProfileInfo* first = nullptr;
    for (const MetaProfileInfo* row : MetaInfoManager::metaProfileInfos) {
        if (row->profileType != type)
            continue;
        if (row->id == id)
            return row;
        first = first ? first : row;
    }
    return first;
}

void ProfileDisplay::SetInfo(int frameId, int iconId)
{
    const MetaProfileInfo* frame = FindProfile(ProfileType::Frame, frameId);
    const MetaProfileInfo* icon = FindProfile(ProfileType::Icon, iconId);
    if (!frame || !icon)
        return;
    if (bgSprite)
        bgSprite->ChangeSprite(frame->bgPath);
    if (frameSprite)
        frameSprite->ChangeSprite(frame);
    ReleaseProfileIconGbj();
    if (!iconParentRT)
        return;
    if (icon->prefabPath.Text().starts_with("templates/")) {
        if (auto* made = GameUtils::Instance()->CreateObject<RectTransform>(icon->prefabPath, iconParentRT.Get()))
            iconGbj = made->Object();
        return;
    }
    GameObject& made = GameObject::Create("icon", iconParentRT.Get(), true);
    made.Rect()->SetAnchors({}, { 1, 1 });
    made.Rect()->SetSizeDelta({});
    Image& picture = made.Add<Image>();
    picture.keepsProportions = true;
    picture.catchesTouches = false;
    picture.SetPicture(icon->prefabPath);
    iconGbj = made;
}

void ProfileDisplay::ReleaseProfileIconGbj()
{
    if (iconGbj)
        iconGbj->Destroy();
    iconGbj = nullptr;
}

// Hidden with the screen around it, it will be filled anew.
void ProfileDisplay::OnDisabled()
{
    if (Object().IsActiveSelf())
        ReleaseProfileIconGbj();
}

void CombatPointDisplay::RefreshCombatPoint()
{
    if (combatPointText)
        combatPointText->SetText(NumberUtils::ComputeNumberString(PlayerStatUtils::CombatPoint.ComputeValue(), 2));
}
void CombatPointDisplay::OnCreated()
{
    RefreshCombatPoint();
    EventUtils::Listen(Alive(), EventName::RefreshStat, { this, &CombatPointDisplay::RefreshCombatPoint });
}

void ContentsBlocker::OnSetUp()
{
    if (!contenstObject)
        contenstObject = Object();
}
void ContentsBlocker::OnCreated() { contenstObject->SetActive(!ContentsBlockUtils::IsBlockContents(contentsId)); }
