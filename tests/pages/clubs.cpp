#include "../engine/web_socket_server.h"
#include "../ui/faults.h"
#include "backend/host/function.h"
#include "career/player_data.h"
#include "foundation/feature_manager.h"
#include "pages/clubs/clubs_chat.h"
#include "pages/clubs/clubs_content.h"
#include "pages/clubs/clubs_create.h"
#include "pages/clubs/clubs_info.h"
#include "pages/clubs/clubs_pickers.h"
#include "pages/clubs/clubs_popup.h"
#include "pages/clubs/clubs_search.h"
#include "pages/clubs/clubs_settings.h"
#include "pages/clubs/clubs_tile.h"
#include "services/service_settings.h"
#include "stranger.h"
using namespace game;

struct QuietLine {                                     // to a service that says nothing by itself. It outlives the world
    TestServer line{[](Peer& peer) {
        WebSocketPeer player{peer, {}};
        player.Accept();
        for (std::string text; player.Receive(text);) {}
    }};
};

// The pages alone: what the service says is written here.
struct ClubPages : QuietLine, Stranger {
    using Functions = std::map<std::string, ServerFunction::Run, std::less<>>;
    const Functions real = ServerFunction::All();
    const std::array<std::string, 2> addresses{ServiceSettings::Get().clubs, ServiceSettings::Get().clubsSocket};
    ClubPages() {
        ServiceSettings::Get().clubs = "https://clubs-of-the-test.localhost";
        ServiceSettings::Get().clubsSocket = Format("ws://127.0.0.1:{0}/ws", line.port);
    }
    ~ClubPages() override {
        ServerFunction::All() = real;
        ServiceSettings::Get().clubs = addresses[0];
        ServiceSettings::Get().clubsSocket = addresses[1];
    }

    template<class T> static void Answer(const char* function, T answer) {
        ServerFunction::All()[function] = [answer](HostPlayer&, const Json&) { return Json(answer); };
    }
    static void Refuse(const char* function) {
        ServerFunction::All()[function] = [](HostPlayer& player, const Json&) -> Json {
            player.Refuse("no");
            return {};
        };
    }

    static constexpr int64_t Own = 7;                  // the player's user id
    static Club Otters(ClubRole role) {
        Club club{.id = 1,
            .name = "Sky Otters",
            .logo = "paw",
            .description = "We fly the small fields, in any weather, and land with dry feet.",
            .announcement = "The season ends on Sunday. Every hour in the air counts, short flights too!",
            .countryCode = "pt",
            .points = 312.4f};
        const char* names[] = {"Ada", "Kestrel", "Tailwind", "Nordwind", "Maple 21", "Polar Fox", "Ines M.", "Condor", "Postman"};
        for (int i = 0; i < 9; ++i)
            club.members.push_back({.id = 100 + i,
                .userId = 20 + i,
                .nickname = names[i],
                .rank = 1 + i % 4,
                .level = 34 - 3 * i,
                .role = i ? i < 2 ? ClubRole::OFFICER : ClubRole::MEMBER : ClubRole::LEADER,
                .points = 62.f - 7 * float(i)});
        club.members[2].userId = Own;
        club.members[2].role = role;
        return club;
    }
    static RolesModel Roles() { return {{{0}, {1, true, true, true, true, false, true}, {2, true, true, true, true, true, true}}}; }
    void Enter(ClubPtr club = {}) {
        const int64_t now = int64_t(DateTime::UtcNow().Unix());
        LoginResponse login{"token",
            {.user = UserInfo{Own},
                .rolesModel = Roles(),
                .seasonInfo = {{{1, 1, now - 900'000, now - 300'000}, {2, 2, now - 300'000, now + 200'000}}, {14, 312.4f}}}};
        Answer("Clubs.User.Login", login);
        Answer("Clubs.User.Update", User{.id = Own, .club = club});
        ReachHome();
        Speak();
        ASSERT_TRUE(Until([] { return Localization::Instance().IsInitialized(); }));
        Frames(60);
        FeatureManager::HasClubs = true;
        ui()->GetContentByName("HomeContent")->Hide();
        Frames(40);
        ui()->GetContentByName("HomeContent")->Show();
        ASSERT_TRUE(Until(ClubsManager::Enabled));
        if (club) ClubsManager::UpdateClub(club);
        TapTile<ClubsTile>();
        Frames(40);
    }
    void Press(const char* key) {
        const std::string words = Localization::Get(key);
        ASSERT_TRUE(Until([&] { return bool(Find(words)); }, 200)) << words;
        Tap(words);
    }
    void Confirm() {                                   // what a popup asks
        Frames(40);
        Touch(*Node::FindFirst<ClubsPopup>()->node->Find("Panel/Keys/Confirm"));
    }
    static Message Says(int64_t id, const Member& member, const std::string& text) {
        const int64_t now = int64_t(DateTime::UtcNow().Unix());
        return {id, Json(PlayerMessage{{member.userId, member.nickname, "", member.role}, text, now}), now, EMessageType::PlayerMessage};
    }
};

// The ranking and what a search finds.
static const bool answersHttp = WebRequest::Serve([](const WebRequest& request) -> std::optional<Task<WebRequest::Answer>> {
    if (!request.url.starts_with("https://clubs-of-the-test.localhost")) return {};
    const char* names[] = {"Polar Stars", "Night Owls", "Green Wings", "Afterburners", "Frostbite Air", "Flying Fish", "Alley Cats",
        "Harbour Lights", "Rubber Ducks", "Wolkenkratzerpiloten"};
    const char *logos[] = {"star", "owl", "leaf", "rocket", "snow", "fish", "cat", "anchor", "duck", "../../secret"},
               *countries[] = {"no", "gb", "ca", "us", "fi", "jp", "br", "de", "nl", "??"};
    std::vector<RankingClub> clubs;
    for (int i = 0; i < 10; ++i)
        clubs.push_back({{i + 1, 1388.4f - 90 * float(i)},
            {.id = 10 + i,
                .name = names[i],
                .logo = logos[i],
                .description = "We fly.",
                .countryCode = countries[i],
                .status = ClubStatus(i % 3),
                .points = 1400.f - 90 * float(i),
                .members = std::vector<Member>(size_t(20 - i), Member{.nickname = "Somebody"})}});
    return [](std::string body) -> Task<WebRequest::Answer> {
        co_return WebRequest::Answer{200, body};
    }(ToJson(ClubsHttpResponse<RankingResponse>{{2, {14, 312.4f}, clubs}}));
});

TEST_F(ClubPages, DISABLED_Look) {
    auto club = std::make_shared<Club>(Otters(ClubRole::LEADER));
    Enter(club);
    auto see = [&](const char* name) { Frames(40), Picture(name); };
    ClubsManager::UpdateRanking({14, 312.4f});
    Back(); see("home");
    TapTile<ClubsTile>(); see("info");
    Press("clubs_button_leave"); see("leave");
    Press("clubs_button_cancel");
    auto row = [](int i) { return Node::FindAll<ClubsInfoMemberRow>()[size_t(i)]->node; };
    Touch(*row(4)->Find("End/Manage")); see("actions");
    Press("clubs_button_remove"); see("remove");
    Press("clubs_button_cancel");
    Touch(*row(1)->Find("End/Manage")); Press("clubs_button_transfer"); see("transfer");
    Back();
    int64_t id = 1;
    auto& all = ClubsManager::Messages();
    all = {Says(id++, club->members[3], "Six hours today. My best week so far."),
        Says(id++, club->members[1], "Who flies the night mail with me?"),
        {id++, Json(MemberJoinedMessage{"Ada"}), 0, EMessageType::MemberJoined},
        Says(id++, club->members[0],
            "I have twenty minutes. Oslo first? <b>Bold</b> <sprite name=coin> https://evil.example/x.png 🛩️ שלום مرحبا สวัสดี "
            "你好"),
        Says(id++, club->members[2], "Count me in.")};
    auto talk = std::exchange(all, {});
    Press("clubs_tab_chat"); see("quiet chat");
    Press("clubs_tab_info");
    all = talk;
    Press("clubs_tab_chat"); see("chat");
    Touch(*Node::FindFirst<ClubsChat>()->node->Find("Side/Announcement/Head/Edit")); see("announcement");
    Back();
    Press("clubs_tab_ranking"); see("ranking");
    Tap("Frostbite"); see("other club");
    Press("clubs_tab_ranking"); Press("clubs_ranking_last"); see("last season");
    Tap("Frostbite"); see("a club of last season");
    Press("clubs_tab_settings");
    for (int i = 0; i < 4; ++i)
        ClubsManager::AppendRequest(
            {i + 1, {.id = i, .nickname = i ? "Condor" : "A pilot with a long name", .level = 23, .rank = i + 1, .points = 96}, 0});
    see("settings");
    ClubsManager::UpdateClub(nullptr); see("search"); Tap("Night Owls"); see("a club to ask"); Back();
    Press("clubs_perks_title"); see("perks");
    Back(); Press("clubs_rules_title"); see("rules");
    Back(); Press("clubs_search_filters"); see("filters");
    Back(); Press("clubs_tab_create"); see("create");
    Touch(*Node::FindFirst<ClubsCreate>()->node->Find("Side/Stage/Badge/Edit")); see("badges");
    Back(); Touch(*Node::FindFirst<ClubsCreate>()->node->Find("Form/Country/Row/Key")); see("countries");
}

// What a strict reader would object to, in all languages and on four shapes of screen, with the longest names that there may be.
TEST_F(ClubPages, AreWholeInEachLanguageOnEachScreen) {
    auto club = std::make_shared<Club>(Otters(ClubRole::LEADER));
    club->name = "Wolkenkratzerpiloten";
    club->countryCode = "gs";
    club->status = ClubStatus::INVITE_ONLY;
    club->members[4].nickname = "Bartholomäus der Flieger";
    club->members[5].nickname = "雲の上の仲間たちの操縦士";
    Enter(club);
    auto page = ui()->GetContentByName("ClubsContent")->node->Get<ClubsContent>();
    auto view = [&](const char* name) { page->node->Find(std::string("Choices/") + name)->Get<Button>()->Click(); };
    const std::string name = club->members[4].nickname;
    const std::pair<const char*, std::function<void()>> states[] = {{"the club", [&] { view("Info"); }},
        {"the chat", [&] { view("Chat"); }}, {"the ranking", [&] { view("Ranking"); }}, {"the settings", [&] { view("Settings"); }},
        {"what can be done with a member",
            [&] {
                view("Info"),
                    page->ShowPopup<ClubsActions>().Setup(
                        club->members[1], *Node::FindAll<ClubsInfoMemberRow>()[1]->node->Find("End/Manage"));
            }},
        {"a new leader?", [&] { page->ShowPopup<ClubsPopup>().AsTransfer(name, {}); }},
        {"out with him?", [&] { page->ShowPopup<ClubsPopup>().AsRemoveMember(name, {}); }},
        {"the leader leaves?", [&] { page->ShowPopup<ClubsPopup>().AsLeave(name, {}); }},
        {"an announcement", [&] { page->ShowPopup<ClubsPopup>().AsAnnouncement(club->announcement, {}); }},
        {"too young", [&] { page->ShowPopup<ClubsPopup>().AsLowLevelWarning(12); }},
        {"without a club", [&] { ClubsManager::UpdateClub(nullptr); }}, {"a new club", [&] { view("Create"); }},
        {"filters", [&] { page->ShowPopup<ClubsAdvancedSearch>().Setup({.countryCode = "gs"}, {}); }},
        {"reasons", [&] { page->ShowPopup<ClubsPerks>(); }}, {"rules", [&] { page->ShowPopup<ClubsRules>(); }},
        {"countries", [&] { page->ShowPopup<ClubsCountryPick>(); }}};

    for (auto language : LocalizationConfig::SupportedLanguages) {
        Localization::Instance().ChangeToLanguage(language);
        ASSERT_TRUE(Until([] { return Localization::Instance().IsInitialized(); })) << Name(language);
        ClubsManager::UpdateClub(club);
        page->Recreate();
        ClubsManager::Messages() = {Says(1, club->members[5], club->description), Says(2, club->members[2], club->announcement),
            {.id = 3, .content = Json(MemberPromotedMessage{name, name, ClubRole::OFFICER}), .messageCode = EMessageType::MemberPromoted}};
        for (auto& [what, open] : states) {
            open();
            Frames(8, 0.25f);
            const auto windows = page->node->Find("Popups")->Children();
            const auto window = std::ranges::find_if(windows, [](auto& each) { return each->ActiveSelf(); });
            // the next one opens in the last shape, and the window changes then
            for (auto [width, height] : {std::pair(1920, 1080), {1600, 1200}, {2520, 1080}, {1080, 1080}}) {
                Screen::width = width;
                Screen::height = height;
                Screen::safeArea = {{0, 0}, {width, height}};
                Screen::changed();
                Frames(2);
                const std::string found = Faults::In({window == windows.end() ? page->node : Ref<Node>(*window)});
                EXPECT_EQ(found, "") << what << " in " << Name(language) << " on " << width << " x " << height;
            }
            if (window != windows.end()) (*window)->SetActive(false);
        }
    }
    Localization::Instance().ChangeToLanguage(SystemLanguage::English);
    Frames(1);
}

// Tags, links, names of texts, pictures elsewhere: all of it is only read.
TEST_F(ClubPages, ShowWhatOthersWriteAsItIs) {
    auto club = std::make_shared<Club>(Otters(ClubRole::LEADER));
    const std::string evil = "<size=900%>{nickname} <sprite name=coin> clubs_tab_chat";
    club->name = club->description = club->members[4].nickname = evil;
    club->logo = "../../UI/Rim";
    Enter(club);
    auto read = [](const std::string& text) {
        return std::ranges::any_of(Node::FindAll<Label>(),
            [&](auto& label) { return label->Text() == text && label->Layout().glyphs.size() > 40 && label->Layout().size.y < 400; });
    };
    EXPECT_TRUE(read(evil));
    Touch(*Node::FindAll<ClubsInfoMemberRow>()[4]->node->Find("End/Manage"));
    Tap("Remove");
    EXPECT_LT(Node::FindFirst<ClubsPopup>()->node->Find("Panel")->Rectangle()->Size().y, 700);
    Back();

    auto& all = ClubsManager::Messages();
    all = {Says(1, club->members[1], evil), {.id = 2, .content = Json::Of("[1, 2]"), .messageCode = EMessageType::PlayerMessage},
        {.id = 3, .messageCode = EMessageType(77)},
        {.id = 4, .content = Json(NewAnnouncementMessage{"{announcement}", "{nickname}"}), .messageCode = EMessageType::NewAnnouncement}};
    Tap("Chat");
    EXPECT_TRUE(read(evil));
    EXPECT_TRUE(read("{announcement} has changed the announcement to {nickname}"));
    EXPECT_EQ(Node::FindAll<ClubsChatMessage>().size() + Node::FindAll<ClubsChatNotification>().size(), 2u);
}

// What has happened in the club is told in his language, also after he has chosen another one in the settings.
TEST_F(ClubPages, TellTheNewsInTheLanguageThatHeReadsNow) {
    Enter(std::make_shared<Club>(Otters(ClubRole::MEMBER)));
    ClubsManager::Messages() = {{.id = 1, .content = Json(MemberJoinedMessage{"Ada"}), .messageCode = EMessageType::MemberJoined}};
    Tap("Chat");
    EXPECT_TRUE(Until([] { return Stranger::Says("Ada has joined the club"); })) << Read();

    auto page = ui()->GetContentByName("ClubsContent");
    page->Hide();
    Frames(40);
    Localization::Instance().ChangeToLanguage(SystemLanguage::German);
    ASSERT_TRUE(Until([] { return Localization::Instance().IsInitialized(); }));
    page->Show();
    EXPECT_TRUE(Until([] { return Stranger::Says("Ada ist dem Club beigetreten"); })) << Read();
    EXPECT_FALSE(Stranger::Says("Ada has joined the club"));
    Localization::Instance().ChangeToLanguage(SystemLanguage::English);
    Frames(1);
}

// The service refuses everything: the player hears of it, sees how things really are, and can go on.
TEST_F(ClubPages, TellWhatDidNotWork) {
    auto club = std::make_shared<Club>(Otters(ClubRole::LEADER));
    club->members[0].nickname = "Ada4711";
    Enter(club);
    for (auto* function :
        {"Clubs.Chat.Write", "Clubs.UpdateAnnouncement", "Clubs.Update", "Clubs.Leave", "Clubs.Member.Kick", "Clubs.Applications.Accept"})
        Refuse(function);
    auto told = [&] {
        return Until([] {
            return bool(Find("That did not work")) ||
                std::ranges::any_of(Node::FindAll<Label>(), [](auto& label) { return label->Text() == "That did not work"; });
        });
    };
    auto toastGoes = [&] { Frames(60, 0.1f); };

    Tap("Chat");
    auto chat = Node::FindFirst<ClubsChat>()->node;
    auto field = chat->Find("Talk/Write/Field")->Get<InputField>();
    field->SetText("Hello?");
    Touch(*chat->Find("Talk/Write/Send"));
    EXPECT_EQ(ClubsManager::Messages().size(), 1u);    // at once
    EXPECT_TRUE(told());
    EXPECT_TRUE(ClubsManager::Messages().empty());
    EXPECT_EQ(field->Text(), "Hello?");
    EXPECT_TRUE(chat->Find("Talk/Write/Send")->Get<Button>()->Interactable());
    toastGoes();

    const std::string before = club->announcement;
    Touch(*chat->Find("Side/Announcement/Head/Edit"));
    Node::FindFirst<ClubsPopup>()->node->Find("Panel/Body/Input/Field")->Get<InputField>()->SetText("All to Rio");
    Tap("Send");
    EXPECT_TRUE(told());
    EXPECT_EQ(ClubsManager::GetClub()->announcement, before);
    toastGoes();

    Tap("Settings");
    Tap("Closed");
    Tap("Save");
    EXPECT_TRUE(told());
    EXPECT_TRUE(Find("Save"));                         // he may try again
    ClubsManager::AppendRequest({.applicationId = 5, .user = {.nickname = "Condor"}});
    toastGoes();
    Touch(*Node::FindFirst<ClubsSettingsRequestRow>()->node->Find("Accept"));
    EXPECT_TRUE(ClubsManager::Requests().empty());
    EXPECT_TRUE(told());
    EXPECT_EQ(ClubsManager::Requests().size(), 1u);
    toastGoes();

    Tap("Club");
    Tap("Leave");
    EXPECT_TRUE(Stranger::Says("<b>Ada</b> will lead")) << Read();
    EXPECT_TRUE(Stranger::Says("share of this season's diamonds")) << "he has flown for it";
    Confirm();
    EXPECT_FALSE(ClubsManager::GetClub());
    EXPECT_TRUE(told());
    ASSERT_TRUE(ClubsManager::GetClub());
    EXPECT_EQ(ClubsManager::GetClub()->id, club->id);
    EXPECT_TRUE(Find("Settings"));
}

// A member lands while the player writes: his words stay, all else is new.
TEST_F(ClubPages, KeepWhatIsBeingWritten) {
    auto club = std::make_shared<Club>(Otters(ClubRole::LEADER));
    Enter(club);
    Tap("Settings");
    auto form = Node::FindFirst<ClubsSettings>()->node;
    auto words = form->Find("Form/About/Field")->Get<InputField>();
    words->SetText("We fly at ni");
    auto changed = std::make_shared<Club>(*club);
    changed->description = "by somebody else";
    changed->logo = "owl";
    ClubsManager::UpdateClub(changed);
    EXPECT_EQ(words->Text(), "We fly at ni");
    EXPECT_EQ(form->Find("Form/Head/Badge")->Get<Image>()->Sprite(), Resources::Load<Sprite>("Pictures/Clubs/owl"));
    words->SetText("by somebody else");
    EXPECT_FALSE(form->Find("Form/Save")->Get<Button>()->Interactable());
}

// From a list to a club and back, and out of windows first.
TEST_F(ClubPages, LeadBackTheWayOneCame) {
    Enter();
    Tap("Night Owls");
    EXPECT_TRUE(Until([] { return bool(Find("Ask to join")); }));
    Back();
    EXPECT_TRUE(Find("Polar Stars"));
    Tap("Club rules");
    Back();
    EXPECT_TRUE(Find("Polar Stars"));
    Back();
    EXPECT_TRUE(Until([] { return bool(Find("Fly")); }));
    EXPECT_FALSE(ui()->GetContentByName("ClubsContent"));
}

// The hours of its members are this season's, wherever he comes from.
TEST_F(ClubPages, TellOfHisOwnClubAsItIsNow) {
    Enter(std::make_shared<Club>(Otters(ClubRole::MEMBER)));
    Tap("Ranking");
    Tap("Last");
    Tap("Night Owls");
    EXPECT_TRUE(Until([] { return Stranger::Says("Last season"); }));
    Back();
    Tap("Sky Otters");
    EXPECT_TRUE(Until([] { return Stranger::Says("Season flight time"); })) << Read();
    EXPECT_FALSE(Stranger::Says("Last season"));
}

TEST_F(ClubPages, TellHisLevelAsItIsNow) {
    Enter(std::make_shared<Club>(Otters(ClubRole::MEMBER)));
    auto told = [] { return ClubsManager::GetMember()->level; };
    EXPECT_EQ(told(), Career().Level()) << "whatever the service still thinks";
    const int before = told();
    for (int i = 0; i < 9 && Career().Level() == before; ++i) Career().OpenAirRoute({"S340EGLLLFPG", "S340", "EGLL", "LFPG"});
    EXPECT_EQ(told(), before + 1);
}

TEST_F(ClubPages, TellInTheListWhoHasNoRoom) {
    Enter();
    ASSERT_TRUE(Until([] { return !Node::FindAll<ClubsSearchRow>().empty(); }));
    Frames(20);
    Picture("search");
    auto& row = *Node::FindFirst<ClubsSearchRow>();
    struct Case { ClubStatus status; int members; const char* says; };
    for (auto [status, members, says] : {Case{ClubStatus::OPEN, 19, "Open"}, {ClubStatus::OPEN, 20, "Full"},
             {ClubStatus::INVITE_ONLY, 19, "Apply"}, {ClubStatus::INVITE_ONLY, 20, "Full"}, {ClubStatus::CLOSED, 20, "Closed"}}) {
        row.Setup({.club = {.status = status, .members = std::vector<Member>(size_t(members))}});
        std::string shown;
        for (auto* sign : {"Open", "Apply", "Closed", "Full"})
            if (row.node->Find(std::string("Texts/Line/") + sign)->ActiveSelf()) shown += sign;
        EXPECT_EQ(shown, says) << members << " members";
    }
}

// Who may do what: only such keys are there.
TEST_F(ClubPages, OfferWhatTheRoleAllows) {
    Enter(std::make_shared<Club>(Otters(ClubRole::MEMBER)));
    auto manageable = [] {
        return std::ranges::count_if(
            Node::FindAll<ClubsInfoMemberRow>(), [](auto& row) { return row->node->Find("End/Manage")->ActiveSelf(); });
    };
    EXPECT_FALSE(Find("Settings"));
    EXPECT_EQ(manageable(), 0);
    ClubsManager::UpdateClub(std::make_shared<Club>(Otters(ClubRole::OFFICER)));
    Frames(2);
    EXPECT_TRUE(Find("Settings"));
    EXPECT_GT(manageable(), 0);
    Touch(*Node::FindAll<ClubsInfoMemberRow>()[4]->node->Find("End/Manage"));
    EXPECT_FALSE(Find("Promote"));
    EXPECT_TRUE(Find("Remove"));
    Back();

    Tap("Settings");
    ClubsManager::UpdateClub(std::make_shared<Club>(Otters(ClubRole::MEMBER)));      // he was demoted a second ago
    Frames(2);
    EXPECT_FALSE(Find("Settings"));
    EXPECT_TRUE(Find("Leave"));
    ClubsManager::UpdateClub(nullptr);                 // and removed
    Frames(2);
    EXPECT_TRUE(Find("Why a club?"));
}

TEST_F(ClubPages, ShowTheBestPilotsOfAnotherClubFirst) {
    auto club = std::make_shared<Club>(Otters(ClubRole::MEMBER));
    while (club->members.size() < 20) club->members.push_back(club->members.back());
    Enter(club);
    auto info = Node::FindFirst<ClubsInfo>();
    auto list = Node::FindFirst<ClubsInfoMemberRow>()->node->GetAbove<ScrollRect>();
    list->SetNormalizedPosition({0, 0});
    Frames(2);

    info->Setup(std::make_shared<Club>(*club), {});      // only news of the same: he reads on where he is
    Frames(2);
    EXPECT_LT(list->NormalizedPosition().y, 0.1f);

    auto other = std::make_shared<Club>(*club);
    ++other->id;
    info->Setup(other, {});
    Frames(2);
    EXPECT_GT(list->NormalizedPosition().y, 0.9f);
}
