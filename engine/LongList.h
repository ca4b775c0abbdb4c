#pragma once
#include "engine/ScrollView.h"
#include <functional>
#include <string>

// A list of any length, down the screen or across it. Only the rows that can be seen exist; between two entries a row is
// hidden, so what it had begun has ended.
//     ranks->Show<RankRow>(entries, [](RankRow& row, const RankEntry& entry) { row.SetInfo(entry); });
// Shown again, it stays where the player reads. It begins anew when it was sent back to its start, or when `subject`, such as a tab's key, is
// another than before: then Show gives true, for those who begin elsewhere than at the start.
// A row with height="fit" may be higher than the next.
class LongList : public ScrollView {
public:
    template<class T, class Entry, class Fill> bool Show(std::vector<Entry> entries, Fill fill, std::string_view subject = {})
    {
        const std::size_t count = entries.size();
        return Show(count, [entries = std::move(entries), fill](GameObject& row, std::size_t i) { fill(*row.Get<T>(), entries[i]); }, subject);
    }
    bool Show(std::size_t count, std::function<void(GameObject& row, std::size_t place)> fill, std::string_view subject = {});
    void Refresh(); // fills the rows in sight anew; each goes on with what it had begun
    // The row begins so far into the view: 0 at its start, 0.5 in its middle.
    void JumpTo(std::size_t place, float share = 0);
    GameObject* RowAt(std::size_t place) const; // null while it can't be seen
    bool IsAtEnd() const;

    void OnSetUp() override;
    void OnLateFrame() override;
    void ReturnToStart() override; // at the next Show
    FIELDS(ScrollView, row, spacing, lead)

private:
    struct Seen {
        std::size_t place;
        Ref<GameObject> row;
    };
    bool IsAcross() const { return isHorizontal; }
    float Along(Vec2 size) const { return IsAcross() ? size.x : size.y; }
    float Offset() const; // how much of the content lies before the view
    void SetOffset(float offset);
    void TieToStart(RectTransform& rect) const;
    void Scroll(float way);
    void Arrange();
    void Take(std::size_t place);
    void Fill(Seen each);
    void Hide(const Seen& each);
    void Resize(std::size_t place, float size);
    void Put(const Seen& each);

    Ref<GameObject> row;         // the first child of the content, unless the template names another; never shown itself
    float spacing = 8, lead = 0; // free room between the rows, and before the first one
    std::function<void(GameObject&, std::size_t)> fill;
    std::string shownSubject;
    bool beginsAnew = true;
    std::vector<float> starts; // of the rows, and where the next one would begin
    std::vector<Seen> seen;
    std::vector<Ref<GameObject>> spare;
    Vec2 arrangedSize;
    float arrangedOffset = -1;
};
