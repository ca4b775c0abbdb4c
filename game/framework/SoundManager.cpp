#include "framework/SoundManager.h"
#include "framework/LocalUtils.h"
#include "framework/SaveUtils.h"
#include "framework/UIRoot.h"
#include "framework/VResources.h"

COMPONENT(SoundManager)

void SoundManager::OnCreated()
{
    SingletonBehaviour::OnCreated();
    bgmSource = AddChannel("music");
    topBgmSource = AddChannel("top music");
    effPlayOneShotSource = AddChannel("effects");
    voiceSource = AddChannel("voice");
    SetBGMVolume(SaveUtils::Get(BGM_SOUND_VOLUME_KEY, 1.0f), true);
    SetEffVolume(SaveUtils::Get(EFF_SOUND_VOLUME_KEY, 1.0f));
    SetVoiceVolume(SaveUtils::Get(VOICE_SOUND_VOLUME_KEY, 1.0f));
    OpenBattleWindows();
}

AudioSource* SoundManager::AddChannel(const char* label)
{
    AudioSource& channel = Object().Add<AudioSource>();
    channel.label = label;
    return &channel;
}

LifeTask SoundManager::OpenBattleWindows()
{
    constexpr double seconds = 0.16;
    for (;;) {
        co_await GameTime::Delay(seconds);
        playCountDict.clear();
    }
}

SoundRef SoundManager::LoadClip(Name filePath) { return VResources::Load<Sound>(filePath); }
Task<SoundRef> SoundManager::LoadClipAsync(Name filePath) { return VResources::LoadAsync<Sound>(filePath); }

// --- effects ---------------------------------------------------------------------------------------------------------

void SoundManager::PlayWithLocalId(Name localId, Name soundTag, bool isOneShot)
{
    if (IsUISound(soundTag) && UIRoot::IsSleepModeOn()) // nobody sees what it belongs to
        return;
    const LocalSound sound = findLocalSound(localId);
    if (sound.replayDelay > 0) {
        const double now = GameTime::RealSeconds();
        const auto [last, isFirst] = lastPlayTimeDict.try_emplace(localId, now);
        if (!isFirst && now < last->second + sound.replayDelay)
            return;
        last->second = now;
    }
    PlayWithFilePath(sound.path, soundTag, sound.volume, isOneShot);
}

void SoundManager::PlayWithFilePath(Name filePath, Name soundTag, float volumeScale, bool isOneShot)
{
    const bool isVoice = soundTag == SoundVoice, isUI = IsUISound(soundTag);
    const float volume = isVoice ? voiceVolume : effVolume;
    if (filePath.IsEmpty() || filePath == "0" || volume <= 0 || (isUI ? !isUISoundOn : isOnlyUISoundOn || hushes > 0))
        return;
    int& plays = playCountDict[filePath];
    if (soundTag == SoundBattle && plays >= MaxSoundPlay)
        return;
    plays++;
    const SoundRef clip = LoadClip(filePath);
    if (!clip)
        return;
    AudioSource& channel = isVoice ? *voiceSource : *effPlayOneShotSource;
    if (isOneShot) {
        channel.PlayOnce(clip, volume * volumeScale);
        channel.SetClip(nullptr);
        return;
    }
    channel.SetClip(clip);
    channel.SetLooping(false);
    channel.SetVolume(volume * volumeScale);
    channel.Play();
}

// --- music -----------------------------------------------------------------------------------------------------------

void SoundManager::PlayBgmWithLocalId(Name localId, Name bgmTag)
{
    const LocalSound sound = findLocalSound(localId);
    if (sound.path)
        PlayBgmWithFilePath(sound.path, bgmTag, sound.volume);
}

void SoundManager::PlayBgmWithFilePath(Name filePath, Name bgmTag, float volume)
{
    if (filePath.IsEmpty() || (bgmTag != SoundBGM && bgmTag != SoundTopBGM))
        return;
    int& requests = bgmTag == SoundBGM ? bgmRequests : topBgmRequests;
    PlayMusic(this, filePath, bgmTag, volume, ++requests).Forget();
}

Task<> SoundManager::PlayMusic(Ref<SoundManager> self, Name filePath, Name bgmTag, float volume, int request)
{
    const SoundRef clip = co_await LoadClipAsync(filePath);
    const bool isBase = bgmTag == SoundBGM;
    if (!self || request != (isBase ? self->bgmRequests : self->topBgmRequests))
        co_return;
    AudioSource &base = *self->bgmSource, &top = *self->topBgmSource;
    if (isBase && clip != base.Clip()) {
        self->Begin(base, clip, volume);
        if (clip && !top.Clip()) // else it waits for the end of the other
            base.Play();
    } else if (!isBase && !clip)
        self->OffTopBgm();
    else if (!isBase && clip != top.Clip()) {
        base.Stop();
        self->Begin(top, clip, volume);
        top.Play();
    }
}

void SoundManager::Begin(AudioSource& music, const SoundRef& clip, float volume)
{
    music.SetClip(clip);
    music.SetLooping(true);
    music.SetVolume(bgmVolume * volume);
}

void SoundManager::OffTopBgm()
{
    topBgmRequests++;
    if (topBgmSource->Clip())
        topBgmSource->SetClip(nullptr);
    if (bgmSource->Clip())
        bgmSource->Play();
}

// --- volumes ---------------------------------------------------------------------------------------------------------

void SoundManager::SetBGMVolume(float value, bool isSave)
{
    bgmVolume = value;
    bgmSource->SetVolume(value);
    topBgmSource->SetVolume(value);
    if (isSave)
        SaveUtils::Set(BGM_SOUND_VOLUME_KEY, value);
}

void SoundManager::SetEffVolume(float value)
{
    effVolume = value;
    effPlayOneShotSource->SetVolume(value);
    SaveUtils::Set(EFF_SOUND_VOLUME_KEY, value);
}

void SoundManager::SetVoiceVolume(float value)
{
    voiceVolume = value;
    voiceSource->SetVolume(value);
    SaveUtils::Set(VOICE_SOUND_VOLUME_KEY, value);
}
