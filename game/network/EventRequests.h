#pragma once
#include "network/NetworkHelper.h"

// The event calendar, the events' rankings, and the attendance of new players. What all requests have in common stands in NetworkAPI.h.
namespace NetworkAPI {
Task<bool> GetEventContent(const OnReply& onFinished = {}, RequestOptions options = {}); // the calendar
Task<bool> GetEventGameInfo(const OnReply& onFinished = {}, RequestOptions options = {});
Task<bool> GetEventGameRank(int date_key, const OnReply& onFinished = {}); // the week's Monday: 240304

Task<bool> GetEventCollectionRank(int collection_id, const OnReply& onFinished = {});
Task<bool> GetMyEventCollectionRank(int collection_id, const OnReply& onFinished = {});
Task<bool> GetCollectionRank(int collection_id, const OnReply& onFinished = {}); // of the collection book, not of an event

inline constexpr int newbieAttendance = 0; // the only attendance_type there is
Task<bool> GetNewbieAttendanceInfo(int attendance_type, const OnReply& onFinished = {});
Task<bool> SetNewbieAttendanceInfo(int attendance_type, int day, bool isReceiveToday, const OnReply& onFinished = {});
}
