#pragma once
#include "foundation/net/web_socket_notifications.h"

#include <atomic>

namespace game {

// A connection to a notification service. Typed records reach their listeners on the main thread; a "ping" every 30 seconds
// keeps it alive. Connecting again after a loss is up to the owner.
//     Open(url);  SetListener<ChatMessage>(1, {this, &Clubs::OnMessage});  SetToken(token);  SetConnected();
class SceneWebSocket : public Component {
public:
    Event<> Connected, Disconnected;

    bool IsConnected() const { return m_socket && IsOpen(*m_socket); }
    bool IsConnecting() const { return m_socket && IsOpening(*m_socket); }
    bool IsRejected() const { return m_rejected; }     // the service refused the token

    void Open(const std::string& url);                // forgets all listeners; does not connect yet
    void Close();
    void ClearAllListeners();
    template<class T> void SetListener(int code, Callback<const T&> callback) {          // the only one of its type
        m_parsers.Set<T>(code);
        m_events.SetListener<T>(std::move(callback));
    }
    void SetToken(std::string token);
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
    void Later(std::function<void()> step);           // in the next frame, in the order in which the client's threads tell it
    bool IsThere(const char* before) const;           // the socket; else the mistake is logged
    void StartPinging(double first);
    void Ping();
    std::string Name() const;                         // "[ClubsWebSocket] "

    EventsManager m_events;
    NotificationParsers m_parsers;
    std::mutex m_lock;
    std::deque<std::function<void()>> m_steps;
    Socket m_socket;
    std::atomic<bool> m_rejected = false;             // set on the client's threads
    static inline Socket m_droppedSocket;              // still closing; the next one waits for it
};

// The plain sort: no component, listeners are called on the receiving thread, and connecting and closing block.
class CustomWebSocket {
public:
    explicit CustomWebSocket(std::string url);
    ~CustomWebSocket() { Close(); }
    void Connect(std::string token);
    void Close();
    template<class T> void SetListener(int code, Callback<const T&> callback) {          // beside those that are there
        m_parsers.Set<T>(code);
        m_events.AddListener<T>(std::move(callback));
    }
private:
    EventsManager m_events;
    NotificationParsers m_parsers;
    WebSocket m_socket;
};

}  // namespace game
