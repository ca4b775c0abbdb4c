#pragma once
#include "engine/Task.h"
#include "network/NetworkReturnObject.h"

// A request that the player has asked for tells him by itself when the server refuses it: see NetworkAPI::Ask.

bool EndsGame(const NetworkReturnObject& reply); // and he has been told why

// The record of a fight can't be fought for again. One that didn't arrive can be sent once more: the player is asked, and nobody waits for
// his answer. So `send` itself takes in what a success brings. If it can't count, `explain` tells him why: false, it doesn't know.
bool ExplainRefusal(const NetworkReturnObject& reply); // by the text that the server names
Task<bool> SendRecord(std::function<Task<bool>(const OnReply& take)> send, std::function<bool(const NetworkReturnObject& reply)> explain = &ExplainRefusal);
