#include "framework/SoundManager.h"

COMPONENT(SoundManager)

void SoundManager::PlayWithLocalId(Name, Name, bool) {}
void SoundManager::PlayWithFilePath(Name, Name, float, bool) {}
void SoundManager::PlayBgmWithLocalId(Name, Name) {}
void SoundManager::PlayBgmWithFilePath(Name, Name, float) {}
float SoundManager::GetBGMVolume() const { return 1; }
float SoundManager::GetEffVolume() const { return 1; }
void SoundManager::SetBGMVolume(float, bool) {}
void SoundManager::SetEffVolume(float) {}
