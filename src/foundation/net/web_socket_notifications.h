#pragma once
#include "engine/engine.h"
#include "foundation/events_manager.h"

#include <atomic>
#include <deque>
#include <mutex>

namespace game {

// WebSocketExtensions
inline bool IsNew(const WebSocket& socket) { return socket.ReadyState() == WebSocket::New; }
inline bool IsOpening(const WebSocket& socket) { return socket.ReadyState() == WebSocket::Connecting; }
inline bool IsOpen(const WebSocket& socket) { return socket.ReadyState() == WebSocket::Open; }
inline bool IsClosing(const WebSocket& socket) { return socket.ReadyState() == WebSocket::Closing; }
inline bool IsClosed(const WebSocket& socket) { return socket.ReadyState() == WebSocket::Closed; }

// Turns the frames of a notification service, {"notificationCode": 3, "notification": {...}, "createdAt": 1700000000}, into
// records of the type that each code stands for. From any thread.
class NotificationParsers {
public:
    struct Notification {
        std::type_index type;
        std::any content;
    };

    template<class T> void Set(int code) {
        std::lock_guard hold(m_lock);
        auto read = [](const Json& json, std::any& content) { content = ParseJson<T>(json.Text()); };
        m_parsers.insert_or_assign(code, Parser{typeid(T), read});
    }
    void Clear() { std::lock_guard hold(m_lock); m_parsers.clear(); m_saysNonsense = m_saysUnknown = false; }
    // None for a bad frame. The first one is logged: who sends one may send thousands.
    std::optional<Notification> Parse(const std::string& frame, const std::string& who) const;

private:
    struct Message {
        int notificationCode = 0;
        Json notification;
        int64_t createdAt = 0;                        // seconds since 1970
        FIELDS(notificationCode, notification, createdAt)
    };
    struct Parser {
        std::type_index type;
        void (*read)(const Json& json, std::any& content);        // throws for another shape
    };
    mutable std::mutex m_lock;
    std::map<int, Parser> m_parsers;
    mutable std::atomic<bool> m_saysNonsense = false, m_saysUnknown = false;
};

}  // namespace game
