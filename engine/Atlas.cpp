#include "engine/Atlas.h"
#include "engine/DrawnPictures.h"
#include "engine/Log.h"
#include "engine/Parallel.h"
#include "engine/Sheet.h"
#include <SDL.h>
#include <algorithm>
#include <cstring>
#include <functional>
#include <lz4.h>
#include <optional>
#include <span>
#include <sys/mman.h>
#include <utility>

namespace {
constexpr std::size_t mostTexels = Atlas::pageSize * Atlas::pageSize; // 64 MB: one page, so that all of a frame is one call, or four small ones
constexpr std::size_t mostBytes = 64u << 20;                          // of what was made and stays in memory, packed

DrawnPictures::Key KeyOf(std::uint64_t content, const Atlas::Entry& entry) { return { content, entry.width, entry.height }; }

// With the frame of one texel around each.
std::size_t Area(const Atlas::Entry& entry) { return static_cast<std::size_t>(entry.width + 2) * (entry.height + 2); }

// Packed in strips of some rows, which stay in the processor's cache on their way to the texture. The size of each stands before it.
constexpr int texelsOfStrip = 1 << 16;
int StripRows(int width) { return std::max(1, texelsOfStrip / width); }
constexpr std::size_t texelsAtOnce = 1 << 20; // unpacked by all cores before they are written

Atlas::Packed PackStrips(const std::vector<std::uint32_t>& texels, int width)
{
    std::vector<char> packed;
    const std::size_t most = static_cast<std::size_t>(StripRows(width)) * width;
    for (std::size_t at = 0; at < texels.size(); at += most) {
        const int bytes = static_cast<int>(std::min(most, texels.size() - at) * 4);
        const std::size_t start = packed.size();
        packed.resize(start + sizeof(int) + LZ4_compressBound(bytes));
        const int size = LZ4_compress_default(reinterpret_cast<const char*>(&texels[at]), &packed[start + sizeof size], bytes, LZ4_compressBound(bytes));
        std::memcpy(&packed[start], &size, sizeof size);
        packed.resize(start + sizeof size + size);
    }
    const auto kept = std::make_shared<const std::vector<char>>(packed.begin(), packed.end());
    return { { kept->data(), kept->size() }, kept };
}

std::vector<std::uint32_t> Framed(const std::uint32_t* texels, int width, int height, Atlas::Edge edge)
{
    const int outer = width + 2;
    std::vector<std::uint32_t> framed(static_cast<std::size_t>(outer) * (height + 2));
    for (int row = 0; row < height; row++)
        std::memcpy(&framed[(row + 1) * outer + 1], texels + row * width, width * 4u);
    if (edge == Atlas::Edge::Repeated) {
        for (int row = 1; row <= height; row++) {
            framed[row * outer] = framed[row * outer + 1];
            framed[row * outer + outer - 1] = framed[row * outer + outer - 2];
        }
        std::memcpy(&framed[0], &framed[outer], outer * 4u);
        std::memcpy(&framed[(height + 1) * outer], &framed[height * outer], outer * 4u);
    }
    return framed;
}
}

Atlas::Packed Atlas::Pack(const std::vector<std::uint32_t>& texels, int width, int height, Edge edge)
{
    return texels.size() == static_cast<std::size_t>(width) * height ? PackStrips(Framed(texels.data(), width, height, edge), width + 2) : Packed();
}

Atlas::Atlas(DrawnPictures* drawn) : drawn(drawn) {}

Atlas::~Atlas() { SetRenderer(nullptr); }

void Atlas::SetRenderer(SDL_Renderer* next)
{
    for (const auto& page : pages) {
        Empty(*page->sheet);
        if (page->texture)
            SDL_DestroyTexture(page->texture);
    }
    pages.clear();
    renderer = next;
    side = pageSize;
}

bool Atlas::OpenPage()
{
    if (pages.size() * side * side >= mostTexels)
        return false;
    auto page = std::make_unique<Page>();
    const auto makeTexture = [&] {
        return renderer ? SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, static_cast<int>(side), static_cast<int>(side))
                        : nullptr;
    };
    page->texture = makeTexture();
    if (renderer && !page->texture && pages.empty()) {
        side = pageSize / 2;
        page->texture = makeTexture();
    }
    if (page->texture) {
        SDL_SetTextureScaleMode(page->texture, SDL_ScaleModeLinear);
        SDL_SetTextureBlendMode(page->texture,
            SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
    } else if (renderer && !pages.empty())
        return false;
    else { // in large pages: the system takes its time for each that is written for the first time
        constexpr std::size_t largePage = 2u << 20;
        page->texels.reset(static_cast<std::uint32_t*>(std::aligned_alloc(largePage, side * side * 4)));
        madvise(page->texels.get(), side * side * 4, MADV_HUGEPAGE);
    }
    const int edge = static_cast<int>(side);
    page->sheet = std::make_unique<Sheet>(edge - margin, edge);
    const std::vector<std::uint32_t> texels(margin * margin, 0xFFFFFFFF);
    Write(*page, edge - margin, edge - margin, margin, margin, texels.data());
    pages.push_back(std::move(page));
    return true;
}

void Atlas::Empty(Sheet& area)
{
    for (const int gone : area.Empty())
        entries[gone].page = -1;
}

Atlas::Handle Atlas::Add(int width, int height, std::shared_ptr<const void> owner, std::uint64_t content)
{
    if (freeEntries.empty()) {
        freeEntries.push_back(static_cast<int>(entries.size()));
        entries.emplace_back();
        made.emplace_back();
    }
    const int index = freeEntries.back();
    freeEntries.pop_back();
    entries[index] = { .width = width, .height = height, .serial = nextSerial++, .lastFrame = frame };
    made[index].owner = std::move(owner);
    made[index].content = content;
    if (content && drawn)
        made[index].texels = drawn->Find({ content, width, height });
    return { index, entries[index].serial };
}

bool Atlas::Place(int index, bool mayMoveOthers)
{
    Entry& entry = entries[index];
    const int width = entry.width + 2, height = entry.height + 2;
    const auto isPlaced = [&](int page) {
        entry.place = pages[page]->sheet->Add(index, width, height);
        if (!entry.place)
            return false;
        const float part = 1.0f / static_cast<float>(side);
        entry.page = page, entry.x = entry.place->X() + 1, entry.y = entry.place->Y() + 1;
        entry.left = entry.x * part, entry.top = entry.y * part, entry.right = (entry.x + entry.width) * part, entry.low = (entry.y + entry.height) * part;
        return true;
    };
    int page = 0;
    while (page < static_cast<int>(pages.size()) && !isPlaced(page))
        page++;
    if (page == static_cast<int>(pages.size()) && (!OpenPage() || !isPlaced(page))) {
        page = MakeRoom(width, height, mayMoveOthers);
        if (page < 0 || !isPlaced(page)) {
            isFull = true;
            return false;
        }
    }
    unwritten.insert(index);
    return true;
}

// The page on which there is room now; -1 when only what is shown could give it.
int Atlas::MakeRoom(int width, int height, bool mayMoveOthers)
{
    int found = -1;
    Sheet::Choice best;
    for (int page = 0; page < static_cast<int>(pages.size()); page++) {
        const Sheet::Choice choice = pages[page]->sheet->Cheapest(width, height, [&](int i) -> Sheet::Loss {
            return { entries[i].lastFrame == frame ? mostTexels : IsShown(entries[i]) ? Area(entries[i]) : 0, entries[i].lastFrame };
        });
        if (choice.area && (!best.area || choice.loss < best.loss))
            best = choice, found = page;
    }
    if (!best.area || (best.loss.seen && !mayMoveOthers))
        return -1;
    Empty(*best.area);
    return found;
}

// What isn't finished yet has nothing packed.
void Atlas::Split(int index, std::vector<Strip>& strips) const
{
    const int width = entries[index].width + 2, height = entries[index].height + 2, rows = StripRows(width);
    std::string_view packed = made[index].texels.bytes;
    for (int row = 0; row < height; row += rows) {
        int size = 0;
        if (packed.size() >= sizeof size) {
            std::memcpy(&size, packed.data(), sizeof size);
            packed.remove_prefix(sizeof size);
        }
        const std::string_view own = packed.substr(0, static_cast<std::size_t>(std::max(size, 0)));
        packed.remove_prefix(own.size());
        strips.push_back({ index, row, width, std::min(rows, height - row), own });
    }
}

void Atlas::NextFrame()
{
    crowded = isFull ? crowded + 1 : 0;
    frame++;
    if (isFull || mostSide < largestSide)
        Rearrange();
    if (pages.empty())
        OpenPage(); // for plain colours
    isFull = false;
}

// For this frame, from what the last one showed. At first what found no room takes it from where least is shown, and who lay there looks
// for another place. If that isn't enough, all is laid out anew, the longest first, which leaves few gaps. What still finds no room has to
// be coarser, the largest pictures first.
void Atlas::Rearrange()
{
    std::vector<int> shown;
    for (int i = 0; i < static_cast<int>(entries.size()); i++)
        if (entries[i].serial && IsShown(entries[i]))
            shown.push_back(i);
    const auto longer = [&](int i) { return std::max(entries[i].width, entries[i].height); };
    if (crowded == 0) { // coarser than need be, perhaps
        std::size_t wanted = 0;
        for (const int i : shown)
            wanted += Area(entries[i]) * (longer(i) > mostSide * 0.9f ? 4 : 1);
        if (wanted < mostTexels / 4 * 3)
            mostSide = std::min(largestSide, mostSide * 2);
        return;
    }
    std::ranges::sort(shown, std::greater(), longer);
    if (crowded == 1) {
        constexpr int mostMoves = 20;
        for (int i = 0; i < mostMoves; i++) {
            const auto next = std::ranges::find_if(shown, [&](int index) { return entries[index].page < 0; });
            if (next == shown.end())
                break;
            Place(*next, true);
            entries[*next].lastFrame = frame; // it stays, or they would go on in circles
        }
        return;
    }
    for (const auto& page : pages)
        Empty(*page->sheet);
    if (crowded % 2 == 0)
        for (const int i : shown)
            Place(i);
    else
        mostSide = std::max(leastSide, mostSide / 2);
}

void Atlas::Forget(int index)
{
    if (entries[index].page >= 0)
        Empty(*entries[index].place);
    bytes -= made[index].bytes;
    entries[index] = {};
    made[index] = {};
    freeEntries.push_back(index);
}

void Atlas::ForgetOldest()
{
    std::vector<int> known;
    for (int i = 0; i < static_cast<int>(entries.size()); i++)
        if (entries[i].serial && !IsShown(entries[i]))
            known.push_back(i);
    std::ranges::sort(known, {}, [&](int i) { return entries[i].lastFrame; });
    for (const int i : known)
        if (bytes > mostBytes / 4 * 3)
            Forget(i);
}

void Atlas::Write(const Page& page, int x, int y, int width, int height, const std::uint32_t* texels)
{
    version++;
    if (page.texture) {
        const SDL_Rect area{ x, y, width, height };
        SDL_UpdateTexture(page.texture, &area, texels, width * 4);
        return;
    }
    for (int row = 0; row < height; row++)
        std::memcpy(&page.texels[(y + row) * side + x], texels + row * width, width * 4u);
}

void Atlas::Fill(Handle handle, const std::uint32_t* texels, Edge edge)
{
    const Entry& entry = entries[handle.index];
    Made& kept = made[handle.index];
    kept.texels = PackStrips(Framed(texels, entry.width, entry.height, edge), entry.width + 2);
    bytes += kept.bytes = kept.texels.bytes.size();
    if (bytes > mostBytes)
        ForgetOldest();
}

void Atlas::FillLater(Handle handle, std::string name, Work make)
{
    unmade.push_back({ handle, std::move(name), std::move(make) });
    if (unmade.size() % 1000 == 0) // a rehearsal never comes to the filling
        ForgetUnseenWork();
}

// What was only rehearsed and isn't seen any more is made when it is seen again.
void Atlas::ForgetUnseenWork()
{
    std::erase_if(unmade, [&](const Unmade& work) {
        if (Has(work.handle) && !IsShown(entries[work.handle.index]))
            Forget(work.handle.index);
        return !Has(work.handle);
    });
}

void Atlas::TakeFinishedWork()
{
    ForgetUnseenWork();
    if (drawn && !unmade.empty()) {
        for (const Unmade& work : unmade)
            drawn->Begin(KeyOf(made[work.handle.index].content, entries[work.handle.index]), work.make);
        drawn->WaitForDrawings();
    }
    std::erase_if(unmade, [&](const Unmade& work) {
        const int index = work.handle.index, width = entries[index].width, height = entries[index].height;
        std::optional<Packed> finished =
            drawn ? drawn->Take(KeyOf(made[index].content, entries[index])) : Pack(work.make(0, height), width, height, Edge::Repeated);
        if (!finished)
            return false;
        if (finished->bytes.empty()) {
            Log::ErrorOnce("[Picture] Not readable: " + work.name);
            finished = Pack(std::vector<std::uint32_t>(static_cast<std::size_t>(width) * height), width, height, Edge::Clear);
        }
        made[index].texels = std::move(*finished);
        bytes += made[index].bytes = made[index].texels.owner ? made[index].texels.bytes.size() : 0;
        unwritten.insert(index);
        return true;
    });
}

void Atlas::FinishFills()
{
    TakeFinishedWork();
    std::vector<Strip> strips;
    for (const int index : std::exchange(unwritten, {}))
        if (entries[index].page >= 0)
            Split(index, strips);
    for (auto next = strips.begin(); next != strips.end();) {
        const auto first = next;
        for (std::size_t texels = 0; next != strips.end() && texels < texelsAtOnce; texels += next++->Texels())
            next->at = texels;
        unpacked.resize(texelsAtOnce + texelsOfStrip);
        Parallel(static_cast<int>(next - first), [&](int i) {
            Strip& strip = first[i];
            const int size = static_cast<int>(strip.Texels() * 4);
            strip.isWhole =
                LZ4_decompress_safe(strip.packed.data(), reinterpret_cast<char*>(&unpacked[strip.at]), static_cast<int>(strip.packed.size()), size) == size;
            if (!strip.isWhole) // there is nothing to be seen until it is finished
                std::fill_n(&unpacked[strip.at], strip.Texels(), 0);
        });
        for (const Strip& strip : std::span(first, next)) {
            const Entry& entry = entries[strip.index];
            Write(*pages[entry.page], entry.x - 1, entry.y - 1 + strip.row, strip.width, strip.rows, &unpacked[strip.at]);
        }
    }
    for (const Strip& strip : strips)
        if (!strip.isWhole && !made[strip.index].texels.bytes.empty()) { // a damaged file; the next frame draws it anew
            if (drawn)
                drawn->Forget(KeyOf(made[strip.index].content, entries[strip.index]));
            Forget(strip.index);
        }
    if (bytes > mostBytes)
        ForgetOldest();
}
