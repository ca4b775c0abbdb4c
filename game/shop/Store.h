#pragma once
#include "engine/Name.h"

struct MetaProductInfo;

// The phone's store, which takes real money. This machine has none, so a stand-in answers as a script has chosen:
//     do purchase cancel
// A payment is kept on the device, with the count that it leads to, until a save with that count was stored. So whatever is killed in
// between, the goods come, and come once.
namespace Store {
void Purchase(const MetaProductInfo* product);
bool IsUnderWay(Name product); // it is paid for, and the server may not know
void TakeUpPayments(); // those whose goods the server may not know of yet
}
