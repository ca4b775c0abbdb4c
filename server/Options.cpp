#include "data/OptionTables.h"
#include "network/ServerUtils.h"
#include "server/Chance.h"
#include "server/Limits.h"
#include "server/Request.h"
#include <algorithm>

using namespace GameServer;

// Rolls as a patient player would: again until something comes that is worth keeping. He pays for the rolls that it took. Nothing is stored:
// what was drawn and its price travel together, in the client's next save.
static Reply ChangeContentsOption(const Request& request)
{
    constexpr int mostRolls = 20;
    const int type = request.Integer("optionType"), index = request.Integer("optionIndex"), tries = request.Integer("tryAmount");
    const std::vector<std::int64_t> slots = request.Ids("slotIndexes");
    const bool isKnown = type >= 0 && type < static_cast<int>(enumCount<ContentsOptionType>);
    if (!isKnown || tries < 1 || tries > mostRolls || slots.empty() || slots.size() > Limits::list)
        throw Refusal("this can't be rolled");
    const auto options = MetaInfoManager::metaContentsOptionInfos.Find(static_cast<ContentsOptionType>(type), index);
    if (options.IsEmpty())
        throw Refusal("there are no options to draw");

    const auto& rarities = MetaInfoManager::metaContentsOptionRarityRatioInfos;
    std::vector<double> chances;
    for (const MetaContentsOptionRarityRatioInfo* row : rarities)
        chances.push_back(row->ratio);
    std::vector<int> drawnOptions(slots.size()), drawnRarities(slots.size());
    int rolls = 0;
    do {
        for (std::size_t i = 0; i < slots.size(); i++) {
            drawnOptions[i] = options[Chance()() % options.Count()]->id;
            drawnRarities[i] = static_cast<int>(rarities[Draw(chances)]->rarityType);
        }
        rolls++;
    } while (rolls < tries && std::ranges::max(drawnRarities) < static_cast<int>(RarityType::Legend));

    return Json(Json::Object{ { "optionType", type }, { "optionIndex", index }, { "itemId", request.Integer("itemId") }, { "tryAmount", rolls },
        { "slotIndexes", ServerUtils::ComputeStringServerIntList(slots) }, { "optionIds", ServerUtils::ComputeStringServerIntList(drawnOptions) },
        { "rarityTypes", ServerUtils::ComputeStringServerIntList(drawnRarities) } });
}

static const Paths paths{ { "GameDB/Server/ChangeContentsOption.php", &ChangeContentsOption } };
