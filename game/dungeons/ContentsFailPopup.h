#pragma once
#include "data/ContentsTables.h"
#include "framework/PopupManager.h"

class Figure;
class Label;
class SwitchComponent;

// Where a player becomes stronger. The features fill these; a way that isn't there yet isn't offered.
inline FeatureCall<void()> openTraining{ "CharacterTrainingPopup::CreatePopup" }, openTactics{ "TacticsPopup::CreatePopup" },
    openEquipment{ "EquipmentPopup::CreatePopup" }, openShop{ "ShopPopup::CreatePopup" };

// After a lost fight: what it was, and ways to become stronger. It leads back to the road, by itself after five seconds.
class ContentsFailPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/dungeons/ContentsFailPopup", .depthTag = UIUtils::DEPTH_30, .IsSaveWhenHidePopup = false };
    static Task<> CreatePopup(const MetaContentsInfo* metaInfo, int curStageNum); // null: a stage of the road
    static Task<> OpenSample() { return CreatePopup(nullptr, 0); }

    void SetInfo(const MetaContentsInfo* metaInfo, int curStageNum);
    void OnClickCancelButton() override;
    void OnClickMoveToTraining() { OnClickCloseBtn([] { openTraining(); }); }
    void OnClickMoveToTactics() { OnClickCloseBtn([] { openTactics(); }); }
    void OnClickMoveToEquipment() { OnClickCloseBtn([] { openEquipment(); }); }
    void OnClickMoveToShop() { OnClickCloseBtn([] { openShop(); }); }

    void OnCreated() override;
    FIELDS(CommonPopup, _descSwtich, _stageNameText, hero, _moveToTrainingBtn, _moveToTacticsBtn, _moveToEquipmentBtn, _moveToShopBtn)
    OPERATIONS(ContentsFailPopup, CommonPopup, OnClickMoveToTraining, OnClickMoveToTactics, OnClickMoveToEquipment, OnClickMoveToShop)

private:
    void OnClickCloseBtn(Handler<> onStageChange); // the first one counts
    void ReturnToRoad(std::string_view fadeDepth, std::function<void(ContentsFailPopup&)> whenDark);
    void CloseNow() { CommonPopup::OnClickCancelButton(); }
    LifeTask Tick(CancelToken closed);

    const MetaContentsInfo* metaInfo = nullptr;
    CancelSource tickCts;
    bool _isChangedStage = false, _isClickCloseBtn = false;
    Ref<SwitchComponent> _descSwtich;
    Ref<Label> _stageNameText;
    Ref<Figure> hero;
    Ref<GameObject> _moveToTrainingBtn, _moveToTacticsBtn, _moveToEquipmentBtn, _moveToShopBtn;
};
