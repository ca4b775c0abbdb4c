#pragma once
#include "data/TextTables.h"
#include "framework/PopupManager.h"

class Label;

// The bell keeper speaks, line by line, while the fight stands still. What a line speaks of stays lit, with the pointer at it. One dialog
// at a time: another waits until this one is over.
class TutorialDialogPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/quests/TutorialDialogPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false, .IsBlockBackButton = true
    };
    static Task<> CreatePopup(Name tutorialDialogDataId);
    static Task<> OpenSample();
    static bool CanShow(const MetaTutorialDialogInfo& line); // what it speaks of is on the screen
    static bool IsFound(const MetaTutorialDialogInfo& line); // the page that it would lead to is open
    static std::string_view FindNews();                      // the page of which he spoke last, until it was opened; empty: none
    static int TakeNewQuest();                               // whose reward has opened what he spoke of last; 0: it was asked for already

    void SetInfo(Name tutorialDialogDataId);
    void OnClickNextBtn();
    void OnClickBeside(); // a touch anywhere else goes on, too

    void OnFrame() override; // one on what is lit gets there, and ends the talk
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(CommonPopup, dim, lit, shades, speechBox, speechAnchors, messageText, nextBtn)
    OPERATIONS(TutorialDialogPopup, CommonPopup, OnClickNextBtn, OnClickBeside)

private:
    LifeTask Begin();
    void PlayStep();
    void ShowText();
    void Light(GameObject* element);
    MetaRows<MetaTutorialDialogInfo> Lines() const { return MetaInfoManager::metaTutorialDialogInfosDic.Find(dialog); }

    Needed<GroupAlpha> dim;
    Needed<RectTransform> lit;              // over what is meant
    std::vector<Ref<RectTransform>> shades; // above, below, left and right of it
    Needed<RectTransform> speechBox;
    std::vector<Ref<RectTransform>> speechAnchors; // by positionType
    Needed<Label> messageText;
    Needed<GameObject> nextBtn;
    Name dialog;
    std::size_t step = 0;
};
