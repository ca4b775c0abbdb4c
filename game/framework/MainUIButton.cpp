#include "framework/MainUIButton.h"
#include "framework/UIButton.h"

COMPONENT(MainUIButton)

static void Show(const Ref<GameObject>& element, bool isShown)
{
    if (element)
        element->SetActive(isShown);
}

void MainUIButton::Init(Handler<> onClicked)
{
    _onClicked = std::move(onClicked);
    ActiveBtn(false);
    Lock(false);
    ShowRedDot(false);
}

void MainUIButton::ActiveBtn(bool isActive)
{
    constexpr Color32 lit{ 0xFB, 0xE3, 0xA0, 255 }, unlit{ 0xF6, 0xEE, 0xDC, 255 };
    isOn = isActive;
    _onBtn->Object().SetActive(isOn);
    _offBtn->Object().SetActive(!isOn);
    Show(_onGbj, isOn);
    Show(_offGbj, !isOn);
    titleText->color = isOn ? lit : unlit;
}

void MainUIButton::Lock(bool isLock)
{
    Show(_lock, isLock);
    _onBtn->SetEnable(!isLock);
    _offBtn->SetEnable(!isLock);
}

void MainUIButton::ShowRedDot(bool isShow) { Show(_redDot, isShow); }

void MainUIButton::OnClickedOn()
{
    ActiveBtn(false);
    _onClicked();
}

void MainUIButton::OnClickedOff()
{
    ActiveBtn(true);
    _onClicked();
}
