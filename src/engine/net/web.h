#pragma once
#include "engine/core/routine.h"
#include "engine/core/type.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

ENUM(WebResult, InProgress, Success, ConnectionError, ProtocolError, DataProcessingError)

// One request. Runs beside the game, reports on the main thread, and never inside the call that sent it.
//     WebRequest r = WebRequest::Get(url); r.timeout = 5; co_await r.Send(); if (r.Result() == WebResult::Success) Use(r.Text());
// http, https and file only, unless the game itself answers (Serve); certificates are always checked; redirects stay among http and https.
class WebRequest {
public:
    struct Part { std::string name, value, fileName, contentType; };     // of a form; a file when it has a name

    std::string url, method = "GET", body;
    std::map<std::string, std::string> headers;
    std::vector<Part> form;                           // sent as multipart when a part is a file, else url-encoded
    float timeout = 0;                                // seconds of real time; 0: none
    size_t most = 64u << 20;                          // a longer answer is an error
    std::string saveTo;                               // streams the answer into this file instead of memory

    WebRequest() = default;
    WebRequest(std::string method, std::string url) : url(std::move(url)), method(std::move(method)) {}
    static WebRequest Get(std::string url) { return {"GET", std::move(url)}; }
    static WebRequest Post(std::string url, std::string body, std::string contentType = "application/json");

    Task<void> Send();                                // ends when the request has, whatever its result
    void Abort();                                     // deletes a part-written file
    bool Done() const;
    WebResult Result() const;
    int Status() const;                               // 200; also for a file that could be read. 0: no answer
    const std::string& Error() const;                 // for people; empty on success
    const std::string& Text() const;                  // the body, also of an error answer
    float Progress() const;                           // 0 to 1; 1 as soon as it is done
    uint64_t Received() const;                        // bytes so far
    std::string Header(std::string_view name) const;  // any case

    // Addresses that the game answers itself: those of a service that it carries along. The first one that knows an address has it.
    struct Answer { int status = 200; std::string body; };
    using Server = std::function<std::optional<Task<Answer>>(const WebRequest& request)>;
    static bool Serve(Server server);

    static void Poll();                               // the world calls this once a frame
    struct State;
private:
    std::shared_ptr<State> state_;
};

bool IsWebAddress(std::string_view url);              // http or https and nothing odd in it: what others send may be no file or command
bool IsWebPage(std::string_view text);                // "<html...": what a hotel's login sends in place of any file
std::string UrlEncode(std::string_view text);
std::string UrlDecode(std::string_view text);
std::string UrlJoin(const std::string& page, const std::string& link);   // where a link in that page leads; empty: nowhere

}  // namespace engine
