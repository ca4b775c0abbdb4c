#include "framework/ColorUtils.h"
#include <charconv>
#include <cstdio>
#include <stdexcept>

Color ColorUtils::HexToColor(std::string_view hex)
{
    std::string digits(hex);
    for (const std::string_view mark : { "0x", "#" })
        for (std::size_t at; (at = digits.find(mark)) != digits.npos;)
            digits.erase(at, mark.size());
    const auto part = [&](std::size_t at) {
        std::uint8_t value = 0;
        const char* const end = digits.data() + at + 2;
        if (digits.size() < at + 2 || std::from_chars(end - 2, end, value, 16).ptr != end)
            throw std::invalid_argument("\"" + std::string(hex) + "\" is no colour");
        return value;
    };
    return Color32{ part(0), part(2), part(4), digits.size() == 8 ? part(6) : std::uint8_t{ 255 } };
}

std::string ColorUtils::ColorToHex(Color color)
{
    const auto byte = [](float part) { return static_cast<std::uint8_t>(static_cast<int>(part * 255)); };
    return Color32ToHex({ byte(color.r), byte(color.g), byte(color.b), byte(color.a) });
}

std::string ColorUtils::Color32ToHex(Color32 color)
{
    char text[10];
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", color.r, color.g, color.b, color.a);
    return text;
}

Color ColorUtils::GetCharacterLevelColor(int level)
{
    return HexToColor(level < 5 ? "#C7CBCC" : level < 10 ? "#B4D1CD" : level < 15 ? "#77E0DC" : level < 20 ? "#1CF8EE" : "#03FEF5");
}
