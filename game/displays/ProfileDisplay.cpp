#include "displays/ProfileDisplay.h"
#include "framework/GameUtils.h"
#include "framework/SpriteChanger.h"
#include "player/ProfileUtils.h"
#include <algorithm>

COMPONENT(ProfileDisplay)

static const MetaProfileInfo* FindOrFirst(ProfileType type, int id)
{
    const MetaProfileInfo* found = ProfileUtils::FindProfileInfo(type, id);
    const auto isOfType = [=](const MetaProfileInfo* row) { return row->profileType == type; };
    const auto& rows = MetaInfoManager::metaProfileInfos;
    const auto first = found ? rows.end() : std::ranges::find_if(rows, isOfType);
    return first == rows.end() ? found : *first;
}

void ProfileDisplay::SetInfo(int frameId, int iconId)
{
    const MetaProfileInfo* frame = FindOrFirst(ProfileType::Frame, frameId);
    const MetaProfileInfo* icon = FindOrFirst(ProfileType::Icon, iconId);
    if (!frame || !icon)
        return;
    bgSprite->ChangeSprite(frame->bgPath);
    frameSprite->ChangeSprite(frame);
    ReleaseProfileIconGbj();
    const bool isMoving = icon->prefabPath.Text().starts_with("templates/");
    iconSprite->Object().SetActive(!isMoving);
    if (!isMoving)
        iconSprite->ChangeSprite(icon->prefabPath);
    else if (auto* made = GameUtils::Instance()->CreateObject<RectTransform>(icon->prefabPath, iconParentRT.Get()))
        iconGbj = made->Object();
}

void ProfileDisplay::TurnFrame()
{
    constexpr float seconds = 0.7f;
    turning.Kill();
    frameSprite->Object().SetLocalRotation({});
    turning = Tween::Start(Alive()).Append(To::Rotation(frameSprite->Object(), -360, seconds, Ease::InOutSine));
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
