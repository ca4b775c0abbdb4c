#pragma once
#include <utility>
#include <vector>

// Players who don't exist.
namespace GameServer::Others {
using Growth = std::vector<std::pair<int, double>>; // from this stage on, enemies of each have so many times the life of those before
Growth GrowthOfLife();
// What somebody who has come to this stage does to a boss in a minute.
double DamageAt(int stage, const Growth& growth = GrowthOfLife());
}
