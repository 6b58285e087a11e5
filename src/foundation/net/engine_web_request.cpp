/*
 * Builds web requests and sends them together with a coroutine that logs an event if they fail.
 * That coroutine works on its own copy of the request and shares one flag with the caller's
 * object, through which Dispose silences the report.
 */
#include "foundation/net/engine_web_request.h"

#include "foundation/reporting.h"

namespace game {

EngineWebRequest EngineWebRequest::Put(std::string url, std::string body) {
    EngineWebRequest request({"PUT", std::move(url)});
    request.body = std::move(body);
    return request;
}
EngineWebRequest EngineWebRequest::Post(std::string url, std::vector<Part> form) {
    EngineWebRequest request({"POST", std::move(url)});
    request.form = std::move(form);
    return request;
}

// Bundles may take up to 1 GiB, textures up to 8 MiB.
static EngineWebRequest GetFile(std::string url, size_t mostBytes) {
    auto request = EngineWebRequest::Get(std::move(url));
    request.most = mostBytes;
    return request;
}
EngineWebRequest EngineWebRequestAssetBundle::GetAssetBundle(std::string url) { return GetFile(std::move(url), 1u << 30); }
EngineWebRequest EngineWebRequestTexture::GetTexture(std::string url) { return GetFile(std::move(url), 8u << 20); }

Task<> EngineWebRequest::SendWebRequest() {
    auto sent = Send();
    return Report(*this, sent, m_disposed);
}
// The flag is set before the abort, so that a report woken by the abort already finds it.
void EngineWebRequest::Dispose() {
    *m_disposed = true;
    Abort();
}
Task<> EngineWebRequest::Report(EngineWebRequest request, Task<> sent, std::shared_ptr<bool> disposed) {
    double start = Time::real;
    co_await sent;
    if (*disposed || !(request.isHttpError() || request.isNetworkError())) co_return;

    // With the scheme removed, "host:8080/a?x=1" is reported as host "host" and path "/a": port
    // and query are left out. Without a slash the path is empty.
    std::string_view place = request.url;
    if (size_t scheme = place.find("://"); scheme != place.npos) place.remove_prefix(scheme + 3);
    place = place.substr(0, place.find_first_of("?#"));
    size_t path = std::min(place.find('/'), place.size());
    std::string_view host = place.substr(0, path);
    Reporting::LogEvent(request.isHttpError() ? "httpError" : "httpNetworkError",
                        {{"host", Json(std::string(host.substr(0, host.find(':'))))},
                         {"path", Json(engine::Part(place.substr(path), 0, 100))},
                         {"time", Json(int64_t((Time::real - start) * 1000))}});
}

}  // namespace game
