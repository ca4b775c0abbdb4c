#pragma once
#include "equipment/ArtifactUtils.h"
#include "framework/PopupManager.h"
#include <deque>

class ArtifactSlot;
class Label;
class RevealMotion;
class ScrollView;
class SlotGenerator;

// The artifacts that were collected, the common ones first. The best comes last and stands large among rays. It closes at a touch once all
// of them have shown themselves.
class GainArtifactPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/equipment/GainArtifactPopup", .depthTag = UIUtils::DEPTH_50, .IsSaveWhenHidePopup = false };
    // Nothing opens without any. `onClickCancel` runs once the player closes it.
    static Task<Ref<GainArtifactPopup>> CreatePopup(ArtifactUtils::ArtifactList artifactInfos, Handler<> onClickCancel);
    static Task<> OpenSample();

    struct Group {
        int artifactId = 0;
        ArtifactRarity rarity;
        int count = 0;
    };
    void SetInfo(std::vector<Group> groups, Handler<> onClickCancel);

    void Show() override;
    void OnClickCancelButton() override;
    void OnDisabled() override { gainItemCTS.Renew(); }
    FIELDS(CommonPopup, countText, slotGenerator, bestMotion, nameText)

private:
    LifeTask Reveal();
    void RevealNext();

    Needed<Label> countText, nameText;
    Needed<SlotGenerator> slotGenerator;
    Needed<RevealMotion> bestMotion;
    std::deque<RevealMotion*> awaited; // pieces that haven't shown themselves yet
    CancelSource gainItemCTS;
};
