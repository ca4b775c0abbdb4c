#pragma once
#include "engine/Geometry.h"
#include <compare>
#include <cstdint>
#include <map>
#include <mutex>
#include <string_view>
#include <thread>
#include <vector>

// Pictures that are drawn already, packed: by earlier runs, in one file of the data folder that is mapped into memory, so that what
// nobody looks at takes none; and by this run ahead, on a core that has nothing better to do. A damaged file, or one of another make,
// counts as none.
class DrawnPictures {
public:
    struct Key {
        std::uint64_t content; // of the picture's file, so that a changed one is drawn anew
        std::int32_t width, height;
        auto operator<=>(const Key&) const = default;
    };
    using Packed = std::map<Key, std::string_view>;

    DrawnPictures();
    ~DrawnPictures();
    DrawnPictures(const DrawnPictures&) = delete;
    DrawnPictures& operator=(const DrawnPictures&) = delete;

    // Empty: nobody has drawn it yet. For a large picture also one of nearly that size, which is then told.
    std::string_view Find(Key& key);
    void Forget(const Key& key);
    // For later runs, once it is worth a file. Of the pictures that this run didn't need the latest stay.
    void Save(const Packed& seen);

    // Draws what content/pictures/ahead.txt lists, for a screen of so many pixels, unless an earlier run has come to its end.
    void DrawAhead(Vec2 screen);

private:
    struct Known {
        std::string_view packed;
        std::uint32_t age = 0; // runs since it was seen
        std::uint64_t sum = 0; // of the file's bytes; 0: they are right
        std::vector<char> own; // where it is when this run has drawn it
    };
    void Draw(std::stop_token stop, std::string list, float unit);

    std::mutex mutex; // of what follows
    std::map<Key, Known> known;
    std::uint64_t drawnList = 0; // of which all is there
    std::size_t savedNews = 0;   // bytes of this run that are in the file
    void* file = nullptr;
    std::size_t size = 0;
    bool isAhead = false;
    std::jthread ahead;
};
