#include "backend/rules.h"
#include "career/player_data.h"
#include "features/events/live_ops_event_manager.h"
#include "pages/hub/home_content.h"
#include "pages/hub/home_news.h"
#include "pages/hub/home_wish.h"
#include "regular.h"
using namespace game;

// Whatever state he is in: each line of the news at home, and each goal, leads to what it speaks of, and that can be done there at once.
struct State {
    const char* name;
    std::function<void(HostPlayer&)> begin;
    const char* tells;                                 // among the news, by its icon; empty: nothing special
};
void PrintTo(const State& state, std::ostream* out) { *out << state.name; }

struct PromisesKept : Regular, testing::WithParamInterface<State> {
    static void Learn(HostPlayer& player, std::initializer_list<const char*> licences) {
        for (auto* licence : licences) player.GiveAirplane(licence);
    }
    static void Open(HostPlayer& player, int routes) {
        player.AirRoutes->resize(size_t(routes), {"S340SBSPSBGL", "S340", "SBSP", "SBGL", player.now});
        (*player.Statistics)["Route"] = routes;
        player.SettleWorkers(), player.SettleSlots(), player.DealContracts();
    }
    // A week in the air, with two airplanes that have all their licences, one that lacks some, and a pilot.
    static void BeRegular(HostPlayer& player) {
        (*player.Statistics)["Level"] = 5;
        Learn(player, {"A1_L3", "A1_L4", "A2_L0", "A2_L1", "A2_L2", "A2_L3", "A3_L0", "A3_L1"});
        Open(player, 9);
    }
    static void Study(HostPlayer& player, int secondsAgo) {
        player.Patents->push_back({.LicenseID = "A3_L2", .AirplaneID = "E140", .TimeStatus = player.now - secondsAgo});
    }
    static void Accept(HostPlayer& player, int secondsAgo, bool isFlown) {
        constexpr const char* id = "contract";
        const auto kind = player.titles.GetContractDetailDistributionByHubCount(player.Hub().HubCount)->ContractsData.at(0);
        player.Contracts->push_back({.ContractID = id, .TemplateID = kind->ContractID, .AirplaneID = "S340", .AirportHubID = "SBSP",
                                     .AirportOtherID = "SBCT", .Duration = 86400, .Reward = 300, .StartTS = player.now - secondsAgo});
        SlotRecord& flight = player.Slots->emplace_back();
        flight.SlotID = -1;
        flight.ContractID = id;
        flight.AirplaneID = "S340";
        flight.AirportID = "SBSP";
        flight.OtherAirportID = "SBCT";
        flight.FlightID = id;
        flight.Completed = isFlown;
    }
    static void SpendAll(HostPlayer& player) {
        for (auto money : {CurrencyType::SC, CurrencyType::PP, CurrencyType::HC}) player.Charge(money, player.Has(money));
    }

    static bool IsShown(const char* page) { return ui()->IsContentVisible(page); }
    static bool HasLicence() {
        const std::string there = IsShown("LicensesContent") ? Read() : "";
        return std::ranges::any_of(std::array{"Start studying", "Take the exam", "Reduce time", "For sale"},
            [&](auto* step) { return there.find(step) != there.npos; });
    }

    static bool Leads(const HomeNews& news) {
        static const std::map<std::string, std::function<bool()>> there = {
            {"account", [] { return IsShown("FlightsContent") && Says("Send pilot"); }},
            {"account-check", [] { return IsHome(); }},                  // they are paid off at once
            {"briefcase", [] { return IsShown("CharterFleetAirplaneContent") && Says("Free"); }},
            {"cart", [] { return IsShown("ShopContent"); }},
            {"certificate", [] { return IsShown("LicensesContent") && Says("Take the exam"); }},
            {"checkbox-marked-circle", [] { return IsShown("MissionPanel"); }},
            {"flag-checkered", [] { return IsShown("ChallengeLeaderboardContent") && Find("Fly"); }},
            {"format-paint", [] { return IsShown("AirlineSettingsContent"); }},
            {"gift", [] { return IsShown("FlightPassMainScreen") || (IsShown("FlightsContent") && Find("Collect")); }},
            {"map", &HasLicence},
            {"pencil", [] { return IsShown("EditNameContent"); }},
            {"timer-sand", [] { return IsShown("WorldMapContent"); }},
            {"trophy", [] { return IsShown("EventLobby") && Says("Enter"); }}};
        const auto place = there.find(news.icon);
        return place != there.end() && place->second();
    }
    static bool Leads(const HomeWish& wish) {
        const std::string kind = wish.Kind();
        return kind == "licence" || kind == "airplane" ? HasLicence()
            : kind == "skill"                          ? IsShown("SkillTreeContent")
            : kind == "quest"                          ? IsShown("MissionPanel")
            : kind == "season"                         ? IsShown("FlightPassMainScreen")
                                                       : IsShown("WorldMapContent");
    }
    static bool EndsOnceSeen(const HomeNews& news) {
        static const std::set<std::string> all{"account-check", "cart", "flag-checkered", "format-paint", "pencil", "timer-sand", "trophy"};
        return all.contains(news.icon);
    }
    template<class Line> void Follow(const Line& line) {
        line.open(*ui()->GetContentByName("HomeContent")->node->template Get<HomeContent>());
        EXPECT_TRUE(Until([&] { return Answered() && Leads(line); }, 300)) << line.text << " leads to: " << Read();
        Frames(30);
        Look();
        Home();
    }
};

TEST_P(PromisesKept, AtHome) {
    ReachHome([&](HostPlayer& player) { BeRegular(player), GetParam().begin(player); });
    Look();
    const std::string expected = GetParam().tells;
    auto tells = [&](auto& news) { return news.icon == expected; };
    EXPECT_TRUE(expected.empty() || std::ranges::any_of(HomeNews::All(), tells)) << expected;

    std::set<std::string> followed;                    // what is done by one may end another
    for (bool more = true; std::exchange(more, false);)
        for (auto& news : HomeNews::All()) {
            if (news.icon == "flag" || news.icon.starts_with("weather") || !followed.insert(news.text).second) continue;
            Follow(news);
            const bool isStillTold = std::ranges::any_of(HomeNews::All(), [&](auto& now) { return now.text == news.text; });
            EXPECT_FALSE(isStillTold && EndsOnceSeen(news)) << news.text;
            more = true;
            break;
        }
    for (auto& wish : HomeWish::All()) Follow(wish);
}

INSTANTIATE_TEST_SUITE_P(States, PromisesKept, testing::Values(
    State{"Regular", [](HostPlayer&) {}, "account"},
    State{"ContractFlown", [](HostPlayer& player) { PromisesKept::Accept(player, 0, true); }, "gift"},
    State{"ContractRanOut", [](HostPlayer& player) { PromisesKept::Accept(player, 2 * 86400, false); }, "timer-sand"},
    State{"WithoutMoney", &PromisesKept::SpendAll, ""},
    State{"Studies", [](HostPlayer& player) { PromisesKept::Study(player, 0); }, ""},
    State{"ExamReady", [](HostPlayer& player) { PromisesKept::Study(player, 86400); }, "certificate"},
    State{"AllRoutesOpen", [](HostPlayer& player) {
        PromisesKept::Open(player, Rules::RoutesAllowed(player.titles, *player.Patents));
    }, "map"},
    State{"AllHubsOpen", [](HostPlayer& player) {
        (*player.Statistics)["Level"] = player.titles.GetMaxLevel();
        for (auto* all : {&player.titles.licenseZeroData, &player.titles.licenseData})
            for (auto& licence : *all) if (!player.FindLicense(licence->LicenseID)) player.GiveAirplane(licence->LicenseID);
        PromisesKept::Open(player, player.titles.hubData.back()->Route);
    }, ""}), [](auto& state) { return std::string(state.param.name); });
