#pragma once
#include <arpa/inet.h>
#include <atomic>
#include <csignal>
#include <functional>
#include <openssl/ssl.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

// One client of a test's server. With a TLS context the line is encrypted.
class Peer {
public:
    Peer(int socket, SSL_CTX* tls) : socket_(socket), tls_(tls ? SSL_new(tls) : nullptr) {
        if (tls_) SSL_set_fd(tls_, socket_), good_ = SSL_accept(tls_) == 1;
    }
    ~Peer() {
        SSL_free(tls_);
        close(socket_);
    }
    bool Good() const { return good_; }
    bool Write(std::string_view bytes) {
        while (good_ && !bytes.empty()) {
            ssize_t count = tls_ ? SSL_write(tls_, bytes.data(), int(bytes.size()))
                                 : send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (count <= 0) return good_ = false;
            bytes.remove_prefix(size_t(count));
        }
        return good_;
    }
    void HangUp() { shutdown(socket_, SHUT_RDWR); }   // from any thread
    std::string Read(size_t count) {                  // exactly so many bytes, or fewer when the client is gone
        while (good_ && read_.size() < count) More();
        std::string bytes = read_.substr(0, count);
        read_.erase(0, count);
        return bytes;
    }
    std::string ReadHead() {                          // up to the blank line
        while (good_ && read_.find("\r\n\r\n") == read_.npos) More();
        return good_ ? Read(read_.find("\r\n\r\n") + 4) : "";
    }

private:
    void More() {
        char part[4096];
        ssize_t count = tls_ ? SSL_read(tls_, part, sizeof part) : recv(socket_, part, sizeof part, 0);
        if (count > 0) read_.append(part, size_t(count)); else good_ = false;
    }
    int socket_;
    SSL* tls_;
    bool good_ = true;
    std::string read_;
};

// Serves one client after another on this machine, for as long as it lives.
class TestServer {
public:
    explicit TestServer(std::function<void(Peer&)> serve, SSL_CTX* tls = nullptr) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener_, 16);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread_ = std::thread([=, this] {
            sigset_t broken;                          // a client that hangs up ends its talk, not the tests
            sigemptyset(&broken);
            sigaddset(&broken, SIGPIPE);
            pthread_sigmask(SIG_BLOCK, &broken, nullptr);
            for (int client; (client = accept(listener_, nullptr, nullptr)) >= 0; client_ = -1) {
                client_ = client;
                Peer peer(client, tls);
                if (peer.Good()) serve(peer);
            }
        });
    }
    ~TestServer() {
        shutdown(listener_, SHUT_RDWR);
        if (int client = client_; client >= 0) shutdown(client, SHUT_RDWR);
        thread_.join();
        close(listener_);
    }
    int port;

private:
    int listener_ = socket(AF_INET, SOCK_STREAM, 0);
    std::atomic<int> client_ = -1;
    std::thread thread_;
};

// A web server: gets a whole request, gives the whole answer.
//     WebServer server([](const std::string& request) { return WebServer::Answer("200 OK", "hello"); });
//     WebRequest::Get(server.Url("/greeting"));
class WebServer {
public:
    explicit WebServer(std::function<std::string(const std::string&)> answer, SSL_CTX* tls = nullptr) : server_([=](Peer& peer) {
        std::string request = peer.ReadHead();
        if (auto at = request.find("Content-Length: "); at != request.npos) request += peer.Read(std::stoul(request.substr(at + 16)));
        if (peer.Good()) peer.Write(answer(request));
    }, tls) {}
    std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(server_.port) + path; }
    static std::string Answer(const std::string& status, const std::string& body, const std::string& headers = {}) {
        return "HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) +
            "\r\nConnection: close\r\n\r\n" + body;
    }

private:
    TestServer server_;
};

// A certificate that nobody vouches for, but whoever is told to: for "localhost" alone.
struct TestCertificate {
    SSL_CTX* context = SSL_CTX_new(TLS_server_method());
    std::string pem;
    TestCertificate();
    ~TestCertificate() { SSL_CTX_free(context); }
};
