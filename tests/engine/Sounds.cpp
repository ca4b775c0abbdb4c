#include "engine/Audio.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "engine/SoundFile.h"
#include "tools/sound/Pack.h"
#include <SDL.h>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <doctest/doctest.h>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>
#include <unistd.h>

namespace {
struct Fixture {
    Context context;
    GameObject& object = GameObject::Create("sounds");

    Fixture() { Log::SetEcho(false); }
    AudioSource& MakeSource(const char* label)
    {
        AudioSource& source = object.Add<AudioSource>();
        source.label = label;
        return source;
    }
    // One level for a length, as a file of the game's own kind.
    SoundRef MakeSound(const std::string& path, double seconds, std::int16_t level = 0)
    {
        const std::vector<std::int16_t> samples(static_cast<std::size_t>(seconds * 44100) * 2, level);
        Content::Replace(path + ".sound", PackedSound::Pack(samples, 44100));
        return Assets::Load<Sound>(path);
    }
    void Seconds(double seconds) { Loop::RunFrame(seconds); }
};
}

TEST_CASE("Sources play, loop and stop alike with and without a device")
{
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    for (const bool hasDevice : { false, true }) {
        CAPTURE(hasDevice);
        Fixture game;
        if (hasDevice)
            REQUIRE(Audio::Open());
        AudioSource& effects = game.MakeSource("effects");
        const SoundRef step = game.MakeSound("sounds/step", 0.5), wind = game.MakeSound("sounds/wind", 0.2);
        CHECK(step->Seconds() == doctest::Approx(0.5));

        effects.SetVolume(0.5f);
        for (int i = 0; i < 40; i++) // more than can be heard at once
            effects.PlayOnce(step, 0.5f);
        const auto played = Audio::TakePlayed();
        REQUIRE(played.size() == 40);
        CHECK(played[0].source == "effects");
        CHECK(played[0].sound == "sounds/step");
        CHECK(played[0].volume == 0.25f);
        effects.SetVolume(1);

        effects.SetClip(wind);
        CHECK_FALSE(effects.IsPlaying());
        effects.SetLooping(true);
        effects.Play();
        GameTime::SetScale(0);
        game.Seconds(0.5);
        CHECK(effects.IsPlaying());
        effects.SetLooping(false);
        CHECK(effects.IsPlaying()); // to the end of this round
        game.Seconds(0.11);
        CHECK_FALSE(effects.IsPlaying());

        effects.Play();
        Loop::SetPaused(true), Loop::SetPaused(false);
        CHECK(effects.IsPlaying());
        effects.SetClip(nullptr);
        CHECK_FALSE(effects.IsPlaying());
        effects.PlayOnce(nullptr);
        game.object.Destroy();
        game.Seconds(0.1);
    }
}

TEST_CASE("While no sound server answers, however often it is asked, the window still hears the player")
{
    setenv("SDL_AUDIODRIVER", "none that there is", 1);
    REQUIRE(SDL_InitSubSystem(SDL_INIT_EVENTS) == 0); // as with the window
    {
        Fixture game;
        for (int i = 0; i < 3; i++)
            CHECK_FALSE(Audio::Open());
    }
    CHECK(SDL_WasInit(SDL_INIT_EVENTS));
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
}

TEST_CASE("The device hears sounds at their volume, added up, and loops without a gap to the end of a round")
{
    const std::filesystem::path file = std::filesystem::temp_directory_path() / ("heard" + std::to_string(getpid()));
    setenv("SDL_AUDIODRIVER", "disk", 1), setenv("SDL_DISKAUDIOFILE", file.c_str(), 1), setenv("SDL_DISKAUDIODELAY", "1", 1);
    const int frames = 4410;
    {
        Fixture game;
        REQUIRE(Audio::Open());
        const auto listen = [&] {
            for (const auto end = std::filesystem::file_size(file) + frames * 4 + 40'000; std::filesystem::file_size(file) < end;)
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
        };
        AudioSource &effects = game.MakeSource("effects"), &loop = game.MakeSource("loop");
        effects.SetVolume(0.5f);
        Loop::SetPaused(true);
        effects.PlayOnce(game.MakeSound("sounds/low", 0.1, 2000));
        effects.PlayOnce(game.MakeSound("sounds/high", 0.1, 8000), 0.5f);
        listen(); // silence
        Loop::SetPaused(false);
        listen();
        loop.SetClip(game.MakeSound("sounds/drone", 0.1, 600));
        loop.SetLooping(true);
        loop.Play();
        listen();
        loop.SetLooping(false);
        listen();
        game.object.Destroy();
        game.Seconds(0.1);
    }
    std::ifstream heard(file, std::ios::binary);
    std::vector<std::pair<int, int>> parts; // level in hundreds, and frames
    for (std::int16_t frame[2]; heard.read(reinterpret_cast<char*>(frame), sizeof frame); parts.back().second++)
        if (const int level = (frame[1] + 50) / 100; parts.empty() || parts.back().first != level)
            parts.emplace_back(level, 0);
    std::filesystem::remove(file);
    REQUIRE(parts.size() == 5);
    CHECK(parts[1] == std::pair(10 + 20, frames));
    CHECK(parts[3].first == 6);
    CHECK(parts[3].second >= 2 * frames);
    CHECK(parts[3].second % frames == 0);
}

TEST_CASE("What can't be heard at the start is heard once there is a device")
{
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("later" + std::to_string(getpid())), file = folder / "heard";
    setenv("SDL_AUDIODRIVER", "disk", 1), setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    {
        Fixture game;
        CHECK_FALSE(Audio::Open());
        std::filesystem::create_directory(folder);
        game.Seconds(3);
        CHECK(std::filesystem::exists(file));
    }
    std::filesystem::remove_all(folder);
}

TEST_CASE("What is heard again and again steps back, and is fresh again after a while")
{
    Fixture game;
    const SoundRef blow = game.MakeSound("sounds/blow", 0.3);
    AudioSource& effects = game.MakeSource("effects");
    const auto play = [&](int times) {
        for (int i = 0; i < times; i++, game.Seconds(0.2))
            effects.PlayOnce(blow);
        return Audio::TakePlayed().back().volume;
    };
    CHECK(play(1) == 1);
    CHECK(play(1) < 1);
    const float tired = play(50);
    CHECK(tired < 0.5f);
    CHECK(tired > 0.3f);
    for (int i = 0; i < 60; i++)
        game.Seconds(0.5);
    CHECK(play(1) > 0.95f);
    game.object.Destroy();
    game.Seconds(0.1);
}

TEST_CASE("The takes of a sound take turns")
{
    Fixture game;
    game.MakeSound("sounds/blow.2", 0.3);
    const SoundRef blow = game.MakeSound("sounds/blow", 0.2);
    for (const double seconds : { 0.2, 0.3, 0.2 })
        CHECK(Sound::NextTake(blow)->Seconds() == doctest::Approx(seconds));
    game.MakeSource("effects").PlayOnce(blow);
    CHECK(Audio::TakePlayed().back().sound == "sounds/blow"); // whichever it was
    game.object.Destroy();
    game.Seconds(0.1);
}

// --- files -----------------------------------------------------------------------------------------------------------

namespace {
std::vector<std::int16_t> ReadAll(const std::string& bytes)
{
    Content::Replace("sounds/tried.sound", bytes);
    const auto file = SoundFile::Open("sounds/tried.sound");
    std::vector<std::int16_t> all, next;
    while (file->IsSound() && (file->Read(next), !next.empty()))
        all.insert(all.end(), next.begin(), next.end());
    return all;
}
}

TEST_CASE("A packed sound is heard as it was: struck at once, dying away, louder on one side, at either rate")
{
    Fixture game;
    const auto wave = [](double second, std::size_t side) {
        const double since = second - 0.01;
        return since < 0 ? 0 : 20'000 * std::exp(-25 * since) * std::sin(2500 * since) / (side ? 4 : 1);
    };
    struct {
        std::uint32_t rate;
        double late;
    } cases[] = { { 44100, 0 }, { 22050, 8.0 / 22050 } }; // late by what stands between the samples
    for (const auto& [rate, late] : cases) {
        CAPTURE(rate);
        std::vector<std::int16_t> samples;
        for (std::uint32_t i = 0; i < rate; i++) // half a second of both
            samples.push_back(static_cast<std::int16_t>(wave(i / 2 / static_cast<double>(rate), i % 2)));
        const std::string packed = PackedSound::Pack(samples, rate);
        CHECK(packed.size() < samples.size() * sizeof samples[0] / 4);

        const std::vector<std::int16_t> heard = ReadAll(packed);
        REQUIRE(heard.size() == 44100);
        double noise = 0, loudness = 0;
        for (std::size_t i = 0; i < heard.size(); i++) {
            const double wanted = wave(static_cast<double>(i / 2) / 44100 - late, i % 2);
            noise += std::pow(heard[i] - wanted, 2), loudness += wanted * wanted;
        }
        CHECK(10 * std::log10(loudness / noise) > 40);
        CHECK(std::abs(heard.back()) < 3);
    }
}

TEST_CASE("A broken sound is silent or odd, and harms nobody")
{
    Fixture game;
    std::string whole = PackedSound::Pack(std::vector<std::int16_t>(20'000, 5000), 22050);
    CHECK(ReadAll("RIFF").empty());
    CHECK(ReadAll(whole.substr(0, 11)).empty());
    CHECK(ReadAll(whole.substr(0, 12 + 30 + 29)).size() == 2 * 2 * 32); // the one whole block, doubled
    CHECK(ReadAll(std::string(whole).replace(4, 4, 4, '\0')).empty());  // no samples in a second
    whole.replace(8, 4, 4, '\xFF');                                     // more samples than there are
    for (int seed = 0; seed < 50; seed++) {
        std::mt19937 random(static_cast<unsigned>(seed));
        for (std::size_t i = 12; i < whole.size(); i++)
            whole[i] = static_cast<char>(random());
        CHECK(ReadAll(whole).size() >= 40'000);
    }
}
