#include "framework/SoundManager.h"

COMPONENT(SoundManager)

void SoundManager::PlayWithLocalId(Name, Name, bool) {}
