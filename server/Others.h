#pragma once
#include "server/Database.h"
#include <utility>
#include <vector>

// Players who don't exist.
namespace GameServer::Others {
// How far one of them has come: on the road, and by what he does to a boss in a minute. Those without a stage take no part in anything.
struct Standing {
    std::int64_t player;
    int place; // from the weakest
    double stage, damage;
};
using Growth = std::vector<std::pair<int, double>>; // from this stage on, enemies of each have so many times the life of those before
Growth GrowthOfLife();
// What somebody who has come to this stage does to a boss in a minute.
double DamageAt(int stage, const Growth& growth = GrowthOfLife());
}
