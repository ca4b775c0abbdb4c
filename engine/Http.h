#pragma once
#include "engine/Task.h"
#include <string>

struct HttpRequest {
    std::string url;             // http or https
    std::string field, value;    // a form with this one field, sent by POST
    std::string json;            // or this as the body; without either it is a GET
    std::string key;             // the same for each try of one request, by which the server knows a repetition
    double timeLimit = 60;       // seconds, from the call to the last byte
    bool keepsConnection = true; // for the next request to the same server
};

struct HttpAnswer {
    enum class End { Finished, TimedOut, Aborted, Failed } end = End::Failed;
    std::string error;      // why there is no whole answer
    int status = 0;         // 404
    std::string statusText; // "Not Found"; some servers leave it out
    std::string body;

    bool IsSuccess() const { return end == End::Finished && ((status >= 200 && status < 300) || status == 304); }
};

// Requests run beside the frames, any number at once, also while time stands still or the program is paused:
//     const HttpAnswer answer = co_await Http::Send({ .url = address, .timeLimit = 30 });
// Who waits goes on from the main loop. A cancelled request ends as Aborted.
namespace Http {
Completion<HttpAnswer> Send(HttpRequest request, CancelToken token = {}); // throws std::invalid_argument for what is no address
int Count();                                                              // under way now
}
