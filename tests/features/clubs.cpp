/*
 * Drives the clubs client against the local backend and, where the live connection has to
 * misbehave, against socket servers scripted by the tests. The first fixture turns notifications
 * into words in one string, and tests pump frames until a word, an answer or a state turns up. The
 * second fixture points the socket setting at a scripted service and makes the player a member
 * first, so that initialising the manager opens a connection. A test must set the service's
 * behaviour before that initialisation. Both addresses live in shared settings and are put back
 * after each test.
 */
#include "../backend/client_test.h"
#include "../engine/patience.h"
#include "../engine/web_socket_server.h"
#include "backend/clubs/clubs_catalogue.h"
#include "backend/host/function.h"
#include "engine/net/socket_guest.h"
#include "features/clubs/clubs_manager.h"
#include "features/clubs/clubs_web_socket.h"
#include "foundation/feature_manager.h"
#include "services/service_settings.h"

namespace {
using Told = ENotificationType;

// The game's end: what it knows of its club, and how it keeps the line open.
struct ClubSession : ClientTest {
    // Words in the order they were heard, each followed by a space. The space matters: "line "
    // finds a single message but not "lines ", while "line" finds both.
    std::string heard;
    // Read while the fixture is being built, before any test or derived constructor can change the
    // settings, so the destructor has the real values to restore.
    const std::string usualSocket = ServiceSettings::Get().clubsSocket, usualAddress = ServiceSettings::Get().clubs;
    ClubSession() {
        // A fixed seed, set before the manager starts, makes what is drawn from the shared
        // generator repeatable from test to test.
        Random::Shared() = Random(3);
        ClubsManager::Initialize(*server);
        // The second argument only tells the compiler which T to subscribe to; its value is
        // dropped. The word is copied into the listener, since the listener outlives this call.
        auto on = [&]<class T>(const char* word, T) {
            ClubsManager::Notifications().AddListener<T>({server.get(), [=, this](const T&) { heard += std::string(word) + ' '; }});
        };
        on("club", ClubPtr()), on("place", Ranking()), on("line", Message()), on("lines", std::vector<Message>()),
            on("request", ClubApplication());
        on("requests", std::vector<ClubApplication>()), on("kicked", KickedNotification()), on("accepted", AcceptedNotification()),
            on("refused", std::vector<UserApplication>());
    }
    ~ClubSession() override {
        ServiceSettings::Get().clubsSocket = usualSocket;
        ServiceSettings::Get().clubs = usualAddress;
    }
    template<class F> bool Until(F done) {            // the socket has a thread of its own
        return Await(done, [this] { Frames(1, 0.001f); });
    }
    // Returns void because ASSERT_TRUE leaves the function without a value. The steps depend on
    // each other: the manager must be enabled before its API is used, and the join's answer must
    // reach UpdateClub before the history ("lines") can come. Clearing the string at the end lets
    // a test hear only what follows.
    void Join() {
        ClubsManager::EnsureInitialized();
        ASSERT_TRUE(Until(ClubsManager::Enabled));
        ClubsManager::API()->Join({OpenClub()}, {server.get(), [](const JoinResponse& joined) { ClubsManager::UpdateClub(joined.club); }});
        ASSERT_TRUE(Until([&] { return heard.find("lines") != heard.npos; }));
        heard.clear();
    }
    static int64_t OpenClub() {
        // Searched once per process and then kept. Numbers are tried from 1 upwards with no upper
        // limit, so the catalogue must hold an open club. The cast to a reference throws if the
        // backend is not a local one.
        static const int64_t id = [] {
            auto& host = dynamic_cast<LocalBackend&>(Backend::Get());
            for (int number = 1;; ++number) if (ClubsCatalogue(host.titles).MakeClub(number).status == ClubStatus::OPEN) return number;
        }();
        return id;
    }
    // Looked up afresh at each call, because the node need not exist yet; WaitLong checks for null
    // before using it.
    static Ref<ClubsWebSocket> Line() { return Node::FindFirst<ClubsWebSocket>(); }
    std::string Heard() { return std::exchange(heard, {}); }
};

TEST_F(ClubSession, AMemberHearsOfEverythingAndALeaverOfNothing) {
    EXPECT_FALSE(ClubsManager::Enabled());
    ClubsManager::EnsureInitialized();
    ASSERT_TRUE(Until(ClubsManager::Enabled));
    // A hundred frames give a wrongly opened connection time to appear; checking at once would
    // prove nothing.
    Frames(100);
    EXPECT_FALSE(Line()->IsConnected()) << "without a club there is nothing to hear";
    EXPECT_EQ(ClubsManager::Settings().limits.messageLimit, 200);

    Join();
    EXPECT_TRUE(ClubsManager::DataReady());
    EXPECT_TRUE(ClubsManager::GetMember());
    EXPECT_FALSE(ClubsManager::GetRoleModel().canEditClub);
    EXPECT_EQ(ClubsManager::CountUnseenMessages(), 0) << "the history was there before him";

    ClubsManager::API()->Write({"Hello everybody!"}, {});
    Answered();
    // His own message must not come back to him as news. Heard also empties the string, so the
    // wait below cannot be satisfied by something older.
    EXPECT_EQ(Heard().find("line"), std::string::npos);
    // The counter lives inside the lambda and starts at 0, so checks 0, 100, 200 and so on move
    // the backend's clock on by 1800 and send an update. The checks between them give the answer
    // time to arrive.
    EXPECT_TRUE(Until([&, frames = 0]() mutable {
        if (frames++ % 100 == 0) backend->SkipTime(1800), ClubsManager::API()->UpdateUser({});
        return heard.find("line ") != heard.npos;
    })) << "somebody has answered, or told something";
    EXPECT_GE(ClubsManager::CountUnseenMessages(), 1);

    // One point stands for one hour, so the flight of 3600 seconds below must add at least 1. The
    // comparison is "at least" because other members may score meanwhile.
    const float before = ClubsManager::GetClub()->points;
    backend->Work(backend->Player().id,
        [](HostPlayer& player) { HostHooks::Fly(player, {.AirplaneID = "A320", .AirportID = "EGLL", .Seconds = 3600}); });
    EXPECT_TRUE(Until([&] { return heard.find("place") != heard.npos; }));
    EXPECT_GE(ClubsManager::GetClub()->points, before + 1);
    EXPECT_GE(ClubsManager::GetRanking().rank, 1);

    ClubsManager::API()->Leave({server.get(), [](const User& user) { ClubsManager::UpdateClub(user.club); }});
    Answered();
    EXPECT_TRUE(Until([] { return !Line()->IsConnected(); }));
    EXPECT_TRUE(ClubsManager::Messages().empty());
}

TEST_F(ClubSession, TheSearchAndTheRankingFindClubs) {
    ClubsManager::EnsureInitialized();
    SearchResponse found;
    RankingResponse ranking;
    std::string error;
    // Shared by the requests in this test. An empty string means that nothing has failed so far,
    // which is what the waits look at.
    const ClubsHttp::Error failed{server.get(), [&](const std::string& why) { error = why; }};
    auto search = [&](const SearchRequest& wish) {
        // Emptied first so that a failed search counts 0 clubs instead of the previous result. The
        // separate flag is needed because an answer with no clubs is a valid one.
        found = {};
        bool answered = false;
        ClubsManager::HTTP()->Search(wish, {server.get(), [&](const SearchResponse& answer) { found = answer, answered = true; }}, failed);
        EXPECT_TRUE(Until([&] { return answered || !error.empty(); })) << error;
        return found.clubs.size();
    };
    for (auto* country : {"", "world", "us", "de", "is"}) EXPECT_GE(search({.countryCode = country, .maxPoints = INT_MAX}), 20u) << country;
    // The ampersand and question mark have a meaning in a query string. A name cut off at the
    // ampersand would leave "amber", which the next searches do find, so 0 shows that the whole
    // name was compared.
    EXPECT_EQ(search({.name = "amber & wings?", .maxPoints = INT_MAX}), 0u);
    EXPECT_EQ(search({.name = "AMBER", .maxPoints = INT_MAX}), 1u);
    for (auto* country : {"us", "de", "jp"}) EXPECT_EQ(search({.name = "amber", .countryCode = country, .maxPoints = INT_MAX}), 1u) << country;
    search({.maxPoints = INT_MAX, .onlyCanJoin = true});
    for (auto& one : found.clubs) EXPECT_TRUE(one.club.status != ClubStatus::CLOSED && one.club.members.size() < 20);

    const int season = ClubsCatalogue(backend->titles).SeasonAt(backend->Now());
    ClubsManager::HTTP()->GetRanking({.season = season}, {server.get(), [&](const RankingResponse& answer) { ranking = answer; }}, failed);
    EXPECT_TRUE(Until([&] { return !ranking.clubs.empty(); }));
    // Highest points first. Equal neighbours pass too, since is_sorted only objects when a later
    // club has more points than an earlier one.
    EXPECT_TRUE(std::ranges::is_sorted(ranking.clubs, std::greater(), [](auto& one) { return one.position.points; }));
    EXPECT_EQ(ranking.clubs[0].position.rank, 1);

    // Status 200 with a body that is not JSON: the transport succeeds and only the parsing can
    // fail. Either callback fills the string and ends the wait, and the word "success" tells which
    // one it was.
    WebServer nonsense([](const std::string&) { return WebServer::Answer("200 OK", "<html>"); });
    ServiceSettings::Get().clubs = nonsense.Url("");
    ClubsManager::HTTP()->Search({}, {server.get(), [&](const SearchResponse&) { error = "success"; }}, failed);
    EXPECT_TRUE(Until([&] { return !error.empty(); }));
    EXPECT_NE(error, "success");
}

// A service that does what it likes: SocketGuest lets the test speak for it.
struct BadClubService : ClubSession {
    // Static, because the service is registered once per process while fixtures come and go. Each
    // test puts in its own behaviour, and the registered handler calls whatever is set at the time
    // of the visit.
    static inline std::function<void(std::shared_ptr<SocketGuest>)> welcome;
    static inline std::vector<double> visits;
    BadClubService() {
        // The static local makes registration happen with the first fixture only. The time of a
        // visit is noted before the test's behaviour runs, so a connection closed at once is still
        // counted.
        static const bool once = SocketGuest::Serve(
            "wss://bad.localhost/ws", [](const std::shared_ptr<SocketGuest>& guest) { visits.push_back(Time::real), welcome(guest); });
        visits.clear();
        ServiceSettings::Get().clubsSocket = once ? "wss://bad.localhost/ws" : "";
        MakeMember();
    }
    void MakeMember() {                               // he has a club, so he wants to hear
        for (auto* function : {"Clubs.Join"})
            backend->Run({.FunctionName = function, .FunctionParameter = Json(APIRequestData{{}, Json(ApplyRequest{OpenClub()})})});
    }
    // Minutes in which nothing happens pass quickly; while the socket's thread works, time stands almost still.
    template<class F> void WaitLong(F done) {
        // The limit ends the loop even if the condition never comes true, so callers check the
        // result again afterwards. Idle frames of 0.05 seconds cover a 300 second pause in 6000
        // turns.
        for (int i = 0; i < 100'000 && !done(); ++i) {
            const bool works = Line() && (Line()->IsConnected() || Line()->IsConnecting());
            Frames(1, works ? 0.0001f : 0.05f);
            if (works) usleep(100);
        }
    }
    static std::string Frame(Told type, const std::string& content) {
        // The content is pasted in as it stands, so it must already be JSON; tests use this to
        // send well-formed frames with the wrong shape inside.
        return R"({"notificationCode": )" + std::to_string(int(type)) + R"(, "notification": )" + content + "}";
    }
};

TEST_F(BadClubService, ALineThatBreaksAgainAndAgainIsTriedLessAndLessOften) {
    App::focusChanged(true);
    welcome = [](const std::shared_ptr<SocketGuest>& guest) { guest->Close(1006); };
    ClubsManager::EnsureInitialized();
    WaitLong([] { return visits.size() == 7; });
    ASSERT_EQ(visits.size(), 7u);
    for (size_t i = 1; i < visits.size(); ++i) {
        // The base doubles from 10: 10, 20, 40, 80, 160, then 320 cut to 300. A wait may vary from
        // half to one and a half times that, but from the second on it is at least 30. With a
        // second's tolerance, the second gap must lie between 29 and 32, the sixth between 149 and
        // 451.
        const double base = std::min(10 * double(1 << (i - 1)), 300.0), wait = visits[i] - visits[i - 1];
        EXPECT_GE(wait, (i > 1 ? std::max(30.0, base * 0.5) : base * 0.5) - 1) << i;
        EXPECT_LE(wait, std::max(base * 1.5, 31.0) + 1) << i;
    }
}

TEST_F(BadClubService, NonsenseCostsOneLineInTheLogAndTheRestArrives) {
    welcome = [](const std::shared_ptr<SocketGuest>& guest) {
        const std::string line = R"({"id": 7, "content": {"text": "مرحبا"}, "postedAt": 5, "messageCode": 0})";
        for (int i = 0; i < 1000; ++i) {
            // Two of three frames are 100 copies of one byte. The third is a message cut after 20
            // to 59 bytes, before its JSON closes.
            guest->Send(i % 3 ? std::string(100, char(i)) : Frame(Told::Message, line).substr(0, 20 + size_t(i) % 40));
            guest->Send(Frame(Told::Update, "[1, 2]"));
        }
        for (int i = 0; i < 2000; ++i)
            guest->Send(
                Frame(Told::Message, R"({"messageCode": 99, "id": )" + std::to_string(i) + R"(, "postedAt": )" + std::to_string(i) + "}"));
        // The id 1999 was already sent by the loop, so this one must not be counted: 2000 words
        // are expected, not 2001.
        guest->Send(Frame(Told::Message, R"({"id": 1999, "postedAt": 1999})"));              // once more
        guest->Send(Frame(Told::Promoted, R"({"rank": 77})"));
        guest->Send(Frame(Told::Demoted, "{}"));
        // Sent last on purpose. Frames arrive in order, so once "kicked" is heard, everything
        // before it has been dealt with and the count below is final.
        guest->Send(Frame(Told::Kicked, "{}"));
    };
    ClubsManager::EnsureInitialized();
    ASSERT_TRUE(Until([&] { return heard.find("kicked") != heard.npos; }));
    EXPECT_FALSE(ClubsManager::GetClub());
    size_t lines = 0;
    for (size_t at = 0; (at = heard.find("line ", at)) != heard.npos; ++at) ++lines;
    EXPECT_EQ(lines, 2000u) << "none lost, none twice";
    EXPECT_TRUE(Logged("[ClubsWebSocket] HandleMessage failed."));
}

TEST_F(BadClubService, WhatIsStillOnItsWayBringsNobodyBack) {
    std::shared_ptr<SocketGuest> service;
    welcome = [&](const std::shared_ptr<SocketGuest>& guest) { service = guest; };
    ClubsManager::EnsureInitialized();
    ASSERT_TRUE(Until([&] { return bool(service); }));
    const std::string club = ToJson(*ClubsManager::GetClub());
    service->Send(Frame(Told::Update, club));
    service->Send(Frame(Told::Message, R"({"id": 1})"));
    service->Send(Frame(Told::Scored, "{}"));
    // No frame runs between the sends above and this call, so the three notifications meet a
    // player who is already without a club.
    ClubsManager::UpdateClub(nullptr);                // he has just left
    Heard();
    EXPECT_TRUE(Until([&] { return heard.find("place") != heard.npos; }));
    EXPECT_FALSE(ClubsManager::GetClub());
    EXPECT_TRUE(ClubsManager::Messages().empty());
}

TEST_F(BadClubService, WhoLeavesWhileItsLineOpensStaysOutside) {
    std::shared_ptr<SocketGuest> service;
    welcome = [&](const std::shared_ptr<SocketGuest>& guest) { service = guest; };
    ClubsManager::EnsureInitialized();
    ASSERT_TRUE(Until([&] { return bool(service); }));
    // Built while he is still a member but sent after he has left, like a greeting that the
    // service wrote too early. It must not give him the club back.
    const std::string asItWas = ToJson(ConnectionNotification{.user = {.id = 1, .club = ClubsManager::GetClub()}});
    ClubsManager::UpdateClub(nullptr);
    service->Send(Frame(Told::Connection, asItWas));
    EXPECT_TRUE(Until([] { return !Line()->IsConnected() && !Line()->IsConnecting(); })) << "there is nothing more to hear";
    EXPECT_FALSE(ClubsManager::GetClub());

    // Forgets the old connection, so that the wait below can only be ended by a new one.
    service = {};
    ClubsManager::UpdateClub(std::make_shared<Club>(Club{.id = 5}));
    ASSERT_TRUE(Until([&] { return bool(service); }));
    service->Send(Frame(Told::Connection, "{}"));
    EXPECT_TRUE(Until([] { return !ClubsManager::GetClub(); })) << "a new line tells the truth";
}

TEST_F(BadClubService, ALineMayEndAtAnyMoment) {
    using Talk = std::function<void(Peer&, WebSocketPeer)>;
    // Wraps a talk so that it starts only after a completed WebSocket handshake. The talk is
    // captured by copy because the wrapper is called later, from the server.
    auto after = [](Talk talk) { return [=](Peer& peer) { if (WebSocketPeer line{peer, {}}; line.Accept()) talk(peer, line); }; };
    const std::pair<const char*, std::function<void(Peer&)>> ends[] = {{"before a word", [](Peer&) {}},
        {"in the middle of the greeting", [](Peer& peer) { peer.ReadHead(), peer.Write("HTTP/1.1 101 Switch"); }},
        {"after it", after([](Peer&, auto) {})},
        {"in the middle of a message",
            after([](Peer& peer, auto) { peer.Write(WebSocketPeer::Head(WebSocketPeer::Text, 500) + R"({"notificationCode": 1)"); })},
        {"with a frame that there is not", after([](Peer& peer, auto) { peer.Write("\xFF\xFF\xFF\xFF\xFF"); })},
        {"with 100 MB", after([](Peer& peer, auto) {
             // The header announces 104857600 bytes, exactly the hundred pieces of 1 MB that
             // follow. Writing stops early once the client has hung up.
             peer.Write(WebSocketPeer::Head(WebSocketPeer::Text, 100u << 20));
             for (int i = 0; i < 100 && peer.Write(std::string(1u << 20, 'x')); ++i) {}
         })}};
    for (auto& [when, serve] : ends) {
        TestServer server(serve);
        ServiceSettings::Get().clubsSocket = "ws://127.0.0.1:" + std::to_string(server.port) + "/ws";
        auto& line = Node::Make("line").Add<ClubsWebSocket>();
        bool ended = false;
        // Added before Open, so that even a connection that ends immediately is noticed.
        line.Disconnected.Add(&line, [&] { ended = true; });
        line.Open();
        line.SetConnected();
        EXPECT_TRUE(Until([&] { return ended; })) << when;
        EXPECT_TRUE(Logged("[ClubsWebSocket] ws://127.0.0.1")) << when;
        // The callback refers to a flag that lives for one turn of the loop, so the node has to go
        // before the turn ends.
        line.node->Destroy();
    }
}

TEST_F(BadClubService, ARefusedTokenIsReplacedOnceItIsOld) {
    std::vector<std::string> tokens;
    welcome = [&](const std::shared_ptr<SocketGuest>& guest) { tokens.push_back(guest->bearer), guest->Close(1002); };
    ClubsManager::EnsureInitialized();
    // The pauses between eight visits let the token grow old: the second visit still shows the
    // first token, the last one must not.
    WaitLong([&] { return tokens.size() == 8; });
    ASSERT_EQ(tokens.size(), 8u);
    EXPECT_EQ(tokens[0], tokens[1]) << "a young one is only shown again";
    EXPECT_NE(tokens.front(), tokens.back());
}

TEST_F(ClubSession, AnotherPlayerFindsNothingOfTheFirst) {
    Join();
    MakePlayerPastTutorial(*backend, {IdentityKind::Custom, "somebody else"});
    server->RefreshLoginData(backend->LogIn({.identity = {IdentityKind::Custom, "somebody else"}, .titleDataKeys = Datasets::Keys()}));
    // The same server object now holds another player's login. Initialising again must forget the
    // first player's club at once, and loading the new data must not bring it back.
    ClubsManager::Initialize(*server);
    EXPECT_FALSE(ClubsManager::Enabled());
    EXPECT_FALSE(ClubsManager::GetClub());
    ClubsManager::EnsureInitialized();
    ASSERT_TRUE(Until(ClubsManager::Enabled));
    EXPECT_FALSE(ClubsManager::GetClub());
}

TEST(Clubs, PointsAreToldAsTime) {
    // Points are hours, and minutes are cut off, not rounded: 25.999 is one day, one hour and
    // 59.94 minutes, shown as 59.
    struct { float points; const char* text; } cases[] = {{0, "0h 0min"}, {0.5f, "0h 30min"}, {24, "1d 0h 0min"}, {25.999f, "1d 1h 59min"}};
    for (auto& c : cases) EXPECT_EQ(ClubsUtils::GetPointsText(c.points), c.text);
    // The score is in whole seconds. 1.5 and 2.5 both give 2, so halves go to the even neighbour;
    // rounding halves up would make the second one 3.
    EXPECT_EQ(ClubsUtils::GetScore(1.5f / 3600), 2);
    EXPECT_EQ(ClubsUtils::GetScore(2.5f / 3600), 2);
    EXPECT_EQ(ClubsUtils::GetStatusText(ClubStatus(9)), "");
    EXPECT_FALSE(ClubsUtils::GetRoleModel(ClubRole::LEADER).canWriteMessages) << "a role that nobody has told";
}
}  // namespace
