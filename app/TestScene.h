#pragma once

// Something to see and to touch, as long as the game has no screens of its own.
void StartTestScene();
