#include "engine/SoundFile.h"
#include "engine/Content.h"
#include "engine/PackedSound.h"
#include <algorithm>
#include <cstring>
#include <istream>
#include <vorbis/vorbisfile.h>

namespace {
using Stream = std::unique_ptr<std::istream>;
constexpr std::size_t mostSamples = 2048; // at once

class Effect : public SoundFile {
public:
    explicit Effect(Stream opened) : stream(std::move(opened))
    {
        stream->read(reinterpret_cast<char*>(&head), sizeof head);
        if (!*stream || head.kind != PackedSound::Head().kind || (head.rate != PackedSound::rate && head.rate != PackedSound::rate / 2))
            return;
        channels = 2;
        rate = PackedSound::rate;
        seconds = static_cast<double>(head.samples) / head.rate;
        Effect::GoTo(0);
    }
    void Read(std::vector<std::int16_t>& samples) override
    {
        std::array<PackedSound::Block, mostSamples / 4 / PackedSound::blockSamples> blocks; // of both channels, and perhaps doubled
        stream->read(reinterpret_cast<char*>(blocks.data()), sizeof blocks);
        const std::size_t whole = static_cast<std::size_t>(stream->gcount()) / sizeof blocks[0];
        samples.resize(whole * PackedSound::blockSamples * 2);
        for (std::size_t i = 0; i < whole; i++)
            Unpack(blocks[i], &samples[i * PackedSound::blockSamples * 2]);
        const std::size_t count = std::min(head.samples - next, whole * PackedSound::blockSamples);
        samples.resize(count * 2);
        next += count;
        if (head.rate < PackedSound::rate)
            Double(samples);
    }
    void GoTo(double second) override
    {
        stream->clear();
        stream->seekg(sizeof head);
        middle = difference = {};
        around.assign(4 * reach - 2, 0);
        next = 0;
        for (std::vector<std::int16_t> passed(1); At() < second && !passed.empty();)
            Read(passed);
    }
    double At() const override { return static_cast<double>(next) / head.rate; }

private:
    void Unpack(const PackedSound::Block& block, std::int16_t* to)
    {
        PackedSound::Track one = middle, other = difference;                             // so that they stay in registers
        for (std::size_t at = 0; at < block.codes.size(); at += PackedSound::codeBits) { // eight codes
            std::uint64_t codes = 0;
            std::memcpy(&codes, &block.codes[at], PackedSound::codeBits);
            for (int i = 0; i < 8; i++, codes >>= PackedSound::codeBits) {
                const int centre = one.Next(block.middle, static_cast<int>(codes & 31) - PackedSound::middleSteps);
                const int side = other.Next(block.difference, static_cast<int>(codes >> 5 & 3) - PackedSound::differenceSteps);
                *to++ = static_cast<std::int16_t>(std::clamp(centre + side, -32768, 32767));
                *to++ = static_cast<std::int16_t>(std::clamp(centre - side, -32768, 32767));
            }
        }
        middle = one, difference = other;
    }
    // Puts a sample between each two, where the smooth wave through its neighbours passes. The device would take five times as long for it.
    void Double(std::vector<std::int16_t>& samples)
    {
        constexpr std::array<float, reach> shares{ 0.63009f, -0.19266f, 0.0969f, -0.05256f, 0.02768f, -0.01328f, 0.00537f, -0.00153f }; // of the nearest first
        const std::size_t count = samples.size();
        around.insert(around.end(), samples.begin(), samples.end());
        between.resize(count);
        for (std::size_t i = 0; i < count; i++) {
            float wave = 0;
            for (std::size_t k = 0; k < reach; k++)
                wave += shares[k] * static_cast<float>(around[i + 2 * (reach - 1 - k)] + around[i + 2 * (reach + k)]);
            between[i] = static_cast<std::int16_t>(std::clamp(wave, -32768.0f, 32767.0f));
        }
        samples.resize(2 * count);
        for (std::size_t i = 0; i < count; i += 2) {
            std::copy_n(&around[i + 2 * (reach - 1)], 2, &samples[2 * i]);
            std::copy_n(&between[i], 2, &samples[2 * i + 2]);
        }
        around.erase(around.begin(), around.begin() + static_cast<std::ptrdiff_t>(count));
    }

    static constexpr std::size_t reach = 8; // neighbours on each side
    Stream stream;
    PackedSound::Head head;
    std::size_t next = 0; // of the file's samples
    PackedSound::Track middle, difference;
    std::vector<std::int16_t> around, between; // the latest samples, as neighbours of the next, and what comes between them
};

class Ogg : public SoundFile {
public:
    explicit Ogg(Stream opened) : stream(std::move(opened))
    {
        const ov_callbacks calls{ [](void* to, std::size_t size, std::size_t count, void* from) {
                                     static_cast<std::istream*>(from)->read(static_cast<char*>(to), static_cast<std::streamsize>(size * count));
                                     return static_cast<std::size_t>(static_cast<std::istream*>(from)->gcount()) / size;
                                 },
            [](void* in, ogg_int64_t offset, int whence) {
                auto& file = *static_cast<std::istream*>(in);
                file.clear();
                file.seekg(offset, whence == SEEK_SET ? std::ios::beg : whence == SEEK_CUR ? std::ios::cur : std::ios::end);
                return file ? 0 : -1;
            },
            nullptr, [](void* in) { return static_cast<long>(static_cast<std::istream*>(in)->tellg()); } };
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
    return std::make_unique<Effect>(std::move(stream));
}
