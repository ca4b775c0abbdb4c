#pragma once
#include <string_view>

// Texts letter by letter.
namespace Utf8 {
char32_t TakeLetter(std::string_view& text); // off the front of a text that isn't empty; U+FFFD for broken bytes
int Length(std::string_view text);           // as the limits of names count: an emoji is two letters long
bool IsWordLetter(char32_t letter);          // a letter, accent, digit or underscore, of any script
}
