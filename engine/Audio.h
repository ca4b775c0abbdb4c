#pragma once
#include "engine/Asset.h"
#include "engine/GameObject.h"
#include <string>
#include <vector>

// A sound by its path, "sounds/Sfx_UI_Button": music (.ogg) or something short (.sound). Its file is read while it plays.
// What is heard all the time has further takes ("Sfx_UI_Button.2.sound"); played once and again, they take turns.
class Sound : public Asset {
public:
    static std::shared_ptr<Sound> Read(Name path);

    Name Path() const { return path; }
    double Seconds() const { return seconds; }
    bool IsMusic() const { return isMusic; }
    static std::shared_ptr<Sound> NextTake(const std::shared_ptr<Sound>& sound);
    // How loud it is this time, of 1. What is heard again and again steps back behind what is new.
    float Freshness(double now);

private:
    friend class Mixer;
    static std::shared_ptr<Sound> ReadFile(Name path, std::string file);

    std::vector<std::shared_ptr<Sound>> takes; // all but the first
    std::size_t turn = 0;
    double heardAt = 0;
    float inEar = 0; // times that it still rings in the ear
    Name path;
    std::string file; // inside the content folder
    bool isMusic = false;
    double seconds = 0;
};
using SoundRef = std::shared_ptr<Sound>;

// A place that sounds come from, with a volume. It has one clip that it plays, stops and loops, and over it plays any
// number of other sounds once. Sound takes no notice of the time scale and is silent while the program is paused.
// Only one piece of music can be heard: a source that begins one stops the other, which keeps its clip.
class AudioSource : public Component {
public:
    Name label; // for those who look at what was played: "music", "effects"

    float Volume() const { return volume; } // 0 to 1, also of what is playing already
    void SetVolume(float volume);
    const SoundRef& Clip() const { return clip; }
    void SetClip(SoundRef clip);     // another one stops the present one; none is silence
    void SetLooping(bool isLooping); // switched off, the present round is the last
    void Play();                     // the clip from its beginning
    void Stop();
    bool IsPlaying() const;
    void PlayOnce(const SoundRef& sound, float volume = 1);

    void OnDisabled() override; // silence, what plays once included
    void OnPaused() override;
    void OnResumed() override;
    FIELDS(Component, label, volume, isLooping)

private:
    friend class Mixer;
    float volume = 1;
    bool isLooping = false;
    SoundRef clip;
    double began = -1; // real seconds; negative when the clip doesn't play
};

namespace Audio {
// False, with a line in the log, where there is no sound device. Everything works all the same, in silence, until a sound server starts.
bool Open();
void Close();
void HearRemoved(unsigned device); // by its number; when it is ours, another one is looked for from time to time

struct Played {
    double at;   // real seconds since the start
    Name source; // its label
    Name sound;
    float volume;
};
std::vector<Played> TakePlayed(); // since the last call, the latest thousand
}
