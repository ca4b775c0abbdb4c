#include "framework/PieceDisplay.h"
#include "framework/SlotGenerator.h"
#include <algorithm>

COMPONENT(PieceDisplay)
COMPONENT(PieceSlot)

void PieceDisplay::SetInfo(Name picture, int columns, const std::vector<bool>& hasPiece)
{
    whole->SetPicture(picture);
    const int count = static_cast<int>(hasPiece.size()), rows = (count + columns - 1) / columns;
    const bool isWhole = std::ranges::find(hasPiece, false) == hasPiece.end();
    const Vec2 size{ 1 / static_cast<float>(columns), 1 / static_cast<float>(rows) };
    int index = 0;
    pieces->Show<PieceSlot>(hasPiece, [&](PieceSlot& slot, bool isThere) {
        const Vec2 corner{ size.x * static_cast<float>(index % columns), size.y * static_cast<float>(index / columns) };
        slot.SetInfo({ corner.x, corner.y, size.x, size.y }, ++index, isWhole ? PieceSlot::Plain : isThere ? PieceSlot::Edge : PieceSlot::Missing);
    });
}

void PieceSlot::SetInfo(Box share, int number, Look look)
{
    RectTransform& place = *Object().Rect();
    place.SetAnchors({ share.x, 1 - share.Max().y }, { share.Max().x, 1 - share.y });
    place.SetAnchoredPosition({});
    place.SetSizeDelta({});
    edge->SetActive(look == Edge);
    missing->SetActive(look == Missing);
    numberText->SetText(std::to_string(number));
}
