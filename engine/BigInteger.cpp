#include "engine/BigInteger.h"
#include <algorithm>

std::strong_ordering operator<=>(const BigInteger& a, const BigInteger& b)
{
    const bool isBelow = a.digits.front() == '-', isOtherBelow = b.digits.front() == '-';
    if (isBelow != isOtherBelow)
        return isBelow ? std::strong_ordering::less : std::strong_ordering::greater;
    const auto order = a.digits.size() != b.digits.size() ? a.digits.size() <=> b.digits.size() : a.digits <=> b.digits;
    return isBelow ? 0 <=> order : order;
}

bool ReadNumber(std::string_view text, BigInteger& number)
{
    constexpr std::string_view blanks = " \t\r\n\v\f";
    number = {};
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text.remove_suffix(text.size() - (text.find_last_not_of(blanks) + 1));
    const bool isBelow = text.starts_with('-');
    text.remove_prefix(isBelow || text.starts_with('+'));
    if (text.empty() || text.find_first_not_of("0123456789") != text.npos)
        return false;
    text.remove_prefix(std::min(text.find_first_not_of('0'), text.size()));
    if (!text.empty())
        number.digits = (isBelow ? "-" : "") + std::string(text);
    return true;
}
