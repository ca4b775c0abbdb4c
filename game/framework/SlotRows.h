#pragma once
#include "engine/LongList.h"
#include <algorithm>

// A grid of hundreds: each row of a LongList holds as many slots as its template has, and only the rows in sight exist.
//     SlotRows::Show<ArtifactSlot>(*list, artifacts, 6, [](ArtifactSlot& slot, ServerArtifactInfo* artifact) { slot.SetInfo(*artifact); });
// There are at least `fewestRows`: what the template has around the slots shows in the empty ones.
namespace SlotRows {
template<class Slot, class Entry, class Fill>
void Show(LongList& list, std::vector<Entry> entries, std::size_t inARow, Fill fill, std::string_view subject = {}, std::size_t fewestRows = 0)
{
    const std::size_t rows = std::max(fewestRows, (entries.size() + inARow - 1) / inARow);
    list.Show(
        rows,
        [entries = std::move(entries), inARow, fill](GameObject& row, std::size_t place) {
            std::size_t next = place * inARow;
            for (Slot* slot : row.GetAllInChildren<Slot>(GameObject::Hidden::Include)) {
                slot->Object().SetActive(next < entries.size());
                if (next < entries.size())
                    fill(*slot, entries[next]);
                next++;
            }
        },
        subject);
}

// The slot of an entry; null while it can't be seen.
template<class Slot>
Slot* Find(const LongList& list, std::size_t entry, std::size_t inARow)
{
    GameObject* row = list.RowAt(entry / inARow);
    return row ? row->GetAllInChildren<Slot>(GameObject::Hidden::Include)[entry % inARow] : nullptr;
}
}
