#pragma once
#include "engine/Atlas.h"
#include <atomic>
#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>

struct Vec2;

// Pictures that are drawn already: by earlier runs, and by this one ahead, on a core that has nothing better to do. They lie packed in
// one file of the data folder, to which each is added as soon as it is drawn, and which is mapped into memory, so that what nobody looks
// at takes none. Nothing in the file is trusted: what is damaged, cut or of another make is drawn anew. Without a data folder nothing
// is kept.
class DrawnPictures {
public:
    struct Key {
        std::uint64_t content; // of the picture's file, so that a changed one is drawn anew
        std::int32_t width, height;
        auto operator<=>(const Key&) const = default;
        static Key Of(std::uint64_t content, Vec2 size, float scale); // texels for each of the file's units
    };

    DrawnPictures();
    ~DrawnPictures(); // after whoever uses them

    Atlas::Packed Find(const Key& key);                      // empty: it has to be drawn
    Atlas::Packed Add(const Key& key, Atlas::Packed packed); // the same out of the file, or as it was when that takes no more
    void Forget(const Key& key);

    // What isn't there yet is drawn on all cores, in bands, while the frames go on.
    void Begin(const Key& key, const Atlas::Work& make); // again in each frame that wants it
    // Until all is finished that the frame wants. In a hurry not for long: the rest is seen in one of the next frames.
    void WaitForDrawings();
    std::optional<Atlas::Packed> Take(const Key& key); // once it is finished; empty when the picture can't be read
    void SetHurried(bool isHurried) { this->isHurried = isHurried; }

    // After each frame that a player sees. The first one begins to draw what content/pictures/ahead.txt lists, for a screen of so many
    // pixels, unless an earlier run has come to its end.
    void EndFrame(Vec2 screen);
    // How much larger than at 1080 x 1920 pictures are there: those of the "screen", or of the "world" and the "shape"s in it.
    static float Unit(Vec2 screen, std::string_view place);

private:
    struct Row {
        Key key;
        std::uint32_t place, bytes; // in the file
        std::uint64_t sum;
        std::uint64_t Sum(std::string_view packed) const;
    };
    struct Drawing;
    void Draw(const std::shared_ptr<Drawing>& drawing);
    bool Open(const std::string& path); // false: the file is full, or of another make
    void Close();
    void DrawAhead(std::stop_token stop, const std::string& list, Vec2 screen);

    int file = -1;
    const char* mapped = nullptr;
    std::atomic<bool> isWriting = false; // one window at a time, as long as the disk takes it
    std::atomic<int> failure = 0;        // of writing, not yet in the log
    std::atomic<bool> isRead = false;    // in the last second
    std::map<Key, std::shared_ptr<Drawing>> drawings;
    bool isHurried = false;
    int frames = 0;
    bool isAhead = false;
    std::mutex mutex; // of what follows
    std::map<Key, Row> known;
    std::size_t rowCount = 0, end = 0; // in the file
    std::jthread ahead;
};
