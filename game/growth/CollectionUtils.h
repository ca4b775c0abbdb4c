#pragma once

// Pictures that are put together out of pieces.
namespace CollectionUtils {
void AcquirePieces(int collection_id, int count); // random ones that the player lacks, as long as there are any
}
