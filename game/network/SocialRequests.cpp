/*
 * Requests for inboxes, notices, chat, coupons, profiles and player reports, with fields listed in
 * the order in which they travel. The choice of sender decides who hears of a refusal: Ask and
 * Book tell the player themselves, while Post and Get leave it to onFinished. Book serves the two
 * operations that use something up, a coupon or an item.
 */
#include "network/SocialRequests.h"
#include "framework/LocalUtils.h"
#include "network/ReadFields.h"
#include "network/RequestFields.h"

NoticeInfo::NoticeInfo(const Json& data) { ReadFields(data, *this); }

namespace {
void RemoveAll(std::string& text, std::string_view piece)
{
    // Each search starts from the front again, so a piece that only forms when its neighbours
    // close up goes too: removing "ab" from "aabb" leaves nothing. The piece must not be empty, as
    // it would be found forever.
    for (std::size_t at; (at = text.find(piece)) != std::string::npos;)
        text.erase(at, piece.size());
}
}

Task<bool> NetworkAPI::GetInbox(const OnReply& onFinished, RequestOptions options) { return Get("GameDB/Inbox/GetInbox.php", onFinished, std::move(options)); }
Task<bool> NetworkAPI::GetPrivateInbox(const OnReply& onFinished, RequestOptions options)
{
    // Unlike GetInbox, this names the account in its fields, since the answer depends on who asks.
    return Post("GameDB/Inbox/GetPrivateInbox.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, std::move(options));
}

Task<bool> NetworkAPI::GetNoticeInfo(const OnReply& onFinished, RequestOptions options)
{
    // The language is read at each call, so a change of it shows with the next request.
    return Post("GameDB/Notice/GetNoticeInfo.php", { { "language", LocalUtils::GetLanguageTypeToString() } }, onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetLiveNotice(const OnReply& onFinished)
{
    return Post("GameDB/Server/GetLiveNotice.php", { { "language", LocalUtils::GetLanguageTypeToString() } }, onFinished, NetworkHelper::unseen);
}
Task<bool> NetworkAPI::GetCafeLink(const OnReply& onFinished)
{
    return Post("ServerDB/GetCafeLink.php", { Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}

Task<bool> NetworkAPI::ReceiveChat(const OnReply& onFinished)
{
    // This goes past Post to another sender, so the field list is turned into an object here. The
    // id is -1 as long as nothing provides newestChatId.
    return NetworkHelper::SendRequestNotCrypto("ServerDB/ReceiveChat.php", Object({ { "chatId", newestChatId ? newestChatId() : -1 } }), onFinished);
}
Task<bool> NetworkAPI::SendChat(const std::string& message, int isNotice, const OnReply& onFinished)
{
    // A copy, so that the handler set below holds for this message alone and the shared options
    // stay as they are.
    RequestOptions options = NetworkHelper::inPassing;
    if (isNotice > 0) // he hasn't written it
        options.onConnectFail = [] {};
    return Post(
        "ServerDB/SendChat.php", { PlayerId, Nickname, { "chat", message }, { "isNotice", isNotice }, DeviceId, Version, Os, Token }, onFinished, options);
}
Task<bool> NetworkAPI::RemoveBlockUser(const std::string& blockUserNickname)
{
    // No handler is needed, because Ask tells of a refusal; the caller can still await the result.
    return Ask("GameDB/RemoveBlockInfo.php", { PlayerId, Token, Os, Version, DeviceId, { "blockUserNickname", blockUserNickname } }, {});
}
Task<bool> NetworkAPI::ReportUser(int chatId, const std::string& reason, const std::string& nickname)
{
    // The sender's id and nickname travel under reporter names, because "nickname" is the reported
    // player's here.
    return Ask("ServerDB/ReportUser.php",
        { { "reporterPlayerId", PlayerId }, { "reporterNickname", Nickname }, { "nickname", nickname }, { "chatId", chatId }, { "reason", reason }, Token, Os,
            Version, DeviceId },
        {});
}

Task<bool> NetworkAPI::IsCouponOn(const OnReply& onFinished) { return Get("UserDB/Coupon/IsCouponOn.php", onFinished); }
Task<bool> NetworkAPI::UseCoupon(std::string couponName, const OnReply& onFinished)
{
    // The order matters: if "\n" went first, "\r\n" would no longer be found and its "\r" would
    // stay in the code. The last piece is the zero-width space. With the capitals below, "
    // ab-1\r\n" becomes "AB-1".
    for (const char* piece : { " ", "\r\n", "\n", "\u200B" }) // also what comes along when a code is copied from a web page
        RemoveAll(couponName, piece);
    // Only a to z change, whatever the locale, so the bytes of other letters pass through
    // untouched.
    for (char& letter : couponName)
        letter = letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    return Book("UserDB/Coupon/UseCoupon.php", { { "CouponName", couponName }, PlayerId, Nickname, Token, DeviceId, Version, Os }, onFinished);
}
Task<bool> NetworkAPI::RequestReviewReward(const OnReply& onFinished)
{
    // Takes the options that Ask has by default but goes through Post, so a refusal is left to
    // onFinished.
    return Post("GameDB/Event/RequestReviewReward.php", { PlayerId, Token, Os, Version, DeviceId }, onFinished, NetworkHelper::casual);
}

Task<bool> NetworkAPI::GetUserProfile(const std::string& target_nickname, const OnReply& onFinished)
{
    return Ask("GameDB/Server/GetUserProfile.php", { PlayerId, { "target_nickname", target_nickname }, DeviceId, Version, Os, Token }, onFinished);
}
Task<bool> NetworkAPI::ChangeUserNicknameUseItem(const std::string& changed_nickname, const OnReply& onFinished)
{
    // The change costs an item, so it is booked like a coupon.
    return Book("UserDB/ChangeUserNicknameUseItem.php", { PlayerId, { "changed_nickname", changed_nickname }, Token, Os, Version, DeviceId }, onFinished);
}
Task<bool> NetworkAPI::AddWhiteListUser(const std::string& toolKey, const std::string& targetPlayerId, const std::string& targetDeviceId, int serverId,
    const std::string& tag, const OnReply& onFinished)
{
    // The caller's own id and device travel under the usual names beside those of the target, so
    // both sets have to stay apart.
    return Post("GameDB/Server/AddWhiteListUser.php",
        { PlayerId, Token, { "tool_key", toolKey }, { "target_player_id", targetPlayerId }, { "target_device_id", targetDeviceId }, { "serverId", serverId },
            { "tag", tag }, Os, Version, DeviceId },
        onFinished, { .isShowIndicator = false });
}
