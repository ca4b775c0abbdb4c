#include "engine/Audio.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Loop.h"
#include "engine/SoundFile.h"
#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <unordered_map>

COMPONENT(AudioSource)

// --- files -----------------------------------------------------------------------------------------------------------

std::shared_ptr<Sound> Sound::ReadFile(Name path, std::string file)
{
    const auto opened = SoundFile::Open(file);
    if (!opened)
        return nullptr;
    auto sound = std::make_shared<Sound>();
    sound->path = path;
    sound->isMusic = file.ends_with(".ogg");
    sound->file = std::move(file);
    sound->seconds = opened->Seconds();
    return sound;
}

std::shared_ptr<Sound> Sound::Read(Name path)
{
    auto sound = ReadFile(path, path.Text() + ".sound");
    if (!sound)
        return ReadFile(path, path.Text() + ".ogg");
    for (int take = 2; auto other = ReadFile(path, path.Text() + "." + std::to_string(take) + ".sound"); take++)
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

// --- what is heard ---------------------------------------------------------------------------------------------------

// A sound that the device plays. Its thread reads the file, at the device's pace.
class Voice {
public:
    static constexpr int rate = 44100, channels = 2;

    Voice() = default;
    Voice(const AudioSource& source, const SoundRef& sound, float volume, bool isClip, std::unique_ptr<SoundFile> opened)
        : source(&source), sound(sound), volume(volume), isClip(isClip), file(std::move(opened)),
          converted(SDL_NewAudioStream(AUDIO_S16SYS, static_cast<Uint8>(file->Channels()), file->Rate(), AUDIO_S16SYS, channels, rate))
    {
    }

    bool IsHeard() const { return converted != nullptr; }
    double At() const { return file->At(); }
    void BeginAt(double second)
    {
        file->GoTo(second);
        Fade(0, 1 / 0.6f);
    }
    void Leave() // whoever it played for may be gone soon
    {
        source = nullptr;
        Fade(1, -1 / 0.5f);
    }

    void AddTo(Uint8* mix, int bytes)
    {
        if (!IsHeard())
            return;
        for (bool isOver = false; !isOver && SDL_AudioStreamAvailable(converted.get()) < bytes;) {
            file->Read(samples);
            if (samples.empty() && isLooping) {
                file->GoTo(0);
                file->Read(samples);
            }
            isOver = samples.empty();
            isOver ? SDL_AudioStreamFlush(converted.get()) : SDL_AudioStreamPut(converted.get(), samples.data(), static_cast<int>(samples.size() * 2));
        }
        samples.resize(static_cast<std::size_t>(bytes) / 2);
        const int left = std::max(0, SDL_AudioStreamGet(converted.get(), samples.data(), bytes));
        SDL_MixAudioFormat(mix, reinterpret_cast<Uint8*>(samples.data()), AUDIO_S16SYS, static_cast<Uint32>(left),
            static_cast<int>(loudness * share * SDL_MIX_MAXVOLUME + 0.5f));
        share = std::min(1.0f, share + perSecond * static_cast<float>(bytes) / (rate * channels * 2));
        if (left < bytes || share <= 0)
            converted.reset();
    }

    const AudioSource* source = nullptr;
    SoundRef sound;
    float volume = 1;   // beside the source's
    float loudness = 0; // both
    bool isClip = false, isLooping = false;

private:
    struct Free {
        void operator()(SDL_AudioStream* stream) const { SDL_FreeAudioStream(stream); }
    };
    void Fade(float from, float change)
    {
        share = from;
        perSecond = change;
    }

    std::unique_ptr<SoundFile> file;
    std::unique_ptr<SDL_AudioStream, Free> converted; // for the device; none: the end has come
    std::vector<std::int16_t> samples;
    float share = 1, perSecond = 0; // of the loudness, while it fades
};

// The device's side. The sources know by themselves what plays, so that nothing depends on there being a device.
class Mixer {
public:
    ~Mixer() { Close(); }

    bool Open()
    {
        if (device)
            return true;
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0)
            return false; // nothing has begun: to end it all the same would take the window's events away
        SDL_AudioSpec wanted{};
        wanted.freq = Voice::rate;
        wanted.format = AUDIO_S16SYS;
        wanted.channels = Voice::channels;
        wanted.samples = 1024;
        wanted.userdata = this;
        wanted.callback = [](void* mixer, Uint8* mix, int bytes) { static_cast<Mixer*>(mixer)->Fill(mix, bytes); };
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
        if (device)
            SetPaused(false);
        else
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return device;
    }
    bool Has(SDL_AudioDeviceID one) const { return device == one; }

    void Close()
    {
        if (!device)
            return;
        SDL_CloseAudioDevice(std::exchange(device, 0));
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        voices.clear();
        music = {};
        leaving = {};
    }

    void Play(const AudioSource& source, const SoundRef& sound, float volume, bool isClip)
    {
        played.push_back({ GameTime::RealSeconds(), source.label, sound->path, source.volume * volume });
        if (played.size() > 1000)
            played.erase(played.begin(), played.begin() + 500);
        if (!device)
            return;
        auto file = SoundFile::Open(sound->file);
        if (!file || !file->IsSound())
            return Log::ErrorOnce("[Audio] Can't play " + sound->file);
        Voice voice(source, sound, volume, isClip, std::move(file));
        Adjust(voice);
        const double start = sound->isMusic ? StartOf(source, *sound) : 0;
        if (start > 0)
            voice.BeginAt(start);
        const Lock lock(device);
        if (sound->isMusic) {
            music = std::move(voice);
            return;
        }
        std::erase_if(voices, [](const Voice& one) { return !one.IsHeard(); });
        if (voices.size() == mostVoices)
            voices.erase(voices.begin()); // the one that began first gives way
        voices.push_back(std::move(voice));
    }

    void StopClip(const AudioSource& source)
    {
        if (musicSource == &source)
            musicSource = nullptr;
        const Lock lock(device);
        std::erase_if(voices, [&](const Voice& voice) { return voice.source == &source && voice.isClip; });
        if (music.source == &source)
            LeaveMusic();
    }
    void StopAll(const AudioSource& source)
    {
        const Lock lock(device);
        std::erase_if(voices, [&](const Voice& voice) { return voice.source == &source; });
    }
    void Adjust(const AudioSource& source) // to its volume, and whether it loops
    {
        const Lock lock(device);
        for (Voice& voice : voices)
            if (voice.source == &source)
                Adjust(voice);
        if (music.source == &source)
            Adjust(music);
    }
    void SetPaused(bool isPaused) { SDL_PauseAudioDevice(device, isPaused); }

    AudioSource* musicSource = nullptr;   // whose music is heard
    const AudioSource* newClip = nullptr; // the source that got the latest one and hasn't begun it yet
    std::vector<Audio::Played> played;

private:
    static constexpr std::size_t mostVoices = 32;
    struct Lock { // while it is there, the device's thread waits
        SDL_AudioDeviceID device;
        explicit Lock(SDL_AudioDeviceID device) : device(device) { SDL_LockAudioDevice(device); }
        ~Lock() { SDL_UnlockAudioDevice(device); }
    };

    void Fill(Uint8* mix, int bytes) // on the device's thread
    {
        std::memset(mix, 0, static_cast<std::size_t>(bytes));
        for (Voice& voice : voices)
            voice.AddTo(mix, bytes);
        (leaving.IsHeard() ? leaving : music).AddTo(mix, bytes);
    }
    static void Adjust(Voice& voice)
    {
        voice.loudness = std::clamp(voice.source->volume * voice.volume, 0.0f, 1.0f);
        voice.isLooping = voice.isClip && voice.source->isLooping;
    }
    // A piece never breaks off: it fades, and the next one begins after it.
    void LeaveMusic()
    {
        if (music.IsHeard() && !leaving.IsHeard()) { // else it hasn't begun yet
            left[music.sound->Path()] = { music.At(), GameTime::RealSeconds() };
            leaving = std::move(music);
            leaving.Leave();
        }
        music = {};
    }
    // Whoever comes back to a place finds its piece where he left it: its opening would soon be all that he knows of it.
    double StartOf(const AudioSource& source, const Sound& sound)
    {
        constexpr double remembered = 600; // seconds
        const auto found = left.find(sound.Path());
        const bool goesOn = std::exchange(newClip, nullptr) == &source && found != left.end() && GameTime::RealSeconds() < found->second.at + remembered;
        return goesOn ? found->second.position : 0;
    }

    SDL_AudioDeviceID device = 0;
    std::vector<Voice> voices; // in the order in which they began
    Voice music, leaving;      // the present piece, and one that fades
    struct Left {
        double position, at; // seconds, of the piece and of the run
    };
    std::unordered_map<Name, Left> left;
};

void Audio::Close() { State<Mixer>().Close(); }

static Task<> OpenLater(std::string driver)
{
    SDL_SetHint(SDL_HINT_AUDIODRIVER, driver.c_str()); // else SDL could open the card itself, and a sound server that is about to start wouldn't get it
    double pause = 2;                                  // seconds
    do {
        co_await GameTime::DelayReal(pause);
        pause = std::min(2 * pause, 60.0);
    } while (!State<Mixer>().Open());
    if (AudioSource* music = State<Mixer>().musicSource; music && music->IsPlaying())
        music->Play();
}

bool Audio::Open()
{
    if (State<Mixer>().Open())
        return true;
    Log::Warning(std::string("[Audio] No sound: ") + SDL_GetError());
    OpenLater("pulseaudio").Forget(); // which all sound servers understand
    return false;
}

void Audio::HearRemoved(unsigned device)
{
    if (!device || !State<Mixer>().Has(device))
        return;
    Log::Warning("[Audio] The sound device is gone");
    const std::string driver = SDL_GetCurrentAudioDriver();
    Close();
    OpenLater(driver).Forget();
}

std::vector<Audio::Played> Audio::TakePlayed() { return std::exchange(State<Mixer>().played, {}); }

static const DeveloperCommand playedSounds{ "sounds", "what was played since the last time: seconds, source, sound, volume",
    [](const Arguments&) {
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
    State<Mixer>().Adjust(*this);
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
    mixer.Play(*this, clip, 1, true);
}

void AudioSource::Stop()
{
    State<Mixer>().StopClip(*this);
    began = -1;
}

bool AudioSource::IsPlaying() const { return began >= 0 && clip && (isLooping || GameTime::RealSeconds() < began + clip->Seconds()); }

void AudioSource::SetLooping(bool next)
{
    if (isLooping && !next && IsPlaying()) {
        const double round = std::max(clip->Seconds(), 0.001);
        began += std::floor((GameTime::RealSeconds() - began) / round) * round;
    }
    isLooping = next;
    State<Mixer>().Adjust(*this);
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
