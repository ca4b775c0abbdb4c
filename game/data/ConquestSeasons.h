#pragma once
#include "engine/DateTime.h"

// The weeks of the conquest, from Tuesday to Monday. On Monday the ranks are counted for the last time, and nobody fights for more.
namespace ConquestSeasons {
int Number(DateTime now);    // from the first one, 1; 0 before it
int Index(DateTime now);     // whose rows hold then: the seasons of the table take turns
bool IsRunning(DateTime now);
bool IsNodeOpen(DateTime now, int opentime); // from that weekday on
}
