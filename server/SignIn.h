#pragma once
#include "server/Request.h"

// The sign-in service of a game that runs on one machine: the calls of Firebase Authentication's public web interface that
// the game makes, with its tokens, refusals and words.
namespace GameServer::SignIn {
struct Answer {
    int status = 200;
    Json body;
};
// "/identitytoolkit.googleapis.com/v1/accounts:signUp"
bool IsOperation(std::string_view path);
Answer Ask(Database& database, DateTime utc, std::string_view path, const std::string& key, const Json& fields);

// The user whom an ID token proves, asked of the service that the clients use, too. Empty for a token that proves nobody. Another
// service takes its time: nobody may wait meanwhile.
std::string AskOtherService(const std::string& address, const std::string& idToken);
bool HasOtherService(const std::string& address); // of this server; else the tokens are its own
std::string UserOf(Database& database, DateTime utc, const std::string& idToken);
}
