#include "engine/Utf8.h"
#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

char32_t Utf8::TakeLetter(std::string_view& text)
{
    std::size_t length = 0;
    UChar32 letter = 0;
    U8_NEXT_OR_FFFD(text.data(), length, text.size(), letter);
    text.remove_prefix(length);
    return static_cast<char32_t>(letter);
}

int Utf8::Length(std::string_view text)
{
    int length = 0;
    while (!text.empty())
        length += U16_LENGTH(TakeLetter(text));
    return length;
}

bool Utf8::IsWordLetter(char32_t letter)
{
    constexpr auto wordLetters = U_GC_L_MASK | U_GC_MN_MASK | U_GC_MC_MASK | U_GC_ND_MASK | U_GC_PC_MASK;
    return U_GET_GC_MASK(static_cast<UChar32>(letter)) & wordLetters;
}
