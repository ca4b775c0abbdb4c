#pragma once
#include "equipment/ContentsOptionUtils.h"
#include "framework/PopupManager.h"

class Image;
class Label;

// The random options of one owner; the arrows lead to the next one of his type. OptionRoller does the rest.
class ContentsOptionInfoPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/ContentsOptionInfoPopup" };
    static Task<Ref<ContentsOptionInfoPopup>> CreatePopup(OptionOwner owner) { return PopupManager::ShowPopup<ContentsOptionInfoPopup>(owner); }
    static Task<> OpenSample();

    void SetInfo(const OptionOwner& owner);
    void OnClickLeftArrow() { MoveBy(-1); }
    void OnClickRightArrow() { MoveBy(1); }
    FIELDS(CommonPopup, optionItemTitle, nameText, frame, icon, rarityText, leftArrowButton, rightArrowButton)
    OPERATIONS(ContentsOptionInfoPopup, CommonPopup, OnClickLeftArrow, OnClickRightArrow)

private:
    void MoveBy(int step);

    Needed<Label> optionItemTitle, nameText, rarityText;
    Needed<Image> frame, icon;
    Needed<GameObject> leftArrowButton, rightArrowButton;
    std::vector<OptionOwner> _navigationList;
    int _navigationIndex = 0;
};
