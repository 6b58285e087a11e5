#pragma once
#include "engine/engine.h"
#include "foundation/events_manager.h"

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
        auto read = [](const Json& json, std::any& content) { return json.To(content.emplace<T>()); };
        m_parsers.insert_or_assign(code, Parser{typeid(T), read});
    }
    void Clear() { std::lock_guard hold(m_lock); m_parsers.clear(); }
    std::optional<Notification> Parse(const std::string& frame, const std::string& who) const;       // none for a bad frame, which it logs

private:
    struct Message {
        int notificationCode = 0;
        Json notification;
        int createdAt = 0;                            // seconds since 1970
        FIELDS(notificationCode, notification, createdAt)
    };
    struct Parser {
        std::type_index type;
        bool (*read)(const Json& json, std::any& content);
    };
    mutable std::mutex m_lock;
    std::map<int, Parser> m_parsers;
};

}  // namespace game
