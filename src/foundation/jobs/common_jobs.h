#pragma once
#include "foundation/jobs/routine_job.h"

// Work for later. Each Start returns its job, to be killed by whoever goes away before it is due:
//     m_hide = DeferredExecutionJob::Start(3, {this, &Toast::Hide});
// Without a runner's id the job outlives its scene. All times are real seconds, also while the game is paused, unless said
// otherwise, and one frame is added to them. An action whose owner has been destroyed is left out.
namespace game {

using Job = std::shared_ptr<RoutineJob>;

struct DeferredExecutionJob {
    static Job Start(float time, Callback<> action, const std::string& runnerId = {});
    template<class T>
    static Job Start(float time, Callback<T> action, std::type_identity_t<T> parameter, const std::string& runnerId = {}) {
        return Start(time, {nullptr, [=] { action(parameter); }}, runnerId);
    }
};

// The condition is tested once a frame.
struct WaitForConditionJob {
    static Job Start(std::function<bool()> condition, Callback<> verified, const std::string& runnerId = {});
};

// The action learns how often it ran before: 0, 1, 2 ...
struct ContinuousExecutionJob {
    static constexpr int ForEver = 2147483647;
    static Job Start(float interval, int maxIterations, Callback<int> action, const std::string& runnerId = {}) {
        return Start(interval, maxIterations, action, Clock::Real, runnerId);
    }
    static Job Start(float interval, Callback<int> action, const std::string& runnerId = {}) {
        return Start(interval, ForEver, action, runnerId);
    }
    // With a parameter the interval is game time.
    template<class T>
    static Job Start(float interval, int maxIterations, Callback<int, T> action, std::type_identity_t<T> parameter,
                     const std::string& runnerId = {}) {
        return Start(interval, maxIterations, {nullptr, [=](int index) { action(index, parameter); }}, Clock::Game, runnerId);
    }
    template<class T>
    static Job Start(float interval, Callback<int, T> action, std::type_identity_t<T> parameter, const std::string& runnerId = {}) {
        return Start<T>(interval, ForEver, action, parameter, runnerId);
    }
private:
    static Job Start(float interval, int maxIterations, Callback<int> action, Clock clock, const std::string& runnerId);
};

struct InfiniteExecutionJob {
    static Job Start(float interval, Callback<> action, const std::string& runnerId = {});
};

// At the end of the next frame.
struct NextFrameExecutionJob {
    static Job Start(Callback<> action, const std::string& runnerId = {});
    template<class T> static Job Start(Callback<T> action, std::type_identity_t<T> parameter, const std::string& runnerId = {}) {
        return Start({nullptr, [=] { action(parameter); }}, runnerId);
    }
};

}  // namespace game
