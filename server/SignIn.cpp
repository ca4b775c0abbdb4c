#include "server/SignIn.h"
#include "engine/Guid.h"
#include "network/OsCrypto.h"
#include "network/SignInAddress.h"
#include "server/Form.h"
#include <algorithm>
#include <httplib.h>

using namespace GameServer;
using SignIn::Answer;

static const SqlTables tables{ "sign_in",
    {
        "CREATE TABLE sign_in_users (id TEXT PRIMARY KEY, created TEXT, signed_in TEXT) WITHOUT ROWID",
        "CREATE TABLE sign_in_links (provider TEXT, subject TEXT, user TEXT, email TEXT, PRIMARY KEY (provider, subject)) WITHOUT ROWID",
        "CREATE TABLE sign_in_tokens (hash TEXT PRIMARY KEY, user TEXT, signed_in TEXT, ends TEXT) WITHOUT ROWID", // of a refresh token ends is null
    } };

namespace {
constexpr int lifetime = 3600; // of an ID token, in seconds

struct ServiceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
struct Session {
    std::string user;
    DateTime signedIn; // a refreshed token keeps the moment
};
struct Call {
    Database& database;
    DateTime utc;
    const Json& fields;
};

// --- tokens ----------------------------------------------------------------------------------------------------------

std::string NewToken(const Call& call, const Session& session, SqlValue ends)
{
    const std::string token = NewGuid() + NewGuid();
    call.database.Run("INSERT INTO sign_in_tokens VALUES (?, ?, ?, ?)", HashOf(token), session.user, session.signedIn, ends);
    return token;
}
std::string NewIdToken(const Call& call, const Session& session)
{
    call.database.Run("DELETE FROM sign_in_tokens WHERE ends < ?", call.utc);
    return NewToken(call, session, call.utc + TimeSpan::Seconds(lifetime));
}

std::optional<Session> FindSession(Database& database, DateTime utc, const std::string& idToken)
{
    const auto row = database.First("SELECT user, signed_in FROM sign_in_tokens WHERE hash = ? AND ends >= ?", HashOf(idToken), utc);
    return row ? std::optional(Session{ (*row)[0].Text(), (*row)[1].Time() }) : std::nullopt;
}
Session SessionOf(const Call& call)
{
    if (const auto session = FindSession(call.database, call.utc, call.fields["idToken"].String()))
        return *session;
    throw ServiceError("INVALID_ID_TOKEN");
}

// --- users -----------------------------------------------------------------------------------------------------------

std::string NewUser(const Call& call)
{
    const std::string user = NewGuid().substr(0, 28); // as long as the service's own
    call.database.Run("INSERT INTO sign_in_users VALUES (?, ?, ?)", user, call.utc, call.utc);
    return user;
}

Json SignedIn(const Call& call, const std::string& user)
{
    call.database.Run("UPDATE sign_in_users SET signed_in = ? WHERE id = ?", call.utc, user);
    const Session session{ user, call.utc };
    return Json::Object{ { "localId", user }, { "idToken", NewIdToken(call, session) }, { "refreshToken", NewToken(call, session, {}) },
        { "expiresIn", std::to_string(lifetime) } };
}

Json SignUp(const Call& call)
{
    if (call.fields["email"] || call.fields["password"]) // only guests come without a provider
        throw ServiceError("OPERATION_NOT_ALLOWED");
    return SignedIn(call, NewUser(call));
}

// What a provider's own sign-in has told of the player. On one machine it is made with the key that clients and server share.
Json ReadProviderToken(std::string token)
{
    std::ranges::replace(token, ' ', '+'); // Base64 that nobody encoded for the form
    try {
        return Json::Parse(Ostrelle::OsCrypto::DecryptData(token));
    } catch (const std::exception&) {
        throw ServiceError("INVALID_IDP_RESPONSE");
    }
}

// Signs in with a provider's token, or links it to the user whose ID token comes along.
Json SignInWithIdp(const Call& call)
{
    const Json proof = ReadForm(call.fields["postBody"].String());
    const std::string provider = proof["providerId"].String();
    if (provider != "google.com" && provider != "apple.com")
        throw ServiceError("OPERATION_NOT_ALLOWED");
    const Json person = ReadProviderToken(proof["id_token"].String());
    const std::string subject = person["sub"].Plain(), email = person["email"].String();
    if (subject.empty())
        throw ServiceError("INVALID_IDP_RESPONSE");

    Json reply = Json::Object{ { "providerId", provider }, { "federatedId", subject }, { "email", email }, { "emailVerified", true } };
    const auto link = call.database.First("SELECT user FROM sign_in_links WHERE provider = ? AND subject = ?", provider, subject);
    std::string user = link ? (*link)[0].Text() : "";
    if (call.fields["idToken"]) {
        const std::string linking = SessionOf(call).user;
        if (link && user != linking) {
            if (!call.fields["returnIdpCredential"].Bool())
                throw ServiceError("FEDERATED_USER_ID_ALREADY_LINKED");
            reply.Set("errorMessage", "FEDERATED_USER_ID_ALREADY_LINKED");
            return reply;
        }
        user = linking;
    }
    reply.Set("isNewUser", user.empty());
    if (user.empty())
        user = NewUser(call);
    call.database.Run("REPLACE INTO sign_in_links VALUES (?, ?, ?, ?)", provider, subject, user, email);
    const Json session = SignedIn(call, user);
    for (const auto& [name, value] : session.Members())
        reply.Set(name, value);
    return reply;
}

Json LookUp(const Call& call)
{
    const std::string user = SessionOf(call).user;
    const auto row = call.database.First("SELECT created, signed_in FROM sign_in_users WHERE id = ?", user);
    const auto milliseconds = [](const SqlValue& time) { return std::to_string(time.Time().UnixMilliseconds()); };
    Json found = Json::Object{ { "localId", user }, { "createdAt", milliseconds((*row)[0]) }, { "lastLoginAt", milliseconds((*row)[1]) } };
    for (const SqlRow& link : call.database.All("SELECT provider, subject, email FROM sign_in_links WHERE user = ?", user)) {
        found.Set("email", link[2].Text());
        Json providers = found["providerUserInfo"];
        providers.Add(
            Json::Object{ { "providerId", link[0].Text() }, { "rawId", link[1].Text() }, { "federatedId", link[1].Text() }, { "email", link[2].Text() } });
        found.Set("providerUserInfo", providers);
    }
    return Json::Object{ { "users", Json::Array{ found } } };
}

// Who can sign in anew must have done so lately. A guest can't.
Json Delete(const Call& call)
{
    constexpr TimeSpan lately{ 5 * TimeSpan::minute };
    const Session session = SessionOf(call);
    const bool isGuest = !call.database.First("SELECT 1 FROM sign_in_links WHERE user = ?", session.user);
    if (!isGuest && call.utc - session.signedIn > lately)
        throw ServiceError("CREDENTIAL_TOO_OLD_LOGIN_AGAIN");
    call.database.Run("DELETE FROM sign_in_links WHERE user = ?", session.user);
    call.database.Run("DELETE FROM sign_in_tokens WHERE user = ?", session.user);
    call.database.Run("DELETE FROM sign_in_users WHERE id = ?", session.user);
    return Json::EmptyObject();
}

Json Refresh(const Call& call)
{
    if (call.fields["grant_type"].String() != "refresh_token")
        throw ServiceError("INVALID_GRANT_TYPE");
    const std::string token = call.fields["refresh_token"].String();
    if (token.empty())
        throw ServiceError("MISSING_REFRESH_TOKEN");
    const auto row = call.database.First("SELECT user, signed_in FROM sign_in_tokens WHERE hash = ? AND ends IS NULL", HashOf(token));
    if (!row)
        throw ServiceError("INVALID_REFRESH_TOKEN");
    const Session session{ (*row)[0].Text(), (*row)[1].Time() };
    const std::string idToken = NewIdToken(call, session);
    return Json::Object{ { "id_token", idToken }, { "access_token", idToken }, { "refresh_token", token }, { "expires_in", std::to_string(lifetime) },
        { "token_type", "Bearer" }, { "user_id", session.user }, { "project_id", "quorvane" } };
}

struct Operation {
    std::string_view path;
    Json (*run)(const Call&);
};
constexpr Operation operations[] = {
    { "/identitytoolkit.googleapis.com/v1/accounts:signUp", &SignUp },
    { "/identitytoolkit.googleapis.com/v1/accounts:signInWithIdp", &SignInWithIdp },
    { "/identitytoolkit.googleapis.com/v1/accounts:lookup", &LookUp },
    { "/identitytoolkit.googleapis.com/v1/accounts:delete", &Delete },
    { "/securetoken.googleapis.com/v1/token", &Refresh },
};

Answer Refuse(const char* message, const char* reason = "invalid")
{
    constexpr int badRequest = 400;
    const Json error = Json::Object{ { "message", message }, { "domain", "global" }, { "reason", reason } };
    return { badRequest, Json::Object{ { "error", Json::Object{ { "code", badRequest }, { "message", message }, { "errors", Json::Array{ error } } } } } };
}
}

bool SignIn::IsOperation(std::string_view path) { return std::ranges::find(operations, path, &Operation::path) != std::end(operations); }

Answer SignIn::Ask(Database& database, DateTime utc, std::string_view path, const std::string& key, const Json& fields)
{
    if (key != SignInKey())
        return Refuse("API key not valid. Please pass a valid API key.", "badRequest");
    try {
        Database::Transaction transaction(database);
        Answer answer{ .body = std::ranges::find(operations, path, &Operation::path)->run({ database, utc, fields }) };
        transaction.Commit();
        return answer;
    } catch (const ServiceError& error) {
        return Refuse(error.what());
    }
}

std::string SignIn::UserOf(Database& database, DateTime utc, const std::string& idToken)
{
    const auto session = FindSession(database, utc, idToken);
    return session ? session->user : "";
}

bool SignIn::HasOtherService(const std::string& address) { return !SignInAddress("accounts:lookup", address).starts_with(address); }

std::string SignIn::AskOtherService(const std::string& address, const std::string& idToken)
{
    const std::string lookUp = SignInAddress("accounts:lookup", address);
    const std::size_t path = lookUp.find('/', lookUp.find("://") + 3);
    httplib::Client service(lookUp.substr(0, path));
    service.set_connection_timeout(10);
    service.set_read_timeout(10);
    const auto answer = service.Post(lookUp.substr(path), Json(Json::Object{ { "idToken", idToken } }).Text(), "application/json");
    const auto reply = answer && answer->status == 200 ? Json::TryParse(answer->body) : std::nullopt;
    return reply ? (*reply)["users"][0]["localId"].String() : "";
}
