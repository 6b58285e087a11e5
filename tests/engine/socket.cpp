#include "engine/net/socket.h"
#include "engine/net/socket_guest.h"
#include "engine/files/files.h"
#include "engine/net/web.h"
#include "web_socket_server.h"
#include "world_test.h"

#include <openssl/x509v3.h>
using namespace engine;
using namespace std::chrono_literals;

TestCertificate::TestCertificate() {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME_add_entry_by_txt(
        X509_get_subject_name(certificate), "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
    X509_set_issuer_name(certificate, X509_get_subject_name(certificate));
    X509_EXTENSION* name = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
    X509_add_ext(certificate, name, -1);
    X509_sign(certificate, key, EVP_sha256());
    SSL_CTX_use_certificate(context, certificate);
    SSL_CTX_use_PrivateKey(context, key);
    BIO* text = BIO_new(BIO_s_mem());
    PEM_write_bio_X509(text, certificate);
    char* bytes;
    long size = BIO_get_mem_data(text, &bytes);
    pem.assign(bytes, size_t(size));
    BIO_free(text);
    X509_EXTENSION_free(name);
    X509_free(certificate);
    EVP_PKEY_free(key);
}

namespace {
// Answers what it is told; "close" and "drop" end it from this side.
void Echo(Peer& peer) {
    using enum WebSocketPeer::Kind;
    WebSocketPeer line{peer, {}};
    if (!line.Accept()) return;
    if (line.head.find("GET /chat?room=1 ") == line.head.npos) return;
    if (line.head.find("Authorization: Bearer good") == line.head.npos) { line.Close(1002); return; }
    std::string text;
    while (int kind = line.Receive(text)) {
        if (kind == Bye) { line.Send(Bye, text); return; }
        if (text == "drop") return;
        if (text == "close") line.Close(4001, "closing time");
        else if (text == "ping") line.Send(Ping, "?");
        else line.Send(Text, kind == Pong ? "pong" + text : text);
    }
}

struct SocketTest : WorldTest {
    std::mutex lock;
    std::string log;                                  // written on the socket's thread
    void Say(const std::string& text) { std::lock_guard hold(lock); log += text + " "; }
    std::string Log() { std::lock_guard hold(lock); return std::exchange(log, {}); }
    WebSocket::Hooks Hooks() {
        return {.opened = [this] { Say("opened"); },
                .received = [this](std::string text) { Say(text); },
                .closed = [this](int code, std::string) { Say("closed" + std::to_string(code)); },
                .failed = [this](std::string) { Say("failed"); },
                .log = [this](std::string line) { Say(line.substr(line.find(": ") + 2)); }};
    }
    bool Becomes(std::string expected) {
        for (int i = 0; i < 5000; ++i) {
            { std::lock_guard hold(lock); if (log.find(expected) != log.npos) return true; }
            std::this_thread::sleep_for(1ms);
        }
        return false;
    }
    std::string Url(const TestServer& server, std::string scheme = "ws", std::string host = "127.0.0.1") {
        return scheme + "://" + host + ":" + std::to_string(server.port) + "/chat?room=1";
    }
};

TEST_F(SocketTest, TalksAndConnectsAgain) {
    TestServer server(Echo);
    WebSocket socket(Url(server), Hooks());
    EXPECT_EQ(socket.ReadyState(), WebSocket::New);
    socket.SetBearer("good");
    std::atomic<int> sent = 0, refused = 0;
    auto count = [&](bool good) { ++(good ? sent : refused); };
    socket.Send("too early", count);
    socket.Connect();
    EXPECT_EQ(socket.ReadyState(), WebSocket::Open);
    for (std::string text : {"a", "b", "ping", "c"}) socket.Send(text, count);
    ASSERT_TRUE(Becomes("pong?"));                    // pings are answered without anybody's help
    ASSERT_TRUE(Becomes("c "));
    socket.Close();
    EXPECT_EQ(socket.ReadyState(), WebSocket::Closed);
    ASSERT_TRUE(Becomes("closed1000")) << Log();
    socket.Send("too late", count);
    EXPECT_EQ(Log().substr(0, 11), "opened a b ");

    socket.Connect();
    socket.Send("close");
    ASSERT_TRUE(Becomes("closed4001"));
    EXPECT_EQ(Log(), "opened closing time closed4001 ");
    socket.Connect();
    socket.Send("drop");
    ASSERT_TRUE(Becomes("closed1006"));
    EXPECT_EQ(sent, 4);
    EXPECT_EQ(refused, 2);
}

TEST_F(SocketTest, TellsWhyItDidNotOpen) {
    TestServer echo(Echo), web([](Peer& peer) { peer.ReadHead(); peer.Write("HTTP/1.1 401 Unauthorized\r\nContent-Length: 0\r\n\r\n"); });
    struct { std::string url, expected; } cases[] = {
        {Url(echo), "opened closed1002 "},            // no token
        {Url(web), "failed closed1002 "},
        {"ws://127.0.0.1:1/", "failed closed1006 "},
        {"http://127.0.0.1/", "failed closed1006 "},
        {"", "failed closed1006 "}};
    for (auto& c : cases) {
        WebSocket socket(c.url, Hooks());
        socket.Connect();
        ASSERT_TRUE(Becomes("closed")) << c.url;
        EXPECT_EQ(Log(), c.expected) << c.url;
        EXPECT_EQ(socket.ReadyState(), WebSocket::Closed);
    }
}

TEST_F(SocketTest, ClosesWhileConnectingAndUnhooksInPeace) {
    TestServer silent([](Peer& peer) { peer.ReadHead(); peer.Read(1); });
    WebSocket early(Url(silent), Hooks());
    early.ConnectAsync();
    EXPECT_EQ(early.ReadyState(), WebSocket::Connecting);
    early.Close();
    EXPECT_EQ(early.ReadyState(), WebSocket::Closed);
    ASSERT_TRUE(Becomes("closed1006"));

    TestServer echo(Echo);
    std::atomic<bool> inside = false, left = false;
    WebSocket busy(Url(echo), {.received = [&](std::string) { inside = true; std::this_thread::sleep_for(50ms); left = true; }});
    busy.SetBearer("good");
    busy.Connect();
    busy.Send("x");
    while (!inside) std::this_thread::sleep_for(1ms);
    busy.Unhook();                                    // waits for the callback under way
    EXPECT_TRUE(left.exchange(false));
    busy.Send("x");
    busy.Close();
    EXPECT_FALSE(left);
}

TEST_F(SocketTest, AServiceInsideTheGameIsReachedLikeAnyOther) {
    static std::shared_ptr<SocketGuest> guest;
    SocketGuest::Serve("wss://here.localhost/ws", [](std::shared_ptr<SocketGuest> who) {
        guest = who;
        if (who->bearer != "good") return who->Close(1002);
        who->received.Add(nullptr, [](const std::string& text) { guest->Send(text + "!"); });
    });
    auto Heard = [&](const char* expected) {
        for (int i = 0; i < 2000; ++i) {
            world.Step(0.02f);                        // the service lives on the main thread
            { std::lock_guard hold(lock); if (log.find(expected) != log.npos) return true; }
            std::this_thread::sleep_for(1ms);
        }
        return false;
    };
    WebSocket socket("wss://here.localhost/ws", Hooks());
    socket.ConnectAsync();
    EXPECT_TRUE(Heard("closed1002"));
    for (int again = 0; again < 2; ++again) {
        socket.SetBearer("good");
        socket.ConnectAsync();
        EXPECT_TRUE(Heard("opened"));
        socket.Send("a");
        socket.Send("b");
        EXPECT_TRUE(Heard("a! b! "));
        bool left = false;
        guest->closed.Add(nullptr, [&] { left = true; });
        if (again) socket.Close(); else guest->Close(4000);
        EXPECT_TRUE(Heard(again ? "closed1000" : "closed4000"));
        world.Step(0.02f);
        EXPECT_EQ(left, bool(again));
        guest->Send("nobody hears this");
        Log();
    }
    guest = nullptr;
}

TEST(SocketOfAWorld, SaysGoodbyeInItOrNotAtAll) {
    static int visits = 0, goodbyes = 0;
    SocketGuest::Serve("wss://late.localhost/ws", [](const std::shared_ptr<SocketGuest>& guest) {
        ++visits;
        guest->closed.Add(nullptr, [] { ++goodbyes; });
    });
    for (int i = 0; i < 20; ++i) {
        World world;
        WebSocket socket("wss://late.localhost/ws", {});
        socket.ConnectAsync();
        while (visits == i) world.Step(Time::step);
    }                                                 // the socket is closed, and its world ends at once
    std::this_thread::sleep_for(10ms);
    World next;
    next.Step(Time::step);
    EXPECT_EQ(goodbyes, 0);
}

TEST_F(SocketTest, TrustsOnlyKnownCertificatesForTheRightName) {
    TestCertificate certificate;
    Files::Write("trusted.pem", certificate.pem);
    setenv("SSL_CERT_FILE", Files::Path("trusted.pem").c_str(), 1);
    TestServer echo(Echo, certificate.context);
    struct { std::string host, expected; } cases[] = {{"localhost", "opened closed1000 "}, {"127.0.0.1", "failed closed1006 "}};
    for (auto& c : cases) {
        WebSocket socket(Url(echo, "wss", c.host), Hooks());
        socket.SetBearer("good");
        socket.Connect();
        socket.Close();
        ASSERT_TRUE(Becomes("closed"));
        EXPECT_EQ(Log(), c.expected) << c.host;
    }
    auto request = WebRequest::Get(Url(echo, "https", "localhost"));     // has a list of its own, where it isn't
    request.Send();
    while (!request.Done()) { world.Step(0.02f); std::this_thread::sleep_for(1ms); }
    EXPECT_EQ(request.Result(), WebResult::ConnectionError);
    EXPECT_NE(request.Error().find("certificate"), std::string::npos) << request.Error();
}
}  // namespace
