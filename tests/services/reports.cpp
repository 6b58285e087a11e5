/*
 * Tests when reports go out and whom they name, by counting fragments in the event log. Reports
 * made before their service has started are held back and sent afterwards, and the player's id or
 * name appears in them only while consent is given. The last test needs no world: it checks
 * acquisition events against the limits of the service they are meant for.
 */
#include "../engine/world_test.h"
#include "foundation/core_service.h"
#include "foundation/reporting.h"
#include "services/analytics_service.h"
#include "services/app_analytics.h"
#include "services/consent_form.h"
#include "services/event_log.h"
#include "services/user_acquisition.h"
using namespace game;

struct PublisherReports : WorldTest {
    static size_t Count(const std::string& words) {
        const std::string all = EventLog::Read();
        size_t count = 0;
        // Moves on by one character after a find, so overlapping finds count too.
        for (size_t at = 0; (at = all.find(words, at)) != all.npos; ++at) ++count;
        return count;
    }
};

TEST_F(PublisherReports, WaitForTheLoginAndNameNobodyWithoutConsent) {
    Reporting::LogEvent("first");
    Frames(2);
    EXPECT_EQ(Count("trackPublicEvent"), 0u);
    AnalyticsService::Initialize("4711");
    // The first report still waits at this point, so both are expected to go out in the frames
    // below.
    Reporting::LogEvent("second", "host", std::string("a.example"));
    Frames(5);
    EXPECT_EQ(Count("trackPublicEvent"), 2u);
    EXPECT_EQ(Count("4711"), 0u);
    // The parameters are JSON inside a JSON string, hence the escaped quotes.
    EXPECT_EQ(Count(R"("parameters":"{\"host\":\"a.example\"}")"), 1u);

    Consent::Set(true);
    AnalyticsService::Send(TrackingStatusEvent{.status = 1});
    Frames(5);
    EXPECT_EQ(Count(R"("table":"tracking_status_event","columns":{"game_id":"flight","player_id":4711,)"), 1u);
    Consent::Set(false);                               // from this moment on
    AnalyticsService::Send(TrackingStatusEvent{.status = 1});
    Frames(5);
    // The line written under consent stays in the log, so the count remains 1; a 2 would mean that
    // the latest event still carried the id.
    EXPECT_EQ(Count(R"("player_id":4711,)"), 1u);

    AnalyticsService::Send(TrackingStatusEvent{.status = -1});
    EXPECT_TRUE(Logged("Status can't be negative"));
}

TEST_F(PublisherReports, OfWhatBecomesOfAPlayerWaitForTheirService) {
    for (auto* name : {"first", "second"}) UserAcquisitionEvents::Report(name);
    // Has nothing in it and adds no line: the two names alone make up the two lines per service
    // counted below.
    UserAcquisitionEvents::ReportAdRevenue({}, {});
    UserAcquisitionService::Initialize("Amelia");
    while (!UserAcquisitionService::HasAppAnalyticsStarted()) Frames(1);
    const std::string all = EventLog::Read();
    // What was held back comes out last in, first out.
    EXPECT_LT(all.find(R"("event":"second")"), all.find(R"("event":"first")"));
    EXPECT_EQ(Count(R"("service":"attribution")"), 2u);
    EXPECT_EQ(Count(R"("service":"app")"), 2u);
    UserAcquisitionEvents::ReportLogin();
    EXPECT_EQ(Count("af_login"), 1u);
    // The name was given at the start, but the login reported without consent must not carry it.
    EXPECT_EQ(Count("Amelia"), 0u);
    Consent::Set(true);
    UserAcquisitionEvents::ReportLogin();
    EXPECT_EQ(Count("Amelia"), 1u);
}

TEST(AcquisitionEvents, HaveTheLimitsOfTheirService) {
    auto with = [](size_t parameters, size_t length) {
        Attribution::Parameters all;
        for (size_t i = 0; i < parameters; ++i) all["p" + std::to_string(i)] = std::string(length, 'x');
        return all;
    };
    using enum AcquisitionEvent::Target;
    // These lie exactly on the limits: values of 1000 characters for attribution, 25 parameters
    // with values of 100 for app analytics. The bad ones below go one beyond, with 1001, 26 and
    // 101. 26 parameters are fine for attribution, and a name such as "7 days" is fine for app
    // analytics.
    for (auto& good : {AcquisitionEvent{ForAttribution, "af_login", with(26, 1000)}, {ForAppAnalytics, "7 days", with(25, 100)}})
        EXPECT_EQ(good.Fault(), "");
    for (auto& bad : {AcquisitionEvent{ForAttribution, "a", {}}, {ForAttribution, "7th_route", {}}, {ForAttribution, "two words", {}},
             {ForAttribution, std::string(41, 'a'), {}}, {ForAttribution, "af_login", with(1, 1001)},
             {ForAppAnalytics, "route", with(26, 1)}, {ForAppAnalytics, "route", with(1, 101)}})
        EXPECT_NE(bad.Fault(), "") << bad.name;
}
