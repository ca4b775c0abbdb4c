#include "framework/StringUtils.h"
#include "engine/Format.h"
#include "framework/LocalUtils.h"
#include <set>

int StringUtils::GetParameterNumber(std::string_view stringFormat)
{
    std::set<std::string_view> placeholders;
    for (std::size_t begin = 0; (begin = stringFormat.find('{', begin)) != stringFormat.npos; begin++) {
        const std::size_t end = stringFormat.find_first_of("}\n", begin);
        if (end != stringFormat.npos && stringFormat[end] == '}') {
            placeholders.insert(stringFormat.substr(begin, end + 1 - begin));
            begin = end;
        }
    }
    return static_cast<int>(placeholders.size());
}

std::string StringUtils::GetDateTimeText(DateTime dateTime)
{
    return Format(Text("dateTimeText"), dateTime.Year(), dateTime.Month(), dateTime.Day(), dateTime.Hour(), dateTime.Minute());
}
