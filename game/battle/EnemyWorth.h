#pragma once
#include "data/StageTables.h"

// What an enemy is worth, for whoever pays it, shows it beforehand or reckons it for many fights at once. The amounts are those
// for the bag, which raises gold and experience by itself (ItemUtils::WithGainRate tells by how much).
namespace EnemyWorth {
// One of the things that he may leave.
struct Drop {
    Name itemId;
    float chance = 0;           // 1 is always
    double least = 0, most = 0; // of the row
    double rate = 1;            // the hero's bonus on the amount
    double boost = 1;           // of an event, for those who fall on the road right now

    double Draw() const;                                                    // of one who drops it
    double Least() const { return least * rate * boost; }                   // of one who drops it
    double Average() const { return (least + most) * 0.5 * chance * rate; } // of each, while nobody looks
};
std::vector<Drop> DropsOf(const MetaEnemyInfo& enemy); // without those that nobody would keep
double ExpOf(const MetaEnemyInfo& enemy);              // right now, boosted as well
}
