#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// An id (item, stat, skill, sound, red dot, template path): a text kept once for the whole process and
// compared as a pointer. Make it where the text enters, not on a hot path. The default is the empty text.
class Name {
public:
    Name() : entry(Empty()) {}
    Name(std::string_view text);
    Name(const std::string& text) : Name(std::string_view(text)) {}
    Name(const char* text) : Name(std::string_view(text)) {}

    static Name Existing(std::string_view text); // empty when nobody has made it yet

    const std::string& Text() const { return entry->text; }
    // A small number of its own for each text: the index into arrays that replace maps.
    std::uint32_t Index() const { return entry->index; }
    bool IsEmpty() const { return entry->index == 0; }
    explicit operator bool() const { return !IsEmpty(); }

    friend bool operator==(Name a, Name b) { return a.entry == b.entry; }
    friend std::strong_ordering operator<=>(Name a, Name b) { return a.entry->text <=> b.entry->text; }

private:
    struct Entry {
        std::string text;
        std::uint32_t index;
    };
    static const Entry* Empty();
    const Entry* entry;
};

template<>
struct std::hash<Name> {
    std::size_t operator()(Name name) const noexcept { return name.Index() * 0x9E3779B97F4A7C15ull; }
};
