#include "framework/UIToggle.h"
#include "framework/SoundManager.h"
#include "framework/UIButton.h"

COMPONENT(UIToggle)
COMPONENT(UIToggleGroup)

void UIToggle::OnSetUp()
{
    if (!_btnOn && _gbjOn)
        _btnOn = _gbjOn->GetInChildren<UIButton>(GameObject::Hidden::Include);
    if (!_btnOff && _gbjOff)
        _btnOff = _gbjOff->GetInChildren<UIButton>(GameObject::Hidden::Include);
}

void UIToggle::OnCreated()
{
    SetIsOn(IsOn());
    _btnOn->onClick.Add({ this, &UIToggle::OnBtnOn });
    _btnOff->onClick.Add({ this, &UIToggle::OnBtnOff });
}

void UIToggle::Init(int place, Handler<UIToggle&> onBtn)
{
    _onBtn = std::move(onBtn);
    Index = place;
}

bool UIToggle::IsOn() const { return _gbjOn->IsActiveSelf(); }

void UIToggle::SetIsOn(bool isOn)
{
    _gbjOn->SetActive(isOn);
    _gbjOff->SetActive(!isOn);
}

void UIToggle::pInteractable(bool isInteractable)
{
    for (const auto& button : { _btnOn, _btnOff })
        button->SetEnable(isInteractable);
}

void UIToggle::OnBtnOn() { Tapped(false); }
void UIToggle::OnBtnOff() { Tapped(true); }

void UIToggle::Tapped(bool isOn)
{
    SetIsOn(isOn);
    if (_onBtn)
        _onBtn(*this);
    SoundManager::PlayUI("Sfx_UI_Toggle");
}

void UIToggleGroup::OnSetUp()
{
    if (_toggles.empty())
        for (UIToggle* toggle : Object().GetAllInChildren<UIToggle>(GameObject::Hidden::Include))
            _toggles.push_back(toggle);
}

void UIToggleGroup::OnCreated()
{
    for (std::size_t i = 0; i < _toggles.size(); i++)
        if (_toggles[i])
            _toggles[i]->Init(static_cast<int>(i), { this, &UIToggleGroup::OnToggle });
    SelectToggle(_indexAtStart);
}

void UIToggleGroup::SelectToggle(int chosen)
{
    index = chosen >= 0 && chosen < std::ssize(_toggles) ? chosen : -1;
    for (const auto& toggle : _toggles)
        if (toggle)
            toggle->SetIsOn(toggle->Index == index);
}

void UIToggleGroup::OnToggle(UIToggle& tapped)
{
    int previous = -1;
    for (const auto& toggle : _toggles)
        if (toggle && toggle.Get() != &tapped && toggle->IsOn()) {
            previous = toggle->Index;
            break;
        }
    const int next = tapped.IsOn() ? tapped.Index : -1;
    SelectToggle(next);
    if (pOnChanged)
        pOnChanged(next, previous);
}
