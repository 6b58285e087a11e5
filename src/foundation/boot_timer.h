#pragma once
#include "engine/engine.h"

namespace game {

// Where the start-up time goes, from launch to the first sight of the home page. Each step marks its progress; the home page
// asks for the report, which is made once, and from then on nothing more is recorded.
//     BootTimer::Checkpoint("login");                          // the phase of that name ends here
//     auto timed = BootTimer::Scope("Helpdesk.Install");       // until the end of the block
//     BootTimer::BeginSpan("login_auth"); ... EndSpan("login_auth");
class BootTimer {
public:
    static constexpr float SlowScopeWarnMs = 1000;
    static constexpr float StallFrameBudgetMs = 33;                      // what a frame takes beyond it counts as a stall

    struct Timing { int64_t startMs = 0, durationMs = 0; };              // within the batch
    using Timings = OrderedMap<std::string, Timing>;
    using Values = OrderedMap<std::string, std::string>;

    class [[nodiscard]] Scoped {
    public:
        explicit Scoped(std::string label);
        Scoped(const Scoped&) = delete;
        ~Scoped();
    private:
        std::string m_label;
        float m_start;
    };

    static void Checkpoint(const std::string& name);                     // the first time counts
    static Scoped Scope(std::string label) { return Scoped(std::move(label)); }
    static void BeginSpan(const std::string& label);                     // a second begin starts it anew
    static void EndSpan(const std::string& label);
    static void BeginStallWatch(const std::string& label);               // how long frames take meanwhile
    static void EndStallWatch(const std::string& label);
    static void RecordScope(const std::string& label, float seconds);
    static void RecordCounter(const std::string& label, int value);
    static void SetHandlerTimings(Timings timings, int64_t batchWallMs); // of the calls that start-up makes side by side
    static void ReportMainMenuReady();

    static inline Event<const Values&> LoadTimeReported;
    static std::string SanitizeKey(std::string raw);                     // dots and blanks become "_"
};

}  // namespace game
