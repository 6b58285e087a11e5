/*
 * Tests the static calls of RAnalytics by what arrives at the service behind them. The fixture
 * installs a Recorder as that service, which appends a word to one string for what it is told, so
 * a test compares order and content at once. The last test installs the service from
 * Analytics::Make instead and looks for its lines in the event log.
 */
#include "services/r_analytics.h"
#include "services/analytics.h"
#include "services/event_log.h"
#include "../engine/world_test.h"

using namespace game;
using Currency = RAnalytics::Currencies;
using Item = RAnalytics::ItemTypes;

namespace {
struct RAnalyticsTest : WorldTest {
    struct Recorder : Analytics {
        // Refers to the string of the fixture, so what is recorded shows up there at once.
        std::string& log;
        explicit Recorder(std::string& l) : log(l) {}
        void Initialize() override { log += "init "; }
        void DesignEvent(const std::string& id) override { log += id + " "; }
        void ResourceEvent(
            Flow flow, std::optional<std::string> currency, float amount, std::optional<std::string> type, const std::string& id) override {
            // A sink is written with '-' and a source with '+'. A currency or type that is absent
            // becomes "none", so it can't be taken for an empty name.
            log += (flow == Flow::Sink ? "-" : "+") + ToText(amount) + currency.value_or("none") + "," + type.value_or("none") + "," + id +
                " ";
        }
        void SetDimension(int, std::optional<std::string>) override {}
    };
    std::string log;
    RAnalyticsTest() { Analytics::Set(std::make_unique<Recorder>(log)); }
};

TEST_F(RAnalyticsTest, JoinsPartsAndStartsTheServiceOnce) {
    RAnalytics::DesignEvents("MAP", "Exit");
    RAnalytics::DesignEvents("FLIGHT", "Pause", "View", "12", "7");
    // A missing third part is left out together with its colon, while the empty fourth part in the
    // next call keeps its place and gives "A1::5". The first two parts keep their colons even with
    // nothing in them, hence "::x".
    RAnalytics::DesignEvents("Debug", "Login", {}, "Ok");
    RAnalytics::DesignEvents("TOURNAMENT", "Redeem", "A1", "", "5");
    RAnalytics::DesignEvents({}, {}, "x");
    // The first event has started the service already, so this adds no second "init".
    RAnalytics::Initialize();
    EXPECT_EQ(log, "init MAP:Exit FLIGHT:Pause:View:12:7 Debug:Login:Ok TOURNAMENT:Redeem:A1::5 ::x ");
}

TEST_F(RAnalyticsTest, BooksCurrenciesByTheNamesOfTheService) {
    RAnalytics::SinkResource(Currency::Hard, 12.5f, Item::Pilots, "a");
    // 13 has no name among the item types and is passed on as no type.
    RAnalytics::SourceResource(Currency::FP, 3, Item(13), "b");
    EXPECT_EQ(log, "init -12.5Hard,Pilots,a +3FP,none,b ");
    EXPECT_EQ(NamesOf(Item()).items.size(), Analytics::Get().itemTypes.size());
}

TEST_F(RAnalyticsTest, RemembersTheFirstTimeWithoutSending) {
    // Three calls with two different steps leave two entries, filed under the app version and the
    // phase.
    for (auto* step : {"0 GAMEINITIALIZER START", "3 LOGIN AND RWMAIN", "0 GAMEINITIALIZER START"})
        RAnalytics::SendFabricEventAttributeOnlyFirstTime(FabricEvents::InitEvents, step);
    RAnalytics::SendFabricSceneChangedEvent();
    RAnalytics::SendFabricSceneChangedEvent();
    EXPECT_EQ(RAnalytics::alreadySentEventAttributes[App::Version() + " INIT_PHASE"].size(), 2u);
    EXPECT_EQ(RAnalytics::alreadyLoadedScenes.size(), 1u);
    EXPECT_EQ(log, "");
}

TEST_F(RAnalyticsTest, ReachesTheLocalLog) {
    Analytics::Set(Analytics::Make());
    Analytics::Get().SetDimension(1, "20");
    RAnalytics::DesignEvents("MAP", "Exit");
    // A dimension goes with the events that follow it. Unless it is cleared here, it would stand
    // in the details of the sink event, which are expected to end with the item.
    Analytics::Get().SetDimension(1, {});
    RAnalytics::SinkResource(Currency::Soft, 100, Item::License, "L1");
    std::string all = EventLog::Read();
    EXPECT_NE(all.find(R"("service":"analytics","event":"design","details":{"id":"MAP:Exit","dimension1":"20"}})"), all.npos) << all;
    EXPECT_NE(all.find(R"("event":"sink","details":{"currency":"Soft","amount":100,"itemType":"License","itemId":"L1"}})"), all.npos)
        << all;
}
}  // namespace
