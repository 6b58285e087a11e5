/*
 * Tests the clubs' service from the outside: players call its functions by name, as a game does,
 * and collect what is pushed to them over their lines. ClubService has three players and a fixed
 * clock and random seed. ClubCompany adds the clubs that the catalogue makes up, whose pilots
 * chat, apply and fly by themselves. Moving the clock doesn't change a kept club yet; a player's
 * next call brings it up to date, which is why many tests call Club() after Wait() and ignore the
 * result.
 */
#include "backend/clubs/clubs_host.h"
#include "backend/host/function.h"
#include "backend/requests/flights.h"
#include "backend/requests/messages.h"
#include "backend/world_lookup.h"
#include "backend_test.h"
#include "engine/net/socket_guest.h"

#include <ranges>

namespace {

// The clubs' service with several players, each with what he hears over his line.
struct ClubService : BackendTest {
    // The content stays raw JSON here, because its type depends on the code; each test converts it
    // with As once it knows the kind.
    struct Frame { int notificationCode = 0; Json notification; FIELDS(notificationCode, notification) };
    struct Player {
        std::string name;
        LocalBackend backend;
        // Why the last call was refused, empty if it went through. Each Call overwrites it, also
        // those inside Club() and MemberId(), so it has to be read before the next one.
        std::string refused;
        std::vector<std::pair<ENotificationType, Json>> heard;
        std::shared_ptr<SocketGuest> line = std::make_shared<SocketGuest>();
        int closed = 0;

        explicit Player(const std::string& n) : name(n) {
            backend.LogIn({.identity = {IdentityKind::Custom, name}, .createAccount = true});
            Call("InitPilot", InitPilotRequest{});
            backend.UpdateDisplayName(name);
        }
        // A call can fail in two ways: the function itself breaks off, which gives an empty
        // answer, or it answers without success. In the second case the result is still handed
        // back, next to the text in refused.
        template<class Request = NoParameters> Json Call(const std::string& function, const Request& request = {}) {
            auto result = backend.Run({.FunctionName = function, .FunctionParameter = Json(APIRequestData{{}, Json(request)})});
            refused = result.Error ? result.Error->Message : "";
            if (result.Error) return {};
            const auto answer = result.FunctionResult.As<APIResponseSuccessData>();
            if (!answer.Success) refused = PlainText(answer.Error);
            return answer.Result;
        }
        void Connect(std::optional<std::string> token = {}) {
            // Without a token he logs in to the clubs and uses the one he gets; a given one is
            // passed on as it is, so a test can try a wrong one.
            line->bearer = token ? *token : Call("Clubs.User.Login").As<LoginResponse>().token;
            // Send and Close have to be set before Welcome, which may use them at once: tests look
            // at heard and closed right after Connect. Both hold this, so a Player must not be
            // moved or copied once connected.
            line->Send = [this](const std::string& text) {
                const auto frame = ParseJson<Frame>(text);
                heard.emplace_back(ENotificationType(frame.notificationCode), frame.notification);
            };
            line->Close = [this](int code) { closed = code; };
            ClubsLines::Instance().Welcome(line);
        }
        ClubPtr Club() { return Call("Clubs.User.Update").As<User>().club; }
        int64_t MemberId() {
            // The loop keeps its own pointer to the club, so the members live as long as they are
            // looked at. He has to be in a club; 0 means that no member bears his name.
            for (auto club = Club(); auto& member : club->members)
                if (member.nickname == name) return member.id;
            return 0;
        }
        // Asking for one kind throws away the others as well. Whoever needs the content of a
        // message, or a second kind from the same batch, has to look into heard first.
        bool Heard(ENotificationType type) {          // since it was last asked
            const bool found = std::ranges::find(heard, type, [](auto& one) { return one.first; }) != heard.end();
            heard.clear();
            return found;
        }
    };
    Player ann{"Ann"}, ben{"Ben"}, cleo{"Cleo"};
    // FoundClub sets it; ClubCompany starts at 1 instead and searches upwards. Kept() and
    // Messages() look at this one.
    int64_t club = 0;                                 // Ann's

    ClubService() {
        Frames(2);                                    // their names are stored
        // The same seed in each test, set after the logins, so that their draws don't shift what
        // follows.
        Random::Shared() = Random(5);
        // 4 January 2100, 00:00 UTC.
        constexpr int64_t aMonday = 4'102'704'000;    // of 2100, as it begins: who is awake depends on the hour
        backend->SkipTime(aMonday - backend->Now());
        // Ben and Cleo get nothing, which the test for a founder without money relies on.
        ann.backend.Work(ann.backend.Player().id, [](HostPlayer& player) { player.Give(CurrencyType::HC, 1000); });
    }
    void FoundClub(ClubStatus status = ClubStatus::OPEN) {
        // If this fails, the assertion leaves just this helper: the test goes on with club still
        // 0.
        const auto made = ann.Call("Clubs.Create", CreateRequest{.name = "Sky Crew", .logo = "cat", .status = status, .countryCode = "DE"})
                              .As<CreateResponse>();
        ASSERT_TRUE(made.club) << ann.refused;
        club = made.club->id;
    }
    // Ann is the one who asks, so it works as long as she leads the club.
    void SetRole(Player& player, ClubRole role) { ann.Call("Clubs.Member.ChangeRole", ChangeRoleRequest{player.MemberId(), role}); }
    // Returns a copy that doesn't follow later calls, so tests ask anew after each step. Unlike
    // Club(), it looks at what is stored without a player's call, and it throws if the club is
    // gone.
    KeptClub Kept() {
        HostPlayer nobody = backend->Player();
        return ClubsHost::AllKept(nobody).at(club);
    }
    std::vector<Message> Messages() { return Kept().messages; }
    void Wait(int seconds) { backend->SkipTime(seconds); }
};

TEST_F(ClubService, AClubIsFoundedForMoneyUnderANameOfItsOwn) {
    using enum ClubError;
    const int before = ann.backend.Player().Has(CurrencyType::HC);
    auto create = [&](const std::string& name) {
        return ann.Call("Clubs.Create", CreateRequest{.name = name, .countryCode = "DE"}).As<CreateResponse>();
    };
    // Nobody has founded a club in this test yet, so the name can only belong to one that was
    // there from the start.
    EXPECT_EQ(create("amber WINGS").status, ClubNameTaken);
    // The second name has six characters, but two without the spaces around it, and is refused
    // like the first.
    for (const std::string name : {"ab", "  ab  ", "a name that is much longer than any club may have"}) {
        EXPECT_FALSE(create(name).club) << name;
        EXPECT_NE(ann.refused, "") << name;
    }
    EXPECT_EQ(ann.backend.Player().Has(CurrencyType::HC), before) << "nothing was founded";

    const auto made = create("空の仲間");              // any script
    ASSERT_TRUE(made.club);
    EXPECT_EQ(made.club->members.at(0).role, ClubRole::LEADER);
    // The price is read from the settings, so the test holds when it changes.
    EXPECT_EQ(ann.backend.Player().Has(CurrencyType::HC), before - ann.backend.titles.clubSettingsData->CreateCost());
    create("Another one");
    EXPECT_NE(ann.refused, "") << "one club at a time";
    ben.Call("Clubs.Create", CreateRequest{.name = "Ben's club"});
    EXPECT_NE(ben.refused, "") << "no money, no club";
    EXPECT_FALSE(ben.Club());
}

// Many clubs have as many hours as a new one: none.
TEST_F(ClubService, AClubHasOnePlaceWhereverItIsAsked) {
    FoundClub();
    ann.backend.Work(ann.backend.Player().id, [&](HostPlayer& player) {
        ClubsHost clubs(player);
        const int season = clubs.season.seasonNumber;
        // The place as the ranking's page shows it, to be compared with the one that PlaceOf finds
        // on its own way.
        auto placeIn = [&](int which) {
            return clubs.catalogue->GetRanking(ClubsHost::AllKept(player), which, 0, club, clubs.now).currentClub.rank;
        };
        EXPECT_EQ(clubs.PlaceOf(clubs.Find(club)).rank, placeIn(season));
        EXPECT_GT(placeIn(season), 1);
        // Rank 0 stands for no place at all, so a real place is 1 or more.
        EXPECT_EQ(placeIn(season - 1), 0) << "it wasn't there yet";

        // Others land while he turns the pages.
        auto hoursAt = [&](int64_t now) {
            std::vector<float> hours;
            for (auto& other : clubs.catalogue->Places({}, clubs.season, now)) hours.push_back(other.points);
            return hours;
        };
        // Points are counted once an hour. From the last count on, the list stays the same for
        // 3599 seconds and differs at 3600, so pages that are turned within the hour fit together.
        const int64_t counted = clubs.catalogue->LastCount(clubs.season, clubs.now);
        EXPECT_EQ(hoursAt(counted), hoursAt(counted + 3599));
        EXPECT_NE(hoursAt(counted), hoursAt(counted + 3600));
    });
}

TEST_F(ClubService, ARoleMayDoWhatItMayAndNothingElse) {
    FoundClub();
    ben.Call("Clubs.Join", ApplyRequest{club});
    cleo.Call("Clubs.Join", ApplyRequest{club});
    const int64_t leader = ann.MemberId(), other = cleo.MemberId();
    // Each row names the lowest role that may make the call. Ben tries them all in both roles: as
    // an officer he may mute, from OFFICER, but not update the club, from LEADER. Nobody has
    // applied, yet Accept and Reject must not be refused to an officer, as an application that
    // isn't there is no matter of rights.
    struct { const char* function; std::string request; ClubRole from; } rights[] = {
        {"Clubs.Chat.Write", ToJson(MessageRequest{"Hi"}), ClubRole::MEMBER},
        {"Clubs.UpdateAnnouncement", ToJson(ChangeAnnouncementRequest{"Hi"}), ClubRole::OFFICER},
        {"Clubs.Applications.Accept", ToJson(ApplicationRequest{1}), ClubRole::OFFICER},
        {"Clubs.Applications.Reject", ToJson(ApplicationRequest{1}), ClubRole::OFFICER},
        {"Clubs.Member.Mute", ToJson(MuteRequest{other}), ClubRole::OFFICER},
        {"Clubs.Member.Unmute", ToJson(MuteRequest{other}), ClubRole::OFFICER},
        {"Clubs.Member.ChangeRole", ToJson(ChangeRoleRequest{other, ClubRole::OFFICER}), ClubRole::LEADER},
        {"Clubs.Update", ToJson(UpdateRequest{.description = "Hi"}), ClubRole::LEADER},
        {"Clubs.DeleteClub", "{}", ClubRole::LEADER}};
    for (ClubRole role : {ClubRole::OFFICER, ClubRole::MEMBER}) {        // the second time the right was taken away just before
        SetRole(ben, role);
        for (auto& right : rights) {
            ben.Call(right.function, Json::Of(right.request));
            // Relies on the order of the enum, in which a higher role has a higher value.
            EXPECT_EQ(ben.refused.empty(), role >= right.from) << right.function << " as " << Name(role) << ": " << ben.refused;
        }
        ben.Call("Clubs.Member.Kick", RemoveRequest{leader});
        EXPECT_NE(ben.refused, "") << "nobody removes who stands above him";
        ben.Call("Clubs.Member.Kick", RemoveRequest{ben.MemberId()});
        EXPECT_NE(ben.refused, "") << "or himself";
    }
    // A number that is no role at all is refused even to the leader.
    ann.Call("Clubs.Member.ChangeRole", ChangeRoleRequest{other, ClubRole(7)});
    EXPECT_NE(ann.refused, "");

    // Who leads hands over, and is an officer from then on.
    SetRole(ben, ClubRole::LEADER);
    ann.Call("Clubs.DeleteClub");
    EXPECT_NE(ann.refused, "");
    // Handing over must not leave two leaders, or none.
    EXPECT_EQ(std::ranges::count(ann.Club()->members, ClubRole::LEADER, &Member::role), 1);
}

TEST_F(ClubService, MembersHearWhatHappensAtOnce) {
    using enum ENotificationType;
    FoundClub(ClubStatus::INVITE_ONLY);
    // Cleo stays without a line until the end, where she tries a wrong token.
    for (auto* player : {&ann, &ben}) player->Connect();
    EXPECT_TRUE(ann.Heard(Connection));
    const auto asked = ben.Call("Clubs.Applications.Send", ApplyRequest{club}).As<UserApplication>();
    EXPECT_TRUE(ann.Heard(Request));
    // Asking again gives back the application that is already there, under the same number.
    EXPECT_EQ(ben.Call("Clubs.Applications.Send", ApplyRequest{club}).As<UserApplication>().applicationId, asked.applicationId)
        << "once is enough";
    ann.Call("Clubs.Applications.Accept", ApplicationRequest{asked.applicationId});
    // Searched for before Heard(Accepted) below, which empties the list.
    const auto place = std::ranges::find(ben.heard, Scored, [](auto& one) { return one.first; });
    ASSERT_NE(place, ben.heard.end());
    EXPECT_GT(place->second.As<ScoredNotification>().clubRanking.rank, 0) << "his page shows it at once";
    EXPECT_TRUE(ben.Heard(Accepted));
    EXPECT_EQ(Kept().messages.back().content.As<MemberAcceptedMessage>().approver, "Ann");
    // The application was used up by the first Accept. The second one reports that as a status in
    // its answer.
    EXPECT_EQ(ann.Call("Clubs.Applications.Accept", ApplicationRequest{asked.applicationId}).As<AcceptResponse>().status,
        ClubError::ApplicationError);

    // The writer has shown his line already; all others hear it.
    ann.heard.clear(), ben.heard.clear();
    const auto line = ben.Call("Clubs.Chat.Write", MessageRequest{"<b>مرحبا</b> 👋"}).As<game::Message>();
    EXPECT_FALSE(ben.Heard(ENotificationType::Message));
    // Exactly one message, so nothing else was sent along with the line.
    ASSERT_EQ(ann.heard.size(), 1u);
    EXPECT_EQ(ann.heard[0].second.As<game::Message>().content.As<PlayerMessage>().text, "<b>مرحبا</b> 👋");
    EXPECT_EQ(ann.heard[0].second.As<game::Message>().id, line.id);

    ann.Call("Clubs.Member.Mute", MuteRequest{ben.MemberId()});
    ben.Call("Clubs.Chat.Write", MessageRequest{"Am I muted?"});
    EXPECT_NE(ben.refused, "");
    ann.heard.clear();
    ben.Call("Clubs.Chat.Write", MessageRequest{std::string(201, 'x')});
    EXPECT_TRUE(ann.heard.empty()) << "a refused call tells nobody anything";

    SetRole(ben, ClubRole::OFFICER);
    EXPECT_TRUE(ben.Heard(Promoted));
    SetRole(ben, ClubRole::MEMBER);
    EXPECT_TRUE(ben.Heard(Demoted));
    ann.Call("Clubs.Member.Kick", RemoveRequest{ben.MemberId()});
    EXPECT_TRUE(ben.Heard(Kicked));
    EXPECT_FALSE(ben.Club());

    cleo.Connect("somebody else's");
    // closed starts at 0, so this shows that the line was ended from the other side.
    EXPECT_EQ(cleo.closed, 1002);
}

// So the club's page promises, and the pilot's own shows them.
TEST_F(ClubService, EveryMinuteInTheAirCountsHoweverItEnds) {
    FoundClub();
    for (bool crashed : {false, true})
        ann.backend.Work(ann.backend.Player().id, [=](HostPlayer& player) {
            HostHooks::Fly(player, {.AirplaneID = "A320", .AirportID = "EGLL", .Seconds = 1800, .Crashed = crashed});
        });
    // Twice 1800 seconds make one hour, and an hour is one point. Without the crashed flight it
    // would be half a point.
    EXPECT_EQ(ann.Club()->points, 1);
    EXPECT_EQ((*ann.backend.Player().Statistics)["FlightTime"], 3600);
}

// They congratulate him an hour later, and the clubs' page was not open in between.
TEST_F(ClubService, WhoIsRenamedIsCalledByHisNewName) {
    FoundClub();
    ann.backend.UpdateDisplayName("Kestrel");
    // The new name has to be stored before the club is told to fetch it.
    Frames(2);
    ann.Call("DisplayNameChanged");
    EXPECT_EQ(ann.refused, "");
    // Looked up by the player's id, as ann.name is still the old one and MemberId() would find
    // nobody.
    EXPECT_EQ(Kept().FindAccount(ann.backend.Player().id)->nickname, "Kestrel");
}

TEST_F(ClubService, WhoWasTakenWhileHeWasAwayHearsItOnce) {
    using enum ENotificationType;
    FoundClub(ClubStatus::INVITE_ONLY);
    const auto asked = ben.Call("Clubs.Applications.Send", ApplyRequest{club}).As<UserApplication>();
    ann.Call("Clubs.Applications.Accept", ApplicationRequest{asked.applicationId});
    // His first line is opened after he was accepted, so the news had to be kept for him.
    ben.Connect();
    std::vector<ENotificationType> kinds;
    for (auto& [kind, what] : ben.heard) kinds.push_back(kind);
    // The order counts, too. Messages is the kind of notification here; the using enum hides the
    // fixture's method of that name.
    EXPECT_EQ(kinds, (std::vector{Connection, Accepted, Messages}));

    ben.heard.clear();
    ben.Connect();
    EXPECT_FALSE(ben.Heard(Accepted));
}

// His page shows what he was told, so it has to come with the news.
TEST_F(ClubService, WhoComesOrRisesIsToldWhatHeSeesFromNowOn) {
    using enum ENotificationType;
    FoundClub();
    ben.Connect();                                    // he has asked another club
    ben.heard.clear();
    ben.Call("Clubs.Join", ApplyRequest{club});
    EXPECT_TRUE(ben.Heard(ENotificationType::Messages));

    // Closed to free joining after Ben is in, so that Cleo's wish becomes an application that
    // waits.
    ann.Call("Clubs.Update", UpdateRequest{.status = ClubStatus::INVITE_ONLY});
    const auto asked = cleo.Call("Clubs.Applications.Send", ApplyRequest{club}).As<UserApplication>();
    ben.heard.clear();
    // An officer may decide on applications, so the open ones are sent to him along with the
    // promotion.
    SetRole(ben, ClubRole::OFFICER);
    const auto requests = std::ranges::find(ben.heard, Requests, [](auto& one) { return one.first; });
    ASSERT_NE(requests, ben.heard.end());
    EXPECT_EQ(requests->second.As<RequestsNotification>().applications.at(0).applicationId, asked.applicationId);

    // Nobody more fits in, so Cleo waits on.
    ann.backend.Work("", [&](HostPlayer& nobody) {
        ClubsHost clubs(nobody);
        auto& full = clubs.Find(club);
        // Made-up pilots numbered from 1 are let in until no place is left, whatever the limit is.
        for (int pilot = 1; !ClubsHost::IsFull(full); ++pilot) clubs.Admit(full, {.pilot = pilot});
    });
    ben.Call("Clubs.Applications.Accept", ApplicationRequest{asked.applicationId});
    EXPECT_NE(ben.refused, "");
    // The refused Accept must not use up the application.
    EXPECT_EQ(Kept().requests.size(), 1u);
}

TEST_F(ClubService, AClubGoesWithItsLastMemberAndElseOnToTheNext) {
    FoundClub();
    ben.Call("Clubs.Join", ApplyRequest{club});
    cleo.Call("Clubs.Join", ApplyRequest{club});
    // Ben joined before Cleo, so her rank has to be what decides when Ann leaves.
    SetRole(cleo, ClubRole::OFFICER);
    cleo.Connect();
    cleo.heard.clear();
    ann.Call("Clubs.Leave");
    EXPECT_TRUE(cleo.Heard(ENotificationType::Promoted)) << "the officer, though the member was there before";
    ben.Call("DeleteUser");                           // his account is gone, so he is, too
    EXPECT_EQ(std::ranges::count_if(cleo.Club()->members, [](auto& member) { return member.nickname == "Ben"; }), 0);
    // Others may have joined the open club by themselves. Cleo leads now and removes them, to be
    // the last one. The loop runs over a copy, so the kicks don't disturb it.
    for (auto members = cleo.Club()->members; auto& member : members)
        if (member.nickname != "Cleo") cleo.Call("Clubs.Member.Kick", RemoveRequest{member.id});
    cleo.Call("Clubs.Leave");
    EXPECT_FALSE(cleo.Club());
    // The club is open, so she is refused because it no longer exists.
    ann.Call("Clubs.Join", ApplyRequest{club});
    EXPECT_NE(ann.refused, "");
}

// ---- Company ------------------------------------------------------------------------------------------------------------------
struct ClubCompany : ClubService {
    // Tells what a made-up club is like before anybody has touched it, and when its pilots are
    // awake.
    std::shared_ptr<const ClubsCatalogue> catalogue = ClubsLines::Instance().Catalogue(backend->titles);
    ClubCompany() { club = 1; }
    // Goes up from club 1 to the first one that is open and has 12 members or more, so that there
    // are enough to talk.
    void Join() {
        while (catalogue->MakeClub(int(club)).status != ClubStatus::OPEN || catalogue->MakeClub(int(club)).members.size() < 12) ++club;
        ann.Call("Clubs.Join", ApplyRequest{club});
        ASSERT_EQ(ann.refused, "");
        WaitForEvening();
    }
    // Moves on by the hour until nine of the club's first members are awake, for two days at most.
    // Pilots who sleep don't write, so a test for answers would depend on the hour otherwise.
    void WaitForEvening() {                           // there
        auto members = catalogue->MakeClub(int(club)).members;
        auto awake = [&] {
            return std::ranges::count_if(members, [&](auto& member) { return catalogue->IsAwake(member.pilot, backend->Now()); });
        };
        for (int hours = 0; hours < 48 && awake() < 9; ++hours) Wait(3600);
    }
    // The lines newer than the given message in one text, each followed by a space. A test can
    // therefore count the spaces to count the lines, as long as these have none inside.
    std::string Said(int64_t after) {                 // by others than Ann
        std::string said;
        for (auto& message : Messages())
            if (auto line = message.content.As<PlayerMessage>();
                message.id > after && message.messageCode == EMessageType::PlayerMessage && line.postedBy.nickname != "Ann")
                said += line.text + ' ';
        return said;
    }
    // Writes the same line up to 20 times, ten minutes apart, until somebody answers it. An empty
    // result means that nobody did, and the caller's search for a topic then fails.
    std::string AnswerTo(const std::string& text) {
        for (int tries = 0; tries < 20; ++tries) {     // some lines get none
            const auto line = ann.Call("Clubs.Chat.Write", MessageRequest{text}).As<Message>();
            EXPECT_EQ(Said(line.id), "") << "nobody types that fast";
            Wait(600);
            // The answers are written when somebody calls, not by the passing time.
            ann.Club();
            const std::string said = Said(line.id);
            // Small talk may fall into the same ten minutes. Such a round is dropped as a whole,
            // since it can't be told what was the answer.
            if (said.find("club_chat") == said.npos && !said.empty()) return said;
        }
        return {};
    }
};

// He read how many there are before he joined. Some talk of today waits for him, but nobody took the last place meanwhile.
TEST_F(ClubCompany, WhoJoinsIsOneMore) {
    // Clubs that are closed or full are passed over without being counted, so 30 are really
    // joined.
    for (int joined = 0; joined < 30; ++club) {
        const KeptClub before = catalogue->MakeClub(int(club));
        if (before.status != ClubStatus::OPEN || ClubsHost::IsFull(before)) continue;
        ann.Call("Clubs.Join", ApplyRequest{club});
        ASSERT_EQ(ann.refused, "") << before.name;
        EXPECT_EQ(ann.Club()->members.size(), before.members.size() + 1) << before.name;
        // He can be in one club at a time, so he has to leave before the next.
        ann.Call("Clubs.Leave");
        ++joined;
    }
}

TEST_F(ClubCompany, MembersAnswerWhatWasWritten) {
    Join();
    struct { const char *text, *topic; } lines[] = {
        {"Hello everybody!", "club_hello"},           {"Hallo, wie geht's euch?", "club_howareyou"}, {"Gracias a todos", "club_thanks"},
        {"Наконец сдал экзамен!", "club_cheer"},      {"墜落しちゃった", "club_sorrow"},             {"Dobranoc", "club_bye"},
        {"Ich bin im Sturm gelandet!", "club_storm"}, {"Was für ein Wetter", "club_weather"},
        {"How do I land in crosswind?", "club_help"}, {"Was there a highway here?", "club_question"}};
    for (auto& line : lines) {
        EXPECT_NE(AnswerTo(line.text).find(line.topic), std::string::npos) << line.text;
        // The tries can take up to 20 times 600 seconds, over three hours, after which many may be
        // asleep.
        WaitForEvening();
    }
}

TEST_F(ClubCompany, AFloodOfLinesGetsAFewAnswers) {
    Join();
    // Lines up to here were there before the flood and don't count as answers.
    const int64_t first = Kept().lastId;
    for (int i = 0; i < 100; ++i) ann.Call("Clubs.Chat.Write", MessageRequest{"hello " + std::to_string(i)});
    // A club keeps its last 50 lines at most, so half of the flood is gone already.
    EXPECT_LE(Messages().size(), 50u);
    Wait(1800);
    ann.Club();
    const std::string said = Said(first);
    // One space per line, so between one and five answers to a hundred greetings.
    EXPECT_LE(std::ranges::count(said, ' '), 5);
    EXPECT_GE(std::ranges::count(said, ' '), 1);
}

TEST_F(ClubCompany, ALandingInAStormIsTalkedAbout) {
    Join();
    // The weather is a function that can be replaced, and it is shared by other tests. It is put
    // back at the end; the checks until then are EXPECTs, which don't leave the test early.
    const auto usual = WorldLookup::IsStormy;
    WorldLookup::IsStormy = [] { return true; };
    const float before = ann.Club()->points;
    ann.Connect();
    std::string said;
    // Not every landing is talked about, so there are up to four.
    for (int flights = 0; flights < 4 && said.find("club_storm") == said.npos; ++flights) {
        const int64_t last = Kept().lastId;
        ann.heard.clear();
        ann.backend.Work(ann.backend.Player().id, [](HostPlayer& player) {
            HostHooks::Fly(player, {.AirplaneID = "A320", .AirportID = "EGLL", .Type = RW_FlightActivityType::LANDING, .Seconds = 1800});
        });
        EXPECT_TRUE(ann.Heard(ENotificationType::Scored));
        Wait(400);
        ann.Club();
        said = Said(last);
    }
    EXPECT_NE(said.find("club_storm"), std::string::npos);
    // Even a single flight of 1800 seconds brings half a point.
    EXPECT_GE(ann.Club()->points, before + 0.5f) << "and each hour counts";
    WorldLookup::IsStormy = usual;
}

// TALK=1 prints it.
TEST_F(ClubCompany, TwoWeeksInAClubAreLively) {
    Join();
    // By number, because the club forgets old lines: it is read every six hours, 56 times in all,
    // and a line that is seen again is not added twice.
    std::map<int64_t, Message> all;
    for (int hours = 0; hours < 14 * 24; hours += 6) {
        Wait(6 * 3600);
        ann.Club();
        for (auto& message : Messages()) all.emplace(message.id, message);
    }
    int lines = 0, asleep = 0;
    std::map<std::string, int> said;
    for (auto& [id, message] : all) {
        if (std::getenv("TALK"))
            std::printf(
                "%s  %s\n", ToText(DateTime::FromUnix(double(message.postedAt)), "ddd HH:mm").c_str(), message.content.Text().c_str());
        if (message.messageCode != EMessageType::PlayerMessage) continue;
        const auto line = message.content.As<PlayerMessage>();
        ++lines, ++said[line.text];
        // The number of a made-up pilot is his user id less 1,000,000,000, so 1,000,000,042 is
        // pilot 42. A line counts as written asleep if he slept both then and an hour before; one
        // who has just gone to bed is let through.
        asleep += !catalogue->IsAwake(int(line.postedBy.userId - 1'000'000'000), message.postedAt - 3600) &&
            !catalogue->IsAwake(int(line.postedBy.userId - 1'000'000'000), message.postedAt);
    }
    EXPECT_GE(lines, 30);
    EXPECT_LE(lines, 250);
    EXPECT_EQ(asleep, 0);
    // Nobody should notice that the lines come from a limited stock.
    for (auto& [line, times] : said) EXPECT_LE(times, 7) << line;
    EXPECT_GE(Kept().members.size(), 8u);
}

TEST_F(ClubCompany, ANewClubFindsMembersAndAnAskingOneItsClub) {
    FoundClub();
    Wait(2 * 86400);
    // Ann and at least three who came by themselves.
    EXPECT_GE(ann.Club()->members.size(), 4u);

    ann.Call("Clubs.Update", UpdateRequest{.status = ClubStatus::INVITE_ONLY});
    // Applications arrive as the days pass, but a call is needed each day for them to be stored.
    for (int days = 0; days < 30 && Kept().requests.size() < 3; ++days) Wait(86400), ann.Club();
    ann.Connect();
    // Her first line in this test, so the first message is the greeting, and it brings the open
    // applications.
    const auto requests = ann.heard.at(0).second.As<ConnectionNotification>().clubApplications;
    EXPECT_GT(std::ranges::max(requests, {}, [](auto& one) { return one.user.points; }).user.points, 1) << "she sees who flies";

    int64_t asked = 1;
    // Looks for a club that wants to be asked and has 15 members at most, so that a refusal isn't
    // due to a lack of room.
    while (catalogue->MakeClub(int(asked)).status != ClubStatus::INVITE_ONLY || catalogue->MakeClub(int(asked)).members.size() > 15)
        ++asked;
    bool answered = false;
    for (int tries = 0; tries < 9 && !answered; ++tries) {               // some refuse
        ben.Call("Clubs.Applications.Send", ApplyRequest{asked});
        ASSERT_EQ(ben.refused, "");
        Wait(24 * 3600);
        const auto info = ben.Call("Clubs.User.Login").As<LoginResponse>().info;
        // After a day the club has decided: whether he was taken or refused, nothing is left open.
        EXPECT_TRUE(info.sentApplications.empty());
        EXPECT_EQ(bool(info.club), bool(ben.Club())) << "the very first answer knows it";
        answered = info.club.has_value();
    }
    EXPECT_TRUE(answered);
    ben.Connect();
    // Ben had no line until now, so the news of his being accepted has waited for him.
    EXPECT_TRUE(ben.Heard(ENotificationType::Accepted));
}

TEST_F(ClubCompany, ASeasonEndsWithAPlaceAndAPrizeForWhoFlew) {
    Join();
    // The second in the list is the running season; its end is waited for below.
    const int season = ann.Call("Clubs.User.Login").As<LoginResponse>().info.seasonInfo.seasons.at(1).seasonNumber;
    // Four hours give four points, enough for a place, a prize and the role of an officer.
    ann.backend.Work(ann.backend.Player().id,
        [](HostPlayer& player) { HostHooks::Fly(player, {.AirplaneID = "A320", .AirportID = "EGLL", .Seconds = 4 * 3600}); });
    ann.Connect();
    ann.heard.clear();
    // A minute past the end, so that the next call is the first one in the new season.
    Wait(int(catalogue->SeasonOf(season).activeUntil - backend->Now()) + 60);
    // the first that a game asks for
    const auto letters = ann.Call("Messages.Placement.GetMessages", MessagesForPlacementRequest{1}).As<MessagesForPlacementData>();
    const auto me = ann.Call("Clubs.User.Update").As<User>();
    // The points start again from nothing; what she reached is kept in lastSeason.
    EXPECT_EQ(me.points, 0);
    const auto begun = std::ranges::find(ann.heard, ENotificationType::Scored, [](auto& one) { return one.first; });
    ASSERT_NE(begun, ann.heard.end()) << "her game shows the new season, too";
    EXPECT_GT(begun->second.As<ScoredNotification>().clubRanking.rank, 3) << "without a medal before she has flown";
    EXPECT_GT(Kept().lastSeason.rank, 0);
    EXPECT_EQ(std::ranges::find(me.club->members, "Ann", &Member::nickname)->role, ClubRole::OFFICER) << "who flies a lot is relied upon";

    ASSERT_FALSE(letters.MessageIds.empty());
    const int before = ann.backend.Player().Has(CurrencyType::HC);
    ann.Call("Messages.ClaimRewards", MessageClaimRequest{letters.MessageIds[0]});
    EXPECT_GT(ann.backend.Player().Has(CurrencyType::HC), before);
    ann.Call("Messages.ClaimRewards", MessageClaimRequest{letters.MessageIds[0]});
    EXPECT_NE(ann.refused, "") << "once";
    Wait(60 * 86400);                                 // nobody looked for four seasons
    // Still the season after hers, as nobody has called since. The next call has to catch up on
    // all that were missed in one go.
    EXPECT_EQ(Kept().season, season + 1);
    ann.Club();
    EXPECT_EQ(Kept().season, catalogue->SeasonAt(backend->Now()));
}
}  // namespace
