/*
 * Opens one line to a server and moves bytes over it. Connect looks up the addresses, then tries
 * TCP and, if wanted, TLS on one after the other until one works; after that Exchange both sends
 * and receives, through TLS when m_tls is set and straight on the socket otherwise. The socket
 * doesn't block: waiting is done in WaitFor, which watches the wake event as well, so that Wake
 * and Dispose can cut in from another thread.
 */
#include "foundation/net/zandle_connection.h"

#include "foundation/reporting.h"

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace game::ZandleClient {

using std::chrono::milliseconds;

ZandleConnection::ZandleConnection(std::string host, uint16_t port, bool encrypted, Pins pins)
    : m_host(std::move(host)), m_port(port), m_encrypted(encrypted), m_certificatePins(std::move(pins)),
      m_wake(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)), m_tls(nullptr, SSL_free) {
    if (m_host.empty()) throw std::invalid_argument("host");
}
ZandleConnection::~ZandleConnection() {
    CloseSocket();
    close(m_wake);
}
// TLS goes first, as it still refers to the socket. With m_socket at -1 a second call, such as the
// destructor's after a failed address, closes nothing twice.
void ZandleConnection::CloseSocket() {
    m_tls.reset();
    if (m_socket >= 0) close(std::exchange(m_socket, -1));
}

// ---- Waiting ----------------------------------------------------------------------------------------------------------------------------
void ZandleConnection::Wake() { eventfd_write(m_wake, 1); }
// The flag has to be set before the wake: a waiter who woke up first would find it unset and go on
// waiting.
void ZandleConnection::Dispose() {
    m_disposed = true;
    Wake();
}
// True means that something happened to the file, an error included, so callers still have to ask
// how it went. False isn't always lateness: a wake or the 60 seconds of the longest poll give it
// too, so callers look at the clock themselves.
bool ZandleConnection::WaitFor(int file, short events, Clock::time_point until) {
    if (m_disposed) throw Disposed();
    const auto left = std::chrono::duration_cast<milliseconds>(until - Clock::now()).count();
    pollfd both[] = {{file, events, 0}, {m_wake, POLLIN, 0}};
    // The cast cuts fractions off: 0.4 ms left gives 0, and without the added 1 the loops around
    // this would spin until the time is up. A time long past becomes 0, a mere look.
    poll(both, 2, int(std::clamp<int64_t>(left + 1, 0, 60'000)));
    // Reading sets the counter back to 0, however many wakes have come in; otherwise later polls
    // would return at once.
    if (both[1].revents) {
        eventfd_t count;
        eventfd_read(m_wake, &count);
    }
    if (m_disposed) throw Disposed();
    return both[0].revents;
}

// ---- The way there ----------------------------------------------------------------------------------------------------------------------
// A name server may take minutes to give up, and can't be interrupted: it is asked on a thread that nobody has to wait for.
struct ZandleConnection::Resolver {
    const int ready = eventfd(0, EFD_CLOEXEC);        // wakes who waits
    std::atomic<bool> isOver = false;                 // from then on the answer is his
    Addresses found;
    std::string error;
    ~Resolver() { close(ready); }
    void Ask(const std::string& host, uint16_t port) {
        addrinfo wanted{.ai_socktype = SOCK_STREAM}, *all = nullptr;
        const int result = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &all);
        if (result) error = gai_strerror(result);
        for (auto* one = all; one; one = one->ai_next) {
            auto address = std::make_shared<sockaddr_storage>();
            std::memcpy(address.get(), one->ai_addr, one->ai_addrlen);
            char text[NI_MAXHOST] = "";
            getnameinfo(one->ai_addr, one->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
            found.emplace_back(text, std::move(address));
        }
        if (all) freeaddrinfo(all);
        // Set after found and error are filled: whoever sees it may read both without a lock.
        isOver = true;
        eventfd_write(ready, 1);
    }
};
// The thread gets its own copies of host and port and a share in the resolver, because after a
// timeout or Dispose it may outlive this connection.
ZandleConnection::Addresses ZandleConnection::Resolve() {
    auto resolver = std::make_shared<Resolver>();
    std::thread([resolver, host = m_host, port = m_port] { resolver->Ask(host, port); }).detach();
    for (const auto until = Clock::now() + DNS_TIMEOUT; !resolver->isOver; WaitFor(resolver->ready, POLLIN, until))
        if (Clock::now() >= until) {
            Reporting::LogEvent("zandleConnectionDnsTimeout");
            throw std::runtime_error("DNS timeout");
        }
    if (!resolver->found.empty()) return std::move(resolver->found);
    Reporting::LogEvent("zandleConnectionDnsError");
    throw std::runtime_error(resolver->error.empty() ? "no address" : resolver->error);
}

// Disposed is no runtime_error, so it passes both catch blocks: no further address is tried, and
// no error is logged.
void ZandleConnection::Connect() {
    Reporting::LogEvent("zandleConnectionBegin");
    try {
        for (auto& [ip, address] : Resolve()) {
            Reporting::LogEvent("zandleConnectionAttempt", "ip", ip);
            const char* step = "zandleConnectionTcpError";
            try {
                ConnectTo(*address);
                step = "zandleConnectionTlsError";
                if (m_encrypted) Encrypt();
                return Reporting::LogEvent("zandleConnectionOK", "ip", ip);
            } catch (const std::runtime_error&) {     // it costs only this address
                Reporting::LogEvent(step);
                Reporting::LogEvent("zandleConnectionAttemptError", "ip", ip);
                CloseSocket();
            }
        }
        throw std::runtime_error("unable to connect to any address");
    } catch (const std::runtime_error&) {
        Reporting::LogEvent("zandleConnectionError");
        throw;
    }
}
void ZandleConnection::ConnectTo(const sockaddr_storage& address) {
    m_socket = socket(address.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int on = 1;
    setsockopt(m_socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    const socklen_t size = address.ss_family == AF_INET6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in);
    if (connect(m_socket, reinterpret_cast<const sockaddr*>(&address), size) == 0) return;
    if (errno != EINPROGRESS) throw std::runtime_error(std::strerror(errno));

    for (const auto until = Clock::now() + TCP_TIMEOUT; !WaitFor(m_socket, POLLOUT, until);)
        if (Clock::now() >= until) throw std::runtime_error("TCP timeout");
    // Writable only says that the attempt is over; whether it worked is in SO_ERROR.
    int error = 0;
    socklen_t length = sizeof error;
    getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &length);
    if (error) throw std::runtime_error(std::strerror(error));
}

// ---- TLS --------------------------------------------------------------------------------------------------------------------------------
// What a call waits for that couldn't go on; throws when it failed.
static short Wanted(SSL* tls, int result) {
    const int error = SSL_get_error(tls, result);
    if (error == SSL_ERROR_WANT_READ) return POLLIN;
    if (error == SSL_ERROR_WANT_WRITE) return POLLOUT;
    throw std::runtime_error("the encrypted line is broken");
}

void ZandleConnection::Encrypt() {
    std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> rules(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    SSL_CTX_set_min_proto_version(rules.get(), TLS1_2_VERSION);          // what came before can be broken
    SSL_CTX_set_default_verify_paths(rules.get());
    SSL_CTX_set_verify(rules.get(), SSL_VERIFY_PEER, nullptr);
    // Exchange cuts the sent part off its string, whose bytes may then lie elsewhere in memory.
    // Without the second mode OpenSSL refuses to go on with a write whose buffer has moved.
    SSL_CTX_set_mode(rules.get(), SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    // The new object holds on to the rules, so they may be released at the end of this method.
    m_tls.reset(SSL_new(rules.get()));
    SSL* tls = m_tls.get();
    SSL_set_fd(tls, m_socket);
    // An address is checked against the addresses in the certificate. A name is checked as a name,
    // and also sent ahead so that a server with several certificates can choose.
    if (!X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(tls), m_host.c_str())) {           // else it is a name
        SSL_set1_host(tls, m_host.c_str());
        SSL_set_tlsext_host_name(tls, m_host.c_str());
    }

    const auto until = Clock::now() + SSL_TIMEOUT;
    for (int result; (result = SSL_connect(tls)) != 1;) {
        const short wanted = Wanted(tls, result);
        if (!WaitFor(m_socket, wanted, until) && Clock::now() >= until) throw std::runtime_error("TLS timeout");
    }
    if (!HasPinnedKey()) throw std::runtime_error("nobody trusts the server's key");
}
// The server's own key, or that of one who vouches for it.
bool ZandleConnection::HasPinnedKey() const {
    // No list accepts the key of any verified chain; an empty list accepts none.
    if (!m_certificatePins) return true;
    const auto* chain = SSL_get0_verified_chain(m_tls.get());
    for (int i = 0; i < sk_X509_num(chain); ++i) {
        const ASN1_BIT_STRING* key = X509_get0_pubkey_bitstr(sk_X509_value(chain, i));
        // The hash covers the bits of the key alone, without the algorithm that stands beside them
        // in the certificate; pins have to be made the same way.
        const std::string hash = Sha256({reinterpret_cast<const char*>(key->data), size_t(key->length)});
        // char may be signed: a byte 0xF0 would be -16 there and never equal the pin's 240.
        for (auto& pin : *m_certificatePins) if (std::ranges::equal(pin, hash, {}, {}, [](char c) { return uint8_t(c); })) return true;
        Reporting::LogEvent("zandleConnectionPinMismatch");
    }
    return false;
}

// ---- Bytes ------------------------------------------------------------------------------------------------------------------------------
size_t ZandleConnection::Exchange(std::string& out, char* to, size_t room, Clock::time_point until) {
    // SSL_get_error looks at this thread's error queue too, where an old entry would turn a mere
    // wait into a failure.
    ERR_clear_error();
    short wanted = 0;
    auto plain = [&](ssize_t count, short events) {
        if (count < 0 && errno != EAGAIN && errno != EINTR) throw std::runtime_error(std::strerror(errno));
        if (count < 0) wanted |= events;
        return count;
    };
    while (!out.empty()) {
        const int size = int(std::min<size_t>(out.size(), 1 << 20));
        const ssize_t count =
            m_tls ? SSL_write(m_tls.get(), out.data(), size) : plain(send(m_socket, out.data(), size_t(size), MSG_NOSIGNAL), POLLOUT);
        if (count <= 0) {
            // TLS may have to read before it can write, and the other way round, so wanted
            // collects what both directions wait for.
            if (m_tls) wanted |= Wanted(m_tls.get(), int(count));
            break;
        }
        out.erase(0, size_t(count));
    }
    // Reading comes before any wait: TLS may hold bytes already decrypted, of which poll on the
    // socket knows nothing.
    const ssize_t count =
        m_tls ? SSL_read(m_tls.get(), to, int(std::min<size_t>(room, 1 << 20))) : plain(recv(m_socket, to, room, 0), POLLIN);
    if (count > 0) return size_t(count);
    if (!m_tls && count == 0) throw std::runtime_error("the server has closed the line");
    if (m_tls) wanted |= Wanted(m_tls.get(), int(count));
    // 0 is also the result when the socket has become ready: the next call does the work, so
    // callers have to call again.
    WaitFor(m_socket, wanted, until);
    return 0;
}

}  // namespace game::ZandleClient
