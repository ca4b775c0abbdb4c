#include "battle/CameraUtils.h"
#include "battle/EnemyControllerBase.h"
#include "engine/Canvas.h"
#include "engine/FollowCamera.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "framework/SaveUtils.h"
#include "framework/SettingUtils.h"
#include "framework/UIRoot.h"

COMPONENT(CameraTarget)

namespace {
struct BattleCamera {
    int zoomDepth = SaveUtils::Get(SaveUtils::ZOOM_DEPTH_KEY, 1);
    Ref<FollowCamera> camera;
    Tween zoom;
    int shakeNumber = 0, lookNumber = 0; // of the latest
    Ref<GameObject> followed;            // before it looked elsewhere

    FollowCamera* Find()
    {
        if (!camera)
            camera = State<Scene>().Find<FollowCamera>();
        return camera.Get();
    }
};

Task<> Shake(float duration, float power)
{
    BattleCamera& state = State<BattleCamera>();
    FollowCamera* camera = state.Find();
    if (!camera)
        co_return;
    const int number = ++state.shakeNumber;
    camera->frequency = 1.5f;
    camera->amplitude = power;
    co_await GameTime::Delay(duration);
    if (camera = state.Find(); camera && state.shakeNumber == number)
        camera->amplitude = camera->frequency = 0;
}
}

void CameraUtils::StartShake(float duration, float power)
{
    if (State<SettingUtils>().camShakeOn && !UIRoot::IsSleepModeOn())
        Shake(duration, power).Forget();
}

static Task<> Look(Ref<GameObject> there, float seconds, Vec2 aim)
{
    BattleCamera& state = State<BattleCamera>();
    FollowCamera* camera = state.Find();
    if (!camera || !camera->target || camera->target == there)
        co_return;
    if (!state.followed)
        state.followed = camera->target;
    camera->target = there;
    camera->aim = aim;
    const int number = ++state.lookNumber;
    co_await GameTime::Delay(seconds);
    if (state.lookNumber != number) // another look has taken its place
        co_return;
    const Ref<GameObject> followed = std::exchange(state.followed, {});
    if (camera = state.Find(); camera && (!camera->target || camera->target == there)) {
        camera->target = followed;
        camera->aim = {};
    }
}
void CameraUtils::LookAt(GameObject& there, float seconds, Vec2 aim) { Look(there, seconds, aim).Forget(); }

int CameraUtils::ZoomDepth() { return State<BattleCamera>().zoomDepth; }

float CameraUtils::GetCameraOrthographicSize(int zoomDepth) { return zoomDepth == 1 ? 9.6f : zoomDepth == 2 ? 11.52f : 7.68f; }

void CameraUtils::SetCameraZoomDepth(int depth, bool isAnim)
{
    BattleCamera& state = State<BattleCamera>();
    state.zoomDepth = depth;
    SaveUtils::Set(SaveUtils::ZOOM_DEPTH_KEY, depth);
    state.zoom.Kill();
    FollowCamera* follow = state.Find();
    Camera* camera = follow ? follow->Get<Camera>() : nullptr;
    if (!camera)
        return;
    const float size = GetCameraOrthographicSize(depth);
    if (isAnim)
        state.zoom = Tween::Start(camera->Alive()).Append(To::HalfHeight(*camera, size, 0.15f));
    else
        camera->halfHeight = size;
}

void CameraUtils::ChangeCameraZoomDepth() { SetCameraZoomDepth((ZoomDepth() + 1) % 3, true); }

void CameraTarget::OnLateFrame()
{
    constexpr float share = 0.4f, most = 1.4f, lag = 0.5f; // of the way to them; units; seconds
    const GameObject& hero = *Object().Parent();
    float way = 0;
    int count = 0;
    for (const EnemyControllerBase* enemy : State<EnemyField>().enemies)
        if (enemy->isBoss)
            way += enemy->Object().Position().x - hero.Position().x, count++;
    const float goal = count ? std::clamp(share * way / static_cast<float>(count), -most, most) : 0;
    lean = Lerp(lean, goal, 1 - std::exp(-static_cast<float>(GameTime::Delta()) / lag));
    const float side = hero.LocalScale().x < 0 ? -1.0f : 1.0f;
    Object().SetLocalPosition({ lean * side, Object().LocalPosition().y });
}
