#include "engine/LargePages.h"
#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

namespace {
constexpr std::size_t largePage = 2u << 20;
constexpr std::size_t largest = 256u << 10; // what is larger and finds no room has pages of its own, which it gives back
constexpr std::size_t atFirst = 24u << 20;  // until the fight
constexpr std::size_t frameRoom = 2u << 20; // that a frame may need

std::uintptr_t HeapEnd() { return reinterpret_cast<std::uintptr_t>(sbrk(0)); }

void Advise(std::uintptr_t start, std::uintptr_t end, int advice) // about the large pages in between
{
    start = (start + largePage - 1) / largePage * largePage;
    if (end / largePage * largePage > start)
        madvise(reinterpret_cast<void*>(start), end / largePage * largePage - start, advice);
}

void Grow(std::size_t bytes) // addresses, no memory yet
{
    const std::uintptr_t end = HeapEnd();
    mallopt(M_MMAP_THRESHOLD, largePage * 16);
    mallopt(M_TOP_PAD, static_cast<int>(bytes));
    void* volatile grown = std::malloc(frameRoom);
    std::free(grown);
    mallopt(M_TOP_PAD, 0);
    mallopt(M_MMAP_THRESHOLD, largest);
    Advise(end, HeapEnd(), MADV_HUGEPAGE);
}
}

void LargePages::Begin()
{
    mallopt(M_ARENA_MAX, 1);           // one heap for all threads
    mallopt(M_TRIM_THRESHOLD, 1 << 30); // what is given back by the way would return in small pages
    Grow(atFirst);
}

void LargePages::MakeRoom()
{
    void* volatile next = std::malloc(frameRoom);
    const bool isThere = reinterpret_cast<std::uintptr_t>(next) < HeapEnd();
    std::free(next);
    if (!isThere)
        Grow(2 * frameRoom);
}

void LargePages::GiveBack()
{
    constexpr std::size_t heads = 64; // what the heap notes beside each piece
    const std::size_t free = mallinfo2().keepcost;
    if (free <= largePage)
        return;
    void* volatile last = std::malloc(free - heads);
    const auto start = reinterpret_cast<std::uintptr_t>(last);
    Advise(start, start + free - heads, MADV_DONTNEED);
    std::free(last);
}
