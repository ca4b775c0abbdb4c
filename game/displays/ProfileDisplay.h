#pragma once
#include "engine/Tween.h"

class SpriteChanger;

// The face that a player shows to others: an icon in a frame. Ids that nobody knows show the first ones. The building block Profile.
class ProfileDisplay : public Component {
public:
    void SetInfo(int frameId, int iconId);
    void ReleaseProfileIconGbj();
    void TurnFrame(); // once around the face: it has just been put on

    void OnDisabled() override;
    FIELDS(Component, bgSprite, iconParentRT, iconSprite, frameSprite)

private:
    Needed<SpriteChanger> bgSprite, iconSprite, frameSprite;
    Needed<GameObject> iconParentRT;
    Tween turning;
    Ref<GameObject> iconGbj; // of an icon that moves: an instance of its own template
};
