/*
 * Turns the field lists of requests into JSON objects and hands them to the sender. Standard
 * fields are read from the session and the server context while the list is being written, so a
 * request carries the values of that moment. Post sends the list as it is, Ask puts its own reply
 * handler on top of Post, and Book marks the options and goes on through Ask.
 */
#include "network/RequestFields.h"
#include "network/NetworkAPI.h"
#include "network/ServerContext.h"

using namespace NetworkAPI;

static Field Make(Standard standard)
{
    const NetworkSession& session = State<NetworkSession>();
    const std::string& shardSession = State<ServerContext>().ShardSession;
    switch (standard) {
    // Without a player id the field still travels, as null. An empty ShardSession below gives a
    // missing value instead, which Object leaves out.
    case PlayerId: return { "playerId", session.playerId.empty() ? Json(nullptr) : Json(session.playerId) };
    case Token: return { "token", session.token };
    case Os: return { "os", GetOS() };
    case Version: return { "version", GetVersion() };
    case DeviceId: return { "device_id", GetDeviceId() };
    case Nickname: return { "nickname", accountNickname() };
    case ShardSession: return { "shardSession", shardSession.empty() ? Json() : Json(shardSession) };
    }
    return { "", Json() };
}
Field::Field(Standard standard) : Field(Make(standard)) {}

Json NetworkAPI::Object(std::initializer_list<Field> fields)
{
    Json::Object members;
    // Appending keeps the order of the list, which is the order in which the fields travel.
    for (const Field& field : fields)
        if (!field.value.IsMissing())
            members.emplace_back(field.name, field.value);
    return members;
}
Task<bool> NetworkAPI::Post(std::string path, std::initializer_list<Field> fields, const OnReply& onFinished, RequestOptions options)
{
    return NetworkHelper::SendRequest(std::move(path), Object(fields), onFinished, std::move(options));
}
Task<bool> NetworkAPI::Ask(std::string path, std::initializer_list<Field> fields, const OnReply& onFinished, RequestOptions options)
{
    return Post(
        std::move(path), fields,
        [onFinished](const NetworkReturnObject& reply) {
            // The refusal is told before the caller's handler runs. That handler may be empty, as
            // in RemoveBlockUser, and is captured by copy because the reply outlives the
            // reference.
            tellRefusal(reply);
            if (onFinished)
                onFinished(reply);
        },
        std::move(options));
}
Task<bool> NetworkAPI::Book(std::string path, std::initializer_list<Field> fields, const OnReply& onFinished, RequestOptions options)
{
    options.isBooked = true;
    return Ask(std::move(path), fields, onFinished, std::move(options));
}
Task<bool> NetworkAPI::Get(std::string path, const OnReply& onFinished, RequestOptions options)
{
    return NetworkHelper::SendRequest(std::move(path), {}, onFinished, std::move(options));
}
