// Two games in processes of their own, and a service of which both only know the address.
#include "../backend/client_test.h"
#include "../engine/web_socket_server.h"
#include "backend/clubs/clubs_lines.h"
#include "engine/net/socket_guest.h"
#include "features/clubs/clubs_manager.h"
#include "services/service_settings.h"

#include <deque>
#include <future>
#include <sys/wait.h>

namespace {
struct GameScreen { int64_t club = 0; std::vector<std::string> lines; FIELDS(club, lines) };      // what a game shows its player

// ---- A game: does what it is told, and tells what it shows ------------------------------------------------------------------
std::string Setting(const char* name) { const char* value = std::getenv(name); return value ? value : ""; }

struct FarClubs : LocalBackend {
    Task<ServerFunctionResult> Call(ServerFunctionCall call) override {
        return call.FunctionName.starts_with("Clubs.") ? Ask(std::move(call)) : LocalBackend::Call(std::move(call));
    }
    static Task<ServerFunctionResult> Ask(ServerFunctionCall call) {
        auto request = WebRequest::Post(Setting("CLUB_SERVICE") + "/call/" + Setting("CLUB_PLAYER"), ToJson(call));
        co_await request.Send();
        co_return ServerFunctionResult{.FunctionName = call.FunctionName, .FunctionResult = Json::Of(request.Text())};
    }
};
struct ClubGame : ClientTest {
    bool goesOn = true;
    ClubGame() {
        if (Setting("CLUB_PLAYER").empty()) return;
        Answered();                                    // the first backend may go
        backend = new FarClubs;
        Backend::Set(std::unique_ptr<Backend>(backend));
        LogIn();
        ServiceSettings::Get().clubsSocket = Setting("CLUB_LINE");
        ClubsManager::Initialize(*server);
        ClubsManager::EnsureInitialized();
    }
    void Do(const std::string& order) {
        const std::string what = order.substr(0, order.find(' ')), rest = order.substr(order.find(' ') + 1);
        auto& api = *ClubsManager::API();
        auto take = [](ClubPtr club) { ClubsManager::UpdateClub(std::move(club)); };
        if (what == "found") api.Create({.name = rest}, {server.get(), [=](const CreateResponse& made) { take(made.club); }});
        if (what == "join") api.Join({std::stoll(rest)}, {server.get(), [=](const JoinResponse& joined) { take(joined.club); }});
        if (what == "write") api.Write({rest}, {});
        if (what == "remove")
            for (auto& member : ClubsManager::GetClub()->members)
                if (member.nickname == rest) return api.Remove({member.id}, {});
        if (what == "end") goesOn = false;
    }
    Task<> Report() {
        GameScreen shown;
        if (auto club = ClubsManager::GetClub()) shown.club = club->id;
        for (auto& message : ClubsManager::Messages())
            if (message.messageCode == EMessageType::PlayerMessage) shown.lines.push_back(message.content.As<PlayerMessage>().text);
        auto request = WebRequest::Post(Setting("CLUB_SERVICE") + "/shows/" + Setting("CLUB_PLAYER"), ToJson(shown));
        co_await request.Send();
        if (request.Result() != WebResult::Success) goesOn = false;      // the other side is gone
        else if (!request.Text().empty()) Do(request.Text());
    }
};
TEST_F(ClubGame, DISABLED_Plays) {
    while (goesOn) {
        const Task<> report = Report();
        while (!report.Finished()) Frames(1), usleep(300);
    }
    while (Logged("[ClubsWebSocket] ws://")) {}       // lines that were lost
}

// ---- The service ------------------------------------------------------------------------------------------------------------
struct ClubNet : WorldTest {
    // Work of a server's thread that belongs on the main one.
    template<class F> static auto Here(F work) {
        std::promise<decltype(work())> done;
        World::Post([&] { done.set_value(work()); });
        return done.get_future().get();
    }
    struct Game {
        std::string name;
        LocalBackend account;                         // his, at the service
        Peer* peer = nullptr;
        int connections = 0;
        TestServer line{[this](Peer& p) { Serve(p); }};
        pid_t process = 0;
        GameScreen shows;
        std::deque<std::string> orders;

        explicit Game(std::string n) : name(std::move(n)) {
            MakePlayerPastTutorial(account, {IdentityKind::Custom, name});
            account.UpdateDisplayName(name);
            account.Work(account.Player().id, [](HostPlayer& player) { player.Give(CurrencyType::HC, 1000); });
        }
        void Serve(Peer& p) {
            WebSocketPeer socket{p, {}};
            if (!socket.Accept()) return;
            auto guest = std::make_shared<SocketGuest>();
            const std::string bearer = "Authorization: Bearer ";
            const size_t token = socket.head.find(bearer) + bearer.size();
            guest->bearer = socket.head.substr(token, socket.head.find("\r\n", token) - token);
            guest->Send = [=](const std::string& text) mutable { socket.Send(WebSocketPeer::Text, text); };
            guest->Close = [=](int code) mutable { socket.Close(code); };
            Here([&] { return peer = &p, ++connections, ClubsLines::Instance().Welcome(guest), 0; });
            for (std::string text; int kind = socket.Receive(text);) if (kind == WebSocketPeer::Bye) break;
            Here([&] { return peer = nullptr, guest->closed(), guest->Send = [](const std::string&) {}, guest->Close = [](int) {}, 0; });
        }
        void Start(const std::string& service) {
            process = fork();
            if (process) return;
            for (auto* group : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(group);       // his one test is in no group
            setenv("CLUB_PLAYER", name.c_str(), 1);
            setenv("CLUB_SERVICE", service.c_str(), 1);
            setenv("CLUB_LINE", ("ws://127.0.0.1:" + std::to_string(line.port) + "/ws").c_str(), 1);
            execl("/proc/self/exe", "tests", "--gtest_also_run_disabled_tests", "--gtest_brief=1", "--gtest_filter=ClubGame.DISABLED_Plays",
                nullptr);
            _exit(1);
        }
        std::vector<std::string> Lines(char of) const {
            std::vector<std::string> all;
            for (auto& text : shows.lines) if (text[0] == of) all.push_back(text);
            return all;
        }
    };

    LocalBackend* host = new LocalBackend;
    std::optional<Game> ann, ben;
    std::optional<WebServer> web;
    ClubNet() {
        Backend::Set(std::unique_ptr<Backend>(host));
        ann.emplace("Ann"), ben.emplace("Ben");
        Frames(2);
        web.emplace([this](const std::string& request) { return WebServer::Answer("200 OK", Here([&] { return Answer(request); })); });
    }
    std::string Answer(const std::string& request) {
        Game& game = request.find("/Ann ") != request.npos ? *ann : *ben;
        const std::string body = request.substr(request.find("\r\n\r\n") + 4);
        if (request.starts_with("POST /call/")) return game.account.Run(ParseJson<ServerFunctionCall>(body)).FunctionResult.Text();
        game.shows = ParseJson<GameScreen>(body);
        if (game.orders.empty()) return "";
        std::string order = game.orders.front();
        game.orders.pop_front();
        return order;
    }
    bool Until(const std::function<bool()>& done, int seconds = 60) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);            // the games have clocks of their own
        while (!done() && std::chrono::steady_clock::now() < end) Frames(1), usleep(500);
        return done();
    }
};

TEST_F(ClubNet, TwoGamesShareAClub) {
    for (auto* game : {&*ann, &*ben}) game->Start(web->Url(""));
    ann->orders = {"found Two of us"};
    ASSERT_TRUE(Until([&] { return ann->shows.club && ann->connections == 1; }));
    ben->orders = {"join " + std::to_string(ann->shows.club)};
    ASSERT_TRUE(Until([&] { return ben->shows.club && ben->connections == 1; }));

    // Both write; in the middle of it Ben's line breaks, and comes back by itself.
    std::vector<std::string> a, b;
    for (int i = 0; i < 16; ++i) {
        a.push_back("a" + std::to_string(i)), b.push_back("b" + std::to_string(i));
        ann->orders.push_back("write " + a.back()), ben->orders.push_back("write " + b.back());
    }
    ASSERT_TRUE(Until([&] { return ben->Lines('a').size() > 4; }));
    ben->peer->HangUp();
    EXPECT_TRUE(Until([&] { return ben->connections == 2 && ben->Lines('a').size() >= a.size() && ann->Lines('b').size() >= b.size(); }));
    EXPECT_EQ(ben->Lines('a'), a) << "each once, and in order";
    EXPECT_EQ(ann->Lines('b'), b);

    ann->orders = {"remove Ben"};
    EXPECT_TRUE(Until([&] { return !ben->shows.club; }, 10));
    EXPECT_TRUE(ann->shows.club);

    for (auto* game : {&*ann, &*ben}) game->orders = {"end"};
    for (auto* game : {&*ann, &*ben}) {
        int status = -1;
        bool ended = false;
        EXPECT_TRUE(Until([&] { return ended = ended || waitpid(game->process, &status, WNOHANG) == game->process; }));
        EXPECT_EQ(status, 0) << game->name;
    }
}
}  // namespace
