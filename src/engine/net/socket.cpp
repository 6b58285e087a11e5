/*
 * Connects a WebSocket to a server, or to a service inside the game that was registered under the
 * same address. The caller's threads only change the atomic state and post work; the one thread of
 * Service opens, reads, writes, closes and runs the hooks. A Client, shared by the WebSocket and
 * the work in flight, carries a connection to its end through a Line: Opened on the network,
 * Inside within the game. Messages wait in toSend and go out one at a time, and Over() ends every
 * connection, after which it may be opened again.
 */
#include "engine/net/socket.h"
#include "engine/core/log.h"
#include "engine/net/socket_guest.h"
#include "engine/scene/world.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/connect.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/websocket.hpp>
#include <curl/urlapi.h>
#include <deque>
#include <future>
#include <mutex>
#include <thread>

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using Error = beast::error_code;

constexpr auto Patience = std::chrono::seconds(10);   // to connect, and to say goodbye

namespace {
// One thread serves all sockets. Never freed: a socket may outlive every static.
struct Service {
    asio::io_context context{1};
    // Keeps run() from returning while there is nothing to do; otherwise the thread would end
    // before the first connection.
    asio::executor_work_guard<asio::io_context::executor_type> work = asio::make_work_guard(context);
    std::thread thread;

    static Service& Get() {
        static auto* service = new Service;
        return *service;
    }
    // Calls that wait for a state must not do so on this thread, as it is the one that changes the
    // state.
    bool Here() const { return std::this_thread::get_id() == thread.get_id(); }

private:
    Service() {
        thread = std::thread([this] { context.run(); });
        // The thread has to be stopped and joined before the process tears down what its handlers
        // use.
        std::atexit([] { Get().context.stop(); Get().thread.join(); });
        World::ended.Add(nullptr, [this] { FinishPending(); });
    }
    // A line that was just being opened, or closed, tells the services inside the game of it. Those of the next world never knew it.
    void FinishPending() {
        // With a single thread, queued work runs in order, so once this empty task is done, all
        // that was posted before it is done, too. What that work starts in turn is not waited for.
        std::packaged_task<void()> last([] {});
        auto done = last.get_future();
        asio::post(context, std::move(last));
        done.wait();
    }
};

struct Address { std::string scheme, host, port, target; };
// Scheme wss without a port gives port 443, and path /a with query b=1 gives target /a?b=1. An
// address that cannot be parsed comes back empty, and its empty scheme makes ConnectAsync() report
// a failure.
Address Split(const std::string& url) {
    std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
    // The flag lets through schemes that the curl library at hand was not built with, as ws and
    // wss may be.
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME)) return {};
    auto part = [&](CURLUPart which) {
        char* text = nullptr;
        // A part that the address lacks is an error to curl and an empty string here. Text that
        // curl hands out belongs to the caller, hence curl_free.
        if (curl_url_get(parts.get(), which, &text, 0)) return std::string();
        std::string copy = text;
        curl_free(text);
        return copy;
    };
    Address a{part(CURLUPART_SCHEME), part(CURLUPART_HOST), part(CURLUPART_PORT), part(CURLUPART_PATH)};
    if (auto query = part(CURLUPART_QUERY); !query.empty()) a.target += "?" + query;
    if (a.port.empty()) a.port = a.scheme == "wss" ? "443" : "80";
    return a;
}

// The bytes below a WebSocket, plain or encrypted. Hides both behind one type and one kind of handler: that builds three
// times as fast.
class Wire {
public:
    using executor_type = beast::tcp_stream::executor_type;
    using Done = std::function<void(Error, size_t)>;

    Wire(asio::io_context& context, const Address& to) : tcp(context) {
        if (to.scheme != "wss") return;
        // May go out of scope: the SSL object made from it holds a count of its own on the
        // underlying context.
        asio::ssl::context rules(asio::ssl::context::tls_client);
        rules.set_default_verify_paths();
        rules.set_verify_mode(asio::ssl::verify_peer);
        tls.emplace(tcp, rules);
        // verify_peer checks the chain of certificates only; this adds that the certificate is for
        // the host asked for.
        tls->set_verify_callback(asio::ssl::host_name_verification(to.host));
        // Tells the server which host is meant before it picks a certificate, as several may share
        // one address.
        SSL_set_tlsext_host_name(tls->native_handle(), to.host.c_str());
    }
    executor_type get_executor() { return tcp.get_executor(); }
    template<class Buffers, class Token> auto async_read_some(const Buffers& to, Token&& token) {
        auto read = [this](auto buffer, Done done) { Read(buffer, std::move(done)); };
        return Start(read, First<asio::mutable_buffer>(to), std::forward<Token>(token));
    }
    template<class Buffers, class Token> auto async_write_some(const Buffers& from, Token&& token) {
        auto write = [this](auto buffer, Done done) { Write(buffer, std::move(done)); };
        return Start(write, First<asio::const_buffer>(from), std::forward<Token>(token));
    }
    void Close() { tcp.close(); }

    beast::tcp_stream tcp;
    // Holds a reference to tcp, so tcp has to be declared first and a Wire must stay where it was
    // built. Empty for a plain connection.
    std::optional<asio::ssl::stream<beast::tcp_stream&>> tls;

private:
    // Handing on just the first buffer with room is enough: a "some" operation may move fewer
    // bytes than asked, and its caller goes on with the rest.
    template<class Buffer, class Buffers> static Buffer First(const Buffers& all) {
        for (auto i = asio::buffer_sequence_begin(all); i != asio::buffer_sequence_end(all); ++i)
            if (Buffer buffer = *i; buffer.size()) return buffer;
        return {};
    }
    template<class Buffer, class Token> static auto Start(auto begin, Buffer buffer, Token&& token) {
        return asio::async_initiate<Token, void(Error, size_t)>([](auto handler, auto begin, Buffer buffer) {
            // std::function needs something copyable, but a handler may be movable only. The
            // shared pointer makes up for it; the handler is moved out and called once.
            auto kept = std::make_shared<decltype(handler)>(std::move(handler));
            begin(buffer, [kept](Error error, size_t count) { std::move(*kept)(error, count); });
        }, token, begin, buffer);
    }
    void Read(asio::mutable_buffer buffer, Done done) {
        if (tls) tls->async_read_some(buffer, std::move(done)); else tcp.async_read_some(buffer, std::move(done));
    }
    void Write(asio::const_buffer buffer, Done done) {
        if (tls) tls->async_write_some(buffer, std::move(done)); else tcp.async_write_some(buffer, std::move(done));
    }
};
// What the WebSocket asks of its bytes at the end.
void beast_close_socket(Wire& wire) { wire.Close(); }
// Beast finds this and beast_close_socket by argument-dependent lookup, so names and parameters
// are fixed. The handler is posted, since it must not run inside the call that starts the
// operation.
template<class Handler> void async_teardown(beast::role_type, Wire& wire, Handler&& handler) {
    wire.Close();
    asio::post(wire.get_executor(), [h = std::forward<Handler>(handler)]() mutable { h(Error()); });
}
}  // namespace

// The part that lives until the connection is over, whatever becomes of the WebSocket.
struct WebSocket::Client : std::enable_shared_from_this<Client> {
    struct Message { std::string text; std::function<void(bool)> done; };
    struct Line {                                     // a connection that is open
        // The text must stay in place until Written(). It is the front of toSend, and a deque does
        // not move its elements when others are added at the back.
        virtual void Write(const std::string& text) = 0;                 // ends in Written
        virtual void Close(websocket::close_reason reason) = 0;
        virtual void Drop() = 0;
    };

    const std::string url;
    std::atomic<State> state = New;
    // Recursive, because a callback may call Unhook() on the same thread.
    std::recursive_mutex calling;                     // held while a callback runs
    Hooks hooks;
    bool hooked = true;
    std::string bearer;
    // Only the service's thread touches these.
    Line* line = nullptr;
    // Not the same as state Open: during Closing this may still be true, and tells whether a
    // proper goodbye is possible or the connection can only be dropped.
    bool open = false;
    std::deque<Message> toSend;

    Client(std::string u, Hooks h) : url(std::move(u)), hooks(std::move(h)) {}
    // The notification wakes Connect() and Close(), which wait on state.
    void Become(State s) { state = s; state.notify_all(); }
    template<class F, class... A> void Tell(F Hooks::* hook, A... a) {
        std::lock_guard hold(calling);
        if (auto call = hooks.*hook) Guard("WebSocket", [&] { call(std::move(a)...); });     // a copy: it may unhook itself
    }

    void Report(const Message& message, bool sent) {
        std::lock_guard hold(calling);
        if (hooked && message.done) Guard("WebSocket", [&] { message.done(sent); });
    }
    // Takes the finished message out, starts the next one and only then reports, so the line is
    // not idle during the callback. After a failure no other write starts; what is left gets its
    // false in Over().
    void Written(bool good) {
        Message message = std::move(toSend.front());
        toSend.pop_front();
        if (good && !toSend.empty()) line->Write(toSend.front().text);
        Report(message, good);
    }
    // Clears open, line and the queue first, so that work posted earlier finds nothing to act on.
    // Closed is set before the hook runs, so the hook may call ConnectAsync() again.
    void Over(int code, std::string reason) {
        open = false;
        line = nullptr;
        for (auto& message : std::exchange(toSend, {})) Report(message, false);
        Become(Closed);
        Tell(&Hooks::closed, code, std::move(reason));
    }
    asio::awaitable<void> Run(Address to, std::string token);
    bool RunInside(std::string token);                // false: it is not one of our own addresses

private:
    struct Inside;
    std::shared_ptr<Inside> inside_;
};

// ---- Services that the game carries along -----------------------------------------------------------------------------------
static std::map<std::string, SocketGuest::Welcome>& Served() {
    static auto* all = new std::map<std::string, SocketGuest::Welcome>;
    return *all;
}
// The first service under an address stays; a second one gets false.
bool SocketGuest::Serve(std::string url, Welcome welcome) { return Served().emplace(std::move(url), std::move(welcome)).second; }

// The client's end keeps to its thread, the service's to the main one.
struct WebSocket::Client::Inside final : Line {
    Client& client;
    std::shared_ptr<SocketGuest> guest = std::make_shared<SocketGuest>();
    explicit Inside(Client& c) : client(c) {}
    void Write(const std::string& text) override {
        World::Post([guest = guest, text] { guest->received(text); });
        // Posted rather than called: Written() writes the next message, and direct calls would
        // nest once per message. By then Over() may have emptied the queue, hence the test.
        asio::post(Service::Get().context, [c = client.shared_from_this()] { if (!c->toSend.empty()) c->Written(true); });
    }
    void Close(websocket::close_reason reason) override {
        World::Post([guest = guest] { guest->closed(); });
        // There is no other side to wait for, so the connection is over at once, with the code
        // that was asked for.
        client.Over(reason.code, reason.reason.c_str());
    }
    void Drop() override { Close(websocket::close_code::abnormal); }
};

bool WebSocket::Client::RunInside(std::string token) {
    auto service = Served().find(url);
    // The address must match the registered one to the letter.
    if (service == Served().end()) return false;

    inside_ = std::make_shared<Inside>(*this);
    line = inside_.get();
    auto guest = inside_->guest;
    // For as long as this very connection is open.
    auto tell = [client = weak_from_this(), self = guest.get()](std::function<void(Client&)> what) {
        // Moves to the service's thread, where open and inside_ may be read. The client is held
        // weakly, as it owns the guest whose Send holds this function; a shared pointer would form
        // a ring that is never freed. After a reconnect inside_ has another guest, so calls from
        // the old one do nothing.
        asio::post(Service::Get().context, [=] {
            if (auto c = client.lock(); c && c->open && c->inside_->guest.get() == self) what(*c);
        });
    };
    guest->bearer = std::move(token);
    guest->Send = [tell](std::string text) { tell([text = std::move(text)](Client& c) { c.Tell(&Hooks::received, text); }); };
    guest->Close = [tell](int code) { tell([code](Client& c) { c.Over(code, {}); }); };

    State was = Connecting;
    // The close that is on its way finds line set and open still false, so it goes through Drop(),
    // which ends in Over().
    if (!state.compare_exchange_strong(was, Open)) return true;          // the call to close it is on its way
    state.notify_all();
    open = true;
    Tell(&Hooks::opened);
    // No message can be posted to the guest before this: Send() queues its work behind the
    // function that is running now.
    World::Post([welcome = service->second, guest] { welcome(guest); });
    return true;
}

// A read is always open: pings are answered and a close is noticed only there.
asio::awaitable<void> WebSocket::Client::Run(Address to, std::string token) {
    // Keeps the Client alive while the coroutine waits, even after the WebSocket is gone.
    auto self = shared_from_this();
    auto& context = Service::Get().context;
    auto socket = std::make_unique<websocket::stream<Wire>>(context, to);
    auto& tcp = socket->next_layer().tcp;
    auto& tls = socket->next_layer().tls;

    struct Opened : Line {
        Client& client;
        websocket::stream<Wire>& socket;
        Opened(Client& c, websocket::stream<Wire>& s) : client(c), socket(s) {}
        void Write(const std::string& text) override {
            socket.async_write(asio::buffer(text), [c = client.shared_from_this()](Error error, size_t) {
                // If Over() has run in the meantime, the message was reported as not sent already.
                if (!c->toSend.empty()) c->Written(!error);
            });
        }
        // Does not call Over() itself: the open read in Run() ends with an error, and that leads
        // there.
        void Close(websocket::close_reason reason) override { socket.async_close(reason, [c = client.shared_from_this()](Error) {}); }
        void Drop() override { socket.next_layer().Close(); }
    } here(*this, *socket);
    line = &here;

    int code = 0;
    std::string reason;
    try {
        asio::ip::tcp::resolver resolver(context);
        auto places = co_await resolver.async_resolve(to.host, to.port, asio::use_awaitable);
        // Closing the tcp stream does not stop a lookup, so a close asked for meanwhile is noticed
        // here.
        if (state != Connecting) throw beast::system_error(asio::error::operation_aborted);
        // One deadline for connecting and the TLS handshake together; the lookup before it is not
        // covered.
        tcp.expires_after(Patience);
        co_await tcp.async_connect(places, asio::use_awaitable);
        tcp.socket().set_option(asio::ip::tcp::no_delay(true));
        if (tls) co_await tls->async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
        tcp.expires_never();                          // the WebSocket keeps the time from here on
        // Limits the opening and closing handshakes, but lets an open connection stay quiet for
        // any time and sends no pings of its own.
        socket->set_option(websocket::stream_base::timeout{Patience, websocket::stream_base::none(), false});
        // Takes token by reference, which works because it is a parameter of this coroutine and
        // lives as long as its frame.
        socket->set_option(websocket::stream_base::decorator([&](websocket::request_type& request) {
            if (!token.empty()) request.set(beast::http::field::authorization, "Bearer " + token);
        }));
        co_await socket->async_handshake(to.host + ":" + to.port, to.target, asio::use_awaitable);

        // Set even if a close was asked for meanwhile: the posted work then sends a goodbye
        // instead of cutting the line.
        open = true;
        if (State was = Connecting; state.compare_exchange_strong(was, Open)) {          // else the call to close it is on its way
            state.notify_all();
            Tell(&Hooks::opened);
        }
        for (;;) {
            beast::flat_buffer buffer;
            co_await socket->async_read(buffer, asio::use_awaitable);
            Tell(&Hooks::received, beast::buffers_to_string(buffer.data()));
        }
    } catch (const beast::system_error& e) {
        const auto& end = socket->reason();           // what the server said, if it said anything
        bool goodbye = e.code() == websocket::error::closed;
        // The server's own code comes first. Without one, a goodbye gives no_status, a refused
        // WebSocket handshake protocol_error, and anything else, such as a lost connection,
        // abnormal.
        code = end.code ? end.code : goodbye ? websocket::close_code::no_status
             : e.code() == websocket::condition::handshake_failed ? websocket::close_code::protocol_error : websocket::close_code::abnormal;
        reason = end.reason.c_str();
        if (!reason.empty() && state != Closing) Tell(&Hooks::log, url + " was closed: " + reason);
        // While state is Closing the error is the expected result of our own call, so it is not
        // reported as a failure.
        if (!goodbye && state != Closing) Tell(&Hooks::failed, url + ": " + e.code().message());
    }
    Over(code, std::move(reason));
}

// ---- WebSocket ----------------------------------------------------------------------------------------------------------
WebSocket::WebSocket(std::string url, Hooks hooks) : client_(std::make_shared<Client>(std::move(url), std::move(hooks))) {}
// Unhooks first, so that the owner hears nothing of this close, and does not wait for it. The
// Client lives on until its work is done.
WebSocket::~WebSocket() {
    Unhook();
    CloseAsync();
}
void WebSocket::SetBearer(std::string token) {
    std::erase_if(token, [](unsigned char c) { return c < ' '; });       // a line break would begin another header
    // Read by ConnectAsync(), so a change counts from the next connection on.
    client_->bearer = std::move(token);
}
WebSocket::State WebSocket::ReadyState() const { return client_->state; }

void WebSocket::ConnectAsync() {
    State was = client_->state;
    // Only New and Closed may start a connection. If two threads try at once, the exchange lets
    // one through and the other returns.
    if ((was != New && was != Closed) || !client_->state.compare_exchange_strong(was, Connecting)) return;
    asio::post(Service::Get().context, [c = client_, token = client_->bearer] {
        if (c->RunInside(token)) return;
        Address to = Split(c->url);
        auto& context = Service::Get().context;
        if (to.scheme == "wss" || to.scheme == "ws") asio::co_spawn(context, c->Run(to, token), asio::detached);
        else {
            c->Tell(&Hooks::failed, "not a WebSocket address: " + c->url);
            c->Over(websocket::close_code::abnormal, {});
        }
    });
}
void WebSocket::Connect() {
    ConnectAsync();
    // Returns once the state is no longer Connecting, which may also mean Closed, so ask
    // ReadyState(). Called from a hook it does not wait, or it would block the thread it waits
    // for.
    if (!Service::Get().Here()) client_->state.wait(Connecting);
}

void WebSocket::Send(std::string text, std::function<void(bool)> done) {
    asio::post(Service::Get().context, [c = client_, message = Client::Message{std::move(text), std::move(done)}]() mutable {
        // done is called on the service's thread, here with false at once when there is no open
        // connection.
        if (!c->open || c->state != Open) return c->Report(message, false);
        c->toSend.push_back(std::move(message));
        // A size of 1 means that no write is running. Of three messages sent in a row this starts
        // the first, and Written() the second and third.
        if (c->toSend.size() == 1) c->line->Write(c->toSend.front().text);
    });
}

void WebSocket::CloseAsync(int code, std::string reason) {
    State was = client_->state;
    while (was == Connecting || was == Open) {
        // A failed exchange loads the current state into was, so a change from Connecting to Open
        // in between is simply tried again.
        if (!client_->state.compare_exchange_weak(was, Closing)) continue;
        // The payload of a close frame is at most 125 bytes, two of which are the code.
        websocket::close_reason close(websocket::close_code(code), reason.substr(0, 123));
        asio::post(Service::Get().context, [c = client_, close] {
            if (c->open) c->line->Close(close); else if (c->line) c->line->Drop();
        });
        return;
    }
    // Nothing was ever opened, so there is nothing to shut and no hook is called. In Closing or
    // Closed the call does nothing.
    if (was == New) client_->Become(Closed);
}
void WebSocket::Close(int code, std::string reason) {
    CloseAsync(code, std::move(reason));
    // Waits until Over() has set Closed; from a hook it returns without waiting.
    if (!Service::Get().Here()) client_->state.wait(Closing);
}

void WebSocket::Unhook() {
    // Waits for a callback that is running on another thread; after this none begins. The caller
    // must therefore not hold a lock that such a callback needs.
    std::lock_guard hold(client_->calling);
    client_->hooks = {};
    client_->hooked = false;
}

}  // namespace engine
