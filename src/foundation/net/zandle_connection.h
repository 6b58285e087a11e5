#pragma once
#include <array>
#include <atomic>
#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

struct sockaddr_storage;
struct ssl_st;

namespace game::ZandleClient {

// One stream of bytes to a server: found by its name, over TCP, encrypted if wanted. It serves a single attempt, and blocks the thread of
// whoever uses it. What fails throws.
class ZandleConnection {
public:
    using Clock = std::chrono::steady_clock;
    using Pin = std::array<uint8_t, 32>;              // SHA-256 of a public key that is trusted
    using Pins = std::optional<std::vector<Pin>>;     // none: any key with a good certificate
    static inline std::chrono::milliseconds DNS_TIMEOUT{10'000}, TCP_TIMEOUT{20'000}, SSL_TIMEOUT{20'000};
    struct Disposed : std::exception {};              // thrown to whoever waits when it ends

    ZandleConnection(std::string host, uint16_t port, bool encrypted, Pins certificatePins);
    ~ZandleConnection();
    void Connect();                                   // tries one address of the server after the other
    // Sends what goes out of `out`, and takes it from there; gives what has come. 0 when there was nothing until then, or somebody woke it.
    size_t Exchange(std::string& out, char* to, size_t room, Clock::time_point until);

    // On any thread.
    void Wake();
    void Dispose();

private:
    using Addresses = std::vector<std::pair<std::string, std::shared_ptr<sockaddr_storage>>>;    // as text, too
    struct Resolver;
    Addresses Resolve();
    void ConnectTo(const sockaddr_storage& address);
    void Encrypt();
    bool HasPinnedKey() const;
    bool WaitFor(int file, short events, Clock::time_point until);       // false: it is late, or somebody woke it
    void CloseSocket();

    const std::string m_host;
    const uint16_t m_port;
    const bool m_encrypted;
    const Pins m_certificatePins;
    int m_socket = -1, m_wake = -1;
    std::unique_ptr<ssl_st, void (*)(ssl_st*)> m_tls;
    std::atomic<bool> m_disposed = false;
};

}  // namespace game::ZandleClient
