#pragma once
#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// A whole number of any length, as the ids of accounts and guilds are. They are kept, sent and compared; nothing is
// calculated with them.
class BigInteger {
public:
    BigInteger() = default; // 0
    BigInteger(std::int64_t number) : digits(std::to_string(number)) {}
    const std::string& Text() const { return digits; } // "-12": no separators, no zeros in front

    friend bool operator==(const BigInteger&, const BigInteger&) = default;
    friend std::strong_ordering operator<=>(const BigInteger& a, const BigInteger& b);
    // Digits with a sign and blanks around them at most; else false, and the number is 0.
    friend bool ReadNumber(std::string_view text, BigInteger& number);

private:
    std::string digits = "0";
};

template<>
struct std::hash<BigInteger> {
    std::size_t operator()(const BigInteger& number) const noexcept { return std::hash<std::string>{}(number.Text()); }
};
