#include "growth/CollectionDisplay.h"
#include "framework/PieceDisplay.h"
#include "growth/CollectionUtils.h"

COMPONENT(CollectionDisplay)

void CollectionDisplay::SetInfo(int collectionId)
{
    std::vector<bool> hasPiece;
    for (const MetaCollectionPieceInfo* piece : CollectionUtils::GetPiecesByCollectionId(collectionId))
        hasPiece.push_back(CollectionUtils::IsOwnedPiece(piece));
    if (const MetaCollectionPieceInfo* whole = CollectionUtils::GetCompleteImageInfo(collectionId))
        Get<PieceDisplay>()->SetInfo(whole->imgPath, CollectionUtils::PIECES_IN_A_ROW, hasPiece);
    for (std::size_t i = 0; i < scenes.size(); i++)
        scenes[i]->SetActive(static_cast<int>(i) + 1 == collectionId);
}
