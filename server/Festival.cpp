#include "server/Festival.h"
#include "data/EventTables.h"
#include "engine/Format.h"
#include "server/Calendar.h"
#include "server/Jobs.h"
#include "server/Ranks.h"
#include "server/Saves.h"
#include <cmath>

using namespace GameServer;

void Festival::ForEach(Database& database, DateTime now, const std::function<void(int number, const Json& entry)>& visit)
{
    constexpr std::string_view prefix = "EVENT_COLLECTION_";
    for (const Json& entry : Calendar(database, now).Items())
        if (const std::string& key = entry["event_key"].String(); key.starts_with(prefix))
            if (int number = 0; ReadNumber(std::string_view(key).substr(prefix.size()), number))
                visit(number, entry);
}

namespace {
using Festival::ForEach;
std::string BoardOf(std::int64_t collection) { return Format("Festival_{0}", collection); }

void CountPoints(const Request& request, const Json::Array& rows)
{
    ForEach(request.database, request.now, [&](int number, const Json& entry) {
        if (IsRunning(entry, request.now))
            for (const Json& row : rows)
                if (row["collection_id"].Integer() == number && row["event_exp"].Number() > 0)
                    Ranks::Set(request.database, BoardOf(number), request.player.id, row["event_exp"].Number(), request.now);
    });
}
const SavedRowWatcher points{ "User_EventCollectionInfo", &CountPoints };

// One that ended yesterday pays what its places are worth. The next run begins without any.
void End(Database& database, DateTime due)
{
    ForEach(database, due, [&](int number, const Json& entry) {
        if (DateTime::Parse(entry["end_time"].String()).Date() == due.Date().AddDays(-1))
            Ranks::SendRewards(database, due, BoardOf(number), MetaInfoManager::metaEventCollectionRankRewardInfos.Rows(), "mail_festivalRank");
        if (!IsRunning(entry, due))
            database.Run("DELETE FROM scores WHERE board = ?", BoardOf(number));
    });
}
const Jobs jobs{ { "festival", { .minute = 1 }, &End } };

Reply GetEventCollectionRank(const Request& request) { return Ranks::Best(request.database, BoardOf(request.Integer("collection_id"))); }
Reply GetMyEventCollectionRank(const Request& request) { return Ranks::Own(request.database, BoardOf(request.Integer("collection_id")), request.player.id); }

const Paths paths{
    { "GameDB/Event/GetEventCollectionRank.php", &GetEventCollectionRank, MayRepeat },
    { "GameDB/Event/GetMyEventCollectionRank.php", &GetMyEventCollectionRank, MayRepeat },
};
}

void Festival::TakePart(Database& database, DateTime now, const std::vector<Others::Standing>& others)
{
    ForEach(database, now, [&](int number, const Json& entry) {
        if (!IsRunning(entry, now))
            return;
        const auto days = static_cast<double>(now.DayNumber() - DateTime::Parse(entry["start_time"].String()).DayNumber() + 1);
        for (const Others::Standing& other : others)
            Ranks::Set(database, BoardOf(number), other.player, std::floor(other.stage * (1 + other.place % 5 * 0.3) / 10 * days), now);
    });
}
