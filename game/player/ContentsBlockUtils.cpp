#include "player/ContentsBlockUtils.h"
#include "data/JsonUtils.h"
#include "engine/Context.h"
#include "network/NetworkAPI.h"
#include <algorithm>

namespace {
struct Block { std::string country, contentsId; bool enabled; };
struct Blocks { std::vector<Block> list; };
}

Task<bool> ContentsBlockUtils::GetContentsBlockInfos()
{
    return NetworkAPI::GetContentsBlockInfos([](const NetworkReturnObject& reply) {
        if (!reply.isSuccess)
            return;
        auto& list = State<Blocks>().list;
        list.clear();
        for (const Json& row : reply.returnValue.Items())
            list.push_back({ JsonUtils::GetString(row, "country"), JsonUtils::GetString(row, "contentsId"), JsonUtils::GetBool(row, "enabled") });
    });
}

bool ContentsBlockUtils::IsBlockContents(std::string_view contentsId)
{
    const auto& list = State<Blocks>().list;
    const auto found = std::ranges::find_if(list, [&](const Block& block) { return block.country == COUNTRY_KR && block.contentsId == contentsId; });
    return found != list.end() && !found->enabled;
}
