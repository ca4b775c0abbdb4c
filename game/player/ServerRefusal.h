#pragma once
#include "engine/Task.h"
#include "network/NetworkReturnObject.h"

// A request that the player has asked for tells him by itself when the server refuses it: see NetworkAPI::Ask.

// The record of a fight can't be fought for again. If it didn't arrive, the player may send it once more; if it can't count, he is told why.
//     co_await SendRecord([=](const OnReply& take) { return NetworkAPI::RecordConquestRank(nodeId, score, nickname, take); });
// False: he has let it go.
Task<bool> SendRecord(std::function<Task<bool>(const OnReply& take)> send);
