#include "engine/Utf8.h"
#include <unicode/ubrk.h>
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

bool Utf8::IsBlank(char32_t letter)
{
    const auto code = static_cast<UChar32>(letter);
    return u_isUWhiteSpace(code) || u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

bool Utf8::IsBlank(std::string_view text)
{
    while (!text.empty())
        if (!IsBlank(TakeLetter(text)))
            return false;
    return true;
}

std::vector<std::size_t> Utf8::Stops(std::string_view text)
{
    std::vector<std::size_t> stops{ 0 };
    UErrorCode error = U_ZERO_ERROR;
    UText source = UTEXT_INITIALIZER;
    utext_openUTF8(&source, text.data(), static_cast<std::int64_t>(text.size()), &error);
    UBreakIterator* letters = ubrk_open(UBRK_CHARACTER, "", nullptr, 0, &error);
    ubrk_setUText(letters, &source, &error);
    if (U_SUCCESS(error))
        for (std::int32_t at = ubrk_next(letters); at != UBRK_DONE; at = ubrk_next(letters))
            stops.push_back(static_cast<std::size_t>(at));
    ubrk_close(letters);
    utext_close(&source);
    return stops;
}
