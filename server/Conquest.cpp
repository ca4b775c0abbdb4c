#include "server/Request.h"

using namespace GameServer;

// Nobody can hold a fort yet.
namespace {
Reply None(const Request&) { return Json::EmptyArray(); }
Reply NoReward(const Request&) { return Json(Json::Object{ { "rewards", Json::EmptyArray() } }); }

const Paths paths{
    { "GameDB/Conquest/GetMyConquestRanks.php", &None, MayRepeat },
    { "GameDB/Conquest/GetMyConquestWaitRanks.php", &None, MayRepeat },
    { "GameDB/Conquest/GetConquestAvailableReward.php", &NoReward, MayRepeat },
};
}
