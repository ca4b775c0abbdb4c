#include "player/IntroLayer.h"
#include "battle/CameraUtils.h"
#include "battle/EffectUtils.h"
#include "battle/EnemyControllerBase.h"
#include "battle/EnemyUtils.h"
#include "battle/MapUtils.h"
#include "battle/PlayerController.h"
#include "battle/PlayerSpawn.h"
#include "engine/AnimationController.h"
#include "engine/FollowCamera.h"
#include "engine/Template.h"
#include "engine/Tween.h"
#include "framework/FadePopup.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SoundManager.h"
#include "framework/TargetFollower.h"
#include "framework/UIButton.h"
#include "player/LoadingLayer.h"
#include "player/PlayerUtils.h"
#include "player/ServerSaveUtils.h"

COMPONENT(IntroLayer)

static constexpr const char* exclamationPoint = "templates/effects/ExclamationPoint";
static constexpr const char* whirl = "templates/effects/SkillHoejeongyeok_2";
static constexpr const char* deathBurst = "figures/effects/death";
static const NeededTemplates templates{ [] {
    return std::vector{ NeededTemplate::With<IntroLayer>("templates/layers/IntroLayer"), NeededTemplate::With<TargetFollower>(exclamationPoint),
        NeededTemplate::With<BattleEffect>(whirl) };
} };

// Where everybody stands, and where the camera shows all of it. The balloons' places are meant for this view.
static constexpr Vec3 heroPlace{ 3, 2 }, heroBody{ -1.5f, 0 };
static constexpr Vec3 enemyPlaces[] = { { 3.5f, 2 }, { 5.5f, 2.5f }, { 5, 1.27f } };
static constexpr Vec2 viewPlace{ 3, 3.2f };
static constexpr float viewHalfHeight = 7.68f;
static constexpr Vec3 overHead{ 0, 2.3f };
static const Name idle = "idle_01";

struct IntroLayer::Line {
    int dialogType;
    const char* localId;
    Vec2 place;
    float arrowX;
};
struct IntroLayer::Step {
    Line line; // none without an id
    float seconds;
    void (IntroLayer::*act)();
};
const IntroLayer::Step IntroLayer::script[] = {
    { { 1, "cinematic_2", { -198.5f, 160 }, 0 }, 2, nullptr },
    { { 1, "cinematic_3", { -148.5f, 160 }, -50.5f }, 2, &IntroLayer::ShowSword },
    { { 2, "cinematic_4", { 127, 262 }, 50 }, 2, &IntroLayer::Threaten },
    { { 1, "cinematic_5", { -198, 160 }, 0 }, 0.5f, &IntroLayer::Strike },
    { {}, 1, &IntroLayer::Startle },
    { { 2, "cinematic_6", { -129, 160 }, -70 }, 3, &IntroLayer::Flee },
};

Task<Ref<IntroLayer>> IntroLayer::ChangeLayer()
{
    const Ref<CommonLayer> layer = co_await LayerManager::Instance()->ChangeLayer(FILE_PATH);
    co_return dynamic_cast<IntroLayer*>(layer.Get());
}

void IntroLayer::OnCreated()
{
    if (nextButton)
        nextButton->onClick.Add({ this, &IntroLayer::ClickNextButton });
    if (skipButton)
        skipButton->onClick.Add({ this, &IntroLayer::ClickSkipButton });
}

void IntroLayer::OnFrame() { remainTouchLockTime -= static_cast<float>(GameTime::Delta()); }

void IntroLayer::OnDestroyed()
{
    if (view)
        view->Destroy();
}

// --- who plays --------------------------------------------------------------------------------------------------------

IntroLayer::IntroCharacter::IntroCharacter(CharacterController* controller) : characterController(controller)
{
    if (!controller)
        return;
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
    if (characterController)
        characterController->SetOn(true);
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
    if (introCharacter_Player.animator)
        introCharacter_Player.animator->Object().SetLocalPosition(heroBody);

    IntroCharacter* enemies[] = { &introCharacter_Enemy_0, &introCharacter_Enemy_1, &introCharacter_Enemy_2 };
    const Name themes[] = { "stage00_0", "stage02_1", "stage01_1" };
    for (int i = 0; i < 3; i++) {
        *enemies[i] = IntroCharacter(CreateEnemy(themes[i], {}));
        if (const auto& enemy = enemies[i]->characterController) {
            enemy->Object().SetPosition(enemyPlaces[i]);
            enemy->Object().SetLocalScale({ -1, 1, 1 });
        }
    }

    view = GameObject::Create("IntroView");
    view->SetPosition(viewPlace);
    if (FollowCamera* camera = State<Scene>().Find<FollowCamera>())
        camera->target = view;

    for (const auto& popup : PopupManager::Instance()->Popups())
        if (auto* curtain = dynamic_cast<FadePopup*>(popup.Get()); curtain && curtain->Object().IsActive())
            curtain->FadeIn().Forget();
    SoundManager::Instance()->PlayBgmWithLocalId("Bgm_Intro", "BGM");

    remainTouchLockTime = 100; // until the first line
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
    const int present = step++;
    remainTouchLockTime = 0.1f;
    if (present == std::size(script))
        StartGame();
    if (present >= static_cast<int>(std::size(script)))
        co_return;

    const Step& now = script[present];
    if (now.line.localId) {
        co_await Say(this, &now.line, token);
        if (token.IsCancelled())
            co_return;
    }
    if (now.act)
        (this->*now.act)();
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
    if (!self || self->isStartingGame) {
        PopupManager::Instance()->HidePopup(popup.Get());
        co_return;
    }
    self->dialogPopup = popup;
    const bool isHero = line->place.x < 0;
    const auto& speaker = isHero ? self->introCharacter_Player.animator : self->introCharacter_Enemy_1.animator;
    const Vec2 stand = isHero ? (heroPlace + heroBody).XY() : enemyPlaces[1].XY();
    if (speaker && !token.IsCancelled())
        popup->Follow(speaker->Object(), viewPlace + line->place * (2 * viewHalfHeight / 1920) - stand);
}

void IntroLayer::ClickNextButton()
{
    if (remainTouchLockTime > 0 || isStartingGame)
        return;
    setpCTS.Renew();
    PlayNextStep().Forget();
}

void IntroLayer::ClickSkipButton()
{
    setpCTS.Renew();
    StartGame();
}

LifeTask IntroLayer::PlayAnim(Ref<Figure> skeletonAnimation, Name AnimName, float duration)
{
    if (!skeletonAnimation)
        co_return;
    skeletonAnimation->Play(AnimName, { .loop = Figure::PlayOptions::Once });
    if (co_await GameTime::Delay(duration, clearCTS.Token()) == Wait::Done && skeletonAnimation && skeletonAnimation->Playing() == AnimName)
        skeletonAnimation->Play(idle, { .loop = Figure::PlayOptions::Looping });
}

void IntroLayer::ShowSword()
{
    PlayAnim(introCharacter_Player.skeletonAnimation, "skill_01", 0.33333f).Forget();
}

void IntroLayer::Threaten()
{
    for (const IntroCharacter* enemy : { &introCharacter_Enemy_0, &introCharacter_Enemy_1, &introCharacter_Enemy_2 })
        PlayAnim(enemy->skeletonAnimation, "attack_01", 0.36666f).Forget();
}

static void ShowExclamation(CharacterController& over, bool isFollowing)
{
    auto* mark = ObjectPoolManager::Instance()->CreateObject<TargetFollower>(exclamationPoint, exclamationPoint, nullptr);
    if (!mark)
        return;
    mark->target = isFollowing ? &over.Object() : nullptr;
    mark->margin = overHead;
    mark->Object().SetPosition(over.Object().Position() + overHead);
    mark->Object().SetLocalScale({ 1, 1, 1 });
}

LifeTask IntroLayer::PlayStep4Direction()
{
    PlayAnim(introCharacter_Player.skeletonAnimation, "attack_02", 0.33333f).Forget();
    if (const auto& hero = introCharacter_Player.characterController)
        EffectUtils::Show(whirl, hero->Object().Position());
    if (co_await GameTime::Delay(0.2, clearCTS.Token()) == Wait::Cancelled)
        co_return;
    if (const auto& struck = introCharacter_Enemy_0.characterController) {
        EffectUtils::Show(deathBurst, struck->Object().Position() + struck->center);
        struck->Object().SetActive(false);
    }
    if (const auto& witness = introCharacter_Enemy_1.characterController)
        ShowExclamation(*witness, false);
}

void IntroLayer::Startle()
{
    if (const auto& witness = introCharacter_Enemy_1.characterController)
        ShowExclamation(*witness, true);
}

void IntroLayer::Flee()
{
    const auto& coward = introCharacter_Enemy_1.characterController;
    if (!coward)
        return;
    coward->Object().SetLocalScale({ 1, 1, 1 });
    Tween::Start(Alive()).Append(To::LocalX(coward->Object(), coward->Object().Position().x + 15, 4));
}

// --- the end ----------------------------------------------------------------------------------------------------------

void IntroLayer::StartGame()
{
    if (!std::exchange(isStartingGame, true))
        LeaveStage(this).Forget();
}

Task<> IntroLayer::LeaveStage(Ref<IntroLayer> self)
{
    self->setpCTS.Renew();
    self->clearCTS.Renew();
    const Ref<FadePopup> curtain = co_await FadePopup::CreatePopup(UIUtils::DEPTH_50);
    if (curtain)
        co_await curtain->FadeOut();
    if (!self)
        co_return;
    CameraUtils::SetCameraZoomDepth(1, false);
    PopupManager::Instance()->HidePopup<DialogBoxPopup>();
    PlayerUtils::SetPrologueClear();
    ServerSaveUtils::UpdateServerInfos("IntroLayer");

    const IntroCharacter& hero = self->introCharacter_Player;
    hero.Release();
    if (hero.animator)
        hero.animator->Object().SetLocalPosition({});
    if (auto* player = dynamic_cast<PlayerController*>(hero.characterController.Get()))
        player->ShowHpBar(true);
    for (const IntroCharacter* enemy : { &self->introCharacter_Enemy_0, &self->introCharacter_Enemy_1, &self->introCharacter_Enemy_2 }) {
        enemy->Release();
        if (enemy->characterController) {
            Tween::KillAll(enemy->characterController->Object());
            enemy->characterController->Object().SetActive(false);
        }
    }

    co_await GameStart::Run();
    if (curtain)
        curtain->FadeIn().Forget();
    if (const auto tutorial = WelcomeSteps::At(WelcomeStep::Tutorial))
        co_await tutorial();
}
