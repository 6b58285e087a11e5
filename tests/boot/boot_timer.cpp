#include "foundation/boot_timer.h"
#include "../engine/world_test.h"

using namespace game;

namespace {
struct BootTimerTest : WorldTest {
    std::string log;
    BootTimer::Values values;
    BootTimerTest() {
        verboseLog = true;                             // players' builds tell it only then
        logSink = [this](Severity severity, const std::string& line) { log += (severity == Severity::Warning ? "! " : "") + line + "\n"; };
        BootTimer::LoadTimeReported.Add(nullptr, [this](const BootTimer::Values& v) { EXPECT_TRUE(values.empty()); values = v; });
    }
    ~BootTimerTest() override { verboseLog = false, BootTimer::LoadTimeReported.RemoveAll(); }
    static void Later(double ms) { Time::real += ms / 1000; }
};

TEST_F(BootTimerTest, ReportsPhasesScopesAndCountersOnce) {
    Later(100);
    BootTimer::Checkpoint("splash_gate");
    BootTimer::BeginSpan("login.auth");
    { auto timed = BootTimer::Scope("FB Init"); Later(50); }
    BootTimer::Checkpoint("splash_gate");                    // the first time counts
    Later(150);
    BootTimer::Checkpoint("init_batch");
    Later(900);
    BootTimer::EndSpan("login.auth");
    BootTimer::EndSpan("never begun");
    BootTimer::RecordCounter("flights", 12);
    BootTimer::SetHandlerTimings({{"Shop", {10, 60}}, {"Inbox.Get", {0, 90}}}, 95);
    BootTimer::ReportMainMenuReady();

    EXPECT_EQ(log,
R"(! [BootTimer] slow boot scope 'login.auth': 1100 ms
[BootTimer] Time to main menu: 1200 ms
  -- phases (3, chronological; 'at' = ms since launch) --
  splash_gate       100 ms  (  8.3%)  at    100 ms
  init_batch        200 ms  ( 16.7%)  at    300 ms
  scene_to_menu     900 ms  ( 75.0%)  at   1200 ms  <-- largest phase
  phases total     1200 ms  (100.0%)  at   1200 ms  [reconciles exactly]
  -- scopes (2, within phases; not additive) --
  login.auth       1100 ms  ( 91.7%)
  FB Init            50 ms  (  4.2%)
  -- counters (1) --
  flights            12
  -- parallel handlers (init_batch wall=95 ms, serial equivalent=150 ms, saved=55 ms) --
  Inbox.Get      90 ms  end=    90 ms  (  7.5%)  <-- long pole
  Shop           60 ms  end=    70 ms  (  5.0%)
)");
    std::string all;
    for (auto& [key, value] : values) all += key + "=" + value + " ";
    EXPECT_EQ(all, "load_time_ms=1200 init_batch_ms=200 step_splash_gate_ms=100 step_init_batch_ms=200 step_scene_to_menu_ms=900 "
                   "scope_login_auth_ms=1100 scope_FB_Init_ms=50 count_flights=12 handler_Shop_ms=60 handler_Shop_end_ms=70 "
                   "handler_Inbox_Get_ms=90 handler_Inbox_Get_end_ms=90 handler_batch_wall_ms=95 handler_serial_total_ms=150 "
                   "handler_parallelism_savings_ms=55 steps_total_ms=1200 steps_reconcile_delta_ms=0 ");
    log.clear();
    BootTimer::RecordScope("late", 5);
    BootTimer::BeginStallWatch("late");
    BootTimer::ReportMainMenuReady();
    EXPECT_EQ(log, "");
}

TEST_F(BootTimerTest, WatchesForStalls) {
    BootTimer::BeginStallWatch("short");
    BootTimer::EndStallWatch("short");
    BootTimer::BeginStallWatch("load");
    for (float ms : {20, 50, 40}) world.Step(ms / 1000);
    BootTimer::EndStallWatch("load");
    Frames(2);
    EXPECT_TRUE(world.Roots().empty());                      // nothing is left to count frames
    BootTimer::ReportMainMenuReady();
    EXPECT_EQ(values["count_short_frames"], "0");
    EXPECT_EQ(values["count_load_frames"], "3");
    EXPECT_EQ(values["scope_load_stall_ms"], "24");
    EXPECT_EQ(values["scope_load_maxframe_ms"], "50");
    EXPECT_EQ(values["steps_reconcile_delta_ms"], "0");
}
}  // namespace
