#include "engine/DeviceSignIn.h"
#include "engine/Context.h"
#include "engine/DeveloperCommand.h"
#include "engine/Device.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Loop.h"
#include <algorithm>
#include <optional>
#include <stdexcept>

namespace {
using End = DeviceSignInAnswer::End;

struct StandIn {
    std::string outcome = "success";
    double seconds = 0.5; // that a player would need
    std::optional<GoogleSignIn::GoogleSignInConfiguration> google;
};

const DeveloperCommand command{ "signin",
    "success|cancel|fail|silence [SECONDS]: how the next sign-ins with Google or Apple end, and after how long; only Google can stay silent",
    [](const Arguments& arguments) {
        const std::string outcome = arguments.Text(0);
        constexpr std::string_view known[] = { "success", "cancel", "fail", "silence" };
        if (std::ranges::find(known, outcome) == std::end(known))
            throw std::invalid_argument("a sign-in can't end in \"" + outcome + '"');
        State<StandIn>().outcome = outcome;
        State<StandIn>().seconds = arguments.Number(1, StandIn().seconds);
    } };

Task<> Answer(Completion<DeviceSignInAnswer> answer, std::string nonce)
{
    const StandIn chosen = State<StandIn>();
    Loop::SetFocus(false); // the provider's screens come before the game's
    co_await GameTime::DelayReal(chosen.seconds);
    Loop::SetFocus(true);
    if (chosen.outcome != "success") {
        answer.TryComplete({ .end = chosen.outcome == "fail" ? End::Failed : End::Cancelled, .error = "as it was asked to" });
        co_return;
    }
    Json person = Json::Object{ { "sub", Device::Id() }, { "email", "hero-" + Device::Id().substr(0, 8) + "@quorvane.test" } };
    if (!nonce.empty())
        person.Set("nonce", nonce);
    answer.TryComplete({ .end = End::Succeeded, .idToken = vouchForPerson(person.Text()), .authorizationCode = "code" });
}

Completion<DeviceSignInAnswer> Visit(std::string nonce = {})
{
    const Completion<DeviceSignInAnswer> answer;
    Answer(answer, std::move(nonce)).Forget();
    return answer;
}
}

void GoogleSignIn::SetConfiguration(GoogleSignInConfiguration configuration) { State<StandIn>().google = std::move(configuration); }
bool GoogleSignIn::IsConfigured() { return State<StandIn>().google.has_value(); }
Completion<DeviceSignInAnswer> GoogleSignIn::SignIn()
{
    const Completion<DeviceSignInAnswer> visit = Visit();
    return State<StandIn>().outcome == "silence" ? Completion<DeviceSignInAnswer>() : visit;
}
void GoogleSignIn::SignOut() { Log::Info("[GoogleSignIn] Signed out"); }
void GoogleSignIn::Disconnect() { Log::Info("[GoogleSignIn] Disconnected"); }

bool AppleSignIn::IsSupported() { return true; }
Completion<DeviceSignInAnswer> AppleSignIn::QuickLogin(std::string) // nobody has given a permission yet
{
    Completion<DeviceSignInAnswer> answer;
    answer.TryComplete({ .error = "no earlier permission" });
    return answer;
}
Completion<DeviceSignInAnswer> AppleSignIn::LoginWithAppleId(std::string nonce) { return Visit(std::move(nonce)); }

Completion<DeviceSignInAnswer> WebSignIn::Open(std::string, std::string) { return Visit(); }
