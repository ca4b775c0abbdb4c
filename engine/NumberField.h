#pragma once
#include "engine/TextField.h"

// A number that the player can type. The first digit after a touch replaces what was there.
class NumberField : public TextField {
public:
    void OnPointerClick(const Pointer& pointer) override;
    void OnText(std::string_view typed) override;
    void OnKey(Key key) override;
    FIELDS(TextField)

private:
    bool isUntouched = false; // nothing has been typed since the touch
};
