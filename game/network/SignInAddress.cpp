/*
 * Builds the address of a sign-in operation from the settings or, without them, from the game
 * server's address.
 */
#include "network/SignInAddress.h"
#include "engine/Settings.h"

static std::string Given()
{
    const std::string emulator = Setting("FIREBASE_AUTH_EMULATOR_HOST", "");
    // The emulator wins when both are set. Its setting holds no scheme, so one is put in front.
    return emulator.empty() ? Setting("QUORVANE_AUTH_URL", "") : "http://" + emulator;
}

bool HasSignInService() { return !Given().empty(); }
std::string SignInKey() { return Setting("QUORVANE_AUTH_KEY", "local"); }

std::string SignInAddress(std::string_view operation, std::string_view gameServer)
{
    // Skips the slashes of the scheme, so that the cut falls at the path.
    const std::size_t path = gameServer.find('/', gameServer.find("://") + 3);
    const std::string base = HasSignInService() ? Given() : std::string(gameServer.substr(0, path));
    const char* const host = operation == "token" ? "securetoken" : "identitytoolkit";
    // The base "https:/" and this slash together make the two of a real address; after any other
    // base the host name becomes part of the path.
    return base + "/" + host + ".googleapis.com/v1/" + std::string(operation) + "?key=" + SignInKey();
}
