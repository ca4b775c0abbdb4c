#pragma once
#include "data/ContentsTables.h"
#include "framework/PopupManager.h"
#include <memory>
#include <optional>

class Figure;
class Label;
class SwitchComponent;
struct GuideStep;

// After a lost fight: what it was, and what would make the hero stronger. It leads back to the road, by itself after five seconds.
class ContentsFailPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{
        .path = "templates/dungeons/ContentsFailPopup", .depthTag = UIUtils::DEPTH_30, .isShowTriggered = false, .IsSaveWhenHidePopup = false
    };
    static Task<> CreatePopup(const MetaContentsInfo* metaInfo, int curStageNum); // null: a stage of the road
    static Task<> OpenSample() { return CreatePopup(nullptr, 0); }

    void SetInfo(const MetaContentsInfo* metaInfo, int curStageNum);
    std::optional<GuideStep> Best() const; // what it says that helps most: until it closes, the pointer keeps to that
    void OnClickCancelButton() override;
    void OnClickMoveToTraining() { MoveTo("CharacterTrainingPopup"); }
    void OnClickMoveToTactics() { MoveTo("TacticsPopup"); }
    void OnClickMoveToEquipment() { MoveTo("EquipmentPopup"); }
    void OnClickMoveToShop() { MoveTo("ShopPopup"); }
    void OnClickMoveToDungeon() { MoveTo("ContentsPopup"); }
    void OnClickMoveToHideout() { MoveTo("AjitoPopup"); }
    void OnClickMoveToBest();
    void OnEnabled() override;

    FIELDS(CommonPopup, _descSwtich, _stageNameText, bossText, adviceText, hero, _moveToTrainingBtn, _moveToTacticsBtn, _moveToEquipmentBtn, _moveToShopBtn,
        moveToDungeonBtn, moveToHideoutBtn, moveToBestBtn)
    OPERATIONS(ContentsFailPopup, CommonPopup, OnClickMoveToTraining, OnClickMoveToTactics, OnClickMoveToEquipment, OnClickMoveToShop, OnClickMoveToDungeon,
        OnClickMoveToHideout, OnClickMoveToBest)

private:
    void MoveTo(std::string_view popup);
    void ShowAdvice();
    void OnClickCloseBtn(Handler<> onStageChange); // the first one counts
    void ReturnToRoad(std::string_view fadeDepth, std::function<void(ContentsFailPopup&)> whenDark);
    void CloseNow() { CommonPopup::OnClickCancelButton(); }
    LifeTask Tick(CancelToken closed);

    const MetaContentsInfo* metaInfo = nullptr;
    std::shared_ptr<const GuideStep> best;
    CancelSource tickCts;
    bool _isChangedStage = false, _isClickCloseBtn = false;
    Needed<SwitchComponent> _descSwtich;
    Needed<Label> _stageNameText;
    Needed<Label> bossText, adviceText;
    Needed<Figure> hero;
    Needed<GameObject> _moveToTrainingBtn, _moveToTacticsBtn, _moveToEquipmentBtn, _moveToShopBtn, moveToDungeonBtn, moveToHideoutBtn, moveToBestBtn;
};
