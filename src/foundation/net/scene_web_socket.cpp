/*
 * Frames from a web socket are parsed into typed records and passed to the listeners of that type.
 * In SceneWebSocket the hooks queue their work as steps under a lock and OnUpdate runs them in
 * order; CustomWebSocket calls its listeners straight from the receive hook. Open has to come
 * first, because it clears the listeners and makes the socket that SetToken and SetConnected need.
 * A socket closed while in use is kept in a static member, so that the next connection of any such
 * component can wait for it.
 */
#include "foundation/net/scene_web_socket.h"

namespace game {

COMPONENT(SceneWebSocket)

static constexpr int TokenRefused = 1002;

std::optional<NotificationParsers::Notification> NotificationParsers::Parse(const std::string& frame, const std::string& who) const {
    constexpr size_t enough = 500;                    // characters in the log
    try {
        const auto message = ParseJson<Message>(frame);
        std::unique_lock hold(m_lock);
        auto it = m_parsers.find(message.notificationCode);
        if (it == m_parsers.end()) {
            // Only the first caller finds the flag unset and logs; Clear sets it back.
            if (!m_saysUnknown.exchange(true))
                LogError(who +
                    Format("HandleMessage failed. No parser ({0}) found. Message:\n{1}", message.notificationCode,
                        Part(message.notification.Text(), 0, enough)));
            return {};
        }
        // Copied, so that the parser can run without the lock while another thread calls Set or
        // Clear.
        const Parser parser = it->second;
        hold.unlock();
        Notification notification{parser.type, {}};
        parser.read(message.notification, notification.content);
        return notification;
    } catch (const std::exception& wrong) {
        if (!m_saysNonsense.exchange(true)) LogError(who + "HandleMessage failed.\n" + Part(frame, 0, enough) + "\n" + wrong.what());
    }
    return {};
}

// ---- SceneWebSocket -----------------------------------------------------------------------------------------------
std::string SceneWebSocket::Name() const { return "[" + std::string(ComponentClass::Of(*this)->name) + "] "; }

void SceneWebSocket::Open(const std::string& url) {
    Close();
    m_rejected = false;
    // Held by value, so the failure and log hooks need nothing from the component.
    std::string name = Name();
    m_socket = std::make_shared<WebSocket>(url, WebSocket::Hooks{
        .opened = [this] { m_rejected = false; Later([this] { StartPinging(PingPeriod); Connected(); }); },
        .received = [this](const std::string& frame) { Received(frame); },
        .closed = [this](int code, const std::string&) {
            // Set before the step is queued, so that listeners of Disconnected can already ask
            // IsRejected.
            if (code == TokenRefused) m_rejected = true;
            Later([this] { CancelCall(&SceneWebSocket::Ping); Disconnected(); });
        },
        .failed = [name](const std::string& error) { LogError(name + error); },
        .log = [name](const std::string& line) { LogWarning(name + line); }});
}
void SceneWebSocket::Close() {
    ClearAllListeners();
    if (!m_socket) return;
    // Unhooked before the steps are cleared below, or a late hook could queue another one.
    m_socket->Unhook();
    // A socket that never connected or has already closed leaves nothing to wait for.
    if (!IsNew(*m_socket) && !IsClosed(*m_socket)) {
        m_socket->CloseAsync();
        m_droppedSocket = m_socket;
    }
    m_socket = nullptr;
    std::lock_guard hold(m_lock);
    m_steps.clear();                                   // nobody is left to hear them
}
void SceneWebSocket::ClearAllListeners() {
    m_parsers.Clear();
    m_events.RemoveAllListeners();
}

bool SceneWebSocket::IsThere(const char* before) const {
    if (!m_socket) LogError(Name() + "Open comes before " + before);
    return m_socket != nullptr;
}
void SceneWebSocket::SetToken(std::string token) { if (IsThere("SetToken")) m_socket->SetBearer(std::move(token)); }
void SceneWebSocket::SetConnected() { if (Running() && IsThere("SetConnected")) StartRoutine(Connect(m_socket)); }
void SceneWebSocket::SetDisconnected() { if (Running() && m_socket) StartRoutine(Disconnect(m_socket)); }
// Holds its own share of the socket, so it keeps to that one even if Open puts another in m_socket
// while it waits.
Routine SceneWebSocket::Connect(Socket socket) {
    // Set before both waits: time spent on this socket's own closing also counts against the 5
    // seconds allowed for the dropped one.
    double deadline = Time::real + DROPPED_CLOSE_WAIT;
    while (IsClosing(*socket)) co_await NextFrame();
    while (m_droppedSocket && !IsClosed(*m_droppedSocket) && Time::real < deadline) co_await NextFrame();
    m_droppedSocket = nullptr;
    // A repeated SetConnected finds the socket open or opening and changes nothing.
    if (!IsOpen(*socket) && !IsOpening(*socket)) socket->ConnectAsync();
}
Routine SceneWebSocket::Disconnect(Socket socket) {
    while (IsOpening(*socket)) co_await NextFrame();
    if (!IsClosed(*socket)) socket->CloseAsync();
}

void SceneWebSocket::Received(const std::string& frame) {
    // Parsing is done on the receiving thread; just the finished record waits for OnUpdate.
    if (auto n = m_parsers.Parse(frame, Name())) Later([this, n = std::move(*n)] { m_events.Handle(n.type, n.content); });
}
void SceneWebSocket::Later(std::function<void()> step) {
    std::lock_guard hold(m_lock);
    m_steps.push_back(std::move(step));
}
void SceneWebSocket::OnUpdate() {
    for (;;) {
        std::unique_lock hold(m_lock);
        if (m_steps.empty()) return;
        auto next = std::move(m_steps.front());
        m_steps.pop_front();
        // Released before the step runs, since its listeners may call Close, which takes the same
        // lock. The queue is looked at afresh each time round, so steps cleared by such a Close no
        // longer run.
        hold.unlock();
        next();
    }
}

void SceneWebSocket::StartPinging(double first) {
    CancelCall(&SceneWebSocket::Ping);
    Every(first, PingPeriod, &SceneWebSocket::Ping, Clock::Real);
}
void SceneWebSocket::Ping() {
    if (!IsConnected()) return CancelCall(&SceneWebSocket::Ping);
    // The weak pointer keeps a ping under way from holding on to a socket that has been dropped. A
    // ping that can't be sent closes the socket.
    m_socket->Send("ping", [socket = std::weak_ptr(m_socket)](bool sent) {
        if (auto s = socket.lock(); s && !sent) s->CloseAsync();
    });
}
void SceneWebSocket::OnFocus(bool focused) {
    if (IsConnected()) {
        // Back in focus, the first ping goes out without delay and the next after 30 seconds; out
        // of focus there are none.
        if (focused) StartPinging(0); else CancelCall(&SceneWebSocket::Ping);
    } else if (focused && m_socket && (IsClosing(*m_socket) || IsClosed(*m_socket))) Disconnected();
}

// ---- CustomWebSocket ----------------------------------------------------------------------------------------------
CustomWebSocket::CustomWebSocket(std::string url)
    : m_socket(std::move(url), {.received = [this](const std::string& frame) {
          // m_socket is declared last, so the parsers and listeners used here are made before it
          // and outlive it.
          if (auto n = m_parsers.Parse(frame, "")) m_events.Handle(n->type, n->content);
      }}) {}
void CustomWebSocket::Connect(std::string token) {
    m_socket.SetBearer(std::move(token));
    m_socket.Connect();
}
void CustomWebSocket::Close() {
    m_parsers.Clear();
    m_events.RemoveAllListeners();
    m_socket.Close();
}

}  // namespace game
