#pragma once
#include "data/TextTables.h"
#include "framework/PopupManager.h"

class Label;

// The bell keeper speaks, line by line, while the fight stands still. What a line speaks of stays lit, with the pointer at it. One dialog
// at a time: another waits until this one is over.
class TutorialDialogPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/quests/TutorialDialogPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false, .IsBlockBackButton = true };
    static Task<> CreatePopup(Name tutorialDialogDataId);
    static Task<> OpenSample();
    static bool CanShow(const MetaTutorialDialogInfo& line); // what it speaks of is on the screen

    void SetInfo(Name tutorialDialogDataId);
    void OnClickNextBtn();

    void OnDisabled() override;
    FIELDS(CommonPopup, dim, lit, shades, speechBox, speechAnchors, messageText, nextBtn)
    OPERATIONS(TutorialDialogPopup, CommonPopup, OnClickNextBtn)

private:
    LifeTask Begin();
    void PlayStep();
    void Light(GameObject* element);
    MetaRows<MetaTutorialDialogInfo> Lines() const { return MetaInfoManager::metaTutorialDialogInfosDic.Find(dialog); }

    Needed<GroupAlpha> dim;
    Needed<RectTransform> lit;                  // over what is meant
    std::vector<Ref<RectTransform>> shades;     // above, below, left and right of it
    Needed<RectTransform> speechBox;
    std::vector<Ref<RectTransform>> speechAnchors; // by positionType
    Needed<Label> messageText;
    Needed<GameObject> nextBtn;
    Name dialog;
    std::size_t step = 0;
};
