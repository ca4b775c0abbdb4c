#pragma once
#include "engine/DateTime.h"
#include "engine/Task.h"
#include "network/NetworkReturnObject.h"

// A question to the server whose answer is good for a while. It belongs to a State, which outlives the waiting:
//     KeptRead ranks{ .seconds = 300 };
//     return State<Guild>().ranks.Refresh(&NetworkAPI::GetGuildRankInfos, [](const NetworkReturnObject& reply) { ... });
struct KeptRead {
    double seconds = 0;         // 0: asked each time
    bool keepsRefusals = false; // a refusal is an answer, too
    DateTime asked{};           // none: not yet, or it was forgotten
    int names = 0;              // how often they had changed by then

    bool IsFresh() const;
    void Forget() { asked = {}; }
    void Keep();               // the answer has just come
    static void ForgetNames(); // he or his guild has another one, or another emblem: no answer before this is fresh
    // Asks unless the answer is fresh, which gives true. `take` gets every reply.
    Task<bool> Refresh(std::function<Task<bool>(const OnReply&)> ask, OnReply take, bool isForced = false);
};
