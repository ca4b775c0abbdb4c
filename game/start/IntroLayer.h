#pragma once
#include "displays/DialogBoxPopup.h"
#include "engine/Tween.h"
#include "framework/LayerManager.h"

class AnimationController;
class CharacterController;
class EnemyControllerBase;
class Figure;
class UIButton;

// The short staged fight before a new player's first stage: the hero asks three enemies for the way. It goes on by itself or
// with each tap, and can be skipped at any moment; either way it ends in the start of the game, once.
class IntroLayer : public CommonLayer {
public:
    static Task<Ref<IntroLayer>> ChangeLayer();
    Name FilePath() const override { return FILE_PATH; }
    void EnterLayer() override { Enter().Forget(); }

    LifeTask PlayNextStep();
    void ClickNextButton();
    void ClickSkipButton();
    void StartGame();

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;
    FIELDS(CommonLayer, nextButton, skipButton, flash)

private:
    static constexpr const char* FILE_PATH = "templates/layers/IntroLayer";

    // One who plays a part. He doesn't act by himself until he is released, and then stands where he belongs.
    struct IntroCharacter {
        Ref<CharacterController> characterController;
        Ref<AnimationController> animator;
        Ref<Figure> skeletonAnimation;

        IntroCharacter() = default;
        explicit IntroCharacter(CharacterController* controller);
        void Release() const;
    };
    struct Line;
    struct Step;
    static const Step script[];

    LifeTask Enter();
    static EnemyControllerBase* CreateEnemy(Name themeName, Vec3 spawnPos);
    static Task<> Say(Ref<IntroLayer> self, const Line* line, CancelToken token);
    LifeTask PlayAnim(Ref<Figure> skeletonAnimation, Name AnimName, float duration);
    static Task<> LeaveStage(Ref<IntroLayer> self);

    // What happens in the steps.
    LifeTask Arrive();
    LifeTask ShowSword();
    LifeTask Threaten();
    LifeTask PlayStep4Direction();
    void Startle();
    LifeTask Flee();

    struct Shot;
    void Film(const Shot& shot);
    void Flash(float strength, float seconds);

    Needed<UIButton> nextButton, skipButton;
    Needed<Graphic> flash; // light over everything
    CancelSource setpCTS;  // ends the wait of the present step
    CancelSource clearCTS; // ends what follows on animations
    Ref<DialogBoxPopup> dialogPopup;
    int step = 0;                  // the next one
    float remainTouchLockTime = 0; // seconds in which the next button does nothing
    bool isStartingGame = false;
    IntroCharacter introCharacter_Player, introCharacter_Enemy_0, introCharacter_Enemy_1, introCharacter_Enemy_2;

    Ref<GameObject> view; // what the camera follows
    Tween filming;
};
