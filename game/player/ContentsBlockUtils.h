#pragma once
#include "network/NetworkReturnObject.h"
#include "engine/Task.h"
#include <string_view>

// What the server has switched off in a country.
namespace ContentsBlockUtils {
inline constexpr std::string_view COUNTRY_KR = "KR", COUNTRY_JP = "JP";
inline constexpr std::string_view CONTENTS_GUILD = "Guild", CONTENTS_GUILD_RAID = "GuildRaid", CONTENTS_NAVER_CAFE = "naver_cafe", CONTENTS_DISCORD = "Discord";

Task<bool> GetContentsBlockInfos(); // loads the list; true when the server has answered
bool IsBlockContents(std::string_view contentsId);
}
