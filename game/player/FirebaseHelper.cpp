#include "player/FirebaseHelper.h"
#include "data/JsonUtils.h"
#include "engine/Context.h"
#include "engine/Preferences.h"
#include "engine/Settings.h"
#include "framework/InputBlockers.h"
#include "network/LocalServer.h"
#include "network/ServerUtils.h"

namespace {
constexpr std::string_view userKey = "SignInUser";

struct Session {
    std::optional<FirebaseUser> user;
    std::string idToken;
    double idTokenEnds = 0; // real seconds since the start

    Session()
    {
        const auto kept = Json::TryParse(Preferences::Player().Get(userKey, std::string()));
        if (!kept || !kept->IsObject())
            return;
        user = FirebaseUser{ JsonUtils::GetString(*kept, "userId"), JsonUtils::GetString(*kept, "email"), JsonUtils::GetBool(*kept, "isAnonymous"),
                             JsonUtils::GetStringList(*kept, "providers"), JsonUtils::GetString(*kept, "refreshToken") };
    }
    void Keep()
    {
        if (!user)
            return Preferences::Player().Delete(userKey);
        const Json kept = Json::Object{ { "userId", user->userId }, { "email", user->email }, { "isAnonymous", user->isAnonymous },
                                        { "providers", ServerUtils::ComputeStringServerStringList(user->providers) }, { "refreshToken", user->refreshToken } };
        Preferences::Player().Set(userKey, kept.Text());
        Preferences::Player().Save();
    }
};

std::string Address(const std::string& host, const std::string& path)
{
    const std::string emulator = Setting("FIREBASE_AUTH_EMULATOR_HOST", "");
    const std::string base = emulator.empty() ? Setting("QUORVANE_AUTH_URL", std::string("http://127.0.0.1:") + std::to_string(LocalServer::port)) : "http://" + emulator;
    return base + "/" + host + "/v1/" + path + "?key=" + Setting("QUORVANE_AUTH_KEY", "local");
}

struct Reply { Json value; std::string error; bool isAnswered = false; };

Task<Reply> Ask(std::string host, std::string path, Json body)
{
    const HttpAnswer answer = co_await State<NetworkTransport>().send({ .url = Address(host, path), .json = body.Text(), .timeLimit = 30 });
    Reply reply;
    const auto value = Json::TryParse(answer.body);
    if (answer.end != HttpAnswer::End::Finished || !value)
        co_return reply;
    reply.isAnswered = true;
    reply.value = *value;
    if (!answer.IsSuccess()) {
        reply.error = (*value)["error"]["message"].String();
        if (reply.error.empty())
            reply.error = "UNKNOWN";
    }
    co_return reply;
}

void TakeToken(const Json& value, const char* token, const char* lifetime)
{
    Session& session = State<Session>();
    session.idToken = value[token].String();
    session.idTokenEnds = GameTime::RealSeconds() + std::max(JsonUtils::GetDouble(value, lifetime) - 60, 0.0);
}

// Signs in or links, and remembers who it is.
Task<FirebaseHelper::Result> Begin(std::string path, Json body, std::optional<Credential> credential)
{
    co_await IndicatorUtils::Create();
    const Reply reply = co_await Ask("identitytoolkit.googleapis.com", path, body);
    co_await IndicatorUtils::HideIndicator();
    if (!reply.isAnswered || !reply.error.empty() || reply.value["localId"].String().empty())
        co_return FirebaseHelper::Result{ {}, reply.error };
    Session& session = State<Session>();
    FirebaseUser user{ reply.value["localId"].String(), reply.value["email"].String(), !credential, {}, reply.value["refreshToken"].String() };
    if (credential)
        user.providers = { credential->providerId };
    session.user = user;
    TakeToken(reply.value, "idToken", "expiresIn");
    session.Keep();
    co_return FirebaseHelper::Result{ user, {} };
}

Json ProviderBody(const Credential& credential)
{
    std::string proof = "id_token=" + credential.idToken + "&providerId=" + credential.providerId;
    if (!credential.accessToken.empty())
        proof += "&access_token=" + credential.accessToken;
    if (!credential.nonce.empty())
        proof += "&nonce=" + credential.nonce;
    return Json::Object{ { "postBody", proof }, { "requestUri", "http://localhost" }, { "returnSecureToken", true }, { "returnIdpCredential", true } };
}
}

const std::optional<FirebaseUser>& FirebaseHelper::CurrentUser() { return State<Session>().user; }

PlatformType FirebaseHelper::GetPlatformType(const std::optional<FirebaseUser>& user)
{
    if (!user)
        return PlatformType::NotLogin;
    if (user->isAnonymous)
        return PlatformType::Guest;
    for (const std::string& provider : user->providers)
        if (provider == GOOGLE_PROVIDER_ID || provider == APPLE_PROVIDER_ID)
            return provider == GOOGLE_PROVIDER_ID ? PlatformType::Google : PlatformType::Apple;
    return PlatformType::NotLogin;
}

Task<std::string> FirebaseHelper::GetIdToken()
{
    Session& session = State<Session>();
    if (!session.user)
        co_return std::string();
    if (!session.idToken.empty() && GameTime::RealSeconds() < session.idTokenEnds)
        co_return session.idToken;
    const Reply reply = co_await Ask("securetoken.googleapis.com", "token",
        Json::Object{ { "grant_type", "refresh_token" }, { "refresh_token", session.user->refreshToken } });
    if (!reply.isAnswered || !reply.error.empty() || !session.user)
        co_return std::string();
    TakeToken(reply.value, "id_token", "expires_in");
    session.user->refreshToken = reply.value["refresh_token"].String();
    session.Keep();
    co_return session.idToken;
}

Task<FirebaseHelper::Result> FirebaseHelper::SignInAnonymously()
{
    return Begin("accounts:signUp", Json::Object{ { "returnSecureToken", true } }, {});
}

Task<FirebaseHelper::Result> FirebaseHelper::SignInWithCredential(Credential credential)
{
    return Begin("accounts:signInWithIdp", ProviderBody(credential), credential);
}

Task<FirebaseHelper::Result> FirebaseHelper::LinkWithCredential(Credential credential)
{
    Json body = ProviderBody(credential);
    body.Set("idToken", co_await GetIdToken());
    co_return co_await Begin("accounts:signInWithIdp", body, credential);
}

Task<FirebaseHelper::Result> FirebaseHelper::DeleteUserAccount()
{
    const auto user = CurrentUser();
    if (!user) {
        Log::Warning("삭제할 사용자가 없습니다.");
        co_return Result{};
    }
    co_await IndicatorUtils::Create();
    const std::string idToken = co_await GetIdToken();
    const Reply reply = co_await Ask("identitytoolkit.googleapis.com", "accounts:delete", Json::Object{ { "idToken", idToken } });
    co_await IndicatorUtils::HideIndicator();
    if (!reply.isAnswered || !reply.error.empty()) {
        Log::Error("계정 삭제 실패: " + reply.error);
        co_return Result{ {}, reply.error };
    }
    Log::Info("계정이 성공적으로 삭제되었습니다.");
    SignOut();
    co_return Result{ user, {} };
}

void FirebaseHelper::SignOut()
{
    Session& session = State<Session>();
    session.user.reset();
    session.idToken.clear();
    session.Keep();
}
