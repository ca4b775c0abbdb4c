/*
 * Recognises the words for true and false and cuts texts at a separator, for the templates of the
 * header.
 */
#include "network/SavedText.h"
#include <algorithm>

bool SavedText::Read(std::string_view text, bool& value)
{
    const auto isWord = [text](std::string_view word) {
        return std::ranges::equal(text, word, {}, [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; });
    };
    // The value is written even on failure: "maybe" sets it to false and returns false.
    value = isWord("true");
    return value || isWord("false");
}

std::vector<std::string_view> SavedText::detail::Split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    for (std::size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + 1))
        parts.push_back(text.substr(0, end));
    // What follows the last separator is a part too: "a,,b" gives "a", "" and "b", and an empty
    // text gives one empty part.
    parts.push_back(text);
    return parts;
}
