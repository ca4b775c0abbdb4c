#include "data/TextUtils.h"
#include "framework/StringUtils.h"

std::string TextUtils::GetParamDesc(const std::string& desc, std::span<const ReinforceData> parameters, double level, std::string_view valueColor)
{
    std::string text;
    std::string_view rest = desc;
    for (std::size_t tag; (tag = rest.find("(#")) != rest.npos;) {
        text += rest.substr(0, tag);
        rest.remove_prefix(tag + 2);
        const bool isNext = rest.starts_with('n');
        rest.remove_prefix(isNext);
        if (rest.size() < 4 || !rest.starts_with("p0") || rest[2] < '1' || rest[2] > '9' || rest[3] != ')')
            return desc;
        const std::size_t parameter = rest[2] - '1';
        if (parameter < parameters.size())
            text += Colored(parameters[parameter].GetDisplayValue(level + isNext), valueColor);
        rest.remove_prefix(4);
    }
    return text.append(rest);
}

std::string TextUtils::Colored(const std::string& text, std::string_view color)
{
    return StringUtils::IsNullOrEmpty(color) ? text : "<color=" + std::string(color) + ">" + text + "</color>";
}
