#pragma once
#include <cstddef>
#include <string_view>
#include <vector>

// Texts letter by letter.
namespace Utf8 {
char32_t TakeLetter(std::string_view& text); // off the front of a text that isn't empty; U+FFFD for broken bytes
int Length(std::string_view text);           // as the limits of names count: an emoji is two letters long
bool IsWordLetter(char32_t letter);          // a letter, accent, digit or underscore, of any script
bool IsBlank(char32_t letter);               // a space, also the wide one of Asian keyboards, or what nobody sees, as the joiners inside of pictures
bool IsBlank(std::string_view text);         // nothing but these
// The bytes between which a player sees one letter, with all its accents, or one picture: from 0 to the text's end.
std::vector<std::size_t> Stops(std::string_view text);
}
