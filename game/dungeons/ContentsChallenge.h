#pragma once
#include "data/ContentsTables.h"
#include "engine/Handler.h"
#include <optional>

// What the player can do with a dungeon, a tower or an abyss, whatever its kind: fight on, or sweep what he has beaten before.
// What can't be is told to him.
namespace ContentsChallenge {
std::optional<ContentsTowerType> FindTower(const MetaContentsInfo& contents);
int GetNextLevel(const MetaContentsInfo& contents);                              // the stage or floor that is next; 0 where each run begins by itself
bool IsDone(const MetaContentsInfo& contents);                                   // the top of a tower was reached: each floor pays once
bool IsEasy(const MetaContentsInfo& contents);                                   // as far as the road tells; of a daily dungeon only a try does
ItemAmounts GetRewards(const MetaContentsInfo& contents);                        // of the next one; none when all is done
const std::vector<ElementType>& GetWeaknesses(const MetaContentsInfo& contents); // there; a tower has others on each floor

bool Start(const MetaContentsInfo& contents, Handler<> onFadeOut = {}); // the next run, also from within one
bool StartFromRoad(const MetaContentsInfo& contents);

// Runs that are paid for and settled without a fight.
struct Sweep {
    Name ticket;
    std::string question; // in the player's language
    ItemAmounts rewards;  // of one
};
std::optional<Sweep> FindSweep(const MetaContentsInfo& contents); // none: nothing has been beaten yet
void OfferSweep(const MetaContentsInfo& contents);                // opens the window
void SweepContents(const MetaContentsInfo& contents, Name ticket, int count);
}
