#pragma once
#include "engine/FeatureCalls.h"
#include <string_view>

class CommonPopup;

// A small reward shows at the edge and goes by itself: nobody waits for it, and no page is open for it.
inline FeatureCall<bool(const CommonPopup&)> passesBy{ "passesBy" };
// The page of a menu that is still locked: he is told what opens it.
inline FeatureCall<bool(std::string_view popup)> refusesLocked{ "refusesLocked" };

// Whether the player has opened it. The fight's panels, banners and defeats come by themselves, behind what he is looking at.
bool IsWindow(const CommonPopup& popup);
bool IsPage(const CommonPopup& popup);    // one that fills the screen between the top bar and the menus
bool IsMessage(const CommonPopup& popup); // or a question: somebody has to read it
bool IsCovered(const CommonPopup& popup); // a window lies before it

// Before the others of its depth, except questions and messages.
void BringToFront(CommonPopup& popup);
