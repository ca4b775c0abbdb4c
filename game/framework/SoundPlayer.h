#pragma once
#include "engine/GameObject.h"
#include "engine/Task.h"
#include <vector>

// Sounds that belong to things of the scene.

// Plays one of its clips, by chance.
//     <with kind="SoundPlayer" soundPathArray="sounds/Step1, sounds/Step2" soundTag="Battle" playOnEnable="true"/>
class SoundPlayer : public Component {
public:
    static Task<> Play(Ref<SoundPlayer> self); // goes on when the object is hidden meanwhile
    void Play() { Play(this).Forget(); }
    void PlaySound(Name filePath);
    void ClearSoundArray() { soundPathArray.clear(); }
    Name Tag() const { return soundTag; }

    void OnEnabled() override
    {
        if (playOnEnable)
            Play();
    }
    void OnDisabled() override;
    FIELDS(Component, soundPathArray, soundTag, playOnEnable, delaySecond, volumeScale)
    OPERATIONS(SoundPlayer, Component, PlaySound)

private:
    std::vector<Name> soundPathArray;
    Name soundTag = "Default";
    bool playOnEnable = false;
    float delaySecond = 0, volumeScale = 1;
};

struct SoundSequence {
    Name soundPath;
    float delaySecond = 0;
    float volumeScale = 1;
    Name soundTag = "Default";
};
// "path delaySecond volumeScale tag"; the rest may be left out.
bool FromText(std::string_view text, SoundSequence& sequence);

// Plays one sound several times, with its delay after each.
class SoundLooper : public Component {
public:
    void Play(); // nothing more once the count is used up, until it is shown again

    void OnEnabled() override;
    void OnDisabled() override { soundCTS.Renew(); }
    FIELDS(Component, delayBefore, soundSequence, playOnEnable, loopCount)
    OPERATIONS(SoundLooper, Component, Play)

private:
    LifeTask Run(CancelToken token);
    float delayBefore = 0;
    SoundSequence soundSequence;
    bool playOnEnable = false;
    int loopCount = 1, currentLoopCount = 0;
    CancelSource soundCTS;
};

// Plays several sounds, each after its delay. Once begun it goes on, whatever becomes of the object; only a new Play ends it.
class SoundSequencer : public Component {
public:
    void Play();

    void OnEnabled() override
    {
        if (playOnEnable)
            Play();
    }
    FIELDS(Component, soundSequences, playOnEnable)
    OPERATIONS(SoundSequencer, Component, Play)

private:
    static Task<> Run(std::vector<SoundSequence> sequences, CancelToken token);
    std::vector<SoundSequence> soundSequences;
    bool playOnEnable = false;
    CancelSource soundCTS;
};

// On a page over the fight: while one is open, the fight can't be heard, and with `music` a piece of the sound table plays.
class PageSound : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    FIELDS(Component, music)

private:
    Name music;
};
