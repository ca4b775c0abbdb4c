#pragma once
#include "engine/Input.h"
#include "engine/Label.h"
#include "engine/Task.h"

// One line or, with a label that wraps, a few, which the player types in any language. What is longer than the field moves
// along under its mark.
class TextField : public TextHandler {
public:
    enum class End { Enter, FocusLost };
    Event<End> onEndEdit; // the player is done, and blanks alone are no text; a text set by code tells nobody

    const std::string& Text() const { return text; }
    std::string Written() const { return std::string(text).insert(place, composed); } // with what is still being put together
    void SetText(std::string next);
    void ShowError(std::string_view what); // until the player types again
    void Begin();                          // he writes on behind the last letter

    void OnCreated() override { Show(); }
    void OnDisabled() override;
    void OnPointerClick(const Pointer& pointer) override;
    void OnText(std::string_view typed) override;
    void OnCompose(std::string_view unfinished) override;
    void OnKey(Key key) override;
    void OnFocusEnded() override { Finish(End::FocusLost); }

    Needed<Label> label;       // with markup, as wide as the element around it
    Ref<RectTransform> mark;   // inside the label: where the next letter goes
    Ref<GameObject> focusMark; // shown while it has the keyboard
    Ref<GameObject> hint;      // shown while nothing is typed
    Ref<Label> errorText;
    Ref<Label> countText;  // "3 / 12"
    Ref<Label> room;       // has the same words, so that a layout around both makes as much room as they need
    int mostLetters = 100; // an emoji counts for two
    std::string composedColor = "#12694F";
    FIELDS(TextHandler, label, mark, focusMark, hint, errorText, countText, room, mostLetters, composedColor, text, onEndEdit)

private:
    void Show();
    void ShowMark();
    void Erase(std::size_t from, std::size_t to);
    void Finish(End end);
    LifeTask Blink();

    std::string text, composed; // what is being put together stands at the mark
    std::size_t place = 0;      // of the mark: the byte behind it
    bool isEditing = false;
    int blinks = 0;
};
