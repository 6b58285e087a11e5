#include "stranger.h"
#include "backend/client/license_api.h"
#include "features/charter/charter_fleet_manager.h"
#include "features/economy/shop_manager.h"
#include "features/events/live_ops_event_manager.h"
#include "pages/briefing/briefing_content_base.h"
#include "pages/charter/charter_airplanes_content.h"
#include "pages/charter/charter_licenses_content.h"
#include "pages/charter/charter_map_content.h"
#include "pages/free_flight/free_flight_content.h"
#include "pages/hangar/licenses_content.h"
#include "pages/hub/home_content.h"
#include "pages/menu/top_menu_content.h"
using namespace game;

// One page at a time, and back leads where one came from: also from the pages that the top bar opens over every other.
struct PageByPage : Stranger {
    static HomeContent& Home() { return *ui()->GetContentByName("HomeContent")->node->Get<HomeContent>(); }
    static CharterFleetManager& Fleet() { return CharterFleetManager::Instance(); }

    // What he sees, but for popups and what a colleague says.
    static std::string Seen() {
        std::set<std::string> names;
        for (auto& content : ui()->GetVisibleContents()) {
            const auto kind = content->category();
            if (kind != UIContent::Category::POPUP && kind != UIContent::Category::OVERLAY) names.insert(content->contentName());
        }
        names.erase("TopMenuContent");
        std::string all;
        for (auto& name : names) all += name + ' ';
        auto& top = TopMenuContent::Of(*ui());
        const Ref<Node> title = top.node->Find("Left/Title");
        return all + "below \"" + (title->Active() ? title->GetBelow<Label>()->Text() : "") + '"';
    }
    bool Settled() {
        Frames(20);
        return Until([] { return ui()->state() == UIManager::State::IDLING && !ServerPlayFab::current()->HasPendingRequests(); }) &&
            (Frames(20), true);
    }
};

TEST_F(PageByPage, BackLeadsWhereHeCameFrom) {
    ReachHome([](HostPlayer& player) {
        (*player.Statistics)["Level"] = 5;
        (*player.Statistics)["Route"] = 1;
    });
    Fleet().PurchaseAirplane(*Fleet().GetCharterAirplane("S340B")->GetPurchaseOption(PurchaseType::Free));
    ASSERT_TRUE(Until([] { return Fleet().IsAirplaneBought("S340B"); }));
    PutNewsAside();
    auto page = [](const char* name) { return [name] { ui()->GetOrLoadContentForCurrentPageFromTemplate(name)->Show(); }; };
    const std::pair<const char*, std::function<void()>> pages[] = {
        {"home", [] {}},
        {"map", [] { Home().GoToWorldMap(); }},
        {"contracts", [] { Home().GoToWorldMap(RW_Main::GetAirport("SBSP")); }},
        {"other airlines", [] { Home().GoToWorldMap(HomeContent::Flights::OfOthers); }},
        {"hangar", [] { Home().GoToAirplanes(); }},
        {"licences", [] { LicensesContent::Open(Home(), "S340"); }},
        {"exam", [this] { LicensesContent::Open(Home(), "S340"), Settled(), Tap("Practise"); }},
        {"charter hangar", [] { CharterFleetAirplanesContent::Open(Home()); }},
        {"charter map", [] { CharterFleetWorldMapContent::Open(Home(), "S340B"); }},
        {"charter briefing", [this] { CharterFleetWorldMapContent::Open(Home(), "S340B"), Settled(), Tap("Fly"); }},
        {"charter licences", [this] { CharterFleetAirplanesContent::Open(Home()), Settled(), Tap("Saab 340B"); }},
        {"free flight", [] { FreeFlightContent::Open(Home()); }},
        {"events", [] { LiveOpsEventManager::Instance().ShowLobby("HomeContent"); }},
        {"an event", [this] {
            LiveOpsEventManager::Instance().ShowLobby("HomeContent"), Settled();
            LiveOpsEventManager::Instance().EnterEvent(LiveOpsEventManager::Instance().Events().at(0));
        }},
        {"profile", page("ProfileContent")},
        {"airline", page("AirlineSettingsContent")},
        {"clubs", page("ClubsContent")},
        {"season", page("FlightPassMainScreen")},
        {"skills", page("SkillTreeContent")},
        {"hangar road", [this, page] { Home().GoToAirplanes(), Settled(), page("HangarUpgradesRoadContent")(); }},
        {"shop", [] { ShopManager::Instance().ShowShop(); }},
        {"settings", page("SettingsContent")},
    };
    const std::function<void()> settings = page("SettingsContent"), shop = [] { ShopManager::Instance().ShowShop(); };
    for (auto& [name, open] : pages) {
        open();
        ASSERT_TRUE(Settled()) << name;
        const std::string before = Seen();
        for (auto& way : {std::vector<std::function<void()>>{settings}, {shop}, {settings, shop}, {shop, settings}, {shop, settings, shop}}) {
            for (auto& step : way) step(), Settled();
            const std::string there = Seen();
            EXPECT_EQ(std::ranges::count(there.substr(0, there.find("below")), ' '), 1) << "from " << name << " he sees " << there;
            for (size_t i = 0; i < way.size() && Seen() != before; ++i) Back(), Settled();
            EXPECT_EQ(Seen(), before) << "back to " << name;
        }
        for (int i = 0; i < 5 && !ui()->IsContentVisible("HomeContent"); ++i) Back(), Settled();
        EXPECT_EQ(Seen(), "HomeContent below \"\"") << "home from " << name;
        ui()->HideAllContents(), Settled();
        ui()->GetContentByName("HomeContent")->Show(), Settled();
    }
}

// The same page from two others: it doesn't remember the first.
TEST_F(PageByPage, TheHangarLeadsBackToWhoeverOpenedIt) {
    ReachHome();
    PutNewsAside();
    Tap("Routes");
    Settled();
    const std::string map = Seen();
    Tap("Hangar");
    Settled();
    Back();
    Settled();
    EXPECT_EQ(Seen(), map);
    for (int i = 0; i < 3 && !ui()->IsContentVisible("HomeContent"); ++i) Back(), Settled();
    Tap("Hangar");
    Settled();
    Back();
    Settled();
    EXPECT_TRUE(ui()->IsContentVisible("HomeContent")) << Seen();
}
