#pragma once
#include "engine/RectTransform.h"

// Space between an element's sides and what is in it.
struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;
    friend bool operator==(const Margins&, const Margins&) = default;
};
bool FromText(std::string_view text, Margins& value); // "20", or left, top, right and bottom

NAMED_ENUM(Align, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight)

// Gives elements sizes and places that follow from their contents. It runs once a frame before drawing, and only where
// something has changed; widths are settled before heights, since the height of a text follows from its width.
class Layout : public Component {
public:
    static void RebuildNow(GameObject& element);    // final sizes within the call, also with texts set a moment ago
    static void Changed(const GameObject& element); // what it wants to be or what is in it has changed: graphics call this

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    friend class LayoutPass;
    friend class RectTransform;
    static void Resized(const GameObject& element);
    enum Axis { X, Y };
    virtual void Arrange(Axis axis) = 0;
    virtual float PreferredSize(Axis) { return 0; }
    template<class T>
    void Set(T& field, const T& value)
    {
        if (field == value)
            return;
        field = value;
        Changed(Object());
    }
};

// Gives its element the size of its text, of the elements that a group beside it arranges, or else of its picture.
class SizeFitter : public Layout {
public:
    bool width = false, height = false; // which sides
    Vec2 atLeast, atMost;               // 0: no limit; a text that is too wide wraps

    FIELDS(Component, width, height, atLeast, atMost)

protected:
    friend class LayoutGroup;
    void Arrange(Axis axis) override;
    float PreferredSize(Axis axis) override;
};

// Places its children. Hidden ones take no room.
class LayoutGroup : public Layout {
public:
    const Margins& Padding() const { return padding; }
    void SetPadding(const Margins& margins) { Set(padding, margins); }
    void SetAlign(Align alignment) { Set(align, alignment); }
    void SetWidest(float width) { Set(widest, width); }

    FIELDS(Component, padding, align, widest)

protected:
    std::vector<RectTransform*> Cells() const; // the children that count
    float Inner(Axis axis) const;              // the room inside the padding
    // Offsets are counted from the left or upper side of the element.
    float StartOffset(Axis axis, float needed) const; // for contents that need so much room
    enum class Stretch { Keep, End };                 // whether a child that stretches may do so when it is placed anew
    static void Place(RectTransform& child, Axis axis, float offset, float size, Stretch stretch = Stretch::Keep);
    static float SizeOf(RectTransform& child, Axis axis);

    Margins padding;
    Align align = Align::UpperLeft;
    float widest = 0; // on wide screens the contents keep to a column in the middle; 0: no limit

private:
    float Spare(Axis axis) const; // what that leaves free at each side
};

// Children one after the other. One that stretches in its parent takes the whole room across and an equal share of what the
// others leave along the line; the rest keep their size. With `bend` they stand in an arc: a row's ends lie so much lower than its
// middle, those of a column further right.
class LineLayout : public LayoutGroup {
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float distance) { Set(spacing, distance); }
    FIELDS(LayoutGroup, spacing, bend)

protected:
    explicit LineLayout(Axis along) : along(along) {}
    void Arrange(Axis axis) override;
    float PreferredSize(Axis axis) override;

private:
    Axis along;
    float spacing = 0, bend = 0;
};
class RowLayout : public LineLayout {
public:
    RowLayout() : LineLayout(X) {}
};
class ColumnLayout : public LineLayout {
public:
    ColumnLayout() : LineLayout(Y) {}
};

NAMED_ENUM(GridAxis, Horizontal, Vertical)
NAMED_ENUM(GridConstraint, Flexible, FixedColumnCount, FixedRowCount)

// Children of one size in columns and rows.
class GridLayout : public LayoutGroup {
public:
    Vec2 CellSize() const { return cellSize; }
    void SetCellSize(Vec2 size) { Set(cellSize, size); }
    Vec2 Spacing() const { return spacing; }
    void SetSpacing(Vec2 distance) { Set(spacing, distance); }
    void SetConstraint(GridConstraint kind, int count) { Set(constraint, kind), Set(constraintCount, count); }
    FIELDS(LayoutGroup, cellSize, spacing, startCorner, startAxis, constraint, constraintCount)

protected:
    void Arrange(Axis axis) override;
    float PreferredSize(Axis axis) override;
    // Where the lines of cells begin; `last` is the number of cells in the last one, which may not be full.
    struct Block {
        int columns, rows, last;
    };
    virtual Vec2 LineOffset(const Block& block, bool isLastLine) const;
    Vec2 RoomFor(int columns, int rows) const;

    Vec2 cellSize{ 100, 100 }, spacing;
    Align startCorner = Align::UpperLeft; // one of the four corners
    GridAxis startAxis = GridAxis::Horizontal;
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;
};
