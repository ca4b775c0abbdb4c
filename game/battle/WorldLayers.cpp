#include "engine/Drawing.h"

// What matters covers what shines.
static const WorldLayers layers{
    "Background", // the place
    "Ground",     // shadows and seals, flat on the field
    "Field",      // what skills raise, throw and burn, and who has fallen: seen between the bodies
    "Crowd",      // enemies, the nearer over the farther, and what is left of their lives
    "Foreground", // the place's leaves and mists
    "Mist",       // lets all behind it step back from the hero
    "Companion",  // pets and guardians
    "Boss",
    "Hit",    // the hero's own blows, those on him, and what is dropped for him
    "Danger", // what flies at the hero
    "Number",
    "Hero", // with his life, and the light at the screen's edge while it runs out
};
