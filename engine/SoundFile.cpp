#include "engine/SoundFile.h"
#include "engine/Content.h"
#include <algorithm>
#include <cstring>
#include <istream>
#include <vorbis/vorbisfile.h>

namespace {
using Stream = std::unique_ptr<std::istream>;
constexpr std::size_t mostSamples = 2048; // at once

class Wav : public SoundFile {
public:
    explicit Wav(Stream opened) : stream(std::move(opened))
    {
        std::string head(256, '\0');
        stream->read(head.data(), std::ssize(head));
        const auto number = [&](std::size_t place, std::size_t bytes) {
            std::uint32_t value = 0;
            std::memcpy(&value, head.data() + place, bytes);
            return value;
        };
        const std::size_t data = head.find("data", 12);
        if (data > head.size() - 8 || number(20, 2) != 1 || number(34, 2) != 16) // packed, or not of 16 bits
            return;
        channels = static_cast<int>(number(22, 2));
        rate = static_cast<int>(number(24, 4));
        first = data + 8;
        count = number(data + 4, 4) / 2;
        seconds = IsSound() ? static_cast<double>(count) / rate / channels : 0;
        Wav::GoTo(0);
    }
    void Read(std::vector<std::int16_t>& samples) override
    {
        samples.resize(std::min(mostSamples, count - next));
        stream->read(reinterpret_cast<char*>(samples.data()), std::ssize(samples) * 2);
        samples.resize(static_cast<std::size_t>(stream->gcount()) / 2);
        next += samples.size();
    }
    void GoTo(double second) override
    {
        next = std::min(count, static_cast<std::size_t>(second * rate) * channels);
        stream->clear();
        stream->seekg(static_cast<std::streamoff>(first + next * 2));
    }
    double At() const override { return static_cast<double>(next) / rate / channels; }

private:
    Stream stream;
    std::size_t first = 0;           // byte of the samples
    std::size_t count = 0, next = 0; // samples of all channels
};

class Ogg : public SoundFile {
public:
    explicit Ogg(Stream opened) : stream(std::move(opened))
    {
        const ov_callbacks calls{
            [](void* to, std::size_t size, std::size_t count, void* from) {
                static_cast<std::istream*>(from)->read(static_cast<char*>(to), static_cast<std::streamsize>(size * count));
                return static_cast<std::size_t>(static_cast<std::istream*>(from)->gcount()) / size;
            },
            [](void* in, ogg_int64_t offset, int whence) {
                auto& file = *static_cast<std::istream*>(in);
                file.clear();
                file.seekg(offset, whence == SEEK_SET ? std::ios::beg : whence == SEEK_CUR ? std::ios::cur : std::ios::end);
                return file ? 0 : -1;
            },
            nullptr, [](void* in) { return static_cast<long>(static_cast<std::istream*>(in)->tellg()); }
        };
        if (ov_open_callbacks(stream.get(), &music, nullptr, 0, calls) != 0)
            return;
        channels = ov_info(&music, -1)->channels;
        rate = static_cast<int>(ov_info(&music, -1)->rate);
        seconds = ov_time_total(&music, -1);
    }
    ~Ogg() override { ov_clear(&music); }
    void Read(std::vector<std::int16_t>& samples) override
    {
        samples.resize(mostSamples);
        const long bytes = ov_read(&music, reinterpret_cast<char*>(samples.data()), static_cast<int>(mostSamples * 2), 0, 2, 1, nullptr);
        samples.resize(bytes > 0 ? static_cast<std::size_t>(bytes) / 2 : 0);
    }
    void GoTo(double second) override { ov_time_seek(&music, second); }
    double At() const override { return ov_time_tell(const_cast<OggVorbis_File*>(&music)); }

private:
    Stream stream;
    OggVorbis_File music{};
};
}

std::unique_ptr<SoundFile> SoundFile::Open(const std::string& file)
{
    Stream stream = Content::Open(file);
    if (!stream)
        return nullptr;
    if (file.ends_with(".ogg"))
        return std::make_unique<Ogg>(std::move(stream));
    return std::make_unique<Wav>(std::move(stream));
}
