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
constexpr std::size_t heads = 64;           // what the heap notes beside each piece

std::uintptr_t HeapEnd() { return reinterpret_cast<std::uintptr_t>(sbrk(0)); }

void Advise(std::uintptr_t start, std::uintptr_t end, int advice) // about the large pages in between
{
    start = (start + largePage - 1) / largePage * largePage;
    if (end / largePage * largePage > start)
        madvise(reinterpret_cast<void*>(start), end / largePage * largePage - start, advice);
}

// By so many addresses, which are no memory yet. `top`: what is left at the heap's end.
void Grow(std::size_t bytes, std::size_t top)
{
    const std::uintptr_t end = HeapEnd();
    mallopt(M_MMAP_THRESHOLD, largePage * 16);
    mallopt(M_TOP_PAD, static_cast<int>(bytes));
    void* volatile grown = std::malloc(top + heads); // no more: what it touches lies in small pages
    std::free(grown);
    mallopt(M_TOP_PAD, 0);
    mallopt(M_MMAP_THRESHOLD, largest);
    Advise(end, HeapEnd(), MADV_HUGEPAGE);
}
}

void LargePages::Begin()
{
    mallopt(M_ARENA_MAX, 1);            // one heap for all threads
    mallopt(M_TRIM_THRESHOLD, 1 << 30); // what is given back by the way would return in small pages
    Grow(atFirst, largest);
}

void LargePages::MakeRoom()
{
    void* volatile next = std::malloc(largest - heads);
    const std::uintptr_t top = HeapEnd() - reinterpret_cast<std::uintptr_t>(next); // more when it lies between others: there is room, too
    std::free(next);
    if (top < frameRoom)
        Grow(2 * frameRoom, top);
}

void LargePages::GiveBack()
{
    malloc_trim(1 << 30); // what lies free between others
    const std::size_t free = mallinfo2().keepcost;
    if (free <= largePage)
        return;
    void* volatile last = std::malloc(free - heads);
    const auto start = reinterpret_cast<std::uintptr_t>(last);
    Advise(start, start + free - heads, MADV_DONTNEED);
    std::free(last);
}
