#pragma once
#include "engine/Atlas.h"
#include <compare>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <thread>

struct Vec2;

// Pictures that are drawn already, packed: by earlier runs, in one file of the data folder that is mapped into memory, so that what
// nobody looks at takes none; and by this run ahead, on a core that has nothing better to do. A damaged file, or one of another make,
// counts as none. Without a data folder nothing is kept.
class DrawnPictures {
public:
    struct Key {
        std::uint64_t content; // of the picture's file, so that a changed one is drawn anew
        std::int32_t width, height;
        auto operator<=>(const Key&) const = default;
    };

    DrawnPictures();

    // Empty: nobody has drawn it yet. For a large picture also one of nearly that size, which is then told.
    Atlas::Packed Find(Key& key);
    void Add(const Key& key, Atlas::Packed packed);
    void Forget(const Key& key);
    // For later runs, once it is worth a file; a thread writes it while the game goes on. Of the pictures that this run didn't need
    // the latest stay.
    void Save();

    // Draws what content/pictures/ahead.txt lists, for a screen of so many pixels, unless an earlier run has come to its end.
    void DrawAhead(Vec2 screen);

private:
    struct Known {
        Atlas::Packed packed;
        std::uint32_t age = 0; // runs since it was seen
        std::uint64_t sum = 0; // of the file's bytes; 0: they are right
    };
    std::uint64_t Load(); // which list it holds whole
    void Write();
    bool IsWanted();
    void Draw(std::stop_token stop, std::string list, float unit);

    std::string path; // of the file
    std::mutex mutex; // of what follows
    std::map<Key, Known> known;
    std::uint64_t drawnList = 0; // of which all is there
    std::size_t news = 0;        // bytes that aren't in the file
    bool isWanted = false, isWriting = false, isAhead = false;
    std::jthread writer, ahead; // who draws may call for the writer, so it ends first
};
