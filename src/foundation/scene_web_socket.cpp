/*
 * Brings frames from a web socket to typed listeners. In SceneWebSocket the socket's hooks only
 * parse, queue and raise flags; OnUpdate takes these up and calls the listeners, so they run on
 * the main thread. _lock guards the queue between the two sides. Open has to come before SetToken
 * and SetConnected, as it makes the socket they use. CustomWebSocket has no queue and calls its
 * listeners straight from the hook.
 */
#include "foundation/scene_web_socket.h"

namespace game {

COMPONENT(SceneWebSocket)

static constexpr int TokenRefused = 1002;

std::optional<NotificationParsers::Notification> NotificationParsers::Parse(const std::string& frame, const std::string& who) const {
    Message message;
    if (!FromJson(frame, message)) {
        LogError(who + "HandleMessage failed.\n" + frame);
        return {};
    }
    std::unique_lock hold(_lock);
    auto it = _parsers.find(message.notificationCode);
    if (it == _parsers.end()) {
        LogError(who + Format("HandleMessage failed. No parser ({0}) found. Message:\n{1}",
                              message.notificationCode, message.notification.Text()));
        return {};
    }
    // Copied so that the lock can go before the content is read; the map may change meanwhile.
    Parser parser = it->second;
    hold.unlock();
    Notification notification{parser.type, {}};
    if (parser.read(message.notification, notification.content)) return notification;
    LogError(who + "HandleMessage failed.\n" + frame);
    return {};
}

// ---- SceneWebSocket -----------------------------------------------------------------------------------------------
std::string SceneWebSocket::Name() const { return "[" + std::string(ComponentClass::Of(*this)->name) + "] "; }

void SceneWebSocket::Open(const std::string& url) {
    Close();
    _rejected = false;
    // The failed and log hooks carry this copy of the name, so they do not need the component.
    std::string name = Name();
    _socket = std::make_shared<WebSocket>(url, WebSocket::Hooks{
        .opened = [this] { _rejected = false; _opened = true; },
        .received = [this](const std::string& frame) { Received(frame); },
        .closed = [this](int code, const std::string&) { if (code == TokenRefused) _rejected = true; _closed = true; },
        .failed = [name](const std::string& error) { LogError(name + error); },
        .log = [name](const std::string& line) { LogWarning(name + line); }});
}
void SceneWebSocket::Close() {
    ClearAllListeners();
    if (!_socket) return;
    _socket->Unhook();
    // A socket that never connected has nothing to close. Any other is closed in the background
    // and kept for the next Connect to wait on.
    if (!IsNew(*_socket) && !IsClosed(*_socket)) {
        _socket->CloseAsync();
        _droppedSocket = _socket;
    }
    _socket = nullptr;
    std::lock_guard hold(_lock);
    _notifications.clear();                           // nobody is left to hear them
}
void SceneWebSocket::ClearAllListeners() {
    _parsers.Clear();
    _events.RemoveAllListeners();
}

// The routine gets its own reference to the socket, so it goes on with that one even if Open puts
// another in its place.
void SceneWebSocket::SetConnected() { if (Running()) StartRoutine(Connect(_socket)); }
void SceneWebSocket::SetDisconnected() { if (Running()) StartRoutine(Disconnect(_socket)); }
Routine SceneWebSocket::Connect(Socket socket) {
    // Limits the wait for the dropped socket only; the wait for this socket's own closing has no
    // limit.
    double deadline = Time::real + DROPPED_CLOSE_WAIT;
    while (IsClosing(*socket)) co_await NextFrame();
    while (_droppedSocket && !IsClosed(*_droppedSocket) && Time::real < deadline) co_await NextFrame();
    _droppedSocket = nullptr;
    // A second call finds the socket open or opening and does nothing.
    if (!IsOpen(*socket) && !IsOpening(*socket)) socket->ConnectAsync();
}
Routine SceneWebSocket::Disconnect(Socket socket) {
    while (IsOpening(*socket)) co_await NextFrame();
    // If the opening has failed by now, nothing is left to close.
    if (!IsClosed(*socket)) socket->CloseAsync();
}

void SceneWebSocket::Received(const std::string& frame) {
    auto notification = _parsers.Parse(frame, Name());
    if (!notification) return;
    std::lock_guard hold(_lock);
    _notifications.push_back(std::move(*notification));
}
void SceneWebSocket::OnUpdate() {
    // The exchange reads and clears the flag in one step, so one raised just after it is kept for
    // the next update. When both flags are up, Connected is heard before Disconnected.
    if (_opened.exchange(false)) {
        StartPinging(PingPeriod);
        Connected();
    }
    if (_closed.exchange(false)) {
        CancelCall(&SceneWebSocket::Ping);
        Disconnected();
    }
    for (;;) {
        std::unique_lock hold(_lock);
        if (_notifications.empty()) return;
        auto next = std::move(_notifications.front());
        _notifications.pop_front();
        // Let go before the listener runs: it may call Close, which takes the same lock and would
        // wait forever.
        hold.unlock();
        _events.Handle(next.type, next.content);
    }
}

void SceneWebSocket::StartPinging(double first) {
    // Cancels the running timer first, so there are never two.
    CancelCall(&SceneWebSocket::Ping);
    Every(first, PingPeriod, &SceneWebSocket::Ping, Clock::Real);
}
void SceneWebSocket::Ping() {
    if (!IsConnected()) return CancelCall(&SceneWebSocket::Ping);
    // The weak pointer keeps a pending send from holding a replaced socket alive. A ping that
    // could not be sent closes the socket.
    _socket->Send("ping", [socket = std::weak_ptr(_socket)](bool sent) {
        if (auto s = socket.lock(); s && !sent) s->CloseAsync();
    });
}
// Pings rest while the game is in the background; on return one is due at once. A connection found
// lost on return raises Disconnected here, so the owner may hear of one loss twice.
void SceneWebSocket::OnFocus(bool focused) {
    if (IsConnected()) {
        if (focused) StartPinging(0); else CancelCall(&SceneWebSocket::Ping);
    } else if (focused && _socket && (IsClosing(*_socket) || IsClosed(*_socket))) Disconnected();
}

// ---- CustomWebSocket ----------------------------------------------------------------------------------------------
CustomWebSocket::CustomWebSocket(std::string url)
    : _socket(std::move(url), {.received = [this](const std::string& frame) {
          if (auto n = _parsers.Parse(frame, "")) _events.Handle(n->type, n->content);
      }}) {}
void CustomWebSocket::Connect(std::string token) {
    _socket.SetBearer(std::move(token));
    _socket.Connect();
}
void CustomWebSocket::Close() {
    // Parsers and listeners go before the socket closes, so a frame that is parsed during the
    // close reaches nobody.
    _parsers.Clear();
    _events.RemoveAllListeners();
    _socket.Close();
}

}  // namespace game
