#pragma once
#include "engine/Handler.h"
#include "engine/Label.h"

class UIButton;

// An entry of the bottom bar: lit while its page is open. A tap changes that first and tells then.
class MainUIButton : public Component {
public:
    bool IsOn() const { return isOn; }
    void Init(Handler<> onClicked); // unlit and open
    void ActiveBtn(bool isActive);
    void Lock(bool isLock);
    void ShowRedDot(bool isShow);
    void OnClickedOn();
    void OnClickedOff();

    void OnCreated() override { ActiveBtn(isOn); }
    FIELDS(Component, _onBtn, _onGbj, _offBtn, _offGbj, _lock, _redDot, titleText, isOn)
    OPERATIONS(MainUIButton, Component, OnClickedOn, OnClickedOff)

private:
    Needed<UIButton> _onBtn, _offBtn;
    Ref<GameObject> _onGbj, _offGbj, _lock, _redDot;
    Needed<Label> titleText;
    bool isOn = false;
    Handler<> _onClicked;
};
