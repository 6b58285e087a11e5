#include "career/player_data.h"
#include "every_page.h"
#include "backend/host/local_backend.h"
#include "backend/requests/economy.h"
#include "backend/requests/events.h"
#include "backend/client/server_request.h"
#include "engine/files/asset_bundle.h"
#include "engine/net/web.h"
#include "features/events/live_ops_event_manager.h"
#include "foundation/feature_manager.h"
#include "pages/charter/charter_airplanes_content.h"
#include "pages/events/event_lobby.h"
#include "pages/events/event_ranking.h"
#include "pages/events/event_rewards.h"
#include "pages/events/live_ops_event_content.h"
#include "pages/events/spending_event.h"
#include "pages/hub/home_tiles.h"
#include "pages/menu/top_menu_content.h"
#include "pages/tutorial/hints_manager.h"
#include "ui/popups/ui_generic_popup.h"
using namespace game;

// Live events as a player meets them at home: which run, what they ask, and what they have left for him.
struct EventsAtHome : Stranger {
    static constexpr int day = 86400;
    static LocalBackend& Host() { return dynamic_cast<LocalBackend&>(Backend::Get()); }
    bool Answered() { return Until([] { return !ServerPlayFab::current()->HasPendingRequests(); }); }
    static int Diamonds() { return Host().Player().Has(CurrencyType::HC); }

    // The calendar repeats itself every four weeks; this is one of its days.
    static void GoTo(int dayOfCalendar) {
        constexpr int first = 1'704'067'200, round = 28 * day;
        LocalBackend backend;
        const int64_t today = (backend.Now() - first) % round;
        backend.SkipTime(int((int64_t(dayOfCalendar) * day + day / 2 + round - today) % round));
    }
    void ReachHomeOn(int dayOfCalendar) {
        GoTo(dayOfCalendar);
        ReachHome();
        Speak();
        ASSERT_TRUE(Answered());
    }
    // He has spent enough for a goal of the investors, and collected nothing yet.
    void ReachHomeWithAReward() {
        GoTo(12);
        {
            LocalBackend backend;
            MakePlayerPastTutorial(backend);
            HostPlayer player = backend.Player();
            player.Give(CurrencyType::HC, 100), player.Charge(CurrencyType::HC, 100);
            player.Save();
        }
        ReachHome();
    }
    static Ref<LiveOpsEventTile> Tile(const std::string& name) {
        for (auto& tile : Node::FindAll<LiveOpsEventTile>()) if (tile->node->Find("Name")->Get<Label>()->Text() == name) return tile;
        return {};
    }
    void TapIn(const std::string& event) {             // the key of its tile
        ASSERT_TRUE(Until([&] { return bool(Tile(event)); })) << event;
        Frames(40);
        Touch(*Tile(event)->node->Find("Key")->Children().at(0));
    }
    static bool IsOpen(const char* page) { return ui()->IsContentVisible(page); }
};

// Who is not let in sees what he needs, and the way to it.
TEST_F(EventsAtHome, OneIsOnlyForThoseWithAPremiumAccount) {
    ReachHomeOn(5);
    TapTile<LiveOpsEventHomeTile>();
    TapIn("Golden weekend");
    ASSERT_TRUE(Until([] { return IsOpen("ShopContent"); }));
    Frames(40);
    Back();
    ASSERT_TRUE(IsOpen("EventLobby"));
    Picture("with the pass");

    HostPlayer player = Host().Player();
    player.Give({RewardType::PremiumAccount, day, "premium_account"});
    player.Save();
    Back();
    TapTile<LiveOpsEventHomeTile>();
    ASSERT_TRUE(Answered());
    TapIn("Golden weekend");
    EXPECT_TRUE(Until([] { return IsOpen("LiveOpsEventContent"); }));

    HostPlayer later = Host().Player();
    later.PremiumAccount->End = later.now;
    later.Save();
    if (auto window = Node::FindFirst<LiveOpsEventRentProxyWindow>()) window->Hide();
    Back();
    ASSERT_TRUE(Answered());
    TapIn("Golden weekend");
    EXPECT_TRUE(Until([] { return IsOpen("LiveOpsEventContent"); })) << "what he has begun he may end";
}

// Eight airplanes can fly at night: those that are named there are named in full, and the others counted.
TEST_F(EventsAtHome, ATileHasRoomForTheNamesOfItsAirplanes) {
    GoTo(5);
    ReachHome([](HostPlayer& player) {                 // a tick beside each takes room, too
        for (auto& airplane : player.titles.licenseZeroData)
            player.Patents->push_back({airplane->LicenseID, airplane->AirplaneID, 0, LicenseExamStatus::Completed, player.now});
    });
    Speak();
    ASSERT_TRUE(Answered());
    TapTile<LiveOpsEventHomeTile>();
    ASSERT_TRUE(Until([] { return bool(Tile("Night flights")); }));
    Frames(40);
    Picture("airplanes");
    size_t named = 0, more = 0;
    for (auto& name : Tile("Night flights")->node->Find("Condition")->GetAllBelow<Label>(false)) {
        EXPECT_LE(name->PreferredWidth(), name->node->Rectangle()->Size().x + 0.5f) << name->Text();
        if (name->Text().starts_with("+")) more = std::stoul(name->Text()); else ++named;
    }
    EXPECT_GE(named, 3u);
    EXPECT_EQ(named + more, 8u);
}

// The charter hangar tells how many cards he has for the airplane that an event gives, and leads there while it runs.
TEST_F(EventsAtHome, CardsWinAFreighter) {
    auto pilot = [](HostPlayer& player) {
        player.Statistics->at("Level") = 5;
        EventCardsData cards;
        cards.plane["A321F"] = 12;
        (*player.Record<OrderedMap<std::string, EventCardsData>>("EventCards"))["e:special_delivery"] = cards;
    };
    GoTo(15);
    ReachHome(pilot);
    Speak();
    ASSERT_TRUE(Answered());
    auto hangar = [] { CharterFleetAirplanesContent::Open(*ui()->GetContentByName("HomeContent"), "A321F"); };
    auto foot = [](const char* part) {
        auto& page = *ui()->GetContentByName("CharterFleetAirplaneContent")->node;
        return page.Find(std::string("List/Airplanes/A321F/Foot/") + part);
    };
    hangar();
    Tap("Great");                                      // what charter flights are
    Listen();
    Picture("cards");
    EXPECT_EQ(foot("AirplaneCard/Cards/Count")->Get<Label>()->Text(), "12");
    EXPECT_FALSE(foot("Available")->Active());
    Touch(*foot("AirplaneCard/Go"));
    EXPECT_TRUE(Until([] { return IsOpen("LiveOpsEventContent"); }));

    // Who comes back to the lobby finds home behind it.
    SessionMenuValue::LastComingFromScene = ComingFromScene::LIVEOPS_EVENT_LOBBY;
    Scenes::Load("mainMenu");
    ASSERT_TRUE(Until([] { return IsOpen("EventLobby"); }));
    EXPECT_FALSE(IsOpen("HomeContent"));
    Frames(60);
    Picture("lobby");
    Back();
    EXPECT_TRUE(Until([] { return IsOpen("HomeContent"); }));

    // When it has ended he can still buy the airplane.
    Host().SkipTime(8 * day);
    ApplicationContext::current()->Restart();
    ASSERT_TRUE(Until([] { return !IsOpen("HomeContent"); }));
    ASSERT_TRUE(Until([] { return IsOpen("HomeContent"); }, 20000));
    ASSERT_TRUE(Answered());
    hangar();
    Frames(60);
    Picture("price");
    EXPECT_TRUE(foot("AirplaneCard/Cards")->Active());
    EXPECT_TRUE(foot("Available/Get")->Active());
}

// He has flown all tasks perfectly, and spent a lot. Then he comes back from a holiday.
TEST_F(EventsAtHome, WhatWaitedWhileHeWasAwayIsPaidOnce) {
    GoTo(12);
    {
        LocalBackend backend;
        MakePlayerPastTutorial(backend);
        const auto call = [&](const char* function, const Json& request) {
            return backend.Run({.FunctionName = function, .FunctionParameter = Json(APIRequestData{{}, request})})
                .FunctionResult.As<APIResponseSuccessData>()
                .Result;
        };
        const auto running = call("Events.GetPlayerEvents", Json(EventsRequest())).As<AllEventSummaries>();
        const int64_t event = std::ranges::find(*running.Current, "storm_season", &EventSummaryData::Code)->Id;
        const auto tasks = call("Events.Assignment.Enter", Json(EventRequest{event})).As<EventDetailsData>().Tasks;
        call("Events.Assignment.RentAirplane", Json(EventAirplaneRequest{event, "CRJ9"}));
        for (auto& task : tasks) {
            call("Events.Assignment.StartTask", Json(EventTaskRequest{event, task.Id, "CRJ9"}));
            backend.SkipTime(3600);
            call("Events.Assignment.GetScore", Json(EventScoreRequest{event, "CRJ9", task.Id, 1, {600, {}, {}}}));
        }
        HostPlayer player = backend.Player();
        player.Give(CurrencyType::HC, 100), player.Charge(CurrencyType::HC, 100);
        player.Save();
        backend.SkipTime(8 * day);
    }
    ReachHome();
    Speak();
    const int diamonds = Diamonds();
    for (int letters = 0; letters < 5 && !Until([] { return IsOpen("OverdueClaimer"); }, 200); ++letters)          // they greet him first
        for (auto* words : {"Got it", "Continue", "Collect", "Later"}) if (auto key = Find(words)) { Touch(*key->node); break; }
    ASSERT_TRUE(IsOpen("OverdueClaimer")) << "it is told at home, by itself";
    EXPECT_GT(Diamonds(), diamonds);
    for (auto* event : {"Storm season", "Investor days"}) {
        Frames(90);
        Picture("ended");
        const auto& words = *ui()->GetContentByName("OverdueClaimer")->node;
        const auto names = [&](auto& label) { return label->Text().find(event) != std::string::npos; };
        EXPECT_TRUE(std::ranges::any_of(words.GetAllBelow<Label>(Node::ActiveOnly), names)) << event;
        Tap("Collect");
    }
    EXPECT_TRUE(Until([] { return !IsOpen("OverdueClaimer"); }));
    // they open at once
    for (int boxes = 0; boxes < 10 && !Until([] { return Career().Balance(CurrencyType::HC) == Diamonds(); }, 400); ++boxes)
        for (auto* words : {"Collect", "Continue", "Open"}) if (auto key = Find(words)) { Touch(*key->node); break; }
    EXPECT_EQ(Career().Balance(CurrencyType::HC), Diamonds()) << "all of it comes into the purse";
    EXPECT_FALSE(LiveOpsEventManager::Instance().HasOverdueRewards());
    Picture("home");
}

// From the first diamond to its reward.
TEST_F(EventsAtHome, WhatIsSpentWinsRewards) {
    ReachHomeOn(12);
    HostPlayer player = Host().Player();
    player.Give(CurrencyType::HC, 300);
    player.Save();
    Frames(60);
    Picture("home");
    TapTile<LiveOpsEventHomeTile>();
    Frames(60);
    Picture("lobby");
    TapIn("Investor days");
    ASSERT_TRUE(Until([] { return IsOpen("SpendingEvent"); }));
    Frames(60);
    Picture("spending");
    Tap("Ranking");
    Frames(60);
    Picture("ranking");
    Tap("My place");
    Frames(60);
    Picture("around");
    Back();
    ASSERT_TRUE(IsOpen("EventLobby"));
    Back();
    ASSERT_TRUE(IsOpen("HomeContent"));

    Tap("Shop");
    Tap("VIP cabins");
    Frames(60);
    for (auto& key : Node::FindAll<Selectable>())
        if (key->node->name == "Price" && key->node->Parent()->name == "vip_s340") Touch(*key->node);
    Frames(60);
    Picture("a large sum");
    Touch(*Node::FindFirst<UIPopupButtonFullView>()->node);
    ASSERT_TRUE(Until([] { return IsOpen("GenericResourceCollectContent"); }));          // the toast waits behind it
    Frames(60);
    Tap("Collect");
    const auto toast = [] { return Node::FindFirst<SpendingEventsNotificationView>(); };
    ASSERT_TRUE(Until([&] { return toast() && toast()->node->Active(); }));
    const int left = Diamonds();
    ASSERT_LT(left, 313);
    Frames(30);
    Picture("toast");
    Touch(*toast()->node->Find("Pill/See"));
    ASSERT_TRUE(Until([] { return IsOpen("SpendingEvent"); }));
    Frames(60);
    Picture("reached");
    Tap("Collect");
    ASSERT_TRUE(Answered());
    Frames(120);
    Picture("collected");
    const int rich = Diamonds();
    EXPECT_GT(rich, left);
    const auto& event = *LiveOpsEventManager::Instance().CurrentEventModel;
    EXPECT_TRUE(event.ThresholdRewards.at(0).Claimed);

    // It ends while he looks at it.
    while (Find("Continue")) Tap("Continue");
    const int seconds = int(event.EndTimestamp - Career().Now()) + 5;
    Host().SkipTime(seconds);
    ServerPlayFab::current()->AddFixRealTimeSinceStartupOffset(seconds);
    const auto says = [](const std::string& words) {
        return std::ranges::any_of(Node::FindAll<Label>(), [&](auto& label) { return label->node->Active() && label->Text() == words; });
    };
    EXPECT_TRUE(Until([&] { return says("Event over: Investor days"); }, 400));
    EXPECT_TRUE(Until([] { return IsOpen("EventLobby") && !IsOpen("SpendingEvent"); }, 400));
}

TEST_F(EventsAtHome, WhatHeHasBoughtJustBeforeCountsBeforeHisEyes) {
    ReachHomeOn(12);
    TapTile<LiveOpsEventHomeTile>();
    TapIn("Investor days");
    ASSERT_TRUE(Until([] { return IsOpen("SpendingEvent"); }));
    EXPECT_TRUE(Says("So far: +0"));

    // The answer comes only now.
    constexpr int diamonds = 5, points = 50;
    ServerRequest<Json>(*ServerPlayFab::current()).Request("Currency.Exchange", Json(ExchangeRequest{"PM", "PP", points}), {});
    EXPECT_TRUE(Until([] { return Says(Format("So far: +{0}", 2 * diamonds)); }, 600)) << Read();
}

TEST_F(EventsAtHome, WhatIsCollectedInTheLastSecondIsPaid) {
    ReachHomeWithAReward();
    TapTile<LiveOpsEventHomeTile>();
    TapIn("Investor days");
    ASSERT_TRUE(Until([] { return IsOpen("SpendingEvent"); }));
    const int diamonds = Diamonds();
    Tap("Collect");
    const int seconds = int(LiveOpsEventManager::Instance().CurrentEventModel->EndTimestamp - Career().Now()) + 1;
    Host().SkipTime(seconds);
    ServerPlayFab::current()->AddFixRealTimeSinceStartupOffset(seconds);
    ASSERT_TRUE(Until([] { return IsOpen("EventLobby") && !IsOpen("SpendingEvent"); }));
    ASSERT_TRUE(Answered());
    Frames(120);
    Picture("paid");
    for (int taps = 0; taps < 10 && !Until([] { return Career().Balance(CurrencyType::HC) == Diamonds(); }, 200); ++taps)
        for (auto* words : {"Collect", "Continue", "Open"}) if (auto key = Find(words)) { Touch(*key->node); break; }
    EXPECT_GT(Diamonds(), diamonds);
    EXPECT_EQ(Career().Balance(CurrencyType::HC), Diamonds());
}

struct EventNews : EventsAtHome {
    ~EventNews() override { FeatureManager::HasNoOffersFromOtherAirlines = false; }
    static std::string Badge() {                       // of the key to the events that can be seen
        for (auto& tile : Node::FindAll<LiveOpsEventHomeTile>()) {
            if (tile->node->GetAbove<UIContent>()->currentTargetState() != UIContent::TargetState::VISIBLE) continue;
            const auto words = tile->node->Find("Badge")->GetAllBelow<Label>(Node::ActiveOnly);
            return words.empty() ? "" : words[0]->Text();
        }
        return "there is no key";
    }
    void OpenMap() {
        Tap("Routes");
        ASSERT_TRUE(Until([] { return IsOpen("WorldMapContent"); }));
        Frames(100);
    }
    void GoBackTo(const char* page) {
        Back();
        ASSERT_TRUE(Until([&] { return IsOpen(page); })) << page;
        Frames(60);
    }
};
TEST_F(EventNews, ARewardIsMarkedUntilItIsCollected) {
    ReachHomeWithAReward();
    TapTile<LiveOpsEventHomeTile>();                   // all events are known now: what is left is the reward
    ASSERT_TRUE(Answered());
    Frames(60);
    Picture("lobby");
    const auto badge = [] { return Tile("Investor days")->node->Find("Key")->Children()[0]->Find("Badge/Shown"); };
    EXPECT_TRUE(badge()->Active());
    GoBackTo("HomeContent");
    Picture("home");
    EXPECT_NE(Badge(), "");

    TapTile<LiveOpsEventHomeTile>();
    TapIn("Investor days");
    Tap("Collect");
    ASSERT_TRUE(Answered());
    while (Until([] { return Find("Collect") || Find("Continue") || Find("Open"); }, 200))
        for (auto* words : {"Collect", "Continue", "Open"}) if (auto key = Find(words)) { Touch(*key->node); break; }
    GoBackTo("EventLobby");
    ASSERT_TRUE(Answered());
    EXPECT_FALSE(badge()->Active());
    GoBackTo("HomeContent");
    EXPECT_EQ(Badge(), "");
}
TEST_F(EventNews, AreMarkedAtHomeAndOnTheMapUntilOneHasSeenThem) {
    ReachHomeOn(1);
    EXPECT_EQ(Badge(), "2");
    OpenMap();
    EXPECT_EQ(Badge(), "2");
    Tap("Events");
    ASSERT_TRUE(Until([] { return IsOpen("EventLobby"); }));
    GoBackTo("WorldMapContent");
    EXPECT_EQ(Badge(), "");
    GoBackTo("HomeContent");
    EXPECT_EQ(Badge(), "");

    Host().SkipTime(2 * day);                          // another one has begun
    ServerPlayFab::current()->AddFixRealTimeSinceStartupOffset(2 * day);
    OpenMap();
    GoBackTo("HomeContent");
    EXPECT_TRUE(Until([] { return Badge() == "1"; })) << Badge();
}
TEST_F(EventNews, NameAtHomeTheEventOfTheYellowKey) {
    ReachHomeOn(26);                                   // the first one is for larger airplanes than his
    std::string named;
    for (auto& tile : Node::FindAll<LiveOpsEventHomeTile>())
        if (tile->node->Active()) named = tile->node->Find("News")->Get<Label>()->Text();
    Picture("home");
    TapTile<LiveOpsEventHomeTile>();
    ASSERT_TRUE(Until([&] { return bool(Tile(named)); })) << named;
    Frames(40);
    Picture("lobby");
    EXPECT_NE(LiveOpsEventManager::Instance().Events()[0], LiveOpsEventLobby::Next());
    for (auto& tile : Node::FindAll<LiveOpsEventTile>()) {
        const std::string name = tile->node->Find("Name")->Get<Label>()->Text();
        const auto key = tile->node->Find("Key")->Children().at(0)->Get<Box>();
        EXPECT_EQ(key->Look() == "key.yellow", name == named) << name;
    }

    // Who looks into the other one hasn't begun it.
    const auto other = LiveOpsEventManager::Instance().Events()[0];
    LiveOpsEventManager::Instance().EnterEvent(other, {}, {});
    ASSERT_TRUE(Until([&] { return other->HasEntered(); }));
    EXPECT_NE(other, LiveOpsEventLobby::Next());
}
// Where no other airline has flights to offer, events are what helps.
TEST_F(EventNews, AreToldOfOnceToWhoeverCannotPayAContract) {
    ReachHomeOn(1);
    FeatureManager::HasNoOffersFromOtherAirlines = true;
    Career().userCurrency->SetCurrency(CurrencyType::PP, 0, false);
    OpenMap();
    const auto seeWhatThereIs = [] { HintsManager::Instance().CheckWorldmapContractsStateChangedHints(""); };
    seeWhatThereIs();
    EXPECT_NE(Heard().find("Win some in events"), std::string::npos) << Heard();
    Listen();
    Frames(60);
    Picture("the way");
    Tap("Events");
    ASSERT_TRUE(Until([] { return IsOpen("EventLobby"); }));
    GoBackTo("WorldMapContent");
    seeWhatThereIs();
    EXPECT_EQ(Heard(), "");
}

// They are large: a frame that had to read one first would stand still.
TEST_F(EventsAtHome, PagesOpenOnceTheyHaveBeenRead) {
    ReachHomeOn(12);
    auto& manager = LiveOpsEventManager::Instance();
    for (const auto& [event, page] : {std::pair("storm_season", "LiveOpsEventContent"), std::pair("investors_days", "SpendingEvent")}) {
        const std::string path = std::string("UI/") + page;
        engine::detail::forgetTemplates(path);
        bool wasRead = false;
        manager.OnRefreshEvent.Once(nullptr, [&](auto&) { wasRead = PrepareTemplate(path).Finished(); });
        manager.EnterEvent(manager.GetEventWithCode(event));
        ASSERT_TRUE(Until([&] { return IsOpen(page); })) << page;
        EXPECT_TRUE(wasRead) << page;
    }
}

struct EventPagesAtHome : EveryPage {
    static LiveOpsEventManager& Manager() { return LiveOpsEventManager::Instance(); }
    std::shared_ptr<EventModel> Enter(const char* code) {
        const auto event = Manager().GetEventWithCode(code);
        bool entered = false;
        Manager().EnterEvent(event, {nullptr, [&] { entered = true; }});
        EXPECT_TRUE(Until([&] { return entered; })) << code;
        Frames(60);
        return event;
    }
    template<class Page> Ref<Page> Show(const char* name, const std::shared_ptr<EventModel>& event) {
        Manager().CurrentEventModel = event;
        if (auto old = ui()->GetContentByName(name)) ui()->UnloadContent(*old);
        auto page = ui()->GetOrLoadContentForCurrentPageFromTemplate<Page>(name);
        page->Init(event);
        page->ShowImmediately();
        return page;
    }
    // What is unfolded covers the others.
    Ref<Node> ShowPart(const std::vector<std::string>& parts, const std::shared_ptr<EventModel>& event) {
        Ref<Node> page = Show<LiveOpsEventContent>("LiveOpsEventContent", event)->node;
        for (auto& part : page->Children()) if (std::ranges::find(parts, part->name) == parts.end()) part->SetActive(false);
        return page;
    }
};
TEST_F(EventPagesAtHome, AreWholeInEachLanguageOnEachScreen) {
    EventsAtHome::GoTo(12);
    ReachHome();
    ASSERT_TRUE(Until([] { return !Manager().Events().empty(); }));
    const auto spending = Enter("investors_days"), flights = Enter("storm_season");
    auto prize = std::make_shared<EventModel>(*flights);
    prize->PromotedRewards = {{RewardType::GetAirplaneCharterFleet, 1, "A321F"}};

    for (auto language : Languages()) {
        ASSERT_TRUE(Speak(language)) << Name(language);
        auto check = [&](const char* name, const std::function<void()>& open) { Check(language, name, open); };
        check("home with events", [&] { Open("HomeContent"); });
        check("the lobby", [&] { Open("EventLobby"); });
        for (int score : {10, 130})
            check("what is spent",
                [&] { spending->OverallCurrentScore = score, Show<LiveOpsEventSpendingContent>("SpendingEvent", spending); });
        check("its ranking", [&] {
            auto page = Show<LiveOpsEventSpendingContent>("SpendingEvent", spending);
            page->node->GetBelow<TabManager>()->SelectTabByIndex(1);
            page->node->GetBelow<LiveOpsEventLeaderboardBase>()->ShowAroundPlayer();
        });
        check("a goal of an event", [&] {
            flights->OverallCurrentScore = 400;
            flights->ClaimableRewardData = {{*flights->ThresholdRewards[1].Id}, flights->ThresholdRewards[1].Rewards};
            ShowPart({"Claimer"}, flights);
            TopMenuContent::Of(*ui()).Hide();          // it is dark behind
        });
        flights->ClaimableRewardData.reset();
        check("what goals bring", [&] { ShowPart({"Goals", "Rewards", "Motion"}, flights)->Find("Goals/Show")->Get<Button>()->Click(); });
        check("the whole ranking", [&] {
            ShowPart({"Goals", "Right", "Places", "Motion"}, flights)->Find("Right/Ranking/Head/All")->Get<Button>()->Click();
        });
        check("an airplane to win", [&] { Show<LiveOpsEventNewPlaneWindow>("LiveOpsEventNewPlaneWindow", prize); });
        check("an event that has ended", [&] {
            Manager().CollectedRewards = {
                {.eventName = "event_special_delivery", .rewardTotals = flights->RankingRewards[0].Rewards, .place = 22, .bucketSize = 50}};
            Open("OverdueClaimer");
        });
        Manager().CollectedRewards.clear();
    }
}

// ---- Who is where -----------------------------------------------------------------------------------------------------------------------

struct RankedPilot : WorldTest {};
TEST_F(RankedPilot, ShowsNamesAsTheyAreWritten) {
    auto& row = Instantiate<LiveOpsEventLeaderboardPlace>("UI/Events/Place");
    const auto& name = *row.node->Find("Name")->Get<Label>();
    const auto heightOf = [&](const std::string& words) {
        row.Setup({1, {.Score = 5, .DisplayName = words}});
        return name.PreferredHeight(1e6f);
    };
    EXPECT_FLOAT_EQ(heightOf("<size=900>Ann</size><br>"), heightOf("Ann"));
}

TEST(EventPlaces, AreSharedByEqualScores) {
    auto places = [](std::vector<int> scores, std::optional<int> from) {
        LeaderboardData ranking{.From = from};
        for (int score : scores) ranking.PlayersInfo.push_back({.Score = score});
        std::vector<int> numbers;
        for (auto& place : EventPlaces::Of(ranking)) numbers.push_back(place.place);
        return numbers;
    };
    EXPECT_EQ(places({900, 800, 800, 700}, {}), (std::vector{1, 2, 2, 4}));
    EXPECT_EQ(places({500, 500, 400}, 41), (std::vector{41, 41, 43}));
    EXPECT_EQ(places({12, 0, 0}, {}), (std::vector{1, 2, 3})) << "whoever hasn't flown shares nothing";
    EXPECT_TRUE(places({}, 3).empty());
}

// Pictures of players come from wherever they say.
struct Faces : WorldTest {
    static inline std::vector<std::string> asked;
    static Task<WebRequest::Answer> Late() {
        for (int i = 0; i < 10; ++i) co_await NextFrame();
        co_return WebRequest::Answer{200, Texture::Make(600, 300)->EncodePng()};
    }
    static std::optional<Task<WebRequest::Answer>> Serve(const WebRequest& request) {
        if (request.url.find("faces.example") == std::string::npos) return {};
        asked.push_back(request.url);
        return Late();
    }
};
TEST_F(Faces, OnlyComeFromTheWebAndNeverTooLate) {
    static const bool served = WebRequest::Serve(Serve);
    ASSERT_TRUE(served);
    Node& node = Node::Make("Face");
    node.Add<Image>();
    auto& face = node.Add<PlayerFace>();
    auto shown = [&] { return node.Get<Image>()->Sprite(); };
    auto wait = [&] { for (int i = 0; i < 60; ++i) Frames(1), detail::WaitForBackground(), usleep(1000); };

    face.Show("one", "file:///faces.example/secret.png");
    wait();
    EXPECT_TRUE(asked.empty());
    const auto ours = shown();
    ASSERT_TRUE(ours);

    face.Show("one", "https://faces.example/one.png");
    face.Show("two", "");                              // the row is another player's before the picture is here
    const auto second = shown();
    wait();
    EXPECT_EQ(asked.size(), 1u);
    EXPECT_EQ(shown(), second);

    face.Show("one", "https://faces.example/one.png");
    wait();
    EXPECT_NE(shown(), ours);
    EXPECT_LE(shown()->Size().x, 256) << "more would only fill the memory";
}
