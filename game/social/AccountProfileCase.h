#pragma once
#include "engine/Handler.h"
#include "framework/SwitchComponent.h"
#include "social/OwnProfiles.h"

class Label;
class ProfileDisplay;
class SlotGenerator;
class SpriteChanger;
class UITabGroupBase;

// What a button says about a part: wear it, take it off, claim it, or not yet.
class ProfileButton : public Component {
public:
    void SetInfo(const MetaProfileInfo& row);
    FIELDS(Component, wear, takeOff, claim, notYet)

private:
    Needed<GameObject> wear, takeOff, claim, notYet;
};

// A face or a frame in the grid.
class ProfileOtherSlot : public Component {
public:
    void SetInfo(const MetaProfileInfo& row, bool isChosen, Handler<const MetaProfileInfo&> onClick);
    void OnClickSlot() { onClick(*row); }
    FIELDS(Component, picture, conditionText, lockObject, equippedObject, redDotObject, chosenObject)
    OPERATIONS(ProfileOtherSlot, Component, OnClickSlot)

private:
    Needed<SpriteChanger> picture;
    Needed<Label> conditionText;
    Needed<GameObject> lockObject, equippedObject, redDotObject, chosenObject;
    Handler<const MetaProfileInfo&> onClick;
    const MetaProfileInfo* row = nullptr;
};

// A title in its list.
class ProfileTitleSlot : public Component {
public:
    void SetInfo(const MetaProfileInfo& row, Handler<const MetaProfileInfo&> onClick);
    void OnClickSlot() { onClick(*row); }
    FIELDS(Component, titleText, conditionText, statText, redDotObject, button, readyObject, wornObject)
    OPERATIONS(ProfileTitleSlot, Component, OnClickSlot)

private:
    Needed<Label> titleText, conditionText, statText;
    Needed<GameObject> redDotObject, readyObject, wornObject;
    Needed<ProfileButton> button;
    Handler<const MetaProfileInfo&> onClick;
    const MetaProfileInfo* row = nullptr;
};

// Titles, icons or frames: all, those that the player owns, or the others. What can be done next stands first.
class AccountProfileCase : public CaseInitializer {
public:
    void Init(std::string key) override; // "ProfileTitle", "ProfileIcon", "ProfileFrame"
    void OnClickChosen();                // does what the button says

    void OnCreated() override;
    void OnEnabled() override;
    FIELDS(CaseInitializer, ownership, slots, emptyObject, emptyText, panel, chosenPicture, chosenName, chosenDesc, chosenStat, chosenCondition, chosenButton)
    OPERATIONS(AccountProfileCase, CaseInitializer, OnClickChosen)

private:
    void Fill(const std::string& which);
    void Refresh();
    void RefreshPanel();
    void Use(const MetaProfileInfo& row);
    void Choose(const MetaProfileInfo& row);

    Needed<UITabGroupBase> ownership;
    Needed<SlotGenerator> slots;
    Needed<GameObject> emptyObject;
    Needed<Label> emptyText;
    Ref<GameObject> panel; // tells of the chosen one; titles say it all in their row
    Ref<SpriteChanger> chosenPicture;
    Ref<Label> chosenName, chosenDesc, chosenStat, chosenCondition;
    Ref<ProfileButton> chosenButton;
    ProfileType type{};
    std::vector<const MetaProfileInfo*> shown;
    const MetaProfileInfo* chosen = nullptr;
};
