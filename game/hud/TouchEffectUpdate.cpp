#include "hud/TouchEffectUpdate.h"
#include "data/GlobalValueUtils.h"
#include "engine/Canvas.h"
#include "engine/Input.h"
#include "engine/Particles.h"
#include "engine/Template.h"
#include "framework/ObjectPoolManager.h"
#include "framework/SelfDisable.h"
#include "framework/SettingUtils.h"
#include "framework/SoundManager.h"
#include "framework/UIRoot.h"
#include "hud/MainUI_RightMenuPopup.h"
#include "player/PlayerUtils.h"
#include "start/LoadingLayer.h"
#include "start/LoginLayer.h"
#include "start/PrologueLayer.h"

COMPONENT(TouchEffectUpdate)
static const NeededTemplates templates{ [] { return std::vector{ NeededTemplate::With<SelfDisable>(TouchEffectUpdate::TouchEffectPath) }; } };

float& TouchEffectUpdate::CurrSleepTime()
{
    struct Idle {
        float seconds = 0;
    };
    return State<Idle>().seconds;
}

void TouchEffectUpdate::OnFrame()
{
    if (Input::IsPointerDown())
        ShowTouch();
    if (Input::IsUsed() || Input::Arrows() != Vec2{} || State<GlobalValues>()._isAutoSummon) // he plays, steers or watches
        CurrSleepTime() = 0;
    if (CurrSleepTime() < AUTO_SLEEP_TIME)
        CurrSleepTime() += static_cast<float>(GameTime::Delta());
    else if (const auto openSleepScreen = RightMenu::At(RightMenuButton::Sleep); openSleepScreen && MaySleep())
        openSleepScreen();
}

void TouchEffectUpdate::ShowTouch()
{
    CurrSleepTime() = 0;
    SoundManager::PlayUI("Sfx_UI_TouchScreen");
    const auto* canvas = Object().GetInParents<Canvas>();
    if (auto* effect = ObjectPoolManager::Instance()->CreateObject<SelfDisable>(TouchEffectPath, TouchEffectPath, &Object()); effect && canvas)
        effect->Object().SetPosition(canvas->FromPixels(Input::PointerPixels()));
}

bool TouchEffectUpdate::MaySleep()
{
    return State<SettingUtils>().autoSleepOn && PlayerUtils::IsPrologueClear() && !UIRoot::IsSleepModeOn()
        && !LayerManager::Instance()->IsOn<PrologueLayer, LoginLayer, LoadingLayer>();
}
