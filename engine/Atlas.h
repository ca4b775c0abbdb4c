#pragma once
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class DrawnPictures;
class Sheet;
struct SDL_Renderer;
struct SDL_Texture;

// The pictures and letters that were made, and the textures from which they are drawn, most of a frame in one call.
//
// The textures take 64 MB at most. What finds no room in them takes it from what isn't shown, and that from what nobody has seen
// for longest. All that was there stays in memory for a while, so that it is soon back when it is seen again.
// Texels are white or coloured with their alpha multiplied in.
class Atlas {
public:
    explicit Atlas(DrawnPictures* drawn = nullptr); // those that needn't be made any more
    ~Atlas();

    struct Entry {
        int page = -1;                               // none: only in memory
        int x = 0, y = 0, width = 0, height = 0;     // in texels
        float left = 0, top = 0, right = 0, low = 0; // the same in parts of the page
        std::uint32_t serial = 0;                    // of the handle that it belongs to
        std::uint32_t lastFrame = 0;                 // in which it was seen
        Sheet* place = nullptr;                      // on its page
    };
    struct Handle {
        std::int32_t index = -1;
        std::uint32_t serial = 0;
    };
    static constexpr int pageSize = 4096;               // half of it where the graphics chip takes no more
    static constexpr int margin = 4;                    // columns on the right, which end in a white corner
    static constexpr float white = 1 - 1.5f / pageSize; // at this place, both ways
    struct Free {
        void operator()(void* memory) const { std::free(memory); }
    };
    struct Page {
        SDL_Texture* texture = nullptr;
        std::unique_ptr<std::uint32_t[], Free> texels; // without a window; takes memory only where something was written
        std::unique_ptr<Sheet> sheet;                  // what lies where
    };

    // The owner lives as long as its texels are remembered, so that who loads it again finds them. `content` tells a drawing from
    // others, so that it is made once for all runs.
    Handle Add(int width, int height, std::shared_ptr<const void> owner = nullptr, std::uint64_t content = 0);
    bool IsMade(Handle handle) const { return !made[handle.index].texels.bytes.empty(); }
    enum class Edge { Clear, Repeated }; // repeated: neighbours join without a seam
    void Fill(Handle handle, const std::uint32_t* texels, Edge edge);
    bool Has(Handle handle) const { return handle.index >= 0 && entries[handle.index].serial == handle.serial; } // else it was forgotten
    // Its place in the textures; who asks, draws it in this frame. Null when there is no room for it.
    const Entry* Find(Handle handle)
    {
        if (!Has(handle)) [[unlikely]]
            return nullptr;
        Entry& entry = entries[handle.index];
        entry.lastFrame = frame;
        return entry.page >= 0 || Place(handle.index) ? &entry : nullptr;
    }

    // Work that makes texels, or none when it fails. It runs on all cores before the frame is drawn, so it may touch
    // nothing but its result.
    using Work = std::function<std::vector<std::uint32_t>(int firstRow, int rows)>;
    void FillLater(Handle handle, std::string name, Work make);
    void FinishFills();

    static constexpr int largestSide = 2040;
    struct Packed {
        std::string_view bytes;
        std::shared_ptr<const void> owner; // they are there as long as it
    };
    // With a frame of one texel around them, as they are kept.
    static Packed Pack(const std::vector<std::uint32_t>& texels, int width, int height, Edge edge);

    void NextFrame();
    bool IsWhole() const { return !isFull || mostSide <= leastSide; } // or the frame has to be collected anew
    int MostSide() const { return mostSide; }                         // of a picture, in texels; less where even what one frame shows would not fit

    const Page& At(int page) const { return *pages[page]; }
    std::uint32_t Version() const { return version; }                    // rises with each change of what lies in the textures
    std::size_t Bytes() const { return pages.size() * side * side * 4; } // of all textures
    // The texture of pages from now on; null keeps the texels in memory.
    void SetRenderer(SDL_Renderer* renderer);

private:
    static constexpr int leastSide = 64;
    struct Made {
        Packed texels;         // none yet: filled later
        std::size_t bytes = 0; // of them that this run has made
        std::shared_ptr<const void> owner;
        std::uint64_t content = 0;
    };
    struct Unmade {
        Handle handle;
        std::string name;
        Work make;
    };
    struct Strip { // some rows of a picture, with its frame
        int index, row, width, rows;
        std::string_view packed;
        std::size_t at = 0; // among the unpacked texels
        bool isWhole = false;
        std::size_t Texels() const { return static_cast<std::size_t>(width) * rows; }
    };
    bool IsShown(const Entry& entry) const { return entry.lastFrame + 1 >= frame; } // or was until now
    bool Place(int index, bool mayMoveOthers = false);
    int MakeRoom(int width, int height, bool mayMoveOthers);
    void Rearrange();
    void Empty(Sheet& area);
    bool OpenPage();
    void Split(int index, std::vector<Strip>& strips) const;
    void Forget(int index);
    void ForgetOldest();
    void ForgetUnseenWork();
    void TakeFinishedWork();
    void Write(const Page& page, int x, int y, int width, int height, const std::uint32_t* texels);

    DrawnPictures* drawn;
    std::vector<std::unique_ptr<Page>> pages;
    std::vector<Entry> entries;
    std::vector<Made> made; // of each entry
    std::vector<int> freeEntries;
    std::vector<Unmade> unmade;
    std::set<int> unwritten;             // entries whose place in the textures doesn't show them yet: what finds no room at first may still move
    std::vector<std::uint32_t> unpacked; // on their way to a texture
    SDL_Renderer* renderer = nullptr;
    std::size_t side = pageSize; // of each page
    std::size_t bytes = 0;       // of all that is made
    bool isFull = false;         // something found no room in this frame
    int crowded = 0;             // frames in a row in which that was so
    int mostSide = largestSide;
    std::uint32_t frame = 1, nextSerial = 1, version = 0;
};
