#pragma once
#include "engine/core/routine.h"
#include "engine/core/spent.h"

namespace engine {

namespace detail {
void RunInBackground(std::function<void()> job);
void FinishBackground();                              // drops what has not begun, waits for what has
void PostToMain(std::function<void()> f);
}

// Runs `work` beside the game; its result arrives on the main thread, in a later frame. For computing and files, not for waiting.
//     auto picture = co_await InBackground([bytes] { return Decode(bytes); });
template<class F> Task<std::invoke_result_t<F>> InBackground(F work) {
    using Result = std::invoke_result_t<F>;
    Source<Result> source;
    Task<Result> task = source.Result();
    // The source travels with the job and back: it may only be touched, and die, on the main thread.
    detail::RunInBackground([source = std::move(source), work = std::move(work)]() mutable {
        std::function<void()> report;
        try {
            if constexpr (std::is_void_v<Result>) { work(); report = [source = std::move(source)] { source.Set(); }; }
            else report = [result = work(), source = std::move(source)] { source.Set(result); };
        } catch (...) {
            report = [source = std::move(source), error = std::current_exception()] { source.Fail(error); };
        }
        detail::PostToMain([report = std::move(report)] {
            Spent part(typeid(F).name(), "after its work");               // whoever waited goes on within
            report();
        });
    });
    return task;
}

}  // namespace engine
