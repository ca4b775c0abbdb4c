#pragma once
#include "data/MasteryTables.h"
#include "engine/DateTime.h"
#include <optional>

// What client and server must count alike.
namespace HideoutRules {
// Of a level-up that is bought before its time is over: a tenth less with each tenth that has passed, and until when that holds.
struct FastPrice {
    double amount;
    DateTime end;
};
std::optional<FastPrice> ComputeFastPrice(const MetaAjitoBuildInfo& row, DateTime start, DateTime now);
}
