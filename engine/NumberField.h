#pragma once
#include "engine/Input.h"
#include "engine/Label.h"

// A number that the player can type. The first digit after a touch replaces what was there.
class NumberField : public TextHandler {
public:
    enum class End { Enter, FocusLost };
    Event<End> onEndEdit; // the player is done; a text set by code tells nobody

    const std::string& Text() const { return text; }
    void SetText(std::string next);

    void OnCreated() override { Show(); }
    void OnDisabled() override;
    void OnPointerClick(const Pointer&) override;
    void OnText(std::string_view typed) override;
    void OnKey(Key key) override;
    void OnFocusEnded() override { Finish(End::FocusLost); }
    Ref<Label> label;
    Ref<GameObject> focusMark; // shown while it has the keyboard
    int mostLetters = 16;
    FIELDS(TextHandler, label, focusMark, mostLetters, text, onEndEdit)

private:
    void Show();
    void Finish(End end);
    std::string text;
    bool isEditing = false, isUntouched = false; // nothing has been typed since the touch
};
