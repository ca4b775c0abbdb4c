#pragma once
#include "engine/DateTime.h"
#include "engine/FeatureCalls.h"
#include "engine/Fields.h"
#include "network/NetworkHelper.h"

inline FeatureCall<int()> newestChatId{ "newestChatId" }; // of the lines received so far, -1 before any

// An entry of the notice board.
struct NoticeInfo {
    explicit NoticeInfo(const Json& data);

    DateTime create_time;
    std::string title, body, author;
    FIELDS_ROOT(create_time, title, body, author)
};

// Mail, notices, chat, coupons and profiles. What all requests have in common stands in NetworkAPI.h.
namespace NetworkAPI {
Task<bool> GetInbox(const OnReply& onFinished = {}, RequestOptions options = {});        // mail to all players
Task<bool> GetPrivateInbox(const OnReply& onFinished = {}, RequestOptions options = {}); // mail to this one

Task<bool> GetNoticeInfo(const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetLiveNotice(const OnReply& onFinished = {}); // the lines that run across the screen
Task<bool> GetCafeLink(const OnReply& onFinished = {});   // the players' forum

Task<bool> ReceiveChat(const OnReply& onFinished = {}); // what is newer than the newest line
Task<bool> SendChat(const std::string& message, int isNotice, const OnReply& onFinished = {});
Task<bool> RemoveBlockUser(const std::string& blockUserNickname);
Task<bool> ReportUser(int chatId, const std::string& reason, const std::string& nickname);

Task<bool> IsCouponOn(const OnReply& onFinished = {});
Task<bool> UseCoupon(std::string couponName, const OnReply& onFinished = {}); // as typed, with blanks and small letters
Task<bool> RequestReviewReward(const OnReply& onFinished = {});

Task<bool> GetUserProfile(const std::string& target_nickname, const OnReply& onFinished = {});
Task<bool> ChangeUserNicknameUseItem(const std::string& changed_nickname, const OnReply& onFinished = {});
Task<bool> AddWhiteListUser(const std::string& toolKey, const std::string& targetPlayerId, const std::string& targetDeviceId, int serverId,
    const std::string& tag, const OnReply& onFinished = {});
}
