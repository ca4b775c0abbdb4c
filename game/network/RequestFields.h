#pragma once
#include "engine/BigInteger.h"
#include "network/NetworkHelper.h"
#include <initializer_list>

// How an operation of NetworkAPI says what it sends. A request names its fields in the order in which they travel:
//     return Post("GameDB/Guild/GuildMemberBan.php",
//                 { { "guild_uid", guild_uid }, { "master_uid", PlayerId }, { "member_uid", member_uid }, Token, Os, Version, DeviceId }, onFinished);
inline FeatureCall<void(const NetworkReturnObject& reply)> tellRefusal{ "tellRefusal" }; // says nothing of a success

namespace NetworkAPI {
// Who asks, and with what.
enum class Standard { PlayerId, Token, Os, Version, DeviceId, Nickname, ShardSession };
using enum Standard;

struct Field {
    Field(Standard standard); // under its usual name
    Field(std::string_view name, Standard standard) : Field(standard) { this->name = name; }
    Field(std::string_view name, const BigInteger& id) : name(name), value(id.Text()) {}
    template<class T>
    Field(std::string_view name, const T& value) : name(name)
    {
        if constexpr (std::is_same_v<T, bool> || std::is_enum_v<T>)
            this->value = static_cast<int>(value);
        else
            this->value = value;
    }

    std::string_view name;
    Json value; // missing: the field is left out
};

Json Object(std::initializer_list<Field> fields);
Task<bool> Post(std::string path, std::initializer_list<Field> fields, const OnReply& onFinished, RequestOptions options = {});
// For what the player asks for with a button: he is told when the server refuses or is out of reach, and the caller needs no words for it.
Task<bool> Ask(std::string path, std::initializer_list<Field> fields, const OnReply& onFinished, RequestOptions options = NetworkHelper::casual);
// The same for what the server pays out, takes or grants only once: see RequestOptions::isBooked.
Task<bool> Book(std::string path, std::initializer_list<Field> fields, const OnReply& onFinished, RequestOptions options = {});
Task<bool> Get(std::string path, const OnReply& onFinished, RequestOptions options = {});
}
