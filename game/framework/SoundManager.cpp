#include "framework/SoundManager.h"

COMPONENT(SoundManager)

void SoundManager::PlayWithLocalId(Name, Name, bool) {}
void SoundManager::PlayWithFilePath(Name, Name, float, bool) {}
