#include "foundation/jobs/common_jobs.h"

namespace game {

static Job StartOn(const std::string& runnerId, Routine routine) {
    auto& manager = RoutineJobManager::Instance();
    auto& runner = runnerId.empty() ? manager.GetDefaultPersistentRunner() : manager.CreateRunner(runnerId, false);
    return RoutineJob::Start(std::move(routine), runner);
}
static Routine Countdown(float timeleft, Clock clock) {
    for (; timeleft > 0; co_await NextFrame()) timeleft -= clock == Clock::Real ? Time::unscaledDt : Time::dt;
}

static Routine Later(float time, Callback<> action) {
    co_await Countdown(time, Clock::Real);
    action();
}
Job DeferredExecutionJob::Start(float time, Callback<> action, const std::string& runnerId) {
    return StartOn(runnerId, Later(time, action));
}

static Routine When(std::function<bool()> condition, Callback<> verified) {
    while (!condition()) co_await NextFrame();
    verified();
}
Job WaitForConditionJob::Start(std::function<bool()> condition, Callback<> verified, const std::string& runnerId) {
    return StartOn(runnerId, When(std::move(condition), verified));
}

static Routine Repeat(float interval, int maxIterations, Callback<int> action, Clock clock) {
    for (int i = 0; i < maxIterations; ++i) {
        co_await Countdown(interval, clock);
        action(i);
    }
}
Job ContinuousExecutionJob::Start(float interval, int maxIterations, Callback<int> action, Clock clock, const std::string& runnerId) {
    return StartOn(runnerId, Repeat(interval, maxIterations, action, clock));
}

static Routine ForEver(float interval, Callback<> action) {
    for (;;) {
        co_await RealSeconds(interval);
        action();
    }
}
Job InfiniteExecutionJob::Start(float interval, Callback<> action, const std::string& runnerId) {
    return StartOn(runnerId, ForEver(interval, action));
}

static Routine AtFrameEnd(Callback<> action) {
    co_await EndOfFrame();
    action();
}
Job NextFrameExecutionJob::Start(Callback<> action, const std::string& runnerId) { return StartOn(runnerId, AtFrameEnd(action)); }

}  // namespace game
