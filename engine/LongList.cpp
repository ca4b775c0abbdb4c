#include "engine/LongList.h"
#include "engine/Layout.h"

COMPONENT(LongList)

void LongList::OnSetUp()
{
    ScrollView::OnSetUp();
    if (!row && content && !content->Object().Children().empty())
        row = content->Object().Children().front();
    if (row)
        row->SetActive(false);
    for (RectTransform* rect : { content.Get(), row ? row->Rect() : nullptr })
        if (rect)
            TieToStart(*rect);
}

// Its place is then the distance of its beginning from that of the element around it.
void LongList::TieToStart(RectTransform& rect) const
{
    const Vec2 low = rect.AnchorMin(), high = rect.AnchorMax(), pivot = rect.Pivot(), place = rect.AnchoredPosition();
    rect.SetAnchors(IsAcross() ? Vec2{ 0, low.y } : Vec2{ low.x, 1 }, IsAcross() ? Vec2{ 0, high.y } : Vec2{ high.x, 1 });
    rect.SetPivot(IsAcross() ? Vec2{ 0, pivot.y } : Vec2{ pivot.x, 1 });
    rect.SetAnchoredPosition(IsAcross() ? Vec2{ 0, place.y } : Vec2{ place.x, 0 });
}

bool LongList::Show(std::size_t count, std::function<void(GameObject&, std::size_t)> next, std::string_view subject)
{
    const bool isNew = std::exchange(beginsAnew, false) || shownSubject != subject;
    fill = std::move(next);
    shownSubject = subject;
    if (isNew)
        starts = { lead };
    starts.resize(std::min(starts.size(), count + 1)); // what was measured is the best guess
    constexpr float guess = 100;                       // of a row that is as high as its contents
    for (const float usual = (row->Get<SizeFitter>() ? guess : Along(row->Rect()->Size())) + spacing; starts.size() <= count;)
        starts.push_back(starts.back() + usual);
    StopMovement();
    SetOffset(isNew ? 0 : Offset());
    std::ranges::sort(seen, std::greater(), &Seen::place); // each place gets its row again: a tap may still be under way there
    for (const Seen& each : std::exchange(seen, {}))
        Hide(each);
    Arrange();
    return isNew;
}

void LongList::ReturnToStart()
{
    StopMovement();
    beginsAnew = true;
}

void LongList::Refresh()
{
    for (std::size_t i = 0; i < seen.size(); i++)
        Fill(seen[i]);
    Arrange();
}

void LongList::JumpTo(std::size_t place, float share)
{
    constexpr int most = 8; // tries: the rows that come into sight may be larger than was guessed
    StopMovement();
    Layout::RebuildNow(Object()); // a list that has just come to the screen hasn't its size yet
    for (int i = 0; i < most && place + 1 < starts.size(); i++) {
        SetOffset(starts[place] - lead - share * Along(viewport->Size()));
        Arrange();
    }
}

GameObject* LongList::RowAt(std::size_t place) const
{
    const auto found = std::ranges::find(seen, place, &Seen::place);
    return found == seen.end() ? nullptr : found->row.Get();
}

bool LongList::IsAtEnd() const
{
    constexpr float nearly = 40;
    return Offset() + Along(viewport->Size()) > starts.back() - spacing - nearly;
}

float LongList::Offset() const { return IsAcross() ? -content->AnchoredPosition().x : content->AnchoredPosition().y; }

void LongList::Scroll(float way) { content->SetAnchoredPosition(content->AnchoredPosition() + (IsAcross() ? Vec2{ -way, 0 } : Vec2{ 0, way })); }

void LongList::SetOffset(float offset)
{
    const Vec2 whole = content->SizeDelta();
    const float length = starts.back() - spacing;
    content->SetSizeDelta(IsAcross() ? Vec2{ length, whole.y } : Vec2{ whole.x, length });
    Scroll(std::clamp(offset, 0.0f, std::max(length - Along(viewport->Size()), 0.0f)) - Offset());
}

void LongList::OnLateFrame()
{
    if (fill && viewport->Size() != arrangedSize)
        Refresh();
    else if (fill && Offset() != arrangedOffset)
        Arrange();
}

void LongList::Arrange()
{
    const auto isInSight = [&](std::size_t place) { return starts[place + 1] > Offset() && starts[place] < Offset() + Along(viewport->Size()); };
    const auto gone = std::ranges::partition(seen, isInSight, &Seen::place);
    for (const Seen& each : gone)
        Hide(each);
    seen.erase(gone.begin(), gone.end());

    const auto findMissing = [&] {
        std::size_t place = std::max<std::ptrdiff_t>(std::ranges::upper_bound(starts, Offset()) - starts.begin() - 1, 0);
        while (place + 1 < starts.size() && isInSight(place) && RowAt(place))
            place++;
        return place;
    };
    for (std::size_t place = findMissing(); place + 1 < starts.size() && isInSight(place); place = findMissing())
        Take(place);
    arrangedSize = viewport->Size();
    arrangedOffset = Offset();
}

void LongList::Hide(const Seen& each)
{
    each.row->SetActive(false);
    spare.push_back(each.row);
}

void LongList::Take(std::size_t place)
{
    if (spare.empty())
        spare.push_back(row->Copy(&content->Object()));
    GameObject& taken = *spare.back();
    spare.pop_back();
    seen.push_back({ place, taken });
    taken.SetActive(true);
    Fill(seen.back());
    Put(seen.back());
}

void LongList::Fill(Seen each)
{
    fill(*each.row, each.place);
    if (each.row->Get<SizeFitter>())
        Layout::RebuildNow(*each.row);
    Resize(each.place, Along(each.row->Rect()->Size()));
}

// Whatever lies behind it moves. If some of that is in sight, the view goes along, and the player sees nothing of it.
void LongList::Resize(std::size_t place, float size)
{
    const float more = starts[place] + size + spacing - starts[place + 1];
    if (std::abs(more) < 0.01f)
        return;
    for (std::size_t i = place + 1; i < starts.size(); i++)
        starts[i] += more;
    for (const Seen& each : seen)
        Put(each);
    content->SetSizeDelta(content->SizeDelta() + (IsAcross() ? Vec2{ more, 0 } : Vec2{ 0, more }));
    if (std::ranges::any_of(seen, [&](const Seen& each) { return each.place > place; }))
        Scroll(more);
}

void LongList::Put(const Seen& each)
{
    RectTransform& rect = *each.row->Rect();
    const Vec2 across = rect.AnchoredPosition();
    rect.SetAnchoredPosition(IsAcross() ? Vec2{ starts[each.place], across.y } : Vec2{ across.x, -starts[each.place] });
}
