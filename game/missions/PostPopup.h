#pragma once
#include "engine/Handler.h"
#include "framework/PopupManager.h"
#include "missions/PostManager.h"

class Label;
class LongList;
class RemainTimer;
class SlotGenerator;
class SwitchComponent;
class UIButton;

// A letter with what lies in it.
class PostSlot : public Component {
public:
    void SetInfo(const PostInfo& post, Handler<const PostInfo&> onReceive);
    void OnClickReceive() { onClickReceive(postInfo); }
    FIELDS(Component, nameText, descriptionText, itemSlotGenerator, switchComponent, remainTimer)
    OPERATIONS(PostSlot, Component, OnClickReceive)

private:
    Needed<Label> nameText, descriptionText;
    Needed<SlotGenerator> itemSlotGenerator;
    Needed<SwitchComponent> switchComponent; // "NoLimit": it can be received, "Limit": not yet
    Needed<RemainTimer> remainTimer;
    Handler<const PostInfo&> onClickReceive;
    PostInfo postInfo;
};

class PostPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/missions/PostPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<PostPopup>> CreatePopup();

    void RefreshPostSlots();
    void OnClickReceiveAll();

    void OnCreated() override;
    FIELDS(CommonPopup, slots, switchHasPost, claimAllButton)
    OPERATIONS(PostPopup, CommonPopup, OnClickReceiveAll)

private:
    Needed<LongList> slots;
    Needed<SwitchComponent> switchHasPost; // "HavePost" or "NoPost"
    Needed<UIButton> claimAllButton;
};
