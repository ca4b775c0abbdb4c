#include "start/RememberedSignIn.h"
#include "framework/SaveUtils.h"
#include "start/FirebaseHelper.h"

static constexpr std::string_view SAVE_KEY_IS_LOGIN = "SaveKeyIsLogin", SAVE_KEY_USER_ID = "SaveKeyUserId", SAVE_KEY_EMAIL = "SaveKeyEmail",
                                  SAVE_KEY_PLATFORM = "SaveKeyPlatform";

static void Write(bool isLogin, const FirebaseUser& user, PlatformType platform)
{
    SaveUtils::Set(SAVE_KEY_IS_LOGIN, isLogin);
    SaveUtils::Set(SAVE_KEY_USER_ID, user.userId);
    SaveUtils::Set(SAVE_KEY_EMAIL, user.email);
    SaveUtils::Set(SAVE_KEY_PLATFORM, static_cast<int>(platform));
    SaveUtils::Save();
}
void RememberedSignIn::Keep(const FirebaseUser& user, PlatformType platform) { Write(true, user, platform); }
void RememberedSignIn::Forget() { Write(false, {}, PlatformType::NotLogin); }

std::optional<RememberedSignIn> RememberedSignIn::Find()
{
    if (!SaveUtils::Get(SAVE_KEY_IS_LOGIN, false))
        return std::nullopt;
    if (const std::string userId = SaveUtils::Get(SAVE_KEY_USER_ID, std::string()); !userId.empty())
        return RememberedSignIn{ { .userId = userId, .email = SaveUtils::Get(SAVE_KEY_EMAIL, std::string()) },
            static_cast<PlatformType>(SaveUtils::Get(SAVE_KEY_PLATFORM, static_cast<int>(PlatformType::NotLogin))) };
    const auto& user = FirebaseHelper::CurrentUser();
    return user ? std::optional(RememberedSignIn{ *user, FirebaseHelper::GetPlatformType(user) }) : std::nullopt;
}
