#pragma once
#include "engine/Image.h"
#include "engine/Label.h"
#include <vector>

class SlotGenerator;

// A painted picture that is collected in pieces, in rows from the upper left corner. What is missing is dark and shows its number;
// the whole picture has no edges any more.
class PieceDisplay : public Component {
public:
    void SetInfo(Name picture, int columns, const std::vector<bool>& hasPiece);
    FIELDS(Component, whole, pieces)

private:
    Needed<Image> whole;
    Needed<SlotGenerator> pieces;
};

class PieceSlot : public Component {
public:
    enum Look { Edge, Missing, Plain };
    void SetInfo(Box shareOfPicture, int number, Look look);
    FIELDS(Component, edge, missing, numberText)

private:
    Needed<GameObject> edge, missing;
    Needed<Label> numberText;
};
