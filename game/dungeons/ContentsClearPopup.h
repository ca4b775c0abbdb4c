#pragma once
#include "battle/ContentsRuns.h"
#include "framework/PopupManager.h"

class AutoChallengeSwitch;
class HeroDisplay;
class Label;
class Particles;
class PriceDisplay;
class SlotGenerator;

// A victory: what it was, what it brought, and how it goes on. It only tells; all has been settled and saved before it opens. After five
// seconds the next run begins by itself, if the player wants that, else the road does.
class ContentsClearPopup : public CommonPopup {
public:
    static constexpr PopupKind kind{ .path = "templates/dungeons/ContentsClearPopup", .IsSaveWhenHidePopup = false };
    static Task<Ref<ContentsClearPopup>> CreatePopup(ContentsResult result) { return PopupManager::ShowPopup<ContentsClearPopup>(std::move(result)); }
    static Task<> OpenSample();

    void SetInfo(const ContentsResult& result);
    void OnClickChallenge();
    void OnClickCancelButton() override;
    void Hide(bool isForceNotSave) override; // whatever hides it, the hero doesn't stay behind

    void OnCreated() override;
    FIELDS(CommonPopup, bannerText, _stageNameText, _newRecordGbj, victor, _rewardGenerator, _rewardEmptyGbj, _challengeGbj, autoChallenge,
        _remainAutoChallengeTimeText, challengeText, _enterPrice, _effect, questDone, questTitle, questText)
    OPERATIONS(ContentsClearPopup, CommonPopup, OnClickChallenge)

private:
    void ShowQuest();
    void ShowChallenge(const ContentsResult& result);
    void RefreshWayBack(); // the pointer stands there, unless the next run is worth it or begins by itself
    void RefreshAutoChallengeTime();
    LifeTask Tick(CancelToken closed);
    void GoOn(); // the time to choose is over
    void ReturnToRoad(std::string_view fadeDepth, Handler<> whenDark);

    Needed<Label> bannerText, _stageNameText, _remainAutoChallengeTimeText, challengeText, questTitle, questText;
    Needed<GameObject> _newRecordGbj, _rewardEmptyGbj, questDone;
    std::vector<Ref<GameObject>> _challengeGbj; // all that belongs to the next run
    Needed<HeroDisplay> victor;
    Needed<SlotGenerator> _rewardGenerator;
    Needed<AutoChallengeSwitch> autoChallenge;
    Needed<PriceDisplay> _enterPrice;
    Needed<Particles> _effect;
    const MetaContentsInfo* _metaInfo = nullptr;
    double _remainTime = 0; // seconds until it goes on by itself
    bool canGoOn = false, isEnough = false;
    bool _isChangedStage = false; // another fight is under way
    bool isNextRun = false;       // and it is the next run
    CancelSource tickCts;
};
