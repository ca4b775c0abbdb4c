#pragma once
#include "engine/Audio.h"
#include "engine/Task.h"
#include "framework/SingletonBehaviour.h"
#include <unordered_map>

// The game's one audio player. A sound is named by its id in the sound table or by the path of a clip, and its tag tells
// how it is played:
//     "Default"  an effect                "Battle"   an effect; each clip once in 0.16 s, however many blows fall
//     "UI"       an effect of a screen    "Voice"    has a volume of its own
//     "BGM"      music                    "TOP BGM"  music in place of the other, which begins again after it
class SoundManager : public SingletonBehaviour<SoundManager> {
public:
    static inline const Name SoundDefault = "Default", SoundBGM = "BGM", SoundTopBGM = "TOP BGM", SoundBattle = "Battle", SoundUI = "UI", SoundVoice = "Voice";
    static constexpr std::string_view BGM_SOUND_VOLUME_KEY = "BGM_SOUND", EFF_SOUND_VOLUME_KEY = "EFF_SOUND", VOICE_SOUND_VOLUME_KEY = "VOICE_SOUND";

    static void PlayUI(Name localId) // once, on the "UI" channel
    {
        if (SoundManager* manager = Instance())
            manager->PlayWithLocalId(localId, SoundUI, true);
    }
    // Once, among the sounds of the fight: by the id of the sound table, or as a row names path and volume. None without a path.
    static void PlayBattle(Name localId)
    {
        if (SoundManager* manager = Instance())
            manager->PlayWithLocalId(localId, SoundBattle, true);
    }
    static void PlayBattle(Name filePath, float volume)
    {
        if (SoundManager* manager = Instance())
            manager->PlayWithFilePath(filePath, SoundBattle, volume, true);
    }
    // Without `isOneShot` the sound replaces what its channel plays.
    void PlayWithLocalId(Name localId, Name soundTag, bool isOneShot);
    void PlayWithFilePath(Name filePath, Name soundTag, float volumeScale, bool isOneShot);

    // Music that plays already goes on. Of several requests the latest counts, whichever has loaded first.
    void PlayBgmWithLocalId(Name localId, Name bgmTag);
    void PlayBgmWithFilePath(Name filePath, Name bgmTag, float volume);
    void OffTopBgm();
    void StopBackgroundMusic() { bgmSource->Stop(); }

    // What the player has chosen, from 0 to 1.
    float GetBGMVolume() const { return bgmVolume; }
    float GetEffVolume() const { return effVolume; }
    float GetVoiceVolume() const { return voiceVolume; }
    void SetBGMVolume(float value, bool isSave);
    void SetEffVolume(float value);
    void SetVoiceVolume(float value);
    bool IsEffOn() const { return effVolume > 0; }
    bool IsVoiceOn() const { return voiceVolume > 0; }
    static bool IsUISound(Name soundTag) { return soundTag == SoundUI; }
    void SetOnlyUIOn(bool isOn) { isOnlyUISoundOn = isOn; }        // while the screen sleeps
    void HushFight(bool isHushed) { hushes += isHushed ? 1 : -1; } // likewise, until everybody who asked for it has ended it
    void SetUISoundOn(bool isOn) { isUISoundOn = isOn; }

    static SoundRef LoadClip(Name filePath);
    static Task<SoundRef> LoadClipAsync(Name filePath);

    void OnCreated() override;

private:
    static constexpr int MaxSoundPlay = 1; // of a battle clip in one window
    LifeTask OpenBattleWindows();
    static Task<> PlayMusic(Ref<SoundManager> self, Name filePath, Name bgmTag, float volume, int request);
    AudioSource* AddChannel(const char* label);
    void Begin(AudioSource& music, const SoundRef& clip, float volume);

    Ref<AudioSource> bgmSource, topBgmSource, effPlayOneShotSource, voiceSource;
    bool isOnlyUISoundOn = false, isUISoundOn = true;
    int hushes = 0; // that go on
    float bgmVolume = 1, effVolume = 1, voiceVolume = 1;
    std::unordered_map<Name, int> playCountDict;       // plays of each clip in the present window
    std::unordered_map<Name, double> lastPlayTimeDict; // by sound id, in real seconds
    int bgmRequests = 0, topBgmRequests = 0;
};
