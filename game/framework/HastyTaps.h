#pragma once

// By then a player has seen what has come below his finger. HastyTaps.cpp watches the windows. What changes in one by itself counts these
// seconds from its change on: a touch before they are over means what was there.
inline constexpr double secondsToSee = 0.4;
