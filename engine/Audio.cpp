#include "engine/Audio.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Loop.h"
#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <unordered_map>

COMPONENT(AudioSource)

// --- files -----------------------------------------------------------------------------------------------------------

static std::uint32_t NumberAt(const std::string& bytes, std::size_t place)
{
    std::uint32_t number = 0;
    if (place + 4 <= bytes.size())
        std::memcpy(&number, bytes.data() + place, 4);
    return number;
}

// The length of a sound as its file states it, so that it is the same with and without a device.
static double LengthOfWav(const std::string& bytes)
{
    const std::size_t data = bytes.find("data", 12);
    const std::uint32_t bytesInSecond = NumberAt(bytes, 28);
    return data == std::string::npos || !bytesInSecond ? 0 : static_cast<double>(NumberAt(bytes, data + 4)) / bytesInSecond;
}
static double LengthOfOgg(const std::string& start, const std::string& end)
{
    const std::size_t head = start.find("\1vorbis"), lastPage = end.rfind("OggS");
    const std::uint32_t rate = head == std::string::npos ? 0 : NumberAt(start, head + 12);
    return rate && lastPage != std::string::npos ? static_cast<double>(NumberAt(end, lastPage + 6)) / rate : 0;
}

// What tells the length of a piece of music: the rest is read while it plays.
static bool ReadEnds(const std::string& path, std::string& start, std::string& end)
{
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const std::streamoff size = file ? static_cast<std::streamoff>(file.tellg()) : 0;
    start.resize(std::min<std::streamoff>(size, 1 << 10));
    end.resize(std::min<std::streamoff>(size, 1 << 16)); // a page of the format is no longer
    file.seekg(0).read(start.data(), std::ssize(start));
    file.seekg(size - std::ssize(end)).read(end.data(), std::ssize(end));
    return static_cast<bool>(file);
}

std::shared_ptr<Sound> Sound::ReadFile(Name path, const std::string& file, bool isMusic)
{
    auto sound = std::make_shared<Sound>();
    sound->path = path;
    sound->isMusic = isMusic;
    if (isMusic) {
        std::string start, end;
        if (!ReadEnds(Content::Path(file), start, end))
            return nullptr;
        sound->seconds = LengthOfOgg(start, end);
        return sound;
    }
    auto bytes = Content::ReadText(file);
    if (!bytes)
        return nullptr;
    sound->seconds = LengthOfWav(*bytes);
    sound->bytes = std::move(*bytes);
    return sound;
}

std::shared_ptr<Sound> Sound::Read(Name path)
{
    auto sound = ReadFile(path, path.Text() + ".wav", false);
    if (!sound)
        return ReadFile(path, path.Text() + ".ogg", true);
    for (int take = 2; auto other = ReadFile(path, path.Text() + "." + std::to_string(take) + ".wav", false); take++)
        sound->takes.push_back(std::move(other));
    return sound;
}

std::shared_ptr<Sound> Sound::NextTake(const std::shared_ptr<Sound>& sound)
{
    const std::size_t take = sound->turn;
    sound->turn = (take + 1) % (sound->takes.size() + 1);
    return take ? sound->takes[take - 1] : sound;
}

float Sound::Freshness(double now)
{
    constexpr double forgotten = 20; // of its own lengths
    constexpr float each = 0.25f, least = 0.45f;
    inEar *= static_cast<float>(std::exp((heardAt - now) / std::max(0.01, forgotten * seconds)));
    heardAt = now;
    return std::max(least, 1 / (1 + each * inEar++));
}

Sound::~Sound()
{
    if (loaded)
        isMusic ? Mix_FreeMusic(static_cast<Mix_Music*>(loaded)) : Mix_FreeChunk(static_cast<Mix_Chunk*>(loaded));
}

// --- what is heard ---------------------------------------------------------------------------------------------------

// The device's side. The sources know by themselves what plays, so that nothing depends on there being a device.
class Mixer {
public:
    static constexpr int voiceCount = 32;

    ~Mixer() { Close(); }

    bool Open()
    {
        if (!isOpen && (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 || Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) != 0)) {
            Log::Warning(std::string("[Audio] No sound: ") + SDL_GetError());
            return false;
        }
        isOpen = true;
        Mix_AllocateChannels(voiceCount);
        return true;
    }

    void Close()
    {
        if (!isOpen)
            return;
        Mix_HaltChannel(-1);
        Mix_HaltMusic();
        music = leaving = {};
        for (Voice& voice : voices)
            voice = {};
        for (const auto& sound : loaded)
            if (const SoundRef live = sound.lock()) {
                live->isMusic ? Mix_FreeMusic(static_cast<Mix_Music*>(live->loaded)) : Mix_FreeChunk(static_cast<Mix_Chunk*>(live->loaded));
                live->loaded = nullptr;
            }
        loaded.clear();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        isOpen = false;
    }

    // The voice that plays it, or -1.
    int Play(const AudioSource& source, const SoundRef& sound, float volume, bool isLooping)
    {
        played.push_back({ GameTime::RealSeconds(), source.label, sound->path, source.volume * volume });
        if (played.size() > 1000)
            played.erase(played.begin(), played.begin() + 500);
        if (!isOpen || !Load(sound))
            return -1;
        if (sound->isMusic) {
            music = { &source, sound, volume };
            if (BeginMusic()) // once the other has left
                Loop::Register(Loop::Repeat::Frame, [] { return State<Mixer>().BeginMusic(); });
            return -1;
        }
        // With all voices busy the one that began first gives way.
        const int free = Mix_GroupAvailable(-1), voice = free >= 0 ? free : std::max(0, Mix_GroupOldest(-1));
        Mix_HaltChannel(voice);
        voices[voice] = { &source, sound, volume };
        Mix_Volume(voice, Loudness(source, volume));
        Mix_PlayChannel(voice, static_cast<Mix_Chunk*>(sound->loaded), isLooping ? -1 : 0);
        return voice;
    }

    void StopClip(const AudioSource& source)
    {
        if (musicSource == &source)
            musicSource = nullptr;
        if (isOpen && source.clip && source.clip->isMusic && music.source == &source)
            LeaveMusic();
        if (HasClip(source))
            Mix_HaltChannel(source.voice);
    }
    void StopAll(const AudioSource& source)
    {
        for (int i = 0; i < voiceCount && isOpen; i++)
            if (voices[i].source == &source) {
                Mix_HaltChannel(i);
                voices[i] = {};
            }
    }
    void EndLoop(const AudioSource& source, double left)
    {
        if (HasClip(source))
            Mix_ExpireChannel(source.voice, std::max(1, static_cast<int>(left * 1000)));
    }
    void SetVolume(const AudioSource& source)
    {
        if (music.source == &source)
            Mix_VolumeMusic(Loudness(source, music.volume));
        for (int i = 0; i < voiceCount; i++)
            if (voices[i].source == &source)
                Mix_Volume(i, Loudness(source, voices[i].volume));
    }
    void SetPaused(bool isPaused)
    {
        if (!isOpen)
            return;
        isPaused ? Mix_Pause(-1) : Mix_Resume(-1);
        isPaused ? Mix_PauseMusic() : Mix_ResumeMusic();
    }

    AudioSource* musicSource = nullptr; // whose music is heard
    const AudioSource* newClip = nullptr; // the source that got the latest one and hasn't begun it yet
    std::vector<Audio::Played> played;

private:
    struct Voice {
        const AudioSource* source = nullptr;
        SoundRef sound; // keeps it while it is heard
        float volume = 1;
    };

    static int Loudness(const AudioSource& source, float volume)
    {
        return static_cast<int>(std::clamp(source.volume * volume, 0.0f, 1.0f) * MIX_MAX_VOLUME + 0.5f);
    }
    // A piece never breaks off: it fades, and the next one begins after it.
    void LeaveMusic()
    {
        constexpr int milliseconds = 500;
        if (Mix_PlayingMusic() && Mix_FadingMusic() != MIX_FADING_OUT) {
            leaving = music;
            left[music.sound->Path()] = { Mix_GetMusicPosition(static_cast<Mix_Music*>(music.sound->loaded)), GameTime::RealSeconds() };
            Mix_FadeOutMusic(milliseconds);
        }
        music = {};
    }
    bool BeginMusic() // true while it has to wait
    {
        if (Mix_PlayingMusic() && Mix_FadingMusic() == MIX_FADING_OUT)
            return true;
        leaving = {};
        if (music.sound && !Mix_PlayingMusic()) {
            Mix_VolumeMusic(Loudness(*music.source, music.volume));
            const double start = StartOf(*music.sound);
            Mix_FadeInMusicPos(static_cast<Mix_Music*>(music.sound->loaded), music.source->isLooping ? -1 : 0, start > 0 ? 600 : 0, start);
        }
        return false;
    }
    // Whoever comes back to a place finds its piece where he left it: its opening would soon be all that he knows of it.
    double StartOf(const Sound& sound)
    {
        constexpr double remembered = 600; // seconds
        const auto found = left.find(sound.Path());
        const bool goesOn = std::exchange(newClip, nullptr) == music.source && found != left.end() && GameTime::RealSeconds() < found->second.at + remembered;
        return goesOn ? found->second.position : 0;
    }
    bool HasClip(const AudioSource& source) const
    {
        return isOpen && source.voice >= 0 && voices[source.voice].source == &source && voices[source.voice].sound == source.clip;
    }
    bool Load(const SoundRef& sound)
    {
        if (sound->loaded)
            return true;
        sound->loaded = sound->isMusic ? static_cast<void*>(Mix_LoadMUS(Content::Path(sound->path.Text() + ".ogg").c_str()))
                                       : Mix_LoadWAV_RW(SDL_RWFromConstMem(sound->bytes.data(), static_cast<int>(sound->bytes.size())), 1);
        if (sound->loaded)
            loaded.push_back(sound);
        else
            Log::ErrorOnce("[Audio] Can't play " + sound->path.Text() + ": " + SDL_GetError());
        return sound->loaded;
    }

    bool isOpen = false;
    Voice voices[voiceCount], music, leaving; // pieces of music: the present one, and one that fades
    struct Left { double position, at; };     // seconds, of the piece and of the run
    std::unordered_map<Name, Left> left;
    std::vector<std::weak_ptr<Sound>> loaded;
};

bool Audio::Open() { return State<Mixer>().Open(); }
void Audio::Close() { State<Mixer>().Close(); }
std::vector<Audio::Played> Audio::TakePlayed() { return std::exchange(State<Mixer>().played, {}); }

static const DeveloperCommand playedSounds{ "sounds", "what was played since the last time: seconds, source, sound, volume", [](const Arguments&) {
    std::string lines;
    for (const Audio::Played& one : Audio::TakePlayed()) {
        char numbers[64];
        std::snprintf(numbers, sizeof numbers, "%.2f ", one.at);
        lines += numbers + one.source.Text() + " " + one.sound.Text();
        std::snprintf(numbers, sizeof numbers, " %.2f\n", one.volume);
        lines += numbers;
    }
    return lines;
} };

// --- sources ---------------------------------------------------------------------------------------------------------

void AudioSource::SetVolume(float next)
{
    volume = next;
    State<Mixer>().SetVolume(*this);
}

void AudioSource::SetClip(SoundRef next)
{
    if (next == clip)
        return;
    Stop();
    clip = std::move(next);
    if (clip && clip->IsMusic())
        State<Mixer>().newClip = this;
}

void AudioSource::Play()
{
    Stop();
    if (!clip || !IsActive())
        return;
    Mixer& mixer = State<Mixer>();
    if (clip->IsMusic()) {
        if (mixer.musicSource)
            mixer.musicSource->Stop();
        mixer.musicSource = this;
    }
    began = GameTime::RealSeconds();
    voice = mixer.Play(*this, clip, 1, isLooping);
}

void AudioSource::Stop()
{
    State<Mixer>().StopClip(*this);
    began = -1;
    voice = -1;
}

bool AudioSource::IsPlaying() const
{
    return began >= 0 && clip && (isLooping || GameTime::RealSeconds() < began + clip->Seconds());
}

void AudioSource::SetLooping(bool next)
{
    if (isLooping && !next && IsPlaying()) {
        const double round = std::max(clip->Seconds(), 0.001), now = GameTime::RealSeconds();
        began += std::floor((now - began) / round) * round;
        State<Mixer>().EndLoop(*this, began + round - now);
    }
    isLooping = next;
}

void AudioSource::PlayOnce(const SoundRef& sound, float loudness)
{
    if (sound && IsActive())
        State<Mixer>().Play(*this, Sound::NextTake(sound), loudness * sound->Freshness(GameTime::RealSeconds()), false);
}

void AudioSource::OnDisabled()
{
    Stop();
    State<Mixer>().StopAll(*this);
}

void AudioSource::OnPaused() { State<Mixer>().SetPaused(true); }
void AudioSource::OnResumed() { State<Mixer>().SetPaused(false); }
