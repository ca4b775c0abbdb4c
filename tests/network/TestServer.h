#pragma once
#include "network/NetworkHelper.h"
#include "tests/TestGame.h"

// Another operation in a slot, as long as it lives.
template<class Signature>
struct Instead {
    Instead(FeatureCall<Signature>& slot, typename FeatureCall<Signature>::Operation operation) : slot(slot), before(slot) { Fill(slot, operation); }
    ~Instead() { slot = before; }
    FeatureCall<Signature>& slot;
    FeatureCall<Signature> before;
};

// A server that answers what the test says, a moment after it was asked.
struct FakeServer : TestGame {
    struct Request {
        std::string url;
        Json data;      // missing for a GET
        bool isPlain;   // anybody could have read it
        double time;    // real seconds since the start
        int othersOpen; // requests that had no answer yet
    };
    std::vector<Request> requests;
    std::function<HttpAnswer()> answer = [] { return Reply({ { "isSuccess", true } }); };

    FakeServer()
    {
        State<StartOptions>().isOffline = false;
        State<NetworkTransport>().send = [this](HttpRequest request) {
            const bool isPlain = request.value.starts_with('{');
            const Json data = request.field.empty() ? Json() : isPlain ? Json::Parse(request.value) : NetworkHelper::DecodeServerData(request.value);
            requests.push_back({ request.url, data, isPlain, GameTime::RealSeconds(), open++ });
            const Completion<HttpAnswer> completion;
            AnswerLater(completion, answer(), open).Forget();
            return completion;
        };
    }

    ~FakeServer() { Advance(0.3); } // nobody is left waiting for an answer

    static HttpAnswer Reply(Json::Object reply) { return Body(NetworkHelper::EncodeServerData(std::move(reply))); }
    static HttpAnswer Body(std::string body) { return { .end = HttpAnswer::End::Finished, .status = 200, .body = std::move(body) }; }
    static HttpAnswer Status(int status) { return { .end = HttpAnswer::End::Finished, .status = status, .body = "<html>" }; }

private:
    static Task<> AnswerLater(Completion<HttpAnswer> completion, HttpAnswer answer, int& open)
    {
        co_await GameTime::DelayReal(0.05);
        open--;
        completion.TryComplete(std::move(answer));
    }
    int open = 0;
};

// The same without a screen, where it counts what a player would see.
struct TestServer : FakeServer {
    struct Seen {
        int indicators = 0;
        bool showedIndicator = false;
        std::vector<std::string> messages;
    };
    Seen& seen = State<Seen>();

private:
    Instead<Task<>()> showing{ showRequestIndicator,
        [] {
            State<Seen>().indicators++, State<Seen>().showedIndicator = true;
            return Task<>();
        } };
    Instead<Task<>()> hiding{ hideRequestIndicator,
        [] {
            State<Seen>().indicators--;
            return Task<>();
        } };
    Instead<void(std::string)> losing{ connectionLost, [](std::string source) { State<Seen>().messages.push_back(std::move(source)); } };
};
