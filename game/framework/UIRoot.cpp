#include "framework/UIRoot.h"
#include "engine/Context.h"
#include "framework/EventUtils.h"

COMPONENT(UIRoot)

namespace {
struct SleepMode {
    bool isOn = false;
};
}

bool UIRoot::IsSleepModeOn() { return State<SleepMode>().isOn; }

void UIRoot::OnSetUp()
{
    if (canvasScaler.empty())
        for (Canvas* canvas : Object().GetAllInChildren<Canvas>(GameObject::Hidden::Include))
            canvasScaler.push_back(canvas);
}

void UIRoot::OnCreated()
{
    EventUtils::Listen(Alive(), EventName::SleepModeStart, { this, &UIRoot::SleepModeStart });
    EventUtils::Listen(Alive(), EventName::SleepModeEnd, { this, &UIRoot::SleepModeEnd });
    RefreshMatchWidthOrHeight();
}

void UIRoot::RefreshMatchWidthOrHeight()
{
    constexpr float widestByWidth = 0.5625f; // 9:16
    const float match = Screen::Size().x / Screen::Size().y > widestByWidth ? 1 : 0;
    for (const auto& canvas : canvasScaler)
        if (canvas->match != match) {
            canvas->match = match;
            canvas->Fit();
        }
}

void UIRoot::SleepModeStart()
{
    for (const auto& object : sleepModeObjects)
        object->SetActive(false);
    for (const auto& canvas : sleepModeCanvases)
        canvas->SetOn(false);
    State<SleepMode>().isOn = true;
}

void UIRoot::SleepModeEnd()
{
    for (const auto& object : sleepModeObjects)
        object->SetActive(true);
    for (const auto& canvas : sleepModeCanvases)
        canvas->SetOn(true);
    State<SleepMode>().isOn = false;
}
