#pragma once
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Task.h"
#include <string>
#include <string_view>

// What the server has switched on or off in a country.
struct ServerContentsBlockInfo {
    explicit ServerContentsBlockInfo(const Json& row);
    std::string country, contentsId;
    bool enabled = false;
    FIELDS_ROOT(country, contentsId, enabled)
};

namespace ContentsBlockUtils {
inline constexpr std::string_view COUNTRY_KR = "KR", COUNTRY_JP = "JP";
inline constexpr std::string_view CONTENTS_GUILD = "Guild", CONTENTS_GUILD_RAID = "GuildRaid", CONTENTS_NAVER_CAFE = "naver_cafe", CONTENTS_DISCORD = "Discord";

Task<bool> GetContentsBlockInfos(); // loads the list; true when the server has answered
const ServerContentsBlockInfo* FindContentsBlockInfo(std::string_view countryCode, std::string_view contentsId);
bool IsBlockContents(std::string_view contentsId); // as Korea has it, wherever the player is
}
