#pragma once

class CommonPopup;

// Whether the player has opened it. The fight's panels, banners and defeats come by themselves, behind what he is looking at.
bool IsWindow(const CommonPopup& popup);

// Before the others of its depth, except questions and messages: somebody has to read those.
void BringToFront(CommonPopup& popup);
