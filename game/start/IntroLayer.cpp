/*
 * Plays a scripted scene with pooled fighters whose own control is switched off, then hands over
 * to the running game. Enter sets the stage and starts PlayNextStep, which takes one entry of the
 * script, moves the camera, opens the balloon, starts the action, waits and calls itself for the
 * next. Two cancel sources keep the pace apart from the action: setpCTS ends the wait of a step,
 * clearCTS the follow-ups on animations, so a tap hurries the script without cutting off a blow.
 * The script's end and the skip button meet in StartGame, and LeaveStage gives the fighters back
 * before GameUtils::GameStart runs.
 */
#include "start/IntroLayer.h"
#include "battle/CameraUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "engine/AnimationController.h"
#include "engine/Canvas.h"
#include "engine/FollowCamera.h"
#include "engine/Loop.h"
#include "engine/Template.h"
#include "framework/FadePopup.h"
#include "framework/GameUtils.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SoundManager.h"
#include "framework/TargetFollower.h"
#include "framework/UIButton.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"
#include "start/GameStart.h"
#include "start/LoadingLayer.h"

COMPONENT(IntroLayer)

static constexpr const char* exclamationPoint = "templates/effects/ExclamationPoint";
static constexpr const char* whirl = "templates/effects/SkillHoejeongyeok_2";
static constexpr const char* dust = "templates/effects/Dust";
static constexpr const char* deathBurst = "figures/effects/death";
static const NeededTemplates templates{ [] {
    return std::vector{ NeededTemplate::With<IntroLayer>("templates/layers/IntroLayer"), NeededTemplate::With<TargetFollower>(exclamationPoint),
        NeededTemplate::With<BattleEffect>(whirl), NeededTemplate::With<BattleEffect>(dust) };
} };

// Where everybody stands, and where the camera shows all of it. The balloons' places are meant for this view.
static constexpr Vec3 heroPlace{ 1.5f, 2 }, strikePlace{ 3, 2 };
// In the order of introCharacter_Enemy_0 to _2. The one in the middle of this list is the one who
// speaks.
static constexpr Vec3 enemyPlaces[] = { { 3.5f, 2 }, { 5.5f, 2.5f }, { 5, 1.27f } };
static constexpr Vec2 viewPlace{ 3, 3.2f };
static constexpr float viewHalfHeight = 7.68f;
static constexpr Vec3 overHead{ 0, 2.3f };
static const Name idle = "idle_01";

// The type also picks the sound: 1 is spoken, anything else shouted.
struct IntroLayer::Line {
    int dialogType;
    const char* localId;
    // From the middle of the view, in units of a picture 1920 high. A negative x gives the line to
    // the hero, any other to introCharacter_Enemy_1.
    Vec2 place;
    float arrowX;
};
struct IntroLayer::Shot {
    Vec2 place;
    float halfHeight;
    float seconds; // until the camera is there
    Ease ease = Ease::InOutSine;
};
// PlayNextStep goes through it in this order: the shot, the line, the act, then the seconds.
struct IntroLayer::Step {
    Line line; // none without an id
    // Counted from when the balloon is open and the act has begun, so the time for opening it
    // comes on top.
    float seconds;
    void (*act)(IntroLayer& self);
    Shot shot;
};
// Without taps the waits add up to 10.5 s, after the one second that Enter waits first. A line's
// address is handed to Say, which may outlive the layer; that works because this table is static.
const IntroLayer::Step IntroLayer::script[] = {
    { { 1, "cinematic_2", { -198.5f, 160 }, 0 }, 2, nullptr, { { 2.9f, 3.4f }, 5.8f, 2 } },
    { { 1, "cinematic_3", { -148.5f, 160 }, -50.5f }, 2, [](IntroLayer& self) { self.ShowSword().Forget(); }, { { 2.3f, 3.4f }, 4.9f, 0.45f } },
    { { 2, "cinematic_4", { 127, 262 }, 50 }, 2, [](IntroLayer& self) { self.Threaten().Forget(); }, { { 4.2f, 3.6f }, 5.2f, 0.3f, Ease::OutCubic } },
    { { 1, "cinematic_5", { -198, 160 }, 0 }, 0.5f, [](IntroLayer& self) { self.PlayStep4Direction().Forget(); },
        { { 3.2f, 3.3f }, 5.4f, 0.14f, Ease::OutCubic } },
    { {}, 1, [](IntroLayer& self) { self.Startle(); }, { { 5.1f, 3.8f }, 4.2f, 0.35f, Ease::OutBack } },
    { { 2, "cinematic_6", { -129, 160 }, -70 }, 3, [](IntroLayer& self) { self.Flee().Forget(); }, { { 4.2f, 3.5f }, 6.2f, 0.6f, Ease::OutCubic } },
};

Task<Ref<IntroLayer>> IntroLayer::ChangeLayer()
{
    const Ref<CommonLayer> layer = co_await LayerManager::Instance()->ChangeLayer(FILE_PATH);
    co_return dynamic_cast<IntroLayer*>(layer.Get());
}

void IntroLayer::OnCreated()
{
    nextButton->onClick.Add({ this, &IntroLayer::ClickNextButton });
    skipButton->onClick.Add({ this, &IntroLayer::ClickSkipButton });
}

// It may run far below zero; the next button just asks whether it is above.
void IntroLayer::OnFrame() { remainTouchLockTime -= static_cast<float>(GameTime::Delta()); }

void IntroLayer::OnDestroyed()
{
    // The view was created on its own, so the layer has to remove it itself.
    if (view)
        view->Destroy();
}

// --- who plays --------------------------------------------------------------------------------------------------------

IntroLayer::IntroCharacter::IntroCharacter(CharacterController* controller) : characterController(controller)
{
    // Without a controller all three references stay empty, and the steps pass over such a
    // character. A missing enemy therefore doesn't stop the scene.
    if (!controller)
        return;
    // Controller and animator stay off until Release. Whoever takes a character has to release
    // him, or he would come into the game, or out of the pool again, unable to act.
    controller->SetOn(false);
    animator = controller->Object().GetInChildren<AnimationController>();
    if (animator)
        animator->SetOn(false);
    skeletonAnimation = controller->Object().GetInChildren<Figure>();
    if (skeletonAnimation)
        skeletonAnimation->Play(idle, { .loop = Figure::PlayOptions::Looping });
}

void IntroLayer::IntroCharacter::Release() const
{
    if (characterController) {
        // Runs and shakes may still be moving him; they would go on pulling at him in the game.
        characterController->SetOn(true);
        Tween::KillAll(characterController->Object());
    }
    if (animator)
        animator->SetOn(true);
}

EnemyControllerBase* IntroLayer::CreateEnemy(Name themeName, Vec3 spawnPos)
{
    const MetaEnemyThemeInfo* theme = EnemyUtils::FindEnemyThemeInfo(themeName);
    auto* enemy = theme ? ObjectPoolManager::Instance()->CreateObject<EnemyControllerBase>(theme->prefabPath, theme->prefabPath, nullptr) : nullptr;
    if (!enemy)
        return nullptr;
    enemy->Object().SetPosition(spawnPos);
    // Each enemy gets an info object of his own, made from entry 1 whatever his theme is.
    enemy->SetInfo(std::make_shared<MetaEnemyInfo>(EnemyUtils::FindEnemyInfo(1)), theme, {});
    return enemy;
}

LifeTask IntroLayer::Enter()
{
    const CancelToken token = setpCTS.Token();
    MapUtils::ChangeMap("stage01");
    CameraUtils::SetCameraZoomDepth(0, false);

    PlayerController* hero = PlayerUtils::SpawnPlayer();
    introCharacter_Player = IntroCharacter(hero);
    if (hero) {
        hero->Object().SetPosition(heroPlace);
        hero->ShowHpBar(false);
    }

    IntroCharacter* enemies[] = { &introCharacter_Enemy_0, &introCharacter_Enemy_1, &introCharacter_Enemy_2 };
    const Name themes[] = { "stage00_0", "stage02_1", "stage01_1" };
    for (int i = 0; i < 3; i++) {
        *enemies[i] = IntroCharacter(CreateEnemy(themes[i], {}));
        // Empty if the theme is unknown or the pool gave nothing. The x scale of -1 mirrors him;
        // Flee sets it to 1 when he turns to run.
        if (const auto& enemy = enemies[i]->characterController) {
            enemy->Object().SetPosition(enemyPlaces[i]);
            enemy->Object().SetLocalScale({ -1, 1, 1 });
        }
    }

    view = GameObject::Create("IntroView");
    view->SetPosition({ 0.2f, 3.9f });
    // From here on the camera is moved by moving the view, which is what Film does.
    if (FollowCamera* camera = State<Scene>().Find<FollowCamera>())
        camera->target = view;
    Film({ { 2.7f, 3.8f }, 6.2f, 1.1f });
    Arrive().Forget();

    // Whoever led here may have left the screen covered. Covers that aren't active are left alone.
    for (const auto& popup : PopupManager::Instance()->Popups())
        if (auto* curtain = dynamic_cast<FadePopup*>(popup.Get()); curtain && curtain->Object().IsActive())
            curtain->FadeIn().Forget();
    SoundManager::Instance()->PlayBgmWithLocalId("Bgm_Intro", "BGM");

    // Far longer than the second waited below; PlayNextStep then sets its own short lock. The skip
    // button doesn't ask for it.
    remainTouchLockTime = 100; // until the first line
    // A skip in this second renews setpCTS and so cancels the wait. The script then doesn't start
    // behind the curtain.
    if (co_await GameTime::Delay(1, token) == Wait::Cancelled)
        co_return;
    step = 0;
    PlayNextStep().Forget();
}

// --- the script -------------------------------------------------------------------------------------------------------

// The token is taken first: a tap that comes while the balloon still opens ends this step too, or two would run side by side.
LifeTask IntroLayer::PlayNextStep()
{
    const CancelToken token = setpCTS.Token();
    // The counter moves on before anything is awaited, so a tap during this step finds the next
    // one.
    const int present = step++;
    remainTouchLockTime = 0.1f;
    // With six entries the seventh call, present = 6, starts the game. Later calls fall through to
    // the return below.
    if (present == std::size(script))
        StartGame();
    if (present >= static_cast<int>(std::size(script)))
        co_return;

    const Step& now = script[present];
    Film(now.shot);
    if (now.line.localId) {
        co_await Say(this, &now.line, token);
        // A tap or the end came while the balloon opened. The act of this step is then left out,
        // since the next step or the curtain has taken over.
        if (token.IsCancelled())
            co_return;
    }
    // Not awaited: an act may last longer than its step, as Flee does.
    if (now.act)
        now.act(*this);
    if (co_await GameTime::Delay(now.seconds, token) == Wait::Cancelled)
        co_return;
    if (now.line.localId && dialogPopup)
        PopupManager::Instance()->HidePopup(dialogPopup.Get());
    PlayNextStep().Forget();
}

// Opens the line's balloon. It goes on after the layer, since a balloon that opens late has to be hidden again.
Task<> IntroLayer::Say(Ref<IntroLayer> self, const Line* line, CancelToken token)
{
    const Ref<DialogBoxPopup> popup = co_await DialogBoxPopup::CreatePopup(line->dialogType, line->localId, line->place, line->arrowX);
    if (!popup)
        co_return;
    // The layer may be gone or on its way out by now, and nobody else would close this balloon.
    if (!self || self->isStartingGame) {
        PopupManager::Instance()->HidePopup(popup.Get());
        co_return;
    }
    self->dialogPopup = popup;
    SoundManager::PlayBattle(line->dialogType == 1 ? "Sfx_Intro_Speak" : "Sfx_Intro_Shout");
    const bool isHero = line->place.x < 0;
    const auto& speaker = isHero ? self->introCharacter_Player.animator : self->introCharacter_Enemy_1.animator;
    const Vec2 stand = isHero ? heroPlace.XY() : enemyPlaces[1].XY();
    // Turns the place in the script into an offset from the speaker. One unit is 2 * 7.68 / 1920 =
    // 0.008, so { -198.5, 160 } becomes { -1.588, 1.28 }; plus the view's { 3, 3.2 } and minus the
    // hero's { 1.5, 2 } that is { -0.088, 2.48 }, just above him. It counts from his planned
    // place, not from where he is now, so the balloon keeps its distance when he moves.
    if (speaker && !token.IsCancelled())
        popup->Follow(speaker->Object(), viewPlace + line->place * (2 * viewHalfHeight / 1920) - stand);
}

void IntroLayer::ClickNextButton()
{
    // Each step locks the button for 0.1 s, so a double tap doesn't swallow two lines.
    if (remainTouchLockTime > 0 || isStartingGame)
        return;
    // First the old wait is ended, then the next step takes its token. The other way round the new
    // step would be cancelled at once.
    setpCTS.Renew();
    PlayNextStep().Forget();
}

void IntroLayer::ClickSkipButton()
{
    // No lock here: a skip counts at any time, and StartGame ignores the second one.
    setpCTS.Renew();
    StartGame();
}

LifeTask IntroLayer::PlayAnim(Ref<Figure> skeletonAnimation, Name AnimName, float duration)
{
    if (!skeletonAnimation)
        co_return;
    skeletonAnimation->Play(AnimName, { .loop = Figure::PlayOptions::Once });
    // Back to idle only if this animation is still the one playing; a later step may have started
    // another, which must not be cut off. The wait hangs on clearCTS, so a tap for the next line
    // doesn't end it.
    if (co_await GameTime::Delay(duration, clearCTS.Token()) == Wait::Done && skeletonAnimation && skeletonAnimation->Playing() == AnimName)
        skeletonAnimation->Play(idle, { .loop = Figure::PlayOptions::Looping });
}

// --- what they do -----------------------------------------------------------------------------------------------------

void IntroLayer::Film(const Shot& shot)
{
    // The last shot may still be moving or drifting, and two tweens would pull at the same camera.
    filming.Kill();
    Camera* camera = State<Scene>().Find<Camera>();
    if (!camera || !view)
        return;
    const Vec2 screen = Screen::Size();
    // At 1080 x 1920 the factor is 1. At 1080 x 2400 it is 21600 / 17280 = 1.25, so a half height
    // of 5.8 becomes 7.25. Wider screens stay at 1 and just show more at the sides.
    const float halfHeight = shot.halfHeight * std::max(1.0f, screen.y * 9 / (screen.x * 16)); // a slim screen shows as much from side to side
    filming =
        Tween::Start(Alive())
            .Append(To::Position(*view, shot.place, shot.seconds, shot.ease))
            .Join(To::HalfHeight(*camera, halfHeight, shot.seconds, shot.ease))
            .Append(To::HalfHeight(*camera, halfHeight * 0.92f, 3, Ease::OutSine)); // it never quite stands still
}

void IntroLayer::Flash(float strength, float seconds)
{
    flash->SetAlpha(strength);
    Tween::Start(Alive()).Append(To::Alpha(*flash, 0, seconds));
}

// The hero comes along the road and stops before the three.
LifeTask IntroLayer::Arrive()
{
    // These names refer to the layer's own fields, so the check after the wait notices a figure
    // that has gone meanwhile.
    const auto& [hero, animator, figure] = introCharacter_Player;
    if (!hero || !figure)
        co_return;
    // He starts at x = -4 and stands at 1.5 after 0.9 s, shortly before the first line comes at
    // one second.
    constexpr float way = 5.5f, seconds = 0.9f;
    hero->Object().SetPosition(heroPlace - Vec3{ way, 0 });
    Tween::Start(Alive()).Append(To::LocalX(hero->Object(), heroPlace.x, seconds, Ease::OutSine));
    figure->Play("run", { .loop = Figure::PlayOptions::Looping });
    if (co_await GameTime::Delay(seconds, clearCTS.Token()) == Wait::Cancelled || !figure || !hero)
        co_return;
    figure->Play(idle, { .loop = Figure::PlayOptions::Looping });
    EffectUtils::Show(dust, hero->Object().Position());
}

LifeTask IntroLayer::ShowSword()
{
    PlayAnim(introCharacter_Player.skeletonAnimation, "skill_01", 0.9f).Forget();
    SoundManager::PlayBattle("Sfx_Player_Dash");
    // The blow lands 0.48 s into the animation; sound and flinching wait for it.
    if (co_await GameTime::Delay(0.48, clearCTS.Token()) == Wait::Cancelled)
        co_return;
    SoundManager::PlayBattle("Sfx_Player_Atk_1");
    for (const IntroCharacter* enemy : { &introCharacter_Enemy_0, &introCharacter_Enemy_1, &introCharacter_Enemy_2 })
        PlayAnim(enemy->skeletonAnimation, "hit_01", 0.3f).Forget();
}

LifeTask IntroLayer::Threaten()
{
    PlayAnim(introCharacter_Enemy_0.skeletonAnimation, "attack_01", 0.5f).Forget();
    PlayAnim(introCharacter_Enemy_1.skeletonAnimation, "attack_01", 1).Forget();
    PlayAnim(introCharacter_Enemy_2.skeletonAnimation, "attack_01", 0.9f).Forget();
    // The longest of the three attacks takes a second, but shake and sound belong to this moment
    // within it.
    if (co_await GameTime::Delay(0.46, clearCTS.Token()) == Wait::Cancelled)
        co_return;
    CameraUtils::StartShake(0.25f, 2); // the mallet comes down
    SoundManager::PlayBattle("Sfx_Battle_HitHeavy");
}

static void ShowExclamation(CharacterController& over, bool isFollowing)
{
    auto* mark = ObjectPoolManager::Instance()->CreateObject<TargetFollower>(exclamationPoint, exclamationPoint, nullptr);
    if (!mark)
        return;
    // Switched off, the mark stays where it is put below and is taken away after 0.3 s. Switched
    // on, it goes with its target.
    mark->SetOn(isFollowing); // without a target it would go at once
    mark->target = over.Object();
    mark->margin = overHead;
    if (!isFollowing)
        EffectUtils::AutoDisable(&mark->Object(), 0.3f);
    mark->Object().SetPosition(over.Object().Position() + overHead);
    // The mark comes from the pool and may still carry the scale of its last use.
    mark->Object().SetLocalScale({ 1, 1, 1 });
}

LifeTask IntroLayer::PlayStep4Direction()
{
    PlayAnim(introCharacter_Player.skeletonAnimation, "attack_02", 0.33333f).Forget();
    if (const auto& hero = introCharacter_Player.characterController) {
        EffectUtils::Show(whirl, strikePlace);
        EffectUtils::Show(dust, hero->Object().Position());
        // He darts from 1.5 to 2.3 in a tenth of a second and stops short of the enemy at 3.5.
        Tween::Start(Alive()).Append(To::LocalX(hero->Object(), strikePlace.x - 0.7f, 0.1f));
    }
    Ref<Afterimage> trail;
    if (const auto& body = introCharacter_Player.animator)
        trail = body->Get<Afterimage>();
    if (trail)
        trail->SetOn(true);
    SoundManager::PlayBattle("Sfx_Player_Dash");
    const Wait end = co_await GameTime::Delay(0.2, clearCTS.Token());
    // Before the check for a cancelled wait, or a skip in this moment would leave the trail on the
    // hero for the game.
    if (trail)
        trail->SetOn(false);
    if (end == Wait::Cancelled)
        co_return;
    if (const auto& struck = introCharacter_Enemy_0.characterController) {
        EffectUtils::Show(deathBurst, struck->Object().Position() + struck->center);
        // Only hidden: the reference stays, so LeaveStage can still release him.
        struck->Object().SetActive(false);
    }
    Flash(0.2f, 0.2f);
    CameraUtils::StartShake(0.3f, 2.5f);
    SoundManager::PlayBattle("Sfx_Battle_HitHeavy");
    // It comes after 0.2 s and lasts 0.3 s, so it is gone when the step's half second is over.
    if (const auto& witness = introCharacter_Enemy_1.characterController)
        ShowExclamation(*witness, false); // until the next step shows one that stays with him
    SoundManager::PlayBattle("Sfx_Intro_Startle");
}

void IntroLayer::Startle()
{
    const auto& witness = introCharacter_Enemy_1.characterController;
    if (!witness)
        return;
    ShowExclamation(*witness, true);
    Tween::Start(Alive()).Append(To::Shake(witness->Object(), 0.9f, { .strength = 0.08f, .vibrations = 20, .randomness = 0, .fadesOut = false }));
}

LifeTask IntroLayer::Flee()
{
    const auto& [coward, animator, figure] = introCharacter_Enemy_1;
    if (!coward)
        co_return;
    coward->Object().SetLocalScale({ 1, 1, 1 });
    // Otherwise the shake from Startle would work against the run, since both move the same
    // object.
    Tween::KillAll(coward->Object()); // he may still tremble
    // The run takes 4 s, but the step waits only 3; Release ends what is left of it.
    Tween::Start(Alive()).Append(To::LocalX(coward->Object(), coward->Object().Position().x + 15, 4));
    if (figure)
        figure->Play("run", { .speed = 2, .loop = Figure::PlayOptions::Looping });
    if (const auto& third = introCharacter_Enemy_2.skeletonAnimation)
        third->Play("death_01", { .loop = Figure::PlayOptions::Once });

    // The hero still has to know.
    if (co_await GameTime::Delay(1.8, clearCTS.Token()) == Wait::Cancelled)
        co_return;
    const auto& [hero, heroAnimator, heroFigure] = introCharacter_Player;
    if (!hero || !heroFigure)
        co_return;
    heroFigure->Play("run", { .loop = Figure::PlayOptions::Looping });
    // He sets off after 1.8 s and needs another 1.8, so he is still running when the step's 3 s
    // are over and the curtain comes.
    Tween::Start(Alive()).Append(To::LocalX(hero->Object(), 14, 1.8f, Ease::InSine));
}

// --- the end ----------------------------------------------------------------------------------------------------------

void IntroLayer::StartGame()
{
    // The last step and any number of taps on skip may arrive here; the first one starts the
    // leave.
    if (!std::exchange(isStartingGame, true))
        LeaveStage(this).Forget();
}

// Static and with a reference, because GameStart changes the layer while this still runs. After
// that call self isn't used any more.
Task<> IntroLayer::LeaveStage(Ref<IntroLayer> self)
{
    const WindowsInTurn inTurn; // until somebody speaks
    // Ends the waiting step and the follow-ups of the acts, so nothing new moves on the stage
    // while the curtain falls.
    self->setpCTS.Renew();
    self->clearCTS.Renew();
    const Ref<FadePopup> curtain = co_await FadePopup::CreatePopup(UIUtils::DEPTH_50);
    if (curtain)
        co_await curtain->FadeOut();
    if (!self)
        co_return;
    self->filming.Kill();
    CameraUtils::SetCameraZoomDepth(1, false);
    PopupManager::Instance()->HidePopup<DialogBoxPopup>();
    // Marked before the save is asked for, so that the save already finds the prologue done.
    PlayerUtils::SetPrologueClear();
    ServerSaveUtils::UpdateServerInfos("IntroLayer");

    // Before GameStart, which needs a hero who acts by himself again.
    self->introCharacter_Player.Release();
    if (auto* hero = dynamic_cast<PlayerController*>(self->introCharacter_Player.characterController.Get()))
        hero->ShowHpBar(true);
    for (const IntroCharacter* enemy : { &self->introCharacter_Enemy_0, &self->introCharacter_Enemy_1, &self->introCharacter_Enemy_2 }) {
        // Also for the one struck down: he is hidden already, but his controller and animator are
        // still off.
        enemy->Release();
        if (enemy->characterController)
            enemy->characterController->Object().SetActive(false);
    }

    try {
        co_await GameUtils::GameStart();
    } catch (...) { // whatever has failed, nobody is left in the dark
        Loop::LogCaught("IntroLayer");
    }
    // Reached after a failure too, since the catch above swallows it.
    if (curtain)
        co_await curtain->FadeIn();
    for (const WelcomeStep step : { WelcomeStep::Mail, WelcomeStep::Tutorial }) // nothing is offered to a newcomer yet
        co_await RunSteps<WelcomeSteps>(step, step);
}
