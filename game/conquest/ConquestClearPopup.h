#pragma once
#include "data/ConquestTables.h"
#include "framework/PopupManager.h"

class HeroDisplay;
class Label;
class Particles;

// The end of a fight for a fort. After five seconds the hero goes back to the road; once the player closes it he is asked whether a new
// record shall count.
class ConquestClearPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestClearPopup", .IsSaveWhenHidePopup = false };
    static Task<> OpenSample();

    void SetInfo(const MetaContentsConquestInfo* node, double score);
    void OnClickCancelButton() override;

    FIELDS(CommonPopup, _stageNameText, _scoreText, _newRecordGbj, _effect, heroView)

private:
    LifeTask Tick(CancelToken closed);
    LifeTask AskWhetherItCounts();
    LifeTask OnCloseAskNewRecord(bool isConfirm);
    void ReturnToRoad(std::string_view fadeDepth, Handler<> whenDark);
    void Leave(const char* reason = nullptr); // that the score doesn't count

    Needed<Label> _stageNameText, _scoreText;
    Needed<GameObject> _newRecordGbj;
    Needed<Particles> _effect;
    Needed<HeroDisplay> heroView;
    const MetaContentsConquestInfo* _metaConquestInfo = nullptr;
    double _score = 0;
    bool _isChangedStage = false; // the hero is on the road again
    bool isBusy = false;          // the server or the player is being asked
    CancelSource tickCts;
};

// Whether the score shall hold the fort, and how it would stand there.
class ConquestAskUploadNewRecord : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/conquest/ConquestAskUploadNewRecord", .IsSaveWhenHidePopup = false };
    static Task<> OpenSample();

    void SetInfo(const MetaContentsConquestInfo* node, int expectedRank, const std::string& score, Handler<bool> onConfirm); // a rank of 0 isn't known
    void OnClickConfirm() { Close(true); }
    void OnClickCancelButton() override { Close(false); }
    bool ClosesBeside() const override { return false; } // the record would be lost
    FIELDS(CommonPopup, _expectedRankText, _scoreText)
    OPERATIONS(ConquestAskUploadNewRecord, CommonPopup, OnClickConfirm)

private:
    void Close(bool isConfirm);

    Needed<Label> _expectedRankText, _scoreText;
    Handler<bool> _onConfirm;
};
