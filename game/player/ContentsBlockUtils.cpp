#include "player/ContentsBlockUtils.h"
#include "engine/Context.h"
#include "engine/Loop.h"
#include "network/NetworkAPI.h"
#include "network/ReadFields.h"
#include <algorithm>

namespace {
struct Blocks {
    std::vector<ServerContentsBlockInfo> ContentsBlockInfos;
};
}

ServerContentsBlockInfo::ServerContentsBlockInfo(const Json& row) { ReadFields(row, *this); }

Task<bool> ContentsBlockUtils::GetContentsBlockInfos()
{
    return NetworkAPI::GetContentsBlockInfos([](const NetworkReturnObject& reply) {
        auto& list = State<Blocks>().ContentsBlockInfos;
        list.clear();
        if (reply.isSuccess)
            for (const Json& row : reply.returnValue.Items())
                Loop::Guard("ContentsBlockUtils", [&] { list.emplace_back(row); });
    });
}

const ServerContentsBlockInfo* ContentsBlockUtils::FindContentsBlockInfo(std::string_view countryCode, std::string_view contentsId)
{
    const auto& list = State<Blocks>().ContentsBlockInfos;
    const auto found = std::ranges::find_if(list, [&](const auto& info) { return info.country == countryCode && info.contentsId == contentsId; });
    return found == list.end() ? nullptr : &*found;
}

bool ContentsBlockUtils::IsBlockContents(std::string_view contentsId)
{
    const ServerContentsBlockInfo* info = FindContentsBlockInfo(COUNTRY_KR, contentsId);
    return info && !info->enabled;
}
