#include "settings/SupportUtils.h"
#include "engine/Device.h"
#include "engine/DeviceInfo.h"
#include "engine/Settings.h"
#include "framework/ToastPopup.h"
#include "network/SocialRequests.h"
#include "player/UserUtils.h"

static std::string Escape(std::string_view text)
{
    constexpr std::string_view plain = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_.~", digits = "0123456789ABCDEF";
    std::string escaped;
    for (const char letter : text) {
        const auto code = static_cast<unsigned char>(letter);
        if (plain.find(letter) != std::string_view::npos)
            escaped += letter;
        else
            escaped += { '%', digits[code / 16], digits[code % 16] };
    }
    return escaped;
}

bool SupportUtils::HasCommunity() { return Device::PackageId() != "com.ferrowisp.quorvane"; }

void SupportUtils::OpenCommunity()
{
    NetworkAPI::GetCafeLink([](const NetworkReturnObject& reply) {
        if (reply.isSuccess)
            Device::OpenAddress(reply.returnValue[0]["cafe_link"].String());
        else
            ToastPopup::CreatePopup("error_guild_wait_unknown").Forget();
    }).Forget();
}

void SupportUtils::WriteMail()
{
    const auto& account = UserUtils::AccountInfo();
    const std::string body =
        "OS: Android " + Device::System() + "\nUID: " + (account ? account->uid : "") + "\nApp Version: " + Device::Version()
        + "\n\n[Describe your issue]\n\n\n[Receipt number (optional)]\n\n";
    Device::OpenAddress(
        "mailto:" + Setting("QUORVANE_SUPPORT_MAIL", "support@quorvane.example") + "?subject=" + Escape("[Quorvane] Inquiry") + "&body=" + Escape(body));
}
