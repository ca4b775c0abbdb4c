#include "data/MissionTables.h"
#include "framework/ColorUtils.h"
#include "framework/LocalUtils.h"

std::string MetaProfileInfo::LocalText(Color32 titleColor) const
{
    const std::string text = Text(localId);
    if (profileType != ProfileType::Title)
        return text;
    return "<color=" + ColorUtils::Color32ToHex(titleColor).substr(0, 7) + ">[" + text + "]</color>";
}
