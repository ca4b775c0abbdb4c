#include "engine/Atlas.h"
#include "engine/Log.h"
#include "engine/Parallel.h"
#include <SDL.h>
#include <algorithm>
#include <cstring>
#include <utility>

namespace {
constexpr std::size_t mostBytes = 64u << 20, mostOwnBytes = 32u << 20; // of all textures, and of those with one picture
constexpr std::uint32_t restFrames = 60; // between two times in which a page is emptied
constexpr int largestShared = 1 << 20; // texels; a picture above it gets a texture of its own

// Shelves come in few heights, so that what leaves one makes room for most others.
int ShelfHeight(int height)
{
    const int step = height < 32 ? 4 : height < 64 ? 8 : height < 128 ? 16 : height < 512 ? 32 : 128;
    return (height + step - 1) / step * step;
}
}

static void Close(std::unique_ptr<Atlas::Page>& page)
{
    if (page->texture)
        SDL_DestroyTexture(page->texture);
    page = nullptr;
}

bool Shelves::Add(int wanted, int height, Spot& found)
{
    const auto spanIn = [&](Shelf& shelf) {
        return std::find_if(shelf.spans.begin(), shelf.spans.end(), [&](const Span& span) { return !span.isUsed && span.width >= wanted; });
    };
    const int fitting = ShelfHeight(height);
    Shelf* best = nullptr;
    for (Shelf& shelf : shelves) {
        if (shelf.height < height || spanIn(shelf) == shelf.spans.end())
            continue;
        const int waste = shelf.IsEmpty() ? fitting : shelf.height; // an empty shelf is cut to size
        if (!best || waste < (best->IsEmpty() ? fitting : best->height))
            best = &shelf;
    }
    if (!best)
        return false;
    if (best->IsEmpty() && best->height > fitting) {
        const Shelf rest{ best->y + fitting, best->height - fitting, { { 0, width, false } } };
        best->height = fitting;
        best = &*(shelves.insert(shelves.begin() + (best - shelves.data()) + 1, rest) - 1);
    }
    const auto span = spanIn(*best);
    found = { span->x, best->y };
    const Span rest{ span->x + wanted, span->width - wanted, false };
    *span = { span->x, wanted, true };
    if (rest.width > 0)
        best->spans.insert(span + 1, rest);
    return true;
}

void Shelves::Remove(Spot spot)
{
    const auto joinFree = [](auto& list, std::size_t i, auto isFree, auto join) {
        if (i + 1 < list.size() && isFree(list[i + 1])) {
            join(list[i], list[i + 1]);
            list.erase(list.begin() + i + 1);
        }
        if (i > 0 && isFree(list[i - 1])) {
            join(list[i - 1], list[i]);
            list.erase(list.begin() + i);
        }
    };
    const std::size_t row = std::find_if(shelves.begin(), shelves.end(), [&](const Shelf& shelf) { return shelf.y == spot.y; }) - shelves.begin();
    auto& spans = shelves[row].spans;
    const std::size_t place = std::find_if(spans.begin(), spans.end(), [&](const Span& span) { return span.x == spot.x; }) - spans.begin();
    spans[place].isUsed = false;
    joinFree(spans, place, [](const Span& span) { return !span.isUsed; }, [](Span& left, const Span& right) { left.width += right.width; });
    if (shelves[row].IsEmpty())
        joinFree(shelves, row, [](const Shelf& shelf) { return shelf.IsEmpty(); }, [](Shelf& upper, const Shelf& lower) { upper.height += lower.height; });
}

Atlas::Atlas() = default;
Atlas::~Atlas() { SetRenderer(nullptr); }

void Atlas::SetRenderer(SDL_Renderer* next)
{
    for (const auto& page : pages)
        if (page && page->texture)
            SDL_DestroyTexture(page->texture);
    pages.clear();
    for (int i = 0; i < static_cast<int>(entries.size()); i++)
        if (entries[i].serial) {
            entries[i] = {};
            freeEntries.push_back(i);
        }
    later.clear();
    renderer = next;
    version++;
}

std::size_t Atlas::Bytes() const { return Bytes(false) + Bytes(true); }

std::size_t Atlas::Bytes(bool isOwn) const
{
    std::size_t bytes = 0;
    for (const auto& page : pages)
        bytes += page && page->isOwn == isOwn ? page->width * page->height * 4u : 0;
    return bytes;
}

int Atlas::OpenPage(int width, int height, bool isOwn)
{
    const std::size_t size = static_cast<std::size_t>(width) * height * 4;
    if (Bytes() + size > mostBytes || (isOwn && Bytes(true) + size > mostOwnBytes))
        return -1;
    auto page = std::make_unique<Page>(Page{ width, height, nullptr, {}, Shelves(width, height), isOwn });
    if (renderer) {
        page->texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, width, height);
        if (!page->texture)
            return -1;
        SDL_SetTextureScaleMode(page->texture, SDL_ScaleModeLinear);
        SDL_SetTextureBlendMode(page->texture, SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                                   SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD));
    } else
        page->texels.reset(static_cast<std::uint32_t*>(std::calloc(static_cast<std::size_t>(width) * height, 4)));
    if (!isOwn) { // the white corner
        Shelves::Spot corner;
        page->shelves.Add(4, 4, corner);
        const std::vector<std::uint32_t> white(16, 0xFFFFFFFF);
        Write(*page, 0, 0, 4, 4, white.data());
    }
    // The first shared page stays the first: a frame takes plain colours from it.
    const auto first = isOwn ? pages.end() : std::ranges::find_if(pages, [](const auto& other) { return other && !other->isOwn; });
    const auto free = std::find(first == pages.end() ? pages.begin() : first, pages.end(), nullptr);
    if (free != pages.end()) {
        *free = std::move(page);
        return static_cast<int>(free - pages.begin());
    }
    pages.push_back(std::move(page));
    return static_cast<int>(pages.size()) - 1;
}

int Atlas::SharedPage()
{
    for (int page = 0; page < static_cast<int>(pages.size()); page++)
        if (pages[page] && !pages[page]->isOwn)
            return page;
    return OpenPage(pageSize, pageSize, false);
}

Atlas::Handle Atlas::Place(int page, int width, int height)
{
    Shelves::Spot spot;
    if (page < 0 || !pages[page]->shelves.Add(width + 2, height + 2, spot))
        return {};
    if (freeEntries.empty()) {
        freeEntries.push_back(static_cast<int>(entries.size()));
        entries.emplace_back();
    }
    const int index = freeEntries.back();
    freeEntries.pop_back();
    const float across = 1.0f / pages[page]->width, down = 1.0f / pages[page]->height;
    const int x = spot.x + 1, y = spot.y + 1;
    entries[index] = { page, x, y, width, height, x * across, y * down, (x + width) * across, (y + height) * down, nextSerial++, frame };
    return { index, entries[index].serial };
}

Atlas::Handle Atlas::Add(int width, int height)
{
    const bool isOwn = width * height > largestShared || width + 2 > pageSize || height + 2 > pageSize;
    const auto add = [&](bool opensPage) -> Handle {
        if (isOwn)
            return opensPage ? Place(OpenPage(width + 2, height + 2, true), width, height) : Handle{};
        for (int page = 0; page < static_cast<int>(pages.size()); page++)
            if (pages[page] && !pages[page]->isOwn)
                if (const Handle handle = Place(page, width, height); handle.index >= 0)
                    return handle;
        for (int high = pageSize; opensPage && high >= pageSize / 4; high /= 2) // a lower one may still be within the limit
            if (const int page = OpenPage(pageSize, high, false); page >= 0)
                return Place(page, width, height);
        return {};
    };
    Handle handle = add(false);
    // What wasn't seen for ten seconds goes before another texture is opened.
    for (const std::uint32_t unseenFrames : { 600, 60, 1 }) {
        if (handle.index < 0)
            MakeRoom(unseenFrames);
        if (handle.index < 0)
            handle = add(true);
    }
    if (handle.index < 0 && frame - orderedFrame >= restFrames) {
        std::size_t used = 0;
        for (const Entry& entry : entries)
            used += entry.width * entry.height * 4u;
        isScattered = used < Bytes() / 4 * 3;
    }
    return handle.index < 0 && !isOwn ? Place(OpenPage(width + 2, height + 2, true), width, height) : handle; // the last corner
}

// Full of gaps, the textures lose the page that has most of them: only the little that is seen of it has to be made again at once.
void Atlas::NextFrame()
{
    frame++;
    if (!std::exchange(isScattered, false))
        return;
    orderedFrame = frame;
    std::vector<std::int64_t> gaps(pages.size()); // texels that the last frame didn't show
    for (std::size_t page = 0; page < pages.size(); page++)
        gaps[page] = pages[page] && !pages[page]->isOwn ? static_cast<std::int64_t>(pages[page]->width) * pages[page]->height : 0;
    for (const Entry& entry : entries)
        if (entry.serial && frame - entry.lastFrame <= 1)
            gaps[entry.page] -= static_cast<std::int64_t>(entry.width) * entry.height;
    const auto most = std::ranges::max_element(gaps);
    if (most == gaps.end() || *most <= 0)
        return;
    const int emptiest = static_cast<int>(most - gaps.begin());
    for (int i = 0; i < static_cast<int>(entries.size()); i++)
        if (entries[i].serial && entries[i].page == emptiest)
            Remove(i);
    Close(pages[emptiest]);
}

// A page with nothing left on it goes as well, so that a large picture may take its place; only the first one stays.
void Atlas::MakeRoom(std::uint32_t unseenFrames)
{
    for (int i = 0; i < static_cast<int>(entries.size()); i++)
        if (entries[i].serial && frame - entries[i].lastFrame >= unseenFrames)
            Remove(i);
    std::vector<bool> isUsed(pages.size());
    for (const Entry& entry : entries)
        if (entry.serial)
            isUsed[entry.page] = true;
    bool isFirst = true;
    for (std::size_t page = 0; page < pages.size(); page++)
        if (pages[page] && !pages[page]->isOwn && !std::exchange(isFirst, false) && !isUsed[page])
            Close(pages[page]);
}

void Atlas::Remove(int index)
{
    Entry& entry = entries[index];
    Page& page = *pages[entry.page];
    page.shelves.Remove({ entry.x - 1, entry.y - 1 });
    if (page.isOwn)
        Close(pages[entry.page]);
    entry = {};
    freeEntries.push_back(index);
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
        std::memcpy(&page.texels[static_cast<std::size_t>(y + row) * page.width + x], texels + row * width, width * 4u);
}

void Atlas::Fill(Handle handle, const std::uint32_t* texels, Edge edge)
{
    const Entry* entry = Find(handle);
    if (!entry)
        return;
    const int width = entry->width, height = entry->height, outer = width + 2;
    std::vector<std::uint32_t> framed(static_cast<std::size_t>(outer) * (height + 2));
    for (int row = 0; row < height; row++)
        std::memcpy(&framed[(row + 1) * outer + 1], texels + row * width, width * 4u);
    if (edge == Edge::Repeated) {
        for (int row = 1; row <= height; row++) {
            framed[row * outer] = framed[row * outer + 1];
            framed[row * outer + outer - 1] = framed[row * outer + outer - 2];
        }
        std::memcpy(&framed[0], &framed[outer], outer * 4u);
        std::memcpy(&framed[(height + 1) * outer], &framed[height * outer], outer * 4u);
    }
    Write(*pages[entry->page], entry->x - 1, entry->y - 1, outer, height + 2, framed.data());
}

void Atlas::FillLater(Handle handle, std::string name, Work make)
{
    // A rehearsal never comes to the filling. What is gone by then must not pile up.
    if (later.size() >= tidyAt) {
        std::erase_if(later, [&](const Later& job) { return !Find(job.handle); });
        tidyAt = std::max<std::size_t>(256, later.size() * 2);
    }
    later.push_back({ handle, std::move(name), std::move(make) });
}

void Atlas::FinishFills()
{
    if (later.empty())
        return;
    // Large pictures are made in bands, so that one doesn't hold up the others.
    struct Band { int firstRow, rows; const Later* job; std::vector<std::uint32_t> texels; };
    std::vector<Band> bands;
    for (const Later& job : later)
        if (const Entry* entry = Find(job.handle)) {
            const int count = std::clamp(entry->width * entry->height / 100'000, 1, 16);
            for (int i = 0; i < count; i++) {
                const int first = entry->height * i / count;
                bands.push_back({ first, entry->height * (i + 1) / count - first, &job, {} });
            }
        }
    Parallel(static_cast<int>(bands.size()), [&](int i) { bands[i].texels = bands[i].job->make(bands[i].firstRow, bands[i].rows); });
    std::vector<std::uint32_t> whole;
    for (std::size_t i = 0; i < bands.size(); i++) {
        const Later& job = *bands[i].job;
        whole.insert(whole.end(), bands[i].texels.begin(), bands[i].texels.end());
        if (i + 1 < bands.size() && bands[i + 1].job == &job)
            continue;
        const Entry& entry = *Find(job.handle);
        if (const std::size_t size = static_cast<std::size_t>(entry.width) * entry.height; whole.size() != size) {
            Log::ErrorOnce("[Picture] Not readable: " + job.name);
            whole.assign(size, 0);
        }
        Fill(job.handle, whole.data(), Edge::Repeated);
        whole.clear();
    }
    later.clear();
}
