#include "backend/host/function.h"
#include "foundation/feature_manager.h"
#include "pages/clubs/clubs_chat.h"
#include "pages/clubs/clubs_content.h"
#include "pages/clubs/clubs_create.h"
#include "pages/clubs/clubs_info.h"
#include "services/service_settings.h"
#include "stranger.h"
using namespace game;

// The pages alone: what the service says is written here.
struct ClubPages : Stranger {
    using Functions = std::map<std::string, ServerFunction::Run, std::less<>>;
    const Functions real = ServerFunction::All();
    ~ClubPages() override { ServerFunction::All() = real; }

    template<class T> static void Answer(const char* function, T answer) { ServerFunction::All()[function] = [answer](HostPlayer&, const Json&) { return Json(answer); }; }
    static void Refuse(const char* function) { ServerFunction::All()[function] = [](HostPlayer& player, const Json&) -> Json { player.Refuse("no"); return {}; }; }

    static constexpr int64_t Own = 7;                  // the player's user id
    static Club Otters(ClubRole role) {
        Club club{.id = 1, .name = "Sky Otters", .logo = "paw", .description = "We fly the small fields, in any weather, and land with dry feet.",
                  .announcement = "The season ends on Sunday. Every hour in the air counts, short flights too!", .countryCode = "pt", .points = 312.4f};
        const char* names[] = {"Ada", "Kestrel", "Tailwind", "Nordwind", "Maple 21", "Polar Fox", "Ines M.", "Condor", "Postman"};
        for (int i = 0; i < 9; ++i)
            club.members.push_back({.id = 100 + i, .userId = 20 + i, .nickname = names[i], .rank = 1 + i % 4, .level = 34 - 3 * i, .role = i ? i < 2 ? ClubRole::OFFICER : ClubRole::MEMBER : ClubRole::LEADER, .points = 62.f - 7 * float(i)});
        club.members[2].userId = Own, club.members[2].role = role;
        return club;
    }
    static RolesModel Roles() { return {{{0}, {1, true, true, true, true, false, true}, {2, true, true, true, true, true, true}}}; }
    void Enter(ClubPtr club = {}) {
        const int64_t now = int64_t(DateTime::UtcNow().Unix());
        LoginResponse login{"token", {.user = UserInfo{Own}, .rolesModel = Roles(), .seasonInfo = {{{1, 1, now - 900'000, now - 300'000}, {2, 2, now - 300'000, now + 200'000}}, {14, 312.4f}}}};
        Answer("Clubs.User.Login", login);
        ReachHome();
        Speak();
        Frames(60);
        FeatureManager::HasClubs = true;
        ClubsManager::EnsureInitialized();
        ASSERT_TRUE(Until(ClubsManager::Enabled));
        if (club) ClubsManager::UpdateClub(club);
        ClubsContent::Open(*ui());
        Frames(40);
    }
    static Message Says(int64_t id, const Member& member, const std::string& text) {
        const int64_t now = int64_t(DateTime::UtcNow().Unix());
        return {id, Json(PlayerMessage{{member.userId, member.nickname, "", member.role}, text, now}), now, EMessageType::PlayerMessage};
    }
};

// The ranking and what a search finds.
static const bool answersHttp = WebRequest::Serve([](const WebRequest& request) -> std::optional<Task<WebRequest::Answer>> {
    if (!request.url.starts_with("https://clubs-of-the-test.localhost")) return {};
    const char* names[] = {"Polar Stars", "Night Owls", "Green Wings", "Afterburners", "Frostbite Air", "Flying Fish", "Alley Cats", "Harbour Lights", "Rubber Ducks", "Wwwwwwwwwwwwwwwwwwww"};
    const char *logos[] = {"star", "owl", "leaf", "rocket", "snow", "fish", "cat", "anchor", "duck", "../../secret"}, *countries[] = {"no", "gb", "ca", "us", "fi", "jp", "br", "de", "nl", "??"};
    std::vector<RankingClub> clubs;
    for (int i = 0; i < 10; ++i)
        clubs.push_back({{i + 1, 1388.4f - 90 * float(i)}, {.id = 10 + i, .name = names[i], .logo = logos[i], .description = "We fly.", .countryCode = countries[i], .status = ClubStatus(i % 3), .points = 1400.f - 90 * float(i), .members = std::vector<Member>(size_t(20 - i), Member{.nickname = "Somebody"})}});
    return [](std::string body) -> Task<WebRequest::Answer> { co_return WebRequest::Answer{200, body}; }(ToJson(ClubsHttpResponse<RankingResponse>{{2, {14, 312.4f}, clubs}}));
});

TEST_F(ClubPages, Look) {
    ServiceSettings::Get().clubs = ServiceSettings::Get().clubsDebug = "https://clubs-of-the-test.localhost";
    auto club = std::make_shared<Club>(Otters(ClubRole::LEADER));
    Enter(club);
    auto see = [&](const char* name) { Frames(40), Picture(name); };
    see("info");
    auto row = [](int i) { return Node::FindAll<ClubsInfoMemberRow>()[size_t(i)]->node; };
    Touch(*row(4)->Find("End/Manage")); see("actions");
    Tap("Remove"); see("remove");
    Tap("Cancel");
    Touch(*row(1)->Find("End/Manage")); Tap("Hand over"); see("transfer");
    Back();
    int64_t id = 1;
    auto& all = ClubsManager::Messages();
    all = {Says(id++, club->members[3], "Six hours today. My best week so far."), Says(id++, club->members[1], "Who flies the night mail with me?"),
           {id++, Json(MemberJoinedMessage{"Ada"}), 0, EMessageType::MemberJoined}, Says(id++, club->members[0], "I have twenty minutes. Oslo first? <b>Bold</b> <sprite name=coin> https://evil.example/x.png 🛩️ שלום مرحبا สวัสดี 你好"), Says(id++, club->members[2], "Count me in.")};
    Tap("Chat"); see("chat");
    Touch(*Node::FindFirst<ClubsChat>()->node->Find("Side/Announcement/Head/Edit")); see("announcement");
    Back();
    Tap("Ranking"); see("ranking");
    Tap("Frostbite"); see("other club");
    Tap("Settings");
    for (int i = 0; i < 4; ++i) ClubsManager::AppendRequest({i + 1, {.id = i, .nickname = i ? "Condor" : "A pilot with a long name", .level = 23, .rank = i + 1, .points = 96}, 0});
    see("settings");
    ClubsManager::UpdateClub(nullptr); see("search");
    Tap("Why a club?"); see("perks");
    Back(); Tap("Club rules"); see("rules");
    Back(); Tap("Filters"); see("filters");
    Back(); Tap("Create"); see("create");
    Touch(*Node::FindFirst<ClubsCreate>()->node->Find("Side/Stage/Badge/Edit")); see("badges");
    Back(); Touch(*Node::FindFirst<ClubsCreate>()->node->Find("Form/Country/Row/Key")); see("countries");
}
