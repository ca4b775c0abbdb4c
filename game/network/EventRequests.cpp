#include "network/EventRequests.h"
#include "network/RequestFields.h"

Task<bool> NetworkAPI::GetEventContent(const OnReply& onFinished, RequestOptions options)
{
    return Get("GameDB/Event/GetEventContent.php", onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetEventGameInfo(const OnReply& onFinished, RequestOptions options)
{
    return Get("GameDB/Event/GetEventGame.php", onFinished, std::move(options));
}
Task<bool> NetworkAPI::GetEventGameRank(int date_key, const OnReply& onFinished)
{
    return Post("GameDB/Event/GetEventGameRank.php", { { "date_key", date_key }, PlayerId, Token, Os, Version, DeviceId }, onFinished);
}

Task<bool> NetworkAPI::GetEventCollectionRank(int collection_id, const OnReply& onFinished)
{
    return Post("GameDB/Event/GetEventCollectionRank.php", { { "collection_id", collection_id }, PlayerId, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetMyEventCollectionRank(int collection_id, const OnReply& onFinished)
{
    return Post("GameDB/Event/GetMyEventCollectionRank.php", { { "collection_id", collection_id }, PlayerId, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::GetCollectionRank(int collection_id, const OnReply& onFinished)
{
    return Post("GameDB/Event/GetCollectionRank.php", { { "collection_id", collection_id }, PlayerId, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}

Task<bool> NetworkAPI::GetNewbieAttendanceInfo(int attendance_type, const OnReply& onFinished)
{
    return Post("GameDB/Attendnace/GetNewbieAttendanceInfo.php", { PlayerId, { "attendance_type", attendance_type }, Token, Os, Version, DeviceId }, onFinished,
        NetworkHelper::casual);
}
Task<bool> NetworkAPI::SetNewbieAttendanceInfo(int attendance_type, int day, bool isReceiveToday, const OnReply& onFinished)
{
    return Book("GameDB/Attendnace/SetNewbieAttendanceInfo.php",
        { PlayerId, { "attendance_type", attendance_type }, { "day", day }, { "isReceiveToday", isReceiveToday }, Token, Os, Version, DeviceId }, onFinished);
}
