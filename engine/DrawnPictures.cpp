#include "engine/DrawnPictures.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Files.h"
#include "engine/Geometry.h"
#include "engine/PictureFile.h"
#include "engine/StartOptions.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <iterator>
#include <sstream>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {
constexpr const char* fileName = "pictures.drawn";
constexpr std::uint64_t make = 0x345747'52444E41'52; // another one when what is packed, or how, changes
constexpr std::size_t mostBytes = 96u << 20;
constexpr std::size_t leastNews = 200'000, mostNews = 32u << 20; // so many are written without being asked for

// The file: a head, the rows, then what is packed, in the same order.
struct Head {
    std::uint64_t make, count, drawnList;
    std::uint64_t sum; // of the rows
};
struct Row {
    DrawnPictures::Key key;
    std::uint32_t bytes, age;
    std::uint64_t sum; // of its bytes
};
std::uint64_t Sum(std::string_view bytes) { return std::hash<std::string_view>()(bytes) | 1; }
std::string_view Bytes(const std::vector<Row>& rows) { return { reinterpret_cast<const char*>(rows.data()), rows.size() * sizeof(Row) }; }
}

DrawnPictures::DrawnPictures()
{
    if (State<StartOptions>().dataFolder.empty())
        return;
    path = Files::Path(fileName);
    drawnList = Load();
    for (auto& [key, one] : known)
        one.age++;
}

std::uint64_t DrawnPictures::Load()
{
    const int opened = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (opened < 0)
        return 0;
    struct stat about{};
    const std::size_t size = fstat(opened, &about) == 0 ? static_cast<std::size_t>(about.st_size) : 0;
    void* const mapped = size > sizeof(Head) ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, opened, 0) : MAP_FAILED;
    close(opened);
    if (mapped == MAP_FAILED)
        return 0;
    const std::shared_ptr<void> file(mapped, [size](void* start) { munmap(start, size); });
    madvise(mapped, size, MADV_WILLNEED);

    const char* const bytes = static_cast<const char*>(mapped);
    Head head;
    std::memcpy(&head, bytes, sizeof head);
    if (head.make != make || head.count > (size - sizeof head) / sizeof(Row))
        return 0;
    std::vector<Row> rows(head.count);
    std::memcpy(rows.data(), bytes + sizeof head, Bytes(rows).size());
    if (head.sum != Sum(Bytes(rows)))
        return 0;
    std::vector<Atlas::Packed> replaced; // freed when nobody waits any more
    const std::lock_guard lock(mutex);
    std::size_t at = sizeof head + Bytes(rows).size();
    for (const Row& row : rows) {
        if (row.bytes > size - at)
            return 0; // cut
        const auto [place, isNew] = known.try_emplace(row.key);
        Known& one = place->second;
        replaced.push_back(std::exchange(one.packed, { { bytes + at, row.bytes }, file }));
        one.age = isNew ? row.age : one.age;
        one.sum = row.sum;
        at += row.bytes;
    }
    return head.drawnList;
}

Atlas::Packed DrawnPictures::Find(Key& key)
{
    constexpr int large = 600; // texels; there nobody sees whether a painted picture is stretched by a thirtieth
    const std::lock_guard lock(mutex);
    const int slack = key.width > large ? key.width / 30 : 0;
    const auto first = known.lower_bound({ key.content, key.width - slack, 0 });
    auto best = known.end();
    for (auto at = first; at != known.end() && at->first.content == key.content && at->first.width <= key.width + slack; ++at)
        if (slack ? best == known.end() || std::abs(at->first.width - key.width) < std::abs(best->first.width - key.width) : at->first == key)
            best = at;
    if (best == known.end())
        return {};
    Known& found = best->second;
    if (const std::uint64_t sum = std::exchange(found.sum, 0); sum && sum != Sum(found.packed.bytes)) {
        known.erase(best);
        return {};
    }
    found.age = 0;
    key = best->first;
    return found.packed;
}

void DrawnPictures::Add(const Key& key, Atlas::Packed packed)
{
    if (path.empty())
        return;
    std::unique_lock lock(mutex);
    news += packed.bytes.size();
    known[key] = { std::move(packed) };
    const bool isMuch = news > mostNews;
    lock.unlock();
    if (isMuch)
        Save();
}

void DrawnPictures::Forget(const Key& key)
{
    const std::lock_guard lock(mutex);
    known.erase(key);
}

void DrawnPictures::DrawAhead(Vec2 screen)
{
    if (std::exchange(isAhead, true) || path.empty())
        return;
    const float unit = std::min(screen.x / 1080, screen.y / 1920);
    std::string list = Content::ReadText("pictures/ahead.txt").value_or("");
    if (drawnList != std::hash<std::string>()(list + std::to_string(unit)))
        ahead = std::jthread([this, list = std::move(list), unit](std::stop_token stop) { Draw(stop, list, unit); });
}

void DrawnPictures::Draw(std::stop_token stop, std::string list, float unit)
{
    setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), 19);
    std::istringstream lines(list);
    std::string name;
    for (float width; lines >> name >> width;) { // on a screen 1080 wide
        if (stop.stop_requested())
            return;
        std::ifstream drawing(Content::Path(name), std::ios::binary);
        std::string text((std::istreambuf_iterator<char>(drawing)), {});
        const std::uint64_t content = std::hash<std::string>()(text);
        const PictureFile picture(std::move(text));
        if (!picture.IsWhole())
            continue;
        const Vec2 whole = picture.Size();
        const float scale = std::min({ width / whole.x * unit, picture.MostScale(), Atlas::largestSide / std::max(whole.x, whole.y) });
        Key key{ content, std::max(1, static_cast<int>(std::lround(whole.x * scale))), std::max(1, static_cast<int>(std::lround(whole.y * scale))) };
        if (Find(key).bytes.empty())
            Add(key, Atlas::Pack(picture.Rows(key.width, key.height, 0, key.height), key.width, key.height, Atlas::Edge::Repeated));
    }
    {
        const std::lock_guard lock(mutex);
        drawnList = std::hash<std::string>()(list + std::to_string(unit));
        news += leastNews; // worth a file by itself
    }
    Save();
}

void DrawnPictures::Save()
{
    const std::lock_guard lock(mutex);
    if (path.empty() || news < leastNews)
        return;
    isWanted = true;
    if (!std::exchange(isWriting, true))
        writer = std::jthread([this] {
            while (IsWanted())
                Write();
        });
}

bool DrawnPictures::IsWanted()
{
    const std::lock_guard lock(mutex);
    return isWriting = std::exchange(isWanted, false);
}

// What is written stays where it is meanwhile, also when the game forgets it. If it fails, a later run draws anew.
void DrawnPictures::Write()
{
    std::vector<std::pair<Row, Atlas::Packed>> all;
    Head head{ make, 0, 0, 0 };
    {
        const std::lock_guard lock(mutex);
        for (const auto& [key, one] : known)
            all.push_back({ { key, static_cast<std::uint32_t>(one.packed.bytes.size()), one.age, one.sum }, one.packed });
        head.drawnList = drawnList;
        news = 0;
    }
    std::ranges::stable_sort(all, {}, [](const auto& one) { return one.first.age; });
    std::vector<Row> rows;
    std::vector<std::string_view> pieces(2);
    std::size_t bytes = 0;
    for (auto& [row, packed] : all) {
        if ((bytes += row.bytes) > mostBytes)
            break;
        if (!row.sum)
            row.sum = Sum(packed.bytes);
        rows.push_back(row);
        pieces.push_back(packed.bytes);
    }
    head.count = rows.size();
    head.sum = Sum(Bytes(rows));
    pieces[0] = { reinterpret_cast<const char*>(&head), sizeof head };
    pieces[1] = Bytes(rows);
    if (Files::Replace(path, pieces))
        Load(); // what this run has drawn takes no more memory
}
