#include "../engine/patience.h"
#include "../engine/web_socket_server.h"
#include "../engine/world_test.h"
#include "foundation/advertising_id_tracking.h"
#include "foundation/net/datapile.h"
#include "foundation/net/engine_web_request.h"
#include "foundation/reporting.h"
#include "foundation/net/scene_http.h"
#include "foundation/net/scene_web_socket.h"
using namespace game;

namespace {

struct Net : WorldTest {
    std::vector<std::string> requests;                // as the server got them; to be read while it has nothing to do
    std::atomic<int> asked = 0;
    std::string status = "200 OK";
    WebServer server{[this](const std::string& request) {
        requests.push_back(request);
        ++asked;
        return WebServer::Answer(status, "hello");
    }};

    template<class F> void WaitFor(F done) { EXPECT_TRUE(Await(done, [this] { world.Step(0.001f); })); }
    void WaitFor(const Task<>& task) { WaitFor([&] { return task.Finished(); }); }
    bool Asked(std::string_view text) const { return !requests.empty() && requests.back().find(text) != std::string::npos; }
};

// ---- calls to web services ------------------------------------------------------------------------------------------
struct Search : HttpRequest {
    std::string url = "https://clubs.example/search";
    OrderedMap<std::string, Arg> fields;
    std::string Url() const override { return url; }
    OrderedMap<std::string, Arg> GetFields() const override { return fields; }
};
TEST(Http, PutsFieldsIntoTheAddressOrTheForm) {
    Search search;
    EXPECT_EQ(search.AsGetRequest().url, "https://clubs.example/search?");
    search.fields = {{"a", 1}, {"b", "x y"}, {"none", {}}};
    EXPECT_EQ(search.AsGetRequest().url, "https://clubs.example/search?a=1&b=x%20y&none=");
    EXPECT_EQ(search.AsHeadRequest().method, "HEAD");
    auto post = search.AsPostRequest();
    EXPECT_EQ(post.url, "https://clubs.example/search"); EXPECT_EQ(post.method, "POST");
    ASSERT_EQ(post.form.size(), 3u); EXPECT_EQ(post.form[1].name, "b"); EXPECT_EQ(post.form[1].value, "x y");
}
TEST_F(Net, SceneHttpReportsOneOfTwoOutcomes) {
    auto& http = Node::Make("http").Add<SceneHttp>();
    std::string log;
    SceneHttp::Answer good(nullptr, [&](const std::string& text) { log += "+" + text; });
    SceneHttp::Answer bad(nullptr, [&](const std::string& error) { log += error.empty() ? "?" : "-"; });
    Search search; search.url = server.Url("/clubs"); search.fields = {{"name", "Sky"}};
    http.SendPostRequest(search, good, bad);
    EXPECT_EQ(log, "");
    WaitFor([&] { return !log.empty(); });
    EXPECT_EQ(log, "+hello"); EXPECT_TRUE(Asked("POST /clubs ")); EXPECT_TRUE(Asked("name=Sky"));
    status = "404 Not Found";
    http.SendGetRequest(search, good, bad);
    WaitFor([&] { return log.size() > 6; });
    EXPECT_EQ(log, "+hello-"); EXPECT_TRUE(Asked("GET /clubs?name=Sky "));
    http.SendGetRequest(search, good, bad);
    http.SetEnabled(false);                           // nobody wants the answer any more
    WaitFor([&] { return asked == 3; });
    Frames(5);
    EXPECT_EQ(log, "+hello-");
}

// ---- reports --------------------------------------------------------------------------------------------------------
TEST_F(Net, FailedRequestsAreReportedOnce) {
    std::vector<std::string> reports;
    Object listener;
    Reporting::Sent.Add(&listener, [&](const std::string& name, const Reporting::Parameters& values) {
        reports.push_back(name + " " + values.at("host").Text() + " " + std::to_string(values.at("path").Text().size()));
    });
    auto good = EngineWebRequest::Get(server.Url("/fine"));
    WaitFor(good.SendWebRequest());
    status = "500 Oops";
    auto bad = EngineWebRequest::Get(server.Url("/" + std::string(149, 'x') + "?secret=1"));
    WaitFor(bad.SendWebRequest());
    EXPECT_TRUE(bad.isHttpError());
    bad.Dispose();
    auto dropped = EngineWebRequest::Get(server.Url("/"));
    auto sent = dropped.SendWebRequest();
    dropped.Dispose();
    WaitFor(sent); Frames(2);
    EXPECT_EQ(reports, std::vector<std::string>{"httpError \"127.0.0.1\" 102"});
}
TEST_F(Net, ReportsComeFromAnyThreadToTheMainOne) {
    Object listener;
    std::thread::id heard;
    Reporting::Sent.Add(&listener, [&](const std::string&, const Reporting::Parameters& values) {
        if (values.at("n") == Json(5)) heard = std::this_thread::get_id();
    });
    std::thread([] { Reporting::LogEvent("event", "n", 5); }).join();
    EXPECT_EQ(heard, std::thread::id());
    Frames(1);
    EXPECT_EQ(heard, std::this_thread::get_id());
}

// ---- statistics -------------------------------------------------------------------------------------------------------
TEST_F(Net, DatapileKeepsWhatCouldNotBeSent) {
    Time::utc = DateTime::FromUnix(1000);
    Datapile pile(server.Url(""));
    auto transaction = pile.transaction();
    auto player = transaction.ensure("game", "players", {{"name", Json("Al")}});
    transaction.insert("game", "flights", {{"player", player}, {"miles", Json(4)}});
    transaction.commit();
    std::string first = Preferences::GetString("stats.datapile.1");
    EXPECT_EQ(first.substr(first.find("},{") + 2),
              R"({"ts":1000,"sch":"game","tbl":"flights","op":"insert","col":[{"n":"player","ref":0},{"n":"miles","v":4}]}])");
    pile.add("[2]");
    EXPECT_EQ(Datapile("").generateId(), 3);

    status = "500 Oops";
    WaitFor(pile.send());
    EXPECT_EQ(Preferences::GetString("stats.datapile.1"), first);
    status = "200 OK";
    auto sent = pile.send();
    pile.add("[3]");                                  // while the others are on their way
    WaitFor(sent);
    EXPECT_TRUE(Asked("POST /event/track")); EXPECT_TRUE(Asked("data="));
    EXPECT_EQ(Preferences::GetString("stats.datapile.1"), "[3]"); EXPECT_FALSE(Preferences::Has("stats.datapile.2"));
    EXPECT_FALSE(Preferences::Has("stats.datapile.3"));
    EXPECT_EQ(pile.generateId(), 2);
}
TEST_F(Net, StatsRegisterOnceAndLogInEachTime) {
    Stats stats("flight", server.Url("/"), "p1");
    WaitFor(stats.OnInit()); WaitFor(stats.OnInit());
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_NE(requests[0].find("/stats/registration"), std::string::npos); EXPECT_NE(requests[1].find("/stats/login"), std::string::npos);
    EXPECT_TRUE(Asked("playerId=p1"));
}
TEST_F(Net, AdvertisingIdGoesToTheServiceOnly) {
    auto& tracking = Node::Make("ads").Add<AdvertisingIdTracking>();
    tracking.trackUserId("p1");
    EXPECT_TRUE(Logged("before initialization"));
    tracking.init("flight", server.Url("/track"));
    using Id = AdvertisingIdTracking::AdvertisingId;
    AdvertisingIdTracking::AskDevice = []() -> Task<Id> { co_return Id{.id = "ad 1"}; };
    tracking.trackUserId("p1");
    WaitFor([&] { return asked == 1; });
    EXPECT_TRUE(Asked("POST /track?app=flight&playerPortalId=p1&advertisingId=ad%201 "));
    AdvertisingIdTracking::AskDevice = {};
}

// ---- the notification socket --------------------------------------------------------------------------------------------
struct Chat { std::string text; FIELDS(text) };
struct Kick { int by = 0; FIELDS(by) };
struct ClubsSocket : SceneWebSocket { using SceneWebSocket::OnFocus; };
COMPONENT(ClubsSocket, SceneWebSocket)

struct Notifications : Net {
    std::vector<std::string> frames;                  // what the service says to those it lets in
    std::atomic<int> pings = 0;
    void Serve(Peer& peer) {
        WebSocketPeer line{peer, {}};
        if (!line.Accept()) return;
        if (line.head.find("Authorization: Bearer good") == line.head.npos) { line.Close(1002); return; }
        for (auto& frame : frames) line.Send(WebSocketPeer::Text, frame);
        std::string text;
        while (int kind = line.Receive(text)) {
            if (kind == WebSocketPeer::Bye) { line.Send(WebSocketPeer::Bye, text); return; }
            pings += text == "ping";
        }
    }
    TestServer service{[this](Peer& peer) { Serve(peer); }};

    ClubsSocket& socket = Node::Make("Clubs").Add<ClubsSocket>();
    std::string log;
    Notifications() {
        socket.Connected.Add(nullptr, [this] { log += "connected "; });
        socket.Disconnected.Add(nullptr, [this] { log += "disconnected "; });
    }
    ~Notifications() override { socket.Close(); }     // before the service goes, which would be a loss
    void Connect(std::string token) {
        socket.Open("ws://127.0.0.1:" + std::to_string(service.port) + "/ws");
        socket.SetListener<Chat>(1, {nullptr, [this](const Chat& chat) { log += chat.text + " "; }});
        socket.SetListener<Kick>(7, {nullptr, [this](const Kick& kick) { log += "kicked" + std::to_string(kick.by) + " "; }});
        socket.SetToken(token);
        socket.SetConnected();
    }
    void WaitForLog(std::string_view text) { WaitFor([&] { return log.find(text) != log.npos; }); }
};
TEST_F(Notifications, ReachTheirListenersAsRecords) {
    frames = {R"({"notificationCode":1,"notification":{"text":"hi"},"createdAt":5})", R"({"notificationCode":9,"notification":[1]})",
              "{broken", R"({"notificationCode":7,"notification":{"by":3}})"};
    Connect("good");
    EXPECT_EQ(log, "");                               // never inside the call
    WaitForLog("kicked3");
    EXPECT_EQ(log, "connected hi kicked3 "); EXPECT_TRUE(socket.IsConnected());
    EXPECT_TRUE(Logged("[ClubsSocket] HandleMessage failed. No parser (9) found. Message:\n[1]"));
    EXPECT_TRUE(Logged("[ClubsSocket] HandleMessage failed.\n{broken"));
    socket.SetDisconnected();
    WaitForLog("disconnected");
    EXPECT_FALSE(socket.IsRejected());
}
TEST_F(Notifications, TellARefusedTokenFromALostLine) {
    Connect("bad");
    WaitForLog("disconnected");
    EXPECT_TRUE(socket.IsRejected());
    socket.SetToken("good"); socket.SetConnected();
    log.clear(); WaitForLog("connected");
    EXPECT_FALSE(socket.IsRejected());
}
TEST_F(Notifications, PingKeepsTheLineOpen) {
    Connect("good"); WaitForLog("connected");
    Frames(1, 29); EXPECT_EQ(pings, 0);
    Frames(1, 2); WaitFor([&] { return pings == 1; });
    socket.OnFocus(false); Frames(2, 31);
    socket.OnFocus(true); WaitFor([&] { return pings == 2; });           // at once
    Frames(1, 30); WaitFor([&] { return pings == 3; });
}
TEST_F(Notifications, ANewSocketWaitsForTheOldOneButNotForEver) {
    std::atomic<bool> deaf = true;
    TestServer stubborn([&](Peer& peer) { WebSocketPeer line{peer, {}}; line.Accept(); while (deaf) usleep(1000); });    // no goodbye
    socket.Open("ws://127.0.0.1:" + std::to_string(stubborn.port) + "/");
    socket.SetConnected(); WaitForLog("connected");
    log.clear();
    Connect("good");
    Frames(10, 0.1f); EXPECT_FALSE(socket.IsConnecting() || socket.IsConnected());
    Frames(1, 4); WaitForLog("connected");
    deaf = false;
}

}  // namespace
