#pragma once
#include "framework/SingletonBehaviour.h"

// The game's sounds, by the ids of the sound table.
class SoundManager : public SingletonBehaviour<SoundManager> {
public:
    void PlayWithLocalId(Name localId, Name soundTag, bool isOneShot);
    void PlayWithFilePath(Name filePath, Name soundTag, float volumeScale, bool isOneShot);
    void PlayBgmWithLocalId(Name localId, Name bgmTag);
    void PlayBgmWithFilePath(Name filePath, Name bgmTag, float volume);
    float GetBGMVolume() const;
    float GetEffVolume() const;
    void SetBGMVolume(float value, bool isSave);
    void SetEffVolume(float value);
    static void PlayUI(Name localId) // once, on the "UI" channel
    {
        if (SoundManager* manager = Instance())
            manager->PlayWithLocalId(localId, "UI", true);
    }
};
