#pragma once
#include "engine/engine.h"

namespace game {

// A web request that reports its failure: "httpError" or "httpNetworkError" with the host, the path and how long it took.
class EngineWebRequest : public WebRequest {
public:
    explicit EngineWebRequest(WebRequest request) : WebRequest(std::move(request)) {}
    static EngineWebRequest Get(std::string url) { return EngineWebRequest({"GET", std::move(url)}); }
    static EngineWebRequest Delete(std::string url) { return EngineWebRequest({"DELETE", std::move(url)}); }
    static EngineWebRequest Head(std::string url) { return EngineWebRequest({"HEAD", std::move(url)}); }
    static EngineWebRequest Put(std::string url, std::string body);
    static EngineWebRequest Post(std::string url, std::string body) {
        return EngineWebRequest(WebRequest::Post(std::move(url), std::move(body)));
    }
    static EngineWebRequest Post(std::string url, std::vector<Part> form);

    bool isNetworkError() const { return Result() == WebResult::ConnectionError; }
    bool isHttpError() const { return Result() == WebResult::ProtocolError; }
    Task<void> SendWebRequest();
    void Dispose();                                   // ends it without a report

private:
    static Task<> Report(EngineWebRequest request, Task<> sent, std::shared_ptr<bool> disposed);
    std::shared_ptr<bool> m_disposed = std::make_shared<bool>(false);
};

// Whole files, no larger than such a thing may be.
struct EngineWebRequestAssetBundle { static EngineWebRequest GetAssetBundle(std::string url); };
struct EngineWebRequestTexture { static EngineWebRequest GetTexture(std::string url); };

}  // namespace game
