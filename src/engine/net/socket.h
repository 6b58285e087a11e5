#pragma once
#include <functional>
#include <memory>
#include <string>

namespace engine {

// A WebSocket client. Its callbacks run on a thread of its own; after Unhook returns none is under way, and none follows.
// Certificates are always checked. A closed one may connect again.
class WebSocket {
public:
    enum State { New, Connecting, Open, Closing, Closed };
    struct Hooks {
        std::function<void()> opened;
        std::function<void(std::string text)> received;
        std::function<void(int code, std::string reason)> closed;       // also when it never opened. 1006: lost, 1002: refused
        std::function<void(std::string error)> failed;
        std::function<void(std::string line)> log;
    };

    WebSocket(std::string url, Hooks hooks);          // ws:// or wss://
    ~WebSocket();
    void SetBearer(std::string token);                // sent as "Authorization" with the next handshake
    void Connect();                                   // blocks until open or failed
    void ConnectAsync();
    void Send(std::string text, std::function<void(bool sent)> done = {});
    void Close(int code = 1000, std::string reason = {});               // blocks until closed, some seconds at most
    void CloseAsync(int code = 1000, std::string reason = {});
    void Unhook();
    State ReadyState() const;

private:
    struct Client;
    std::shared_ptr<Client> client_;
};

}  // namespace engine
