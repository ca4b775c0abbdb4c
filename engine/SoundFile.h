#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// A sound of 16 bits, read piece by piece while it plays: music as Ogg Vorbis, everything else as PackedSound.h tells.
class SoundFile {
public:
    static std::unique_ptr<SoundFile> Open(const std::string& file); // inside the content folder; null: there is none
    virtual ~SoundFile() = default;

    bool IsSound() const { return rate > 0 && channels > 0; } // else it holds something else, and is silent
    int Rate() const { return rate; }                         // samples in a second, of each channel
    int Channels() const { return channels; }
    double Seconds() const { return seconds; }

    virtual void Read(std::vector<std::int16_t>& samples) = 0; // the next ones, of all channels in turn; none at the end
    virtual void GoTo(double second) = 0;
    virtual double At() const = 0;

protected:
    int rate = 0, channels = 0;
    double seconds = 0;
};
