#pragma once
#include "engine/Layout.h"

// A line that makes an arc: its ends lie `bend` lower than its middle, those of a column further right.
class ArcLayout : public LineLayout {
public:
    FIELDS(LineLayout, bend)

protected:
    explicit ArcLayout(Axis along) : LineLayout(along), across(along == X ? Y : X) {}
    void Arrange(Axis axis) override;

private:
    Axis across;
    float bend = 0;
};
class ArcRow : public ArcLayout {
public:
    ArcRow() : ArcLayout(X) {}
};
class ArcColumn : public ArcLayout {
public:
    ArcColumn() : ArcLayout(Y) {}
};
