#include "engine/DrawnPictures.h"
#include "engine/Atlas.h"
#include "engine/Content.h"
#include "engine/Context.h"
#include "engine/Files.h"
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
constexpr std::uint64_t make = 0x345747'52444E41'51; // another one when what is packed, or how, changes
constexpr std::size_t mostBytes = 96u << 20, leastNews = 200'000;

struct Row {
    DrawnPictures::Key key;
    std::uint32_t bytes, age;
    std::uint64_t sum; // of its bytes
};
std::uint64_t Sum(std::string_view packed) { return std::hash<std::string_view>()(packed) | 1; }

struct Head { std::uint64_t make, count, drawnList; }; // then the rows, then what is packed, in the same order
}

DrawnPictures::DrawnPictures()
{
    if (State<StartOptions>().dataFolder.empty())
        return;
    const int opened = open(Files::Path(fileName).c_str(), O_RDONLY | O_CLOEXEC);
    struct stat about{};
    if (opened >= 0 && fstat(opened, &about) == 0 && about.st_size > static_cast<off_t>(sizeof(Head)))
        if (void* const mapped = mmap(nullptr, about.st_size, PROT_READ, MAP_PRIVATE, opened, 0); mapped != MAP_FAILED)
            file = mapped, size = about.st_size;
    if (opened >= 0)
        close(opened);
    if (!file)
        return;
    madvise(file, size, MADV_WILLNEED);
    const char* const bytes = static_cast<const char*>(file);
    Head head;
    std::memcpy(&head, bytes, sizeof head);
    if (head.make != make || head.count > (size - sizeof head) / sizeof(Row))
        return;
    drawnList = head.drawnList;
    std::size_t at = sizeof head + head.count * sizeof(Row);
    for (std::uint64_t i = 0; i < head.count; i++) {
        Row row;
        std::memcpy(&row, bytes + sizeof head + i * sizeof row, sizeof row);
        if (row.bytes > size - at) {
            known.clear();
            return;
        }
        known[row.key] = { { bytes + at, row.bytes }, row.age + 1, row.sum, {} };
        at += row.bytes;
    }
}

DrawnPictures::~DrawnPictures()
{
    ahead = {};
    if (file)
        munmap(file, size);
}

std::string_view DrawnPictures::Find(Key& key)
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
    if (const std::uint64_t sum = std::exchange(found.sum, 0); sum && sum != Sum(found.packed)) {
        known.erase(best);
        return {};
    }
    key = best->first;
    return found.packed;
}

void DrawnPictures::Forget(const Key& key)
{
    const std::lock_guard lock(mutex);
    known.erase(key);
}

void DrawnPictures::DrawAhead(Vec2 screen)
{
    if (std::exchange(isAhead, true))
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
        if (!Find(key).empty())
            continue;
        std::vector<char> packed = Atlas::Pack(picture.Rows(key.width, key.height, 0, key.height), key.width, key.height, Atlas::Edge::Repeated);
        const std::lock_guard lock(mutex);
        Known& one = known[key];
        if (one.packed.empty())
            one = { .own = std::move(packed) }, one.packed = { one.own.data(), one.own.size() };
    }
    const std::lock_guard lock(mutex);
    drawnList = std::hash<std::string>()(list + std::to_string(unit));
}

void DrawnPictures::Save(const Packed& seen)
{
    const std::lock_guard lock(mutex);
    std::size_t news = 0;
    for (const auto& [key, packed] : seen)
        news += known.contains(key) ? 0 : packed.size();
    for (const auto& [key, one] : known)
        news += one.own.size();
    if (news < savedNews + leastNews || State<StartOptions>().dataFolder.empty())
        return;
    savedNews = news;
    std::vector<std::pair<Row, const char*>> rows;
    for (const auto& [key, packed] : seen)
        rows.push_back({ { key, static_cast<std::uint32_t>(packed.size()), 0, Sum(packed) }, packed.data() });
    for (const auto& [key, one] : known)
        if (!seen.contains(key))
            rows.push_back({ { key, static_cast<std::uint32_t>(one.packed.size()), one.age, one.sum ? one.sum : Sum(one.packed) }, one.packed.data() });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row.first.age; });
    std::size_t bytes = 0, kept = 0;
    while (kept < rows.size() && (bytes += rows[kept].first.bytes) <= mostBytes)
        kept++;
    rows.resize(kept);

    const Head head{ make, rows.size(), drawnList };
    std::string text;
    text.reserve(sizeof head + rows.size() * sizeof(Row) + std::min(bytes, mostBytes));
    text.append(reinterpret_cast<const char*>(&head), sizeof head);
    for (const auto& [row, packed] : rows)
        text.append(reinterpret_cast<const char*>(&row), sizeof row);
    for (const auto& [row, packed] : rows)
        text.append(packed, row.bytes);
    Files::Write(fileName, text);
}
