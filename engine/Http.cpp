/*
 * Sends HTTP requests through libcurl's multi interface without blocking the loop. Send prepares a
 * Transfer, puts it in the shared Transfers state and hands back its completion; Update,
 * registered with the loop, lets curl work, and curl's callbacks fill the answer meanwhile.
 * However a transfer ends, End takes it out of the list and completes it. Code that has to wait
 * for answers goes through the awaitAnswers hook, which sleeps in curl's poll and then runs the
 * same Update.
 */
#include "engine/Http.h"
#include "engine/Context.h"
#include "engine/Driver.h"
#include "engine/Loop.h"
#include "engine/Utf8.h"
#include <algorithm>
#include <curl/curl.h>
#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>

namespace {
using Handle = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;

// Curl keeps bare pointers to this object, its error buffer, its headers and its form, so it must
// neither move nor die while its handle is in use. That is why the list holds it by unique_ptr.
struct Transfer {
    Handle handle{ curl_easy_init(), &curl_easy_cleanup };
    std::unique_ptr<curl_mime, decltype(&curl_mime_free)> form{ nullptr, &curl_mime_free };
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{ nullptr, &curl_slist_free_all };
    CancelToken token;
    Completion<HttpAnswer> completion;
    HttpAnswer answer;
    // Starts as zeros, so a first character of 0 means that curl left no text here and Update
    // falls back to the general one.
    char error[CURL_ERROR_SIZE] = {};
};

struct Transfers {
    // Declared before the list, so it is destroyed after it; the handles must have left it by
    // then.
    std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> multi{ nullptr, &curl_multi_cleanup };
    std::vector<std::unique_ptr<Transfer>> running;

    Transfers()
    {
        // A function's static is initialised once, so further Transfers objects reuse the first
        // result.
        static const CURLcode library = curl_global_init(CURL_GLOBAL_DEFAULT); // for the whole process
        if (library == CURLE_OK)
            multi.reset(curl_multi_init());
    }
    ~Transfers()
    {
        // End shortens the list itself, hence no iterator here. Whoever still waits gets an
        // Aborted answer.
        while (!running.empty())
            End(*running.back(), HttpAnswer::End::Aborted, "the program ended");
    }

    // The transfer must be in the list: the search result is used unchecked. The order matters: it
    // leaves the list before it is completed, so code run by the completion finds Count() right,
    // and its handle leaves curl before `ended` destroys it. The reference passed in is dead after
    // the return.
    void End(Transfer& transfer, HttpAnswer::End end, std::string error)
    {
        const auto place = std::find_if(running.begin(), running.end(), [&](const auto& one) { return one.get() == &transfer; });
        const std::unique_ptr<Transfer> ended = std::move(*place);
        running.erase(place);
        curl_multi_remove_handle(multi.get(), ended->handle.get());
        ended->answer.end = end;
        ended->answer.error = std::move(error);
        ended->completion.TryComplete(std::move(ended->answer));
    }

    void Update()
    {
        if (running.empty())
            return;
        // Backwards, since End erases the entry and only shifts those already visited. Cancelling
        // comes before curl's messages are read, so it wins over an answer that arrived but was
        // not yet reported.
        for (std::size_t i = running.size(); i-- > 0;)
            if (running[i]->token.IsCancelled())
                End(*running[i], HttpAnswer::End::Aborted, "cancelled");
        int count = 0;
        // Does what can be done now and does not wait. The callbacks TakeBody and TakeHeader run
        // inside this call.
        curl_multi_perform(multi.get(), &count);
        while (const CURLMsg* message = curl_multi_info_read(multi.get(), &count)) {
            if (message->msg != CURLMSG_DONE)
                continue;
            // Copied at once: the message is no longer valid when End has removed the handle.
            const CURLcode result = message->data.result;
            Transfer* transfer = nullptr;
            // The pointer stored by Send as CURLOPT_PRIVATE leads from curl's handle back to our
            // transfer.
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            // Must be a long, which curl writes through the pointer. It stays 0 when no answer
            // came.
            long status = 0;
            curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
            transfer->answer.status = static_cast<int>(status);
            const bool isLate = result == CURLE_OPERATION_TIMEDOUT;
            // Finished means that an answer arrived whole, not that the server agreed: a 404 ends
            // as Finished with status 404.
            const auto end = result == CURLE_OK ? HttpAnswer::End::Finished : isLate ? HttpAnswer::End::TimedOut : HttpAnswer::End::Failed;
            End(*transfer, end, result == CURLE_OK ? "" : *transfer->error ? transfer->error : curl_easy_strerror(result));
        }
    }
};

// May be called many times for one body. Curl's size argument is always 1, so count is the number
// of bytes; returning any other number would make curl break off the transfer.
std::size_t TakeBody(char* bytes, std::size_t, std::size_t count, void* transfer)
{
    static_cast<Transfer*>(transfer)->answer.body.append(bytes, count);
    return count;
}

// "HTTP/1.1 404 Not Found" begins the headers of each answer; the last one counts, after redirections.
std::size_t TakeHeader(char* bytes, std::size_t, std::size_t count, void* transfer)
{
    // Curl delivers one whole header line at a time, without a terminating zero, so the length
    // must be given.
    std::string_view line(bytes, count);
    if (line.starts_with("HTTP/")) {
        HttpAnswer& answer = static_cast<Transfer*>(transfer)->answer;
        // What an earlier answer left in the body must not stand before the last one's.
        answer.body.clear();
        const std::size_t code = line.find(' ');
        const std::size_t text = code == line.npos ? line.npos : line.find(' ', code + 1);
        // In "HTTP/1.1 404 Not Found" the spaces are at 8 and 12 and the last letter at 21, so 9
        // letters from 13 are taken. A status line without a text after the code gives an empty
        // one.
        answer.statusText = text == line.npos ? "" : line.substr(text + 1, line.find_last_not_of("\r\n") - text);
    }
    return count;
}

void AddHeader(Transfer& transfer, const std::string& line)
{
    // Appending returns the head of the same list. It has to be released first, or reset would
    // free the list it is about to keep. Curl stores only the pointer, so the option is set after
    // each change.
    transfer.headers.reset(curl_slist_append(transfer.headers.release(), line.c_str()));
    curl_easy_setopt(transfer.handle.get(), CURLOPT_HTTPHEADER, transfer.headers.get());
}

// A short value travels in the address's own encoding, a long one as it is.
void AddForm(Transfer& transfer, const std::string& field, const std::string& value)
{
    // Measured by Utf8::Length, not by size(); 256 itself still counts as short.
    constexpr int mostLetters = 256;
    CURL* handle = transfer.handle.get();
    if (Utf8::Length(value) <= mostLetters) {
        const auto encode = [&](const std::string& text) {
            // Curl allocates the encoded text, so curl_free has to release it, after it was copied
            // into the string.
            const std::unique_ptr<char, decltype(&curl_free)> encoded(curl_easy_escape(handle, text.data(), static_cast<int>(text.size())), &curl_free);
            return std::string(encoded.get());
        };
        // The COPY variant is needed because the joined string dies at the end of this statement.
        // "name" and "a&b" are sent as name=a%26b.
        curl_easy_setopt(handle, CURLOPT_COPYPOSTFIELDS, (encode(field) + "=" + encode(value)).c_str());
        return;
    }
    // A multipart form. It is kept in the transfer because curl reads from it while sending.
    transfer.form.reset(curl_mime_init(handle));
    curl_mimepart* part = curl_mime_addpart(transfer.form.get());
    curl_mime_name(part, field.c_str());
    // With its size given, a value may contain zero bytes.
    curl_mime_data(part, value.data(), value.size());
    curl_easy_setopt(handle, CURLOPT_MIMEPOST, transfer.form.get());
    // Without this a big form is held back for a second, in the hope of a go-ahead that few servers send.
    AddHeader(transfer, "Expect:");
}

// None for what is no address.
std::optional<std::string> HostOf(const std::string& url)
{
    // Flags of 0 let curl guess nothing: an address without a scheme is refused.
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK)
        return std::nullopt;
    char* host = nullptr;
    curl_url_get(parts.get(), CURLUPART_HOST, &host, 0);
    const std::unique_ptr<char, decltype(&curl_free)> owned(host, &curl_free);
    return host ? host : "";
}
}

// Answers are completed from this step of the loop.
static const Loop::Part update{ Loop::Place::Results, [] { State<Transfers>().Update(); } };
// False tells that nothing is under way and waiting would be pointless; true does not promise that
// an answer came.
static const Fill awaitAll{ awaitAnswers,
    +[](double patience) {
        Transfers& transfers = State<Transfers>();
        if (transfers.running.empty())
            return false;
        // With three running and one ended by Update, 2 < 3 returns at once instead of sleeping on
        // news already handled.
        const std::size_t asked = transfers.running.size();
        transfers.Update(); // an answer that is here already wakes nobody any more
        if (transfers.running.size() < asked)
            return true;
        // Patience is in seconds, 0.25 becoming 250 ms. Network activity ends the sleep earlier,
        // and the second Update then handles it.
        curl_multi_poll(transfers.multi.get(), nullptr, 0, static_cast<int>(patience * 1000), nullptr);
        transfers.Update();
        return true;
    } };

Completion<HttpAnswer> Http::Send(HttpRequest request, CancelToken token)
{
    // Checked before anything is added, so the throw leaves no half-made transfer in the list.
    const std::optional<std::string> host = HostOf(request.url);
    if (!host)
        throw std::invalid_argument("this is no address of a server"); // not named: an address can hold a key

    Transfers& transfers = State<Transfers>();
    // The reference stays good when the list grows, as only the pointers in it move.
    Transfer& transfer = *transfers.running.emplace_back(std::make_unique<Transfer>());
    transfer.token = std::move(token);
    const Completion<HttpAnswer> completion = transfer.completion;
    CURL* handle = transfer.handle.get();
    // Curl reads numbers as long through variadic arguments, so each one passed here needs its L.
    // Strings such as the address are copied by curl and may end with the request. The time limit
    // is raised to at least 1 ms, because 0 would mean no limit: 0.0004 s would be cut to that.
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_URL, request.url.c_str());
    set(CURLOPT_PRIVATE, &transfer);
    set(CURLOPT_ERRORBUFFER, transfer.error);
    set(CURLOPT_WRITEFUNCTION, &TakeBody);
    set(CURLOPT_WRITEDATA, &transfer);
    set(CURLOPT_HEADERFUNCTION, &TakeHeader);
    set(CURLOPT_HEADERDATA, &transfer);
    set(CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(request.timeLimit * 1000)));
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_ACCEPT_ENCODING, ""); // whatever the library can unpack
    set(CURLOPT_BUFFERSIZE, 256L * 1024);
    set(CURLOPT_NOSIGNAL, 1L);
    if (host == "127.0.0.1" || host == "localhost")
        set(CURLOPT_PROXY, ""); // the network's proxy would look for the server on its own machine
    set(CURLOPT_FORBID_REUSE, request.keepsConnection ? 0L : 1L);
    set(CURLOPT_FRESH_CONNECT, request.keepsConnection ? 0L : 1L);
    // A field wins over json when both are filled. With neither, the request remains curl's
    // default, a GET.
    if (!request.field.empty())
        AddForm(transfer, request.field, request.value);
    else if (!request.json.empty()) {
        set(CURLOPT_COPYPOSTFIELDS, request.json.c_str());
        AddHeader(transfer, "Content-Type: application/json");
    }
    if (!request.key.empty())
        AddHeader(transfer, "Idempotency-Key: " + request.key);

    curl_multi_add_handle(transfers.multi.get(), handle);
    int count = 0;
    // Even a transfer that fails at once is not completed in here, since only Update reads curl's
    // messages; the caller gets the completion first.
    curl_multi_perform(transfers.multi.get(), &count); // sets out now, not with the next frame
    return completion;
}

// Includes transfers that were cancelled or have finished but that Update has not yet ended.
int Http::Count() { return static_cast<int>(State<Transfers>().running.size()); }
