#include "engine/NumberField.h"

COMPONENT(NumberField)

void NumberField::OnPointerClick(const Pointer& pointer)
{
    TextField::OnPointerClick(pointer);
    isUntouched = true;
}

void NumberField::OnText(std::string_view typed)
{
    if (std::exchange(isUntouched, false))
        SetText("");
    std::string number;
    for (const char letter : typed)
        if ((letter >= '0' && letter <= '9') || letter == '.' || (letter == '-' && Text().empty() && number.empty()))
            number += letter;
    TextField::OnText(number);
}

void NumberField::OnKey(Key key)
{
    if (key == Key::Erase && std::exchange(isUntouched, false))
        SetText("");
    TextField::OnKey(key);
}
