#include "engine/core/background.h"
#include "engine/core/spare_time.h"
#include "world_test.h"

#include <thread>
using namespace engine;

namespace {
struct Busy { int* n; explicit Busy(int* n) : n(n) { ++*n; } Busy(const Busy&) = delete; ~Busy() { --*n; } };
struct Page : Component {
    std::string log;
    Source<int> reply;
    int busy = 0;
    Routine Inner(int n) { for (int i = 0; i < n; ++i) { log += 'i'; co_await NextFrame(); } }
    Routine Fade() {
        log += 'a';
        co_await NextFrame();
        log += 'b';
        co_await Inner(2);
        log += 'c';
        co_await Seconds(1);
        log += 'd';
    }
    Routine Wrong() { co_await NextFrame(); throw std::runtime_error("wrong"); }
    Routine Outer() { try { co_await Wrong(); } catch (const std::exception& e) { log += e.what(); } }
    Routine StopSelf() { log += '1'; co_await NextFrame(); _self.Stop(); log += '2'; co_await NextFrame(); log += '3'; }
    Task<int> Load(std::string name) {
        Busy b(&busy);
        log += name;
        int n = co_await reply.Result();
        log += std::to_string(n) + (Alive() ? "+" : "-");
        co_return n * 2;
    }
    Task<> Use() {
        try { int n = co_await Load("L"); log += "=" + std::to_string(n); }
        catch (const Cancelled&) { log += "cancelled"; }
    }
    Task<> Fail() { co_await NextFrame(); throw std::runtime_error("nobody saw me"); }
    void Tick() { log += '.'; }
    void Tock() { log += '-'; }
    Routine _self;
};
COMPONENT(Page)
struct RoutineTest : WorldTest {
    Page& p = Node::Make("p").Add<Page>();
    void Frames(int n) { WorldTest::Frames(n, 0.5f); }
};
TEST_F(RoutineTest, StepsNestsAndWaits) {
    Routine r = p.StartRoutine(p.Fade());
    EXPECT_EQ(p.log, "a"); Frames(1); EXPECT_EQ(p.log, "abi"); Frames(1); EXPECT_EQ(p.log, "abii"); Frames(1); EXPECT_EQ(p.log, "abiic");
    Time::scale = 0; Frames(5); EXPECT_EQ(p.log, "abiic");
    Time::scale = 1; Frames(1); EXPECT_TRUE(r.Running()); Frames(1); EXPECT_EQ(p.log, "abiicd"); EXPECT_FALSE(r.Running());
}
TEST_F(RoutineTest, StepsByHand) {
    Routine r = p.Fade();
    int n = 0;
    while (r.Step()) ++n;
    EXPECT_EQ(p.log, "abiicd"); EXPECT_EQ(n, 4);
}
TEST_F(RoutineTest, EndsWithItsObject) {
    p.StartRoutine(p.Fade());
    p.node->SetActive(false); p.node->SetActive(true);
    Frames(3);
    EXPECT_EQ(p.log, "a");
    p.node->SetActive(false);
    p.StartRoutine(p.Fade());
    EXPECT_TRUE(Logged("Page: routine started on an inactive object")); EXPECT_EQ(p.log, "a");
    p.node->SetActive(true); p.log.clear();
    p._self = p.StartRoutine(p.StopSelf());
    Frames(3);
    EXPECT_EQ(p.log, "12");
    p.StartRoutine(p.Outer()); Frames(2);
    EXPECT_EQ(p.log, "12wrong");
    p.StartRoutine(p.Wrong()); Frames(2);
    EXPECT_TRUE(Logged("Page.routine: wrong"));
}
TEST_F(RoutineTest, TaskOutlivesItsObject) {
    p.Use();
    Task<int> a = p.Load("M");
    EXPECT_EQ(p.log, "LM"); EXPECT_EQ(p.busy, 2);
    Page* memory = &p;
    p.node->Destroy();
    Frames(2);
    EXPECT_FALSE(p.Alive()); EXPECT_EQ(world.Corpses(), 1u);
    memory->reply.Set(4);
    EXPECT_EQ(memory->log, "LM4-=84-"); EXPECT_EQ(memory->busy, 0);
    Frames(1);
    EXPECT_EQ(world.Corpses(), 0u);
    EXPECT_TRUE(a.Succeeded());
}
TEST_F(RoutineTest, CancellationAndForgottenErrors) {
    p.Use(); p.reply.Cancel();
    EXPECT_EQ(p.log, "Lcancelled");
    p.Fail(); Frames(2);
    EXPECT_TRUE(Logged("nobody saw me"));
    Token token;
    auto waits = [](Token t, Page* p) -> Task<> {
        try {
            co_await Cancellable(p->Load("X"), t);
            p->log += "no";
        } catch (const Cancelled&) { p->log += "!"; }
    };
    p.reply = {};
    p.log.clear(); waits(token, &p);
    token.Cancel();
    EXPECT_EQ(p.log, "X!");
}
struct Popup : Component {
    Event<int> answered;
    INNER_ENUM(Mood, Good, Bad = 7) Mood mood = Mood::Bad;
    std::map<Mood, int> moods;
    FIELDS(mood, moods)
};
COMPONENT(Popup)
TEST_F(RoutineTest, AwaitsAnEvent) {
    auto& popup = p.node->Add<Popup>();
    auto ask = [](Ref<Popup> popup, Page* p) -> Task<> { p->log += std::to_string(co_await Next(popup->answered)); };
    ask(&popup, &p);
    popup.answered(5); popup.answered(6);
    EXPECT_EQ(p.log, "5"); EXPECT_EQ(Name(popup.mood), "Bad");
}
TEST_F(RoutineTest, NothingRunsOnAfterTheWorld) {
    Source<int> reply = p.reply;                          // a server that answers too late
    p.Use();
    p.StartRoutine(p.Fade());
    std::destroy_at(&world);
    std::construct_at(&world);
    reply.Set(1);
}
TEST_F(RoutineTest, DelayedCallsFollowTheirClock) {
    p.After(1, &Page::Tick);
    p.Every(0.5, 0.5, &Page::Tock, Clock::Real);
    Time::scale = 0;
    Frames(2);
    EXPECT_EQ(p.log, "--");
    Time::scale = 1;
    p.node->SetActive(false);                             // they go on, unlike routines
    Frames(2);
    EXPECT_EQ(p.log, "---.-");
    p.CancelCall(&Page::Tock);
    p.After(0, &Page::Tick);
    Frames(2);
    EXPECT_EQ(p.log, "---.-.");
}
// All in one frame, they would make it longer than those around it.
TEST_F(RoutineTest, CallsThatRepeatTakeTurns) {
    struct Gauge : Object { int calls = 0; double late = 0; void Look() { late = std::max(late, Time::now - ++calls * 0.2); } };
    std::vector<Gauge> gauges(20);
    for (auto& gauge : gauges) world.Every(0.2, 0.2, &gauge, &Gauge::Look);
    auto calls = [&] { int all = 0; for (auto& gauge : gauges) all += gauge.calls; return all; };
    int most = 0;
    for (int frame = 0, before = 0; frame < 300; ++frame, before = calls()) {
        world.Step(0.02f);
        if (frame > 12) most = std::max(most, calls() - before);         // the first time nobody waits
    }
    EXPECT_LE(most, 3);
    for (auto& gauge : gauges) {
        EXPECT_NEAR(gauge.calls, 30, 1);
        EXPECT_LT(gauge.late, 0.2);
    }
}
TEST_F(RoutineTest, WorkThatCanWaitGetsALittleOfEachFrame) {
    SpareTime::share = 0;                                 // then one step
    int steps = 0;
    auto work = [](int* steps) -> Task<> { for (int i = 0; i < 5; ++i) { while (!SpareTime::Left()) co_await NextFrame(); ++*steps; } };
    work(&steps), work(&steps);
    for (int frame = 1; frame < 12; ++frame) {
        EXPECT_LE(steps, frame);
        world.Step(0.02f);
    }
    EXPECT_EQ(steps, 10);
    SpareTime::share = SpareTime::Usual;
}
TEST_F(RoutineTest, AFrameHasItsOrder) {
    auto& log = p.log;
    auto wait = [](std::string* log, Wait wait, char c) -> Task<> { co_await wait; *log += c; };
    struct Hooks : Object {} owner;
    world.BeforeDraw.Once(&owner, [&] { log += 'd'; world.BeforeDraw.Once(&owner, [&] { log += 'D'; }); });
    wait(&log, EndOfFrame(), 'e');
    wait(&log, Until([&] { return true; }), 'u');
    world.After(0, &owner, [&] { log += 'c'; });
    std::thread([&] { World::Post([&] { log += 'p'; }); }).join();
    EXPECT_EQ(log, "");
    Frames(1);
    EXPECT_EQ(log, "pcude");
    Frames(1);
    EXPECT_EQ(log, "pcudeD");
}
TEST(WorldsEnd, TakesPostedCallsAlong) {
    std::string log;
    auto insist = [](Task<> answer, std::string* log) -> Task<> {
        try { co_await answer; } catch (const Cancelled&) { World::Post([=] { *log += "asked again "; }); }
    };
    {
        World world;
        World::Post([&] { log += "asked "; });
        Source<> answer;
        insist(answer.Result(), &log);
        World::Post([answer = std::move(answer)] { answer.Set(); });
        World::ended.Once(nullptr, [&] { World::Post([&] { log += "said goodbye "; }); });
    }
    World next;
    next.Step(Time::step);
    EXPECT_EQ(log, "");
}
TEST_F(RoutineTest, WorksInTheBackground) {
    auto use = [](std::string* log) -> Task<> {
        *log += std::to_string(co_await InBackground([] { return 6 * 7; }));
        try { co_await InBackground([] { throw std::runtime_error("!"); }); } catch (const std::exception& e) { *log += e.what(); }
    };
    use(&p.log);
    while (p.log != "42!") Frames(1);
}
TEST_F(RoutineTest, ClocksGoOnFromWhereTheyAreSet) {
    Time::utc = DateTime::FromUnix(1'000'000);
    Time::scale = 0.5f;
    Frames(4);
    EXPECT_EQ(Time::utc, DateTime::FromUnix(1'000'002));
    EXPECT_EQ(Time::now, 1); EXPECT_EQ(Time::real, 2); EXPECT_EQ(Time::dt, 0.25f); EXPECT_EQ(Time::frame, 4u);
    EXPECT_EQ(Time::smoothDt, 0.25f);
}
}  // namespace
