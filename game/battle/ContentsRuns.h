#pragma once
#include "data/ContentsTables.h"
#include "engine/Task.h"
#include <optional>
#include <span>
#include <string>

struct MetaContentsConquestInfo;

// How dungeons and all that is fought like one begin and end. Each kind is a row of the table in ContentsRuns.cpp: who sends the
// enemies, what stands on the panel, what a victory costs and gives.

struct ContentsRun {
    const MetaContentsInfo* row = nullptr;
    const MetaContentsTowerInfo* floor = nullptr;   // of a tower
    const MetaContentsConquestInfo* node = nullptr; // of the conquest
    int level = 0;                                  // stage or floor, in a conquest the node
    Name generator;
    Name mapId;
    std::span<const Name> enemyIds;
    float limitSecond = 0;
    Vec2 spawnLocation;  // of bosses
    bool isLeft = false; // the hero begins there, else in the middle
    std::string name;    // on the panel
    std::vector<ElementType> weaknessTypes;
    bool isWeaknessShown = true; // beside the fight

    static std::optional<ContentsRun> Find(int contentsId, int level); // none: there is no such stage of it
    ElementType Element() const;                                       // of an abyss
    void Show() const;                                                 // opens its panel
    // It is over, however it came to it, and so much counts: a stage or the damage. For fights that end with what was reached.
    void End(double reached, int millisecondDelay) const;
    void Retreat() const;
};

struct ContentsResult {
    const MetaContentsInfo* row = nullptr;
    int level = 0;
    bool isNewRecord = false;
    ItemAmounts rewards; // as they were added
    Name spentTicket;
};

namespace ContentsRuns {
// The ticket of which a run costs one: its own when it is held, else what may take its place; with neither its own, which is missing
// then. Empty: it costs none.
Name FindTicket(const MetaContentsInfo& row);
ContentsResult Clear(const MetaContentsInfo& row, int level);      // takes the ticket, grants the rewards, notes the progress
void HideScreens();                                                // from which runs are started
bool HasGoneElsewhere();                                           // the player has opened a page during the fight: when it ends he stays there
enum class Parting { Won, Lost };                                  // who retreats has lost, too
Task<> ReopenScreen(const MetaContentsInfo* row, Parting parting); // from which the run was started; null: a stage of the road has none
}
