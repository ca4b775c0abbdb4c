/*
 * A developer command sends one request to a path and logs the answer. The account's standard
 * fields go into the object first and those given as JSON are set after them. The reply then
 * passes through the masking function on its way to the log.
 */
#include "engine/DeveloperCommand.h"
#include "network/RequestFields.h"
#include <algorithm>

// What opens an account never reaches the log.
static Json WithoutSecrets(const Json& value)
{
    constexpr std::string_view secrets[] = { "token", "idToken", "shardSession" };
    if (value.IsArray()) {
        Json shown = Json::EmptyArray();
        for (const Json& item : value.Items())
            shown.Add(WithoutSecrets(item));
        return shown;
    }
    if (!value.IsObject())
        return value;
    Json shown = Json::EmptyObject();
    // Members are masked by exact name at every depth, as each value that stays is walked in turn:
    // {"a":{"token":"x"}} is shown as {"a":{"token":"..."}}.
    for (const auto& [name, member] : value.Members())
        shown.Set(name, std::ranges::find(secrets, name) == std::end(secrets) ? WithoutSecrets(member) : Json("..."));
    return shown;
}

static const DeveloperCommand request{ "request",
    "PATH [FIELDS]: asks the server and logs its answer, as in: "
    "request GameDB/Conquest/GetConquestNodeRanks.php {\"nodeId\":3}",
    [](const Arguments& a) {
        using namespace NetworkAPI;
        const std::string path = a.Text(0);
        Json fields = Object({ PlayerId, Token, Os, Version, DeviceId, ShardSession });
        const Json given = a.Count() > 1 ? Json::Parse(a.Rest(1)) : Json();
        for (const auto& [name, value] : given.Members())
            fields.Set(name, value);
        // The path is captured by copy because the reply comes after this function has returned.
        // Masking works on the parsed value, so it must come before the text is cut to 4000
        // characters.
        const auto log = [path](const NetworkReturnObject& reply) { Log::Info(path + ": " + WithoutSecrets(reply.rawData).Text().substr(0, 4000)); };
        NetworkHelper::SendRequest(path, fields, log, { .onConnectFail = [] {}, .connectTrySecond = 1 }).Forget();
    } };
