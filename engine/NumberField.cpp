#include "engine/NumberField.h"

COMPONENT(NumberField)

void NumberField::SetText(std::string next)
{
    text = std::move(next);
    isUntouched = true;
    Show();
}

void NumberField::Show()
{
    if (label)
        label->SetText(text);
    if (focusMark)
        focusMark->SetActive(isEditing);
}

void NumberField::OnPointerClick(const Pointer&)
{
    isEditing = isUntouched = true;
    Show();
    Input::Focus(this);
}

void NumberField::OnText(std::string_view typed)
{
    std::string next = std::exchange(isUntouched, false) ? "" : text;
    for (const char letter : typed)
        if (((letter >= '0' && letter <= '9') || letter == '.' || (letter == '-' && next.empty())) && static_cast<int>(next.size()) < mostLetters)
            next += letter;
    text = next;
    Show();
}

void NumberField::OnKey(Key key)
{
    if (key == Key::Enter)
        Finish(End::Enter);
    if (key != Key::Erase || !isEditing)
        return;
    if (std::exchange(isUntouched, false))
        text.clear();
    else if (!text.empty())
        text.pop_back();
    Show();
}

void NumberField::OnDisabled()
{
    isEditing = false; // a hidden field has nobody to tell
}

void NumberField::Finish(End end)
{
    if (!std::exchange(isEditing, false))
        return;
    Show();
    Input::Focus(nullptr);
    onEndEdit(end);
}
