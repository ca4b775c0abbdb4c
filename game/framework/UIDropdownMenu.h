#pragma once
#include "engine/Image.h"
#include "engine/Label.h"
#include "engine/Widgets.h"
#include <string>
#include <vector>

class SlotGenerator;
class UIButton;

// A choice among named options, in a list that opens over everything beside it.
//     sortMenu->SetOptions({ { "level", "By level" }, { "rarity", "By rarity" } }, "level", [this](const std::string& key) { SortBy(key); });
class UIDropdownMenu : public Component {
public:
    struct Option {
        std::string key, label;
    };
    // A selected key that no option has stands for the first one. `onSelect` is told what the player picks anew.
    void SetOptions(std::vector<Option> options, const std::string& selectedKey, Handler<const std::string&> onSelect);
    const std::string& SelectedKey() const { return _selectedKey; } // empty without options

    bool IsOpen() const { return listRoot && listRoot->IsActiveSelf(); }
    void Open();
    void Close();
    void Toggle() { IsOpen() ? Close() : Open(); }

    void OnSetUp() override;
    void OnCreated() override;
    void OnDisabled() override { Close(); }
    FIELDS(Component, openButton, labelText, listRoot, blockerButton, optionSlotGenerator, normalOptionSprite, selectedOptionSprite, normalOptionTextColor,
        selectedOptionTextColor, labelSuffix)
    OPERATIONS(UIDropdownMenu, Component, Open, Close, Toggle)

private:
    void ShowLabel();
    void FillSlots();
    void Pick(const std::string& key);

    Needed<UIButton> openButton;
    Needed<Label> labelText; // of the selected option
    Needed<GameObject> listRoot;
    Needed<PushButton> blockerButton; // as large as the screen, behind the open list
    Needed<SlotGenerator> optionSlotGenerator;
    PictureRef normalOptionSprite, selectedOptionSprite;
    Color normalOptionTextColor, selectedOptionTextColor = Color32{ 255, 214, 74, 255 };
    std::string labelSuffix = " ▼";

    std::vector<Option> _options;
    std::string _selectedKey;
    Handler<const std::string&> _onSelect;
};
