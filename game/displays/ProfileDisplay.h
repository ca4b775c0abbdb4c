#pragma once
#include "engine/Tween.h"

class Label;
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

// The hero's strength, kept up to date while it is hidden, too.
class CombatPointDisplay : public Component {
public:
    void RefreshCombatPoint();

    void OnCreated() override;
    FIELDS(Component, combatPointText)

private:
    Ref<Label> combatPointText;
};

// Hides what belongs to contents that the server has switched off.
class ContentsBlocker : public Component {
public:
    void OnSetUp() override;
    void OnCreated() override;
    FIELDS(Component, contenstObject, contentsId)

private:
    Ref<GameObject> contenstObject; // its own, unless the template names another
    std::string contentsId = "Sacred";
};
