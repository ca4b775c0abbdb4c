#include "engine/DrawnPictures.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Files.h"
#include "engine/Geometry.h"
#include "engine/Log.h"
#include "engine/Parallel.h"
#include "engine/PictureFile.h"
#include "engine/StartOptions.h"
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <malloc.h>
#include <pthread.h>
#include <sstream>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace fs = std::filesystem;

namespace {
// The file: a row for each picture, with room for the most, then what is packed. The first row tells its make.
constexpr std::uint64_t make = 0x345747'52444E41'53; // another one when what is packed, or how, changes
constexpr std::size_t mostRows = 8192, mostBytes = 128u << 20;
constexpr std::uintmax_t spareBytes = 256u << 20; // of the disk, for what matters more

template<class T>
std::string_view Bytes(const T& value, std::size_t size = sizeof(T))
{
    return { reinterpret_cast<const char*>(&value), size };
}

bool Write(int file, std::string_view bytes, std::size_t place)
{
    errno = ENOSPC; // what stops in the middle finds no more room
    return pwrite(file, bytes.data(), bytes.size(), static_cast<off_t>(place)) == static_cast<ssize_t>(bytes.size());
}
}

DrawnPictures::Key DrawnPictures::Key::Of(std::uint64_t content, Vec2 size, float scale)
{
    return { content, std::max(1, static_cast<int>(std::lround(size.x * scale))), std::max(1, static_cast<int>(std::lround(size.y * scale))) };
}

std::uint64_t DrawnPictures::Row::Sum(std::string_view packed) const
{
    constexpr std::hash<std::string_view> hash;
    return hash(packed) ^ hash(Bytes(*this, offsetof(Row, sum)));
}

DrawnPictures::DrawnPictures()
{
    const std::string& folder = State<StartOptions>().dataFolder;
    if (folder.empty())
        return;
    std::error_code error;
    fs::create_directories(folder, error);
    const std::string path = Files::Path("pictures.drawn");
    if (!Open(path)) { // whoever else uses it keeps it
        Close();
        fs::remove(path, error);
        Open(path);
    }
}

bool DrawnPictures::Open(const std::string& path)
{
    file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file < 0) {
        failure = errno;
        file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    }
    std::error_code error;
    end = std::max<std::size_t>(fs::file_size(path, error), mostRows * sizeof(Row));
    void* const start = mmap(nullptr, mostBytes, PROT_READ, MAP_SHARED, file, 0);
    if (error || start == MAP_FAILED)
        return true;
    mapped = static_cast<const char*>(start);
    isWriting = !failure && flock(file, LOCK_EX | LOCK_NB) == 0;
    if (isWriting && fs::space(path, error).available < spareBytes) {
        failure = ENOSPC;
        isWriting = false;
    }

    std::vector<Row> rows(mostRows);
    const ssize_t read = pread(file, rows.data(), mostRows * sizeof(Row), 0);
    if (read <= 0) {
        rowCount = 1;
        rows[0].key.content = make;
        if (isWriting && !Write(file, Bytes(rows[0]), 0)) {
            failure = errno;
            isWriting = false;
        }
        return true;
    }
    if (rows[0].key.content != make || end > mostBytes)
        return false;
    for (std::size_t i = 1; i < mostRows; i++)
        if (rows[i].bytes) {
            rowCount = i + 1;
            if (std::size_t{ rows[i].place } + rows[i].bytes <= end)
                known[rows[i].key] = rows[i];
        }
    return rowCount < mostRows;
}

void DrawnPictures::Close()
{
    if (mapped)
        munmap(const_cast<char*>(std::exchange(mapped, nullptr)), mostBytes);
    if (file >= 0)
        close(std::exchange(file, -1));
    known.clear();
}

struct DrawnPictures::Drawing {
    Key key;
    Atlas::Work make;
    int bands;
    std::vector<std::uint32_t> texels;
    bool isWanted = true; // by the present frame
    std::atomic<bool> isWhole = true;
    std::atomic<int> bandsLeft = bands;
    Atlas::Packed packed; // once no band is left
    std::atomic<bool> isDone = false;

    void MakeBand(int band)
    {
        const int first = key.height * band / bands, rows = key.height * (band + 1) / bands - first;
        const std::vector<std::uint32_t> made = isWhole ? make(first, rows) : std::vector<std::uint32_t>();
        if (made.size() == static_cast<std::size_t>(key.width) * rows)
            std::memcpy(&texels[static_cast<std::size_t>(key.width) * first], made.data(), made.size() * 4);
        else
            isWhole = false;
    }
};

DrawnPictures::~DrawnPictures()
{
    ahead = {};
    for (const auto& [key, drawing] : drawings)
        drawing->isWhole = false; // the rest of it needn't be made
    for (const auto& [key, drawing] : drawings)
        drawing->isDone.wait(false);
    Close();
}

void DrawnPictures::Begin(const Key& key, const Atlas::Work& make)
{
    std::shared_ptr<Drawing>& drawing = drawings[key];
    if (drawing) {
        drawing->isWanted = true;
        return;
    }
    constexpr int smallest = 100'000; // texels: each band reads the whole file
    drawing = std::make_shared<Drawing>(key, make, std::clamp(key.width * key.height / smallest, 1, 8));
    RunSoon([this, drawing] { Draw(drawing); });
}

void DrawnPictures::Draw(const std::shared_ptr<Drawing>& drawing)
{
    drawing->texels.resize(static_cast<std::size_t>(drawing->key.width) * drawing->key.height);
    for (int band = 0; band < drawing->bands; band++)
        RunSoon([this, drawing, band] {
            drawing->MakeBand(band);
            if (--drawing->bandsLeft > 0)
                return;
            if (drawing->isWhole)
                drawing->packed = Add(drawing->key, Atlas::Pack(drawing->texels, drawing->key.width, drawing->key.height, Atlas::Edge::Repeated));
            drawing->texels = {};
            drawing->isDone = true;
            drawing->isDone.notify_all();
        });
}

std::optional<Atlas::Packed> DrawnPictures::Take(const Key& key)
{
    const auto found = drawings.find(key);
    if (found == drawings.end() || !found->second->isDone)
        return std::nullopt;
    const auto drawing = std::move(found->second);
    drawings.erase(found);
    return std::move(drawing->packed);
}

void DrawnPictures::WaitForDrawings()
{
    constexpr auto shortly = std::chrono::milliseconds(4);
    const auto end = std::chrono::steady_clock::now() + shortly;
    std::erase_if(drawings, [](const auto& one) { return !std::exchange(one.second->isWanted, false) && one.second->isDone; });
    for (const auto& [key, drawing] : drawings)
        while (!drawing->isDone && (!isHurried || std::chrono::steady_clock::now() < end))
            if (isHurried)
                std::this_thread::sleep_for(std::chrono::microseconds(200));
            else
                drawing->isDone.wait(false);
}

Atlas::Packed DrawnPictures::Find(const Key& key)
{
    const std::lock_guard lock(mutex);
    const auto found = known.find(key);
    if (found == known.end())
        return {};
    isRead = true;
    Row& row = found->second;
    const std::string_view packed(mapped + row.place, row.bytes);
    if (row.sum && row.sum != row.Sum(packed)) {
        known.erase(found);
        return {};
    }
    row.sum = 0; // it is right
    return { packed, nullptr };
}

Atlas::Packed DrawnPictures::Add(const Key& key, Atlas::Packed packed)
{
    std::unique_lock lock(mutex);
    if (!isWriting || rowCount == mostRows || end + packed.bytes.size() > mostBytes)
        return packed;
    Row row{ key, static_cast<std::uint32_t>(end), static_cast<std::uint32_t>(packed.bytes.size()), 0 };
    const std::size_t rowPlace = rowCount++ * sizeof row;
    end += packed.bytes.size();
    lock.unlock();

    row.sum = row.Sum(packed.bytes);
    if (!Write(file, packed.bytes, row.place) || !Write(file, Bytes(row), rowPlace)) {
        failure = errno;
        isWriting = false;
        return packed;
    }
    lock.lock();
    known[key] = row;
    return { { mapped + row.place, row.bytes }, nullptr };
}

void DrawnPictures::Forget(const Key& key)
{
    const std::lock_guard lock(mutex);
    known.erase(key);
}

void DrawnPictures::EndFrame(Vec2 screen)
{
    if (++frames % 60 == 0 && isRead.exchange(false)) // what was found lies in the textures now
        madvise(const_cast<char*>(mapped), mostBytes, MADV_DONTNEED);
    if (const int reason = failure.exchange(0))
        Log::Warning(std::string("[DrawnPictures] Pictures are drawn anew in each run; the file for them can't be written: ") + std::strerror(reason));
    if (!std::exchange(isAhead, true) && isWriting)
        ahead =
            std::jthread([this, list = Content::ReadText("pictures/ahead.txt").value_or(""), screen](std::stop_token stop) { DrawAhead(stop, list, screen); });
}

float DrawnPictures::Unit(Vec2 screen, std::string_view place) { return place == "screen" ? std::min(screen.x / 1080, screen.y / 1920) : screen.y / 1920; }

void DrawnPictures::DrawAhead(std::stop_token stop, const std::string& list, Vec2 screen)
{
    const Key whole = Key::Of(std::hash<std::string>()(list), screen, 1);
    if (!Find(whole).bytes.empty())
        return;
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), 10);
    pthread_setname_np(pthread_self(), "draws ahead"); // benchmarks/pages.py looks for it
    std::istringstream lines(list);
    std::string name, place;
    for (float width; lines >> name >> width >> place && isWriting;) { // at 1080 x 1920
        if (stop.stop_requested())
            return;
        std::ifstream drawing(Content::Path(name), std::ios::binary);
        std::string text((std::istreambuf_iterator<char>(drawing)), {});
        const bool isShape = place == "shape";
        const std::uint64_t content = std::hash<std::string>()(text);
        const PictureFile picture(std::move(text));
        if (!picture.IsWhole())
            continue;
        const Vec2 size = picture.Size();
        const float scale = std::min({ width / size.x * Unit(screen, place), picture.MostScale(), Atlas::largestSide / std::max(size.x, size.y) });
        const Key key = Key::Of(isShape ? ~content : content, size, scale);
        if (Find(key).bytes.empty())
            Add(key, Atlas::Pack(picture.Rows(key.width, key.height, 0, key.height, isShape), key.width, key.height, Atlas::Edge::Repeated));
    }
    Add(whole, { "all", nullptr });
    malloc_trim(0); // drawing takes much memory
}
