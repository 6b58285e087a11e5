#pragma once
#include "foundation/web_socket_notifications.h"

#include <atomic>

namespace game {

// A connection to a notification service. Typed records reach their listeners on the main thread; a "ping" every 30 seconds
// keeps it alive. Connecting again after a loss is up to the owner.
//     Open(url);  SetListener<ChatMessage>(1, {this, &Clubs::OnMessage});  SetToken(token);  SetConnected();
class SceneWebSocket : public Component {
public:
    Event<> Connected, Disconnected;

    bool IsConnected() const { return _socket && IsOpen(*_socket); }
    bool IsConnecting() const { return _socket && IsOpening(*_socket); }
    bool IsRejected() const { return _rejected; }     // the service refused the token

    void Open(const std::string& url);                // forgets all listeners; does not connect yet
    void Close();
    void ClearAllListeners();
    template<class T> void SetListener(int code, Callback<const T&> callback) {          // the only one of its type
        _parsers.Set<T>(code);
        _events.SetListener<T>(std::move(callback));
    }
    void SetToken(std::string token) { _socket->SetBearer(std::move(token)); }
    void SetConnected();                              // once a socket that is still closing is out of the way
    void SetDisconnected();

protected:
    void OnUpdate() override;
    void OnFocus(bool focused) override;
    void OnDestroy() override { Close(); }

private:
    using Socket = std::shared_ptr<WebSocket>;
    static constexpr double DROPPED_CLOSE_WAIT = 5;   // seconds
    static constexpr double PingPeriod = 30;
    static Routine Connect(Socket socket);
    static Routine Disconnect(Socket socket);
    void Received(const std::string& frame);
    void StartPinging(double first);
    void Ping();
    std::string Name() const;                         // "[ClubsWebSocket] "

    EventsManager _events;
    NotificationParsers _parsers;
    std::mutex _lock;
    std::deque<NotificationParsers::Notification> _notifications;
    Socket _socket;
    std::atomic<bool> _opened = false, _rejected = false, _closed = false;           // set on the client's threads
    static inline Socket _droppedSocket;              // still closing; the next one waits for it
};

// The plain sort: no component, listeners are called on the receiving thread, and connecting and closing block.
class CustomWebSocket {
public:
    explicit CustomWebSocket(std::string url);
    ~CustomWebSocket() { Close(); }
    void Connect(std::string token);
    void Close();
    template<class T> void SetListener(int code, Callback<const T&> callback) {          // beside those that are there
        _parsers.Set<T>(code);
        _events.AddListener<T>(std::move(callback));
    }
private:
    EventsManager _events;
    NotificationParsers _parsers;
    WebSocket _socket;
};

}  // namespace game
