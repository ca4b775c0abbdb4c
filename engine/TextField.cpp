#include "engine/TextField.h"
#include "engine/Context.h"
#include "engine/Layout.h"
#include "engine/Utf8.h"
#include <SDL.h>

COMPONENT(TextField)

// What was still being put together when a field was done. The input method tells it once more, as finished.
namespace {
struct ToldAgain {
    std::string letters;
};
}

void TextField::SetText(std::string next)
{
    text = std::move(next);
    composed.clear();
    place = text.size();
    Show();
}

void TextField::ShowError(std::string_view what)
{
    if (!errorText)
        return;
    errorText->SetText(what);
    errorText->Object().SetActive(!what.empty());
}

void TextField::Show()
{
    const std::string unfinished = composed.empty() ? "" : "<color=" + composedColor + ">" + Label::Plain(composed) + "</color>";
    label->SetText(Label::Plain(text.substr(0, place)) + unfinished + Label::Plain(text.substr(place)));
    if (room) {
        room->SetText(label->Text());
        Layout::RebuildNow(room->Object()); // the mark's place follows from it
    }
    if (hint)
        hint->SetActive(text.empty() && composed.empty());
    if (countText)
        countText->SetText(std::to_string(Utf8::Length(text)) + " / " + std::to_string(mostLetters));
    if (focusMark)
        focusMark->SetActive(isEditing);
    ShowMark();
}

void TextField::ShowMark()
{
    RectTransform& line = *label->Object().Rect();
    float beside = 0; // how far a line that is too long has to move for its mark
    if (isEditing) {
        const Box at = label->MarkAt(place + composed.size()), area = line.Local();
        beside = at.x - std::clamp(at.x, area.x, area.Max().x);
        if (mark)
            mark->SetAnchoredPosition(at.Middle() - area.Middle());
    }
    line.SetAnchoredPosition({ -beside, line.AnchoredPosition().y });
    if (mark)
        mark->Object().SetActive(isEditing);
    Blink();
}

LifeTask TextField::Blink()
{
    for (const int own = ++blinks; isEditing && mark && own == blinks;) {
        co_await GameTime::DelayReal(0.5);
        if (own == blinks)
            mark->Object().SetActive(!mark->Object().IsActiveSelf());
    }
}

void TextField::OnPointerClick(const Pointer& pointer)
{
    if (!isEditing)
        return Begin();
    const auto stops = Utf8::Stops(text); // another touch picks the place
    place = *std::ranges::lower_bound(stops, std::min(label->ByteAt(pointer.In(label->Object())), text.size()));
    Show();
}

void TextField::Begin()
{
    isEditing = true;
    place = text.size();
    Show();
    Input::Focus(this);
}

void TextField::OnText(std::string_view typed)
{
    if (std::exchange(State<ToldAgain>().letters, {}) == typed)
        return;
    std::string letters;
    for (const char letter : typed) // a copied text may have several lines
        letters += static_cast<unsigned char>(letter) < ' ' ? ' ' : letter;
    const auto stops = Utf8::Stops(letters);
    const int room = mostLetters - Utf8::Length(text);
    const auto end = std::ranges::find_if(stops, [&](std::size_t stop) { return Utf8::Length(std::string_view(letters).substr(0, stop)) > room; });
    letters.resize(end == stops.begin() ? 0 : *std::prev(end));

    composed.clear();
    text.insert(place, letters);
    place += letters.size();
    ShowError("");
    Show();
}

void TextField::OnCompose(std::string_view unfinished)
{
    composed = unfinished;
    if (!composed.empty())
        State<ToldAgain>().letters.clear();
    Show();
}

void TextField::Erase(std::size_t from, std::size_t to)
{
    text.erase(from, to - from);
    place = from;
    ShowError("");
}

// What was typed last: of a letter its accent alone, as in Thai; a picture goes whole.
static std::size_t StartOfLast(std::string_view text, std::size_t from, std::size_t to)
{
    std::string_view letter = text.substr(from, to - from);
    if (letter.empty() || !Utf8::IsWordLetter(Utf8::TakeLetter(letter)))
        return from;
    while (!letter.empty()) {
        from = to - letter.size();
        Utf8::TakeLetter(letter);
    }
    return from;
}

void TextField::OnKey(Key key)
{
    if (key == Key::Enter)
        return Finish(End::Enter);
    const bool isForGame = key == Key::Back || (key >= Key::Left && key <= Key::Down);
    if (isForGame && text.empty() && composed.empty()) // nothing to go through or to leave: he means the hero or the window
        return Finish(End::FocusLost);
    const auto stops = Utf8::Stops(text);
    const auto here = std::ranges::lower_bound(stops, place);
    const std::size_t before = here == stops.begin() ? 0 : *std::prev(here), after = here + 1 == stops.end() ? *here : *(here + 1);
    switch (key) {
    case Key::Erase: Erase(StartOfLast(text, before, place), place); break;
    case Key::Delete: Erase(place, after); break;
    case Key::Left: place = before; break;
    case Key::Right: place = after; break;
    case Key::Home: place = 0; break;
    case Key::End: place = text.size(); break;
    default: return;
    }
    Show();
}

void TextField::OnDisabled()
{
    isEditing = false; // a hidden field has nobody to tell
}

void TextField::Finish(End end)
{
    if (!std::exchange(isEditing, false))
        return;
    if (const std::string unfinished = composed; !unfinished.empty()) { // it is meant
        OnText(unfinished);
        State<ToldAgain>().letters = unfinished;
        SDL_StopTextInput(); // else the next letter would join it
    }
    SetText(Utf8::IsBlank(text) ? "" : text);
    Input::Focus(nullptr);
    onEndEdit(end);
}
