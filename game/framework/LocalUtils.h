#pragma once
#include "engine/Name.h"
#include "engine/Slots.h"
#include <string>

inline Slot<std::string(const std::string& localId)> findLocalText{ "findLocalText" };

// One take of a sound, in the player's language.
struct LocalSound {
    Name path; // empty: there is none
    float volume = 1;
    float replayDelay = 0; // seconds in which it isn't begun again
};
inline Slot<LocalSound(Name localId)> findLocalSound{ "findLocalSound" };

// Texts in the player's language. An id without a text shows itself, so a finished text may be passed too.
namespace LocalUtils {
inline std::string GetLocalText(const std::string& localId) { return findLocalText ? findLocalText(localId) : localId; }
}
