#include "framework/NumberUtils.h"
#include "engine/Context.h"
#include "engine/Device.h"
#include "engine/Format.h"
#include "engine/Rounding.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <span>
#include <unordered_map>

namespace {
constexpr const char* NumberArrayKOR[]{ "", "만", "억", "조", "경", "해", "자", "양", "구", "간", "정", "재", "극", "항", "아", "나", "불", "무" };
constexpr const char* NumberArrayCN[]{ "", "萬", "億", "兆", "京", "垓", "秭", "穰", "溝", "澗", "正", "載", "極", "恆", "阿", "那", "不", "無" };
constexpr const char* NumberArrayENG[]{ "", "K", "M", "B", "T", "Qa", "Qi", "Sx", "Sp", "Oc", "No", "Dc" };

// Beyond the units with names there are letters, enough of them for every double.
void AddLetters(std::string& text, std::size_t place, char first)
{
    if (place >= 26)
        text += static_cast<char>(first + place / 26 - 1);
    text += static_cast<char>(first + place % 26);
}

struct NumberStyle {
    int groupDigits;
    std::span<const char* const> units;
    std::size_t firstLetters; // 0 begins with "A", 26 with "AA"
    char letter;
};
constexpr NumberStyle english{ 3, NumberArrayENG, 26, 'a' }, korean{ 4, NumberArrayKOR, 0, 'A' }, chinese{ 4, NumberArrayCN, 0, 'A' };

// The groups are cut from the number's decimal digits: 2e72 divided by 1000 over and over would end a little below 2.
std::string ShowGroups(double value, int displayGroupCount, const NumberStyle& style)
{
    if (!std::isfinite(value))
        return std::isnan(value) ? "0" : "∞";
    if (value < 1) // also a zero with a minus
        return displayGroupCount > 0 ? "0" : "";
    char written[32]; // "1.234567e+06"
    const char* const end = std::to_chars(written, written + sizeof written, value, std::chars_format::scientific).ptr;
    const char* digit = written;
    const char* const mark = std::find(digit, end, 'e');
    int exponent = 0;
    std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);

    std::string text;
    const int highest = exponent / style.groupDigits;
    for (int unit = highest; unit >= 0 && highest - unit < displayGroupCount; unit--) {
        int group = 0;
        for (int left = unit == highest ? exponent % style.groupDigits + 1 : style.groupDigits; left > 0; left--) {
            group = group * 10 + (digit < mark ? *digit++ - '0' : 0);
            if (digit == written + 1)
                digit++; // the point
        }
        if (group == 0 && highest > 0)
            continue;
        if (unit != highest)
            text += ' ';
        text += std::to_string(group);
        if (const auto place = static_cast<std::size_t>(unit); place < style.units.size())
            text += style.units[place];
        else
            AddLetters(text, place - style.units.size() + style.firstLetters, style.letter);
    }
    return text;
}

struct CoolTimes {
    std::unordered_map<int, std::string> texts; // by tenths of a second
};
}

std::string NumberUtils::ComputeNumberStringENG(double value, int displayGroupCount) { return ShowGroups(value, displayGroupCount, english); }
std::string NumberUtils::ComputeNumberStringKOR(double value, int displayGroupCount) { return ShowGroups(value, displayGroupCount, korean); }
std::string NumberUtils::ComputeNumberStringCN(double value, int displayGroupCount) { return ShowGroups(value, displayGroupCount, chinese); }

std::string NumberUtils::ComputeNumberString(double value, int displayGroupCount)
{
    if (value < 0)
        return FormatNumber(value, "F0");
    switch (currentLanguage ? currentLanguage() : SystemLanguage::English) {
    case SystemLanguage::Chinese:
    case SystemLanguage::ChineseSimplified:
    case SystemLanguage::ChineseTraditional: return ComputeNumberStringCN(value, displayGroupCount);
    case SystemLanguage::Korean: return ComputeNumberStringKOR(value, displayGroupCount);
    default: return ComputeNumberStringENG(value, displayGroupCount);
    }
}

std::string NumberUtils::ComputeRomanNumber(int value)
{
    constexpr const char* numbers[] = { "I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X" };
    return value >= 1 && value <= 10 ? numbers[value - 1] : "";
}

const std::string& CacheText::GetCacheCoolTimeText(float value)
{
    const double rounded = RoundToEven(value, 1);
    std::string& text = State<CoolTimes>().texts[ToInteger(std::round(rounded * 10))];
    if (text.empty())
        text = FormatNumber(rounded, "F1");
    return text;
}
