#include "framework/UIDropdownMenu.h"
#include "framework/SlotGenerator.h"
#include "framework/UIButton.h"
#include <algorithm>

COMPONENT(UIDropdownMenu)

void UIDropdownMenu::OnSetUp()
{
    if (!optionSlotGenerator && listRoot) // in a template that names none
        optionSlotGenerator = listRoot->GetInChildren<SlotGenerator>(GameObject::Hidden::Include);
}

void UIDropdownMenu::OnCreated()
{
    openButton->onClick.Add({ this, &UIDropdownMenu::Toggle });
    blockerButton->onClick.Add({ this, &UIDropdownMenu::Close });
    Close();
}

void UIDropdownMenu::SetOptions(std::vector<Option> options, const std::string& selectedKey, Handler<const std::string&> onSelect)
{
    _options = std::move(options);
    _onSelect = std::move(onSelect);
    const bool isKnown = std::ranges::find(_options, selectedKey, &Option::key) != _options.end();
    _selectedKey = isKnown ? selectedKey : _options.empty() ? "" : _options.front().key;
    ShowLabel();
    if (IsOpen())
        FillSlots();
}

void UIDropdownMenu::ShowLabel()
{
    const auto selected = std::ranges::find(_options, _selectedKey, &Option::key);
    labelText->SetText((selected == _options.end() ? "" : selected->label) + labelSuffix);
}

void UIDropdownMenu::Open()
{
    if (_options.empty())
        return;
    FillSlots();
    Object().MoveToLast();
    blockerButton->Object().SetActive(true);
    listRoot->SetActive(true);
}

void UIDropdownMenu::Close()
{
    listRoot->SetActive(false);
    blockerButton->Object().SetActive(false);
}

void UIDropdownMenu::FillSlots()
{
    const auto& slots = optionSlotGenerator->CreateSlots(static_cast<int>(_options.size()));
    for (std::size_t i = 0; i < slots.size(); i++) {
        const Option& option = _options[i];
        const bool isSelected = option.key == _selectedKey;
        if (auto* button = slots[i]->Get<UIButton>()) {
            if (const PictureRef& sprite = isSelected ? selectedOptionSprite : normalOptionSprite)
                button->SetBaseSprite(sprite);
            button->onClick.Clear();
            button->onClick.Add([this, key = option.key] { Pick(key); });
        }
        if (auto* label = slots[i]->GetInChildren<Label>(GameObject::Hidden::Include)) {
            label->SetText(option.label);
            label->color = isSelected ? selectedOptionTextColor : normalOptionTextColor;
        }
    }
}

void UIDropdownMenu::Pick(const std::string& key)
{
    Close();
    if (key == _selectedKey)
        return;
    _selectedKey = key;
    ShowLabel();
    if (_onSelect)
        _onSelect(_selectedKey);
}
