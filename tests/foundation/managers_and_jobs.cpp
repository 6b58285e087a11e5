/*
 * Tests singletons, jobs that run coroutines, countdown timers and the server's clock, with two
 * small value types at the end. Frames moves the world on by a number of frames, optionally of a
 * given length in seconds, and much of what is checked happens inside them. Setting Time::scale to
 * 0 stops game time but not real time, which tells apart who follows which. Listeners append to a
 * log, so one string shows what happened and in which order.
 */
#include "../backend/client_test.h"
#include "career/player_data.h"
#include "foundation/jobs/common_jobs.h"
#include "foundation/date_time_extensions.h"
#include "foundation/collections/fixed_sized_queue.h"
#include "foundation/jobs/global_timer.h"
#include "foundation/manager_base.h"
#include "foundation/notifiable.h"
#include "foundation/jobs/routine_manager.h"
#include "foundation/jobs/timer.h"
#include "ui/application_context.h"
using namespace game;

namespace {

// ---- singletons ---------------------------------------------------------------------------------------------------
struct Skins : Singleton<Skins> { int loaded = 0; };
struct Inits { int inits = 0; };
struct Keeper : SingletonScript<Keeper> {};
struct Promo : ComponentSingleton<Promo>, Inits { void Init() override { ++inits; } using ComponentSingleton::OnQuit; };
struct Words : SceneSingleton<Words>, Inits { void Initialize() override { ++inits; } };
COMPONENT(Keeper) COMPONENT(Promo) COMPONENT(Words)

struct Singletons : WorldTest {};
TEST_F(Singletons, AreFreshInEachWorld) { EXPECT_EQ(Skins::Instance().loaded++, 0); EXPECT_EQ(Skins::Instance().loaded, 1); }
// Whichever of these two tests runs first leaves loaded raised; the other must still see 0.
TEST_F(Singletons, AreFreshInEachWorldAgain) { EXPECT_EQ(Skins::Instance().loaded++, 0); }
TEST_F(Singletons, FirstScriptStaysAndLaterOnesGo) {
    EXPECT_FALSE(Keeper::Instance());
    auto& first = Node::Make("a").Add<Keeper>();
    auto& b = Node::Make("b"); b.Add<Keeper>();
    // The later Keeper goes within a frame, as a component alone: its node b stays.
    Frames(1);
    EXPECT_EQ(Keeper::Instance(), &first); EXPECT_FALSE(b.Get<Keeper>()); EXPECT_TRUE(b.Alive());
    first.node->Destroy(); Frames(1);
    EXPECT_FALSE(Keeper::Instance());
}
TEST_F(Singletons, SceneSingletonIsFoundOrMadeOnce) {
    EXPECT_FALSE(Words::IsValid());
    // With no Words in the scene, Instance makes a node for one. A Words placed by hand, as below,
    // is used as it is.
    auto& words = Words::Instance();
    EXPECT_EQ(words.inits, 1); EXPECT_EQ(&Words::Instance(), &words); EXPECT_EQ(words.node->name, "Autocreated Words");
    words.node->Destroy(); Frames(1);
    auto& placed = Node::Make("in the scene").Add<Words>();
    EXPECT_EQ(&Words::Instance(), &placed); EXPECT_EQ(placed.inits, 1);
}
TEST_F(Singletons, ThePublishersAnswersNoneOnceTheGameQuits) {
    auto promo = Promo::get();
    // The first get runs Init twice and later ones don't run it, so an Init must bear a second
    // call.
    EXPECT_EQ(promo->inits, 2); EXPECT_EQ(Promo::get(), promo); EXPECT_EQ(promo->inits, 2);
    promo->OnQuit();
    EXPECT_TRUE(promo); EXPECT_FALSE(Promo::get());
}

struct Api {}; struct Look {};
struct Inbox : ManagerBase<Inbox, Api, Look> {
    bool IsEnabled() const override { return true; }
    Ref<PlayerData> Data() { return m_playerData; }
    bool Complete() { return m_api && m_config; }
};
struct PlayersData : ClientTest {};
TEST_F(PlayersData, IsThatOfTheNextLoginWhereAManagerBeganWithout) {
    auto& inbox = Inbox::Instance();
    // Given player data to begin with, the manager keeps it through a login that changes Current.
    // Begun with null, as below, it takes over the data of the next login.
    inbox.Initialize(PlayerData::Current(), nullptr, std::make_shared<Api>(), std::make_shared<Look>());
    LogIn();
    EXPECT_TRUE(inbox.Complete());
    EXPECT_FALSE(inbox.Data() == PlayerData::Current());
    inbox.Initialize(nullptr, nullptr);
    LogIn();
    EXPECT_TRUE(inbox.Data() == PlayerData::Current());
}
struct Vault : NotificationsHolderSingleton<Vault> {
    // An int poses as a notification, since the test just checks that a pointer comes out. Nothing
    // may read through it.
    void Tell() { NotificationQueue.push_back(std::reinterpret_pointer_cast<BaseNotificationModel>(std::make_shared<int>())); }
};
TEST_F(Singletons, HandOutNotificationsOneByOne) {
    EXPECT_FALSE(Vault::Instance().GetNextNotification());
    Vault::Instance().Tell();
    EXPECT_TRUE(Vault::Instance().HasNotificationsToShow()); EXPECT_TRUE(Vault::Instance().GetNextNotification());
    EXPECT_FALSE(Vault::Instance().HasNotificationsToShow());
}

// ---- jobs ---------------------------------------------------------------------------------------------------------
struct Jobs : WorldTest {
    std::string log;
    // The first number comes before any waiting, and a frame passes between the last one and the
    // end. Each number is written as one digit, so n must not exceed 9.
    Routine Count(int n) { for (int i = 1; i <= n; ++i) { log += char('0' + i); co_await NextFrame(); } }
    // Listeners added to a job that Start returned have missed its start, so those logs show no S.
    Job Listened(Job job) {
        job->OnJobStarted.Add(nullptr, [this] { log += 'S'; });
        job->OnJobKilled.Add(nullptr, [this] { log += 'K'; });
        job->OnJobCompleted.Add(nullptr, [this] { log += 'C'; });
        return job;
    }
    Callback<> Note(char c) { return {nullptr, [this, c] { log += c; }}; }
    Callback<int> NoteNumber() { return {nullptr, [this](int i) { log += char('0' + i); }}; }
};
TEST_F(Jobs, RunPauseAndComplete) {
    auto job = Listened(RoutineJob::Create(Count(3), "count"));
    auto& runner = RoutineJobManager::Instance().GetDefaultPersistentRunner();
    RoutineJobRunnerTracker tracker(runner);
    job->Pause();
    // A second Start of a job under way is ignored: one S, and one job counted.
    job->Start(runner); job->Start(runner);
    EXPECT_EQ(log, "S"); EXPECT_EQ(tracker.jobsCount(), 1);
    Frames(2); EXPECT_EQ(log, "S");
    job->Unpause();
    Frames(2); EXPECT_EQ(log, "S12");
    Frames(2); EXPECT_EQ(log, "S123C"); EXPECT_FALSE(job->Running()); EXPECT_EQ(tracker.jobsCount(), 0);
    EXPECT_EQ(RoutineJob::Create(Count(1))->JobUID(), job->JobUID() + 1);
}
TEST_F(Jobs, KilledOnesCompleteWhenTheirWaitIsOverAndCanGoOn) {
    auto slow = [](std::string* log) -> Routine { *log += 'a'; co_await RealSeconds(1); *log += 'b'; };
    auto job = Listened(RoutineJob::Create(slow(&log)));
    auto& runner = RoutineJobManager::Instance().GetDefaultPersistentRunner();
    RoutineJobRunnerTracker tracker(runner);
    job->Start(runner); Frames(1);
    // Together the two calls raise one K, and the tracker drops to 0 at once, not when the wait is
    // over.
    runner.Flush(); job->Kill();
    EXPECT_EQ(log, "SaK"); EXPECT_EQ(tracker.jobsCount(), 0);
    // The two-second frame outlasts the wait, and the killed job raises C without reaching b.
    Frames(1, 2); EXPECT_EQ(log, "SaKC"); EXPECT_EQ(tracker.jobsCount(), 0);
    // Started again, the routine goes on behind its wait instead of from the top: b comes, but no
    // second a.
    job->Start(runner); Frames(1);
    EXPECT_EQ(log, "SaKCSbC");
}
TEST_F(Jobs, WaitForTheEndOfARoutineThatRunsAlready) {
    auto after = [](Routine other, std::string* log) -> Routine { co_await other; *log += '!'; };
    Routine counting = Count(3);
    RoutineManager::StartRoutine(counting);
    // The RoutineManager already drives counting; the new routine just waits for its end, so the
    // numbers come once and the mark after them.
    RoutineJob::Start(after(counting, &log));
    Frames(5);
    EXPECT_EQ(log, "123!");
}
TEST_F(Jobs, RunnersAreFoundByNameAndEndWithTheirObject) {
    auto& manager = RoutineJobManager::Instance();
    EXPECT_FALSE(manager.GetRunner("map"));
    auto& runner = manager.CreateRunner("map", false);
    // A known name gives the existing runner, even with another flag.
    EXPECT_EQ(&manager.CreateRunner("map", true), &runner); EXPECT_EQ(runner.node->name, "cjr_map");
    RoutineJobRunnerTracker tracker(runner);
    auto job = Listened(RoutineJob::Start(Count(9), runner));
    // The routine ends with its runner's node, after one number, and neither K nor C is raised.
    runner.node->Destroy(); Frames(3);
    EXPECT_EQ(log, "1"); EXPECT_EQ(tracker.jobsCount(), 0); EXPECT_FALSE(manager.RunnerExists("map"));
    int refused = 0;
    job = RoutineJob::Create(Count(1));
    job->OnJobStartError.Add(nullptr, [&] { ++refused; });
    job->Start("");
    EXPECT_EQ(refused, 1); EXPECT_FALSE(job->Running());
    // Runs the whole routine without a frame passing, which adds 12345 to the 1 from above.
    RoutineJob::ExecSyncRoutine(Count(5)); EXPECT_EQ(log, "112345");
}
TEST_F(Jobs, DeferredOnesCountRealTime) {
    Time::scale = 0;
    DeferredExecutionJob::Start(0, Note('0'));
    DeferredExecutionJob::Start(1, Note('1'));
    DeferredExecutionJob::Start(1, Note('x'))->Kill();
    DeferredExecutionJob::Start<int>(1.2f, NoteNumber(), 7);
    // Even a delay of 0 waits for the next frame.
    EXPECT_EQ(log, "");
    Frames(1, 0.5f); EXPECT_EQ(log, "0");
    // The waits count from the first frame: three frames of 0.5 make 1 second for them, enough for
    // 1 but not for 1.2, which is due a frame later.
    Frames(2, 0.5f); EXPECT_EQ(log, "01");
    Frames(1, 0.5f); EXPECT_EQ(log, "017");
}
TEST_F(Jobs, RepeatAsOftenAsAsked) {
    auto done = Listened(ContinuousExecutionJob::Start(0.5f, 3, NoteNumber()));
    ContinuousExecutionJob::Start(0.5f, 0, NoteNumber());
    Frames(10, 0.5f); EXPECT_EQ(log, "012C");
    log.clear();
    Time::scale = 0;
    // This one waits in game time, so its two runs come after the scale is back at 1.
    auto gameTime = ContinuousExecutionJob::Start<char>(0.5f, 2, {nullptr, [this](int, char c) { log += c; }}, 'g');
    auto forEver = InfiniteExecutionJob::Start(0.5f, Note('.'));
    // Five frames give four dots, as the first frame just starts the wait.
    Frames(5, 0.5f); EXPECT_EQ(log, "....");
    forEver->Kill(); Time::scale = 1;
    Frames(5, 0.5f); EXPECT_EQ(log, "....gg");
}
TEST_F(Jobs, WaitForAConditionOrTheEndOfTheNextFrame) {
    bool ready = false;
    WaitForConditionJob::Start([&] { return ready; }, Note('r'));
    WaitForConditionJob::Start([] { return true; }, {});
    NextFrameExecutionJob::Start(Note('n'));
    NextFrameExecutionJob::Start(Note('x'))->Kill();
    world.BeforeDraw.Add(nullptr, [this] { log += '|'; });
    // The n comes after the drawing hook, at the end of the frame; in the next frame r comes
    // before it.
    Frames(1); EXPECT_EQ(log, "|n");
    ready = true;
    Frames(1); EXPECT_EQ(log, "|nr|");
}
TEST_F(Jobs, RoutineManagerHostsForAnybody) {
    Routine r = RoutineManager::StartRoutine(Count(5));
    // 1 came in StartRoutine itself and 2 in this frame; after StopRoutine three more frames add
    // nothing.
    Frames(1); RoutineManager::StopRoutine(r); Frames(3);
    EXPECT_EQ(log, "12");
}

// ---- countdowns ---------------------------------------------------------------------------------------------------
struct FakeServer : IServer {
    bool isInitialized() const override { return true; }
    int64_t ServerTimeStamp() const override { return 0; }
    Player CurrentPlayer() const override { return {}; }
    void Dispose() override {}
};
struct Countdowns : WorldTest {
    std::string log;
    void Listen(Timer& timer) {
        timer.OnTimerUpdate.Add(nullptr, [this](int seconds) { log += std::to_string(seconds) + " "; });
        timer.OnTimerEndOneShot.Add(nullptr, [this] { log += "once "; });
        timer.OnTimerEnd.Add(nullptr, [this] { log += "end "; });
    }
};
TEST_F(Countdowns, CountEachSecondAndEnd) {
    Timer timer(Timer::TimingPolicy::ALL);
    Listen(timer);
    timer.StartTimer(9); timer.StartTimer(2);
    EXPECT_EQ(log, "9 2 "); EXPECT_TRUE(timer.isRunning);
    Time::scale = 0;
    // Reaching zero raises no update, just the two end events, the one-shot first.
    Frames(2, 1); EXPECT_EQ(log, "9 2 1 once end "); EXPECT_FALSE(timer.isRunning);
    // Starting at 0 ends at once. The one-shot listener was used up by the first end and stays
    // silent.
    timer.StartTimer(0); EXPECT_EQ(log, "9 2 1 once end end ");
    Frames(3, 1); EXPECT_EQ(log, "9 2 1 once end end ");
}
TEST_F(Countdowns, LateFramesAndASleepingDeviceDoNotAddUp) {
    Timer timer(Timer::TimingPolicy::ALL);
    Listen(timer);
    timer.StartTimer(100);
    Frames(61, 0.7f);
    // 61 frames of 0.7 are 42.7 seconds, which leaves 57.3, shown as 58. Taking one off at each
    // late tick would leave it higher. The 50-second frame below is made up for in one go: 7.3 are
    // left, shown as 8.
    EXPECT_EQ(timer.currentTiming(), 58);
    Frames(1, 50);
    EXPECT_EQ(timer.currentTiming(), 8);
    log.clear();
    Frames(12, 0.7f);
    EXPECT_TRUE(log.ends_with(" 1 once end ")) << log;
}
TEST_F(Countdowns, LongOnesSleepUntilWhatIsShownChanges) {
    // Above a day the timer sleeps by the hour, above an hour by the minute, else by the second,
    // and wakes one second past the boundary. From 3700, 1:01:40, it sleeps 41 seconds to 3659,
    // 1:00:59, then 60 to 3599. From a full minute or hour it sleeps the whole unit and a second,
    // as from 7200 to 7139.
    for (auto [seconds, wakes] : {std::pair{90000, "90000 86399 86339 86279 "}, {7200, "7200 7139 7079 7019 "},
                                  {3700, "3700 3659 3599 3598 "}, {3600, "3600 3599 3598 3597 "}}) {
        Timer timer;
        log.clear(); Listen(timer);
        timer.StartTimer(seconds);
        // Runs one-second frames until the shown time has changed three times; the first change of
        // 90000 alone takes 3601 of them.
        for (int wake = 0; wake < 3;) {
            int left = timer.currentTiming();
            Frames(1, 1);
            wake += timer.currentTiming() != left;
        }
        EXPECT_EQ(log, wakes);
    }
}
TEST_F(Countdowns, StopAndChangeOnTheWay) {
    Timer timer;
    Listen(timer);
    timer.StartTimer(5); timer.UpdateTime(3); Frames(1, 1); timer.UpdateTime(0);
    EXPECT_EQ(log, "5 3 2 once end ");
    timer.StartTimer(5); timer.StopTimer(true); EXPECT_EQ(log, "5 3 2 once end 5 end ");
    // After StopTimer(false) the timer stays silent: neither the restart at 1 nor its end is
    // logged. StopTimer(true) above raised end and left the listeners working.
    timer.StartTimer(5); timer.StopTimer(false); timer.StartTimer(1); Frames(2, 1);
    EXPECT_EQ(log, "5 3 2 once end 5 end 5 ");

    Timer season;
    log.clear(); Listen(season);
    season.StartTimer(90000); season.UpdateTime(2); Frames(3, 1);
    EXPECT_EQ(log, "90000 2 1 once end ");                               // it would have slept for an hour
}
TEST_F(Countdowns, SurviveTheirListeners) {
    auto timer = std::make_unique<Timer>();
    timer->OnTimerUpdate.Add(nullptr, [&](int) { throw std::runtime_error("clumsy"); });
    timer->OnTimerEndOneShot.Add(nullptr, [&] {
        log += "again ";
        // Added while the one-shot listeners are being called, this one waits for the next end.
        // There it destroys the timer from inside its own callback, so no second end follows gone.
        timer->OnTimerEndOneShot.Add(nullptr, [&] { log += "gone "; timer.reset(); });
        timer->StartTimer(1);
    });
    timer->OnTimerEnd.Add(nullptr, [&] { log += "end "; });
    timer->StartTimer(1);
    Frames(5, 1);
    EXPECT_EQ(log, "again end gone "); EXPECT_FALSE(timer);
    EXPECT_TRUE(Logged("Timer End exception clumsy")); EXPECT_TRUE(Logged("clumsy"));
}
TEST_F(Countdowns, FollowGameTimeInTheTutorial) {
    auto context = std::make_shared<ApplicationContext>(ApplicationContext::Managers{});
    auto server = std::make_shared<FakeServer>();
    ApplicationContext::SetCurrent(context);
    context->SetServerPlayFab(server);
    server->isTutorial = true;
    Timer timer;
    timer.StartTimer(100);
    Time::scale = 0;
    // In the tutorial the countdown stands still with game time. Started again after it, the same
    // timer loses 3 seconds at scale 0.
    Frames(3, 1); EXPECT_EQ(timer.currentTiming(), 100);
    server->isTutorial = false;
    IServer::InitializationSuccess();
    timer.StartTimer(100); Frames(3, 1); EXPECT_EQ(timer.currentTiming(), 97);
}

// ---- the server's clock -------------------------------------------------------------------------------------------
struct ServerClock : WorldTest { ~ServerClock() override { GlobalTimer::AskServerTime = {}; } };
TEST_F(ServerClock, FollowsRealTimeFromTheServersAnswer) {
    auto& timer = GlobalTimer::Instance();
    Frames(1, 5); EXPECT_EQ(timer.CurrentTimeStamp(), 3);
    Source<DateTime> answer;
    GlobalTimer::AskServerTime = [&] { return answer.Result(); };
    // The question goes out before the answer is set; the clock takes the answer over when it
    // comes.
    timer.InitServer();
    answer.Set(ToSystemDateTime(1'700'000'000));
    Time::scale = 0;
    Frames(1, 10.5f); EXPECT_EQ(timer.CurrentTimeStamp(), 1'700'000'008);         // 8.5 goes to the even neighbour
    // 9.5 goes to the even 10, so one second moves the shown stamp by two. ServerTimestamp stays
    // at the answer itself.
    Frames(1, 1); EXPECT_EQ(timer.CurrentTimeStamp(), 1'700'000'010);
    EXPECT_EQ(timer.ServerTimestamp(), 1'700'000'000);
}
TEST_F(ServerClock, FallsBackToTheDevicesClock) {
    Time::utc = ToSystemDateTime(1'600'000'000);
    GlobalTimer::AskServerTime = []() -> Task<DateTime> { co_await NextFrame(); throw std::runtime_error("offline"); };
    GlobalTimer::Instance().InitServer();
    Frames(2);
    // The device's UTC time stands in for the failed answer; the slack of 1 allows for the frames
    // run meanwhile.
    EXPECT_NEAR(GlobalTimer::Instance().ServerTimestamp(), 1'600'000'000, 1);
}
TEST_F(ServerClock, TicksOnceASecondWhateverAListenerDoes) {
    int ticks = 0;
    GlobalTimer::Instance().OnTick.Add(nullptr, [&] { if (++ticks == 2) throw std::runtime_error("clumsy"); });
    Frames(1, 0.1f); EXPECT_EQ(ticks, 1);
    Time::scale = 0;
    // Four seconds in half-second frames give four more ticks; the second tick throws, and the
    // later ones still come.
    Frames(8, 0.5f); EXPECT_EQ(ticks, 5);
    EXPECT_TRUE(Logged("clumsy"));
}

// ---- values that tell ---------------------------------------------------------------------------------------------
TEST(Notifiables, RaiseOnAChange) {
    auto flag = Notifiable::Val(false);
    std::string heard;
    // Writes 1 if the new value can already be read while listeners are called.
    flag.OnChange.Add(nullptr, [&](bool on) { heard += on == flag.Value() ? '1' : '?'; });
    flag.SetValue(false); flag.SetValue(true);
    EXPECT_EQ(heard, "1");
    auto same = std::make_shared<int>(1);
    auto reference = Notifiable::Ref(std::shared_ptr<int>());
    reference.OnChange.Add(nullptr, [&](std::shared_ptr<int> p) { heard += p ? 'p' : '0'; });
    // Pointers are compared by address: setting the same one again raises nothing, while changing
    // to it and back to null gives p and 0.
    reference.SetValue(nullptr); reference.SetValue(same); reference.SetValue(same); reference.SetValue(nullptr);
    EXPECT_EQ(heard, "10p0");
}
TEST(FixedSizedQueues, KeepTheNewest) {
    FixedSizedQueue<int> queue(3), none(-1);
    for (int i = 1; i <= 5; ++i) queue.Enqueue(i), none.Enqueue(i);
    EXPECT_EQ(queue.ToArray(), (std::vector{3, 4, 5})); EXPECT_EQ(none.Count(), 0);
    // ToString empties the queue, unlike ToArray before it.
    EXPECT_EQ(queue.ToString(), "3\n4\n5\n"); EXPECT_EQ(queue.Count(), 0);
}

}  // namespace
