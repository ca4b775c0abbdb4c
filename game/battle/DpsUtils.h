#pragma once
#include "battle/Hit.h"
#include "engine/Name.h"
#include <vector>

// The damage meter: what each source of attacks has dealt, and how often it was used. A source is named by its row's id.
struct CountValuePair {
    int count = 0;    // uses
    double value = 0; // damage
};

namespace DpsUtils {
struct Source {
    AttackMethod attackMethod;
    Name dataId;
    CountValuePair pair;
};
void AddDps(AttackMethod attackMethod, Name dataId, double value);
void AddCount(AttackMethod attackMethod, Name dataId, int count);
CountValuePair GetCountValuePair(AttackMethod attackMethod, Name dataId);
inline int GetCount(AttackMethod attackMethod, Name dataId) { return GetCountValuePair(attackMethod, dataId).count; }
inline double GetValue(AttackMethod attackMethod, Name dataId) { return GetCountValuePair(attackMethod, dataId).value; }
const std::vector<Source>& Sources(); // in the order in which they first struck
void ResetDps();
}
