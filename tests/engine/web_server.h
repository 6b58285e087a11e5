#pragma once
#include <arpa/inet.h>
#include <functional>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

// A small web server on this machine, for one test: gets a whole request, gives the whole answer, one after another.
//     WebServer server([](const std::string& request) { return WebServer::Answer("200 OK", "hello"); });
//     WebRequest::Get(server.Url("/greeting"));
class WebServer {
public:
    explicit WebServer(std::function<std::string(const std::string&)> answer) : answer_(std::move(answer)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
        listen(listener_, 16);
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        port_ = ntohs(address.sin_port);
        thread_ = std::thread([this] { for (int client; (client = accept(listener_, nullptr, nullptr)) >= 0; close(client)) Serve(client); });
    }
    ~WebServer() {
        shutdown(listener_, SHUT_RDWR);
        thread_.join();
        close(listener_);
    }
    std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(port_) + path; }
    static std::string Answer(const std::string& status, const std::string& body, const std::string& headers = {}) {
        return "HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" + body;
    }

private:
    void Serve(int client) {
        std::string request;
        char part[4096];
        size_t head;
        while ((head = request.find("\r\n\r\n")) == request.npos || request.size() < head + 4 + Length(request)) {
            ssize_t count = recv(client, part, sizeof part, 0);
            if (count <= 0) return;
            request.append(part, size_t(count));
        }
        std::string answer = answer_(request);
        for (size_t at = 0; at < answer.size();) {
            ssize_t count = send(client, answer.data() + at, answer.size() - at, MSG_NOSIGNAL);
            if (count <= 0) return;
            at += size_t(count);
        }
    }
    static size_t Length(const std::string& request) {
        auto at = request.find("Content-Length: ");
        return at == request.npos ? 0 : size_t(std::stoul(request.substr(at + 16)));
    }
    std::function<std::string(const std::string&)> answer_;
    int listener_ = socket(AF_INET, SOCK_STREAM, 0), port_ = 0;
    std::thread thread_;
};
