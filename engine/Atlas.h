#pragma once
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <memory>
#include <string>
#include <vector>

struct SDL_Renderer;
struct SDL_Texture;

// Places in a sheet of texels, in shelves of similar height. What is given back can be used again.
class Shelves {
public:
    Shelves(int width, int height) : width(width) { shelves.push_back({ 0, height, { { 0, width, false } } }); }
    struct Spot { int x, y; };
    bool Add(int width, int height, Spot& found);
    void Remove(Spot spot);
    bool IsEmpty() const { return shelves.size() == 1 && shelves[0].IsEmpty(); }

private:
    struct Span { int x, width; bool isUsed; };
    struct Shelf {
        int y, height;
        std::vector<Span> spans; // from left to right, without gaps
        bool IsEmpty() const { return spans.size() == 1 && !spans[0].isUsed; }
    };
    int width;
    std::vector<Shelf> shelves; // from top to bottom, without gaps
};

// The textures that everything drawn lies in, glyphs as well as pictures, so that most of a frame goes out in one call.
// They stay within 64 MB: what wasn't seen for longest gives its room back when room is needed, and is made again when it
// is drawn again. When something finds no room although much lies free in small pieces, a page makes way for it.
// Texels are white or coloured with their alpha multiplied in.
class Atlas {
public:
    Atlas();
    ~Atlas();

    struct Entry {
        int page = -1;
        int x = 0, y = 0, width = 0, height = 0;              // in texels
        float left = 0, top = 0, right = 0, low = 0;          // the same in parts of the page
        std::uint32_t serial = 0; // of the handle that it belongs to
        std::uint32_t lastFrame = 0;
    };
    struct Handle { std::int32_t index = -1; std::uint32_t serial = 0; };
    struct Free { void operator()(void* memory) const { std::free(memory); } };
    struct Page {
        int width, height;
        SDL_Texture* texture = nullptr;
        std::unique_ptr<std::uint32_t[], Free> texels; // without a window; takes memory only where something was written
        Shelves shelves;
        bool isOwn; // made for one large picture
    };

    bool Has(Handle handle) const { return handle.index >= 0 && entries[handle.index].serial == handle.serial; }
    // Null when its room was given away meanwhile. Who asks, draws it in this frame.
    const Entry* Find(Handle handle)
    {
        if (handle.index < 0 || entries[handle.index].serial != handle.serial) [[unlikely]]
            return nullptr;
        entries[handle.index].lastFrame = frame;
        return &entries[handle.index];
    }
    // Its index is -1 when it doesn't fit beside what this frame shows already.
    Handle Add(int width, int height);
    enum class Edge { Clear, Repeated }; // repeated: neighbours join without a seam
    void Fill(Handle handle, const std::uint32_t* texels, Edge edge);

    // Work that makes texels, or none when it fails. It runs on all cores before the frame is drawn, so it may touch
    // nothing but its result.
    using Work = std::function<std::vector<std::uint32_t>(int firstRow, int rows)>;
    void FillLater(Handle handle, std::string name, Work make);
    void FinishFills();

    const Page& At(int page) const { return *pages[page]; }
    int SharedPage(); // one with a white spot
    void NextFrame();
    std::uint32_t Version() const { return version; } // rises with each change of what lies in the textures
    std::size_t Bytes() const;                        // of all textures
    // The texture of pages from now on; null keeps the texels in memory. Everything is made again when it is drawn.
    void SetRenderer(SDL_Renderer* renderer);

    static constexpr int pageSize = 2048;
    static constexpr float white = 1.5f / pageSize; // at this place, both ways, each shared page is white

private:
    struct Later {
        Handle handle;
        std::string name;
        Work make;
    };
    Handle Place(int page, int width, int height);
    std::size_t Bytes(bool isOwn) const;
    int OpenPage(int width, int height, bool isOwn);
    void MakeRoom(std::uint32_t unseenFrames);
    void Remove(int entry);
    void Write(const Page& page, int x, int y, int width, int height, const std::uint32_t* texels);

    std::vector<std::unique_ptr<Page>> pages; // null: given back
    std::vector<Entry> entries;
    std::vector<int> freeEntries;
    std::vector<Later> later;
    std::size_t tidyAt = 256; // entries of it
    SDL_Renderer* renderer = nullptr;
    std::uint32_t frame = 1000, nextSerial = 1, version = 0, orderedFrame = 0; // in which a page was emptied
    bool isScattered = false;
};
