#pragma once
#include "engine/GameObject.h"
#include <vector>

class UIButton;

// Two looks, of which one is shown; a tap on either turns it over.
// `IsOn` is what the player sees. Whether the component is switched on is Component::IsOn.
class UIToggle : public Component {
public:
    int Index = 0; // its place in a group, or whatever its owner says

    void Init(int index, Handler<UIToggle&> onBtn); // told after every tap
    bool IsOn() const;
    void SetIsOn(bool isOn); // tells nobody
    void pInteractable(bool isInteractable);
    GameObject* pGbjOn() const { return _gbjOn.Get(); }
    GameObject* pGbjOff() const { return _gbjOff.Get(); }

    virtual void OnBtnOn(); // the look of "on" was tapped
    virtual void OnBtnOff();

    void OnSetUp() override;
    void OnCreated() override;
    FIELDS(Component, _gbjOn, _gbjOff, _btnOn, _btnOff, Index)

private:
    void Tapped(bool isOn);
    Needed<GameObject> _gbjOn, _gbjOff;
    Needed<UIButton> _btnOn, _btnOff; // those of the two looks, unless the template names others
    Handler<UIToggle&> _onBtn;
};

// At most one of its toggles is on. A tap on that one leaves none.
class UIToggleGroup : public Component {
public:
    Handler<int, int> pOnChanged; // after a tap: the new index and the previous one, -1 for none

    void SelectToggle(int index); // tells nobody; an index without a toggle leaves none on
    int pIndex() const { return index; }
    const std::vector<Ref<UIToggle>>& pToggles() const { return _toggles; }

    void OnSetUp() override;
    void OnCreated() override;
    FIELDS(Component, _toggles, _indexAtStart)

private:
    void OnToggle(UIToggle& tapped);
    std::vector<Ref<UIToggle>> _toggles; // all below it, unless the template names them
    int _indexAtStart = -1;
    int index = -1;
};
