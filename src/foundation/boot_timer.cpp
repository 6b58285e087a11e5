#include "foundation/boot_timer.h"

#include <numeric>

namespace game {

namespace {
struct StallWatch { float startedAt = 0, stallMs = 0, maxFrameMs = 0; int frames = 0; };

struct BootRecords {
    std::vector<std::pair<std::string, float>> checkpoints;              // seconds since launch
    std::vector<std::pair<std::string, float>> scopes;                   // milliseconds
    std::vector<std::pair<std::string, int>> counters;
    std::map<std::string, float> openSpans;                              // when they began
    std::map<std::string, StallWatch> openStallWatches;
    std::optional<BootTimer::Timings> handlerTimings;
    int64_t handlerBatchWallMs = 0;
    bool reported = false;
};
BootRecords& Recorded() { static BootRecords records; return records; }
ENGINE_AT_START((World::ended.Add(nullptr, [] { Recorded() = {}; }), true))

float BootTime() { return float(Time::Live()); }

// Exists while a stall watch is open.
class FramePump : public Component {
public:
    static void Need() {
        if (m_instance) return;
        Node& node = Node::Make("[BootTimer.FramePump]");
        node.KeepAcrossLoads();
        m_instance = &node.Add<FramePump>();
    }
protected:
    void OnUpdate() override {
        auto& watches = Recorded().openStallWatches;
        if (watches.empty() || Recorded().reported) {
            m_instance = nullptr;
            return node->Destroy();
        }
        for (auto& [label, watch] : watches) {
            float ms = Time::unscaledDt * 1000;
            if (!watch.frames) ms = std::min(ms, (BootTime() - watch.startedAt) * 1000);  // it began in the middle of this frame
            ++watch.frames;
            watch.stallMs += std::max(0.0f, ms - BootTimer::StallFrameBudgetMs);
            watch.maxFrameMs = std::max(watch.maxFrameMs, ms);
        }
    }
private:
    static inline Ref<FramePump> m_instance;
};
COMPONENT(FramePump)
}  // namespace

BootTimer::Scoped::Scoped(std::string label) : m_label(std::move(label)), m_start(BootTime()) {}
BootTimer::Scoped::~Scoped() { RecordScope(m_label, BootTime() - m_start); }

void BootTimer::Checkpoint(const std::string& name) {
    auto& [checkpoints, scopes, counters, spans, watches, timings, wall, reported] = Recorded();
    bool known = std::any_of(checkpoints.begin(), checkpoints.end(), [&](auto& c) { return c.first == name; });
    if (!reported && !known) checkpoints.emplace_back(name, BootTime());
}
void BootTimer::RecordScope(const std::string& label, float seconds) {
    if (Recorded().reported) return;
    float ms = seconds * 1000;
    Recorded().scopes.emplace_back(label, ms);
    if (ms >= SlowScopeWarnMs) LogWarning(Format("[BootTimer] slow boot scope '{0}': {1:0} ms", label, ms));
}
void BootTimer::RecordCounter(const std::string& label, int value) {
    if (!Recorded().reported) Recorded().counters.emplace_back(label, value);
}
void BootTimer::BeginSpan(const std::string& label) { if (!Recorded().reported) Recorded().openSpans[label] = BootTime(); }
void BootTimer::EndSpan(const std::string& label) {
    if (auto span = Recorded().openSpans.extract(label)) RecordScope(label, BootTime() - span.mapped());
}
void BootTimer::BeginStallWatch(const std::string& label) {
    if (Recorded().reported) return;
    FramePump::Need();
    Recorded().openStallWatches[label] = {.startedAt = BootTime()};
}
void BootTimer::EndStallWatch(const std::string& label) {
    auto watch = Recorded().openStallWatches.extract(label);
    if (!watch) return;
    RecordScope(label + "_stall", watch.mapped().stallMs / 1000);
    RecordScope(label + "_maxframe", watch.mapped().maxFrameMs / 1000);
    RecordCounter(label + "_frames", watch.mapped().frames);
}
void BootTimer::SetHandlerTimings(Timings timings, int64_t batchWallMs) {
    Recorded().handlerTimings = std::move(timings);
    Recorded().handlerBatchWallMs = batchWallMs;
}
std::string BootTimer::SanitizeKey(std::string raw) {
    for (char& c : raw) if (c == '.' || c == ' ') c = '_';
    return raw;
}

// ---- Before there is a scene --------------------------------------------------------------------------------------------------
struct BootPhaseHooks {
    static void OnPhase(App::Start phase) {
        static constexpr const char* over[] = {"engine_subsystems", "assemblies_load", "static_init", "splash_gate"};
        BootTimer::Checkpoint(over[int(phase)]);
    }
};
ENGINE_AT_START((App::starting.Add(nullptr, BootPhaseHooks::OnPhase), true))

// ---- The report -----------------------------------------------------------------------------------------------------------
void BootTimer::ReportMainMenuReady() {
    auto& [checkpoints, scopes, counters, spans, watches, timings, wall, reported] = Recorded();
    if (std::exchange(reported, true)) return;
    const float now = BootTime();
    const int total = RoundToInt(now * 1000);

    std::vector<std::pair<std::string, int>> phases;
    float before = 0;
    for (auto& [name, time] : checkpoints) {
        phases.emplace_back(name, std::max(0, RoundToInt((time - before) * 1000)));
        before = time;
    }
    phases.emplace_back("scene_to_menu", std::max(0, RoundToInt((now - before) * 1000)));
    std::stable_sort(scopes.begin(), scopes.end(), [](auto& a, auto& b) { return a.second > b.second; });

    int sum = 0, largest = 0, batch = 0;
    size_t width = std::string("phases total").size();
    for (auto& [name, ms] : phases) {
        sum += ms;
        largest = std::max(largest, ms);
        if (name == "init_batch") batch = ms;
        width = std::max(width, name.size());
    }
    for (auto& scope : scopes) width = std::max(width, scope.first.size());
    for (auto& counter : counters) width = std::max(width, counter.first.size());
    int64_t serial = 0, saved = 0;
    if (timings) {
        for (auto& [name, t] : *timings) serial += t.durationMs;
        saved = std::max<int64_t>(0, serial - wall);
    }

    Values values;
    auto set = [&](std::string key, int64_t value) { values[key] = std::to_string(value); };
    set("load_time_ms", total);
    set("init_batch_ms", batch);
    for (auto& [name, ms] : phases) set("step_" + SanitizeKey(name) + "_ms", ms);
    for (auto& [label, ms] : scopes) set("scope_" + SanitizeKey(label) + "_ms", RoundToInt(ms));
    for (auto& [label, value] : counters) set("count_" + SanitizeKey(label), value);
    if (timings) {
        for (auto& [name, t] : *timings) {
            set("handler_" + SanitizeKey(name) + "_ms", t.durationMs);
            set("handler_" + SanitizeKey(name) + "_end_ms", t.startMs + t.durationMs);
        }
        set("handler_batch_wall_ms", wall);
        set("handler_serial_total_ms", serial);
        set("handler_parallelism_savings_ms", saved);
    }
    set("steps_total_ms", sum);
    set("steps_reconcile_delta_ms", sum - total);

    if (App::Development() || verboseLog) {
        auto padded = [](std::string name, size_t to) { return name.append(to - std::min(to, name.size()), ' '); };
        auto part = [&](float ms) { return total < 1 ? 0 : ms * 100 / float(total); };
        std::string text = Format("[BootTimer] Time to main menu: {0} ms\n", total);
        text += Format("  -- phases ({0}, chronological; 'at' = ms since launch) --\n", phases.size());
        int at = 0;
        for (auto& [name, ms] : phases) {
            text += Format("  {0}  {1,6} ms  ({2,5:0.0}%)  at {3,6} ms", padded(name, width), ms, part(float(ms)), at += ms);
            text += largest > 0 && ms == largest ? "  <-- largest phase\n" : "\n";
        }
        text += Format("  {0}  {1,6} ms  ({2,5:0.0}%)  at {3,6} ms  ", padded("phases total", width), sum, part(float(sum)), total);
        text += sum == total ? "[reconciles exactly]\n"
                             : Format("[MISMATCH {0:+#;-#;0} ms - checkpoint recorded out of order?]\n", sum - total);
        if (!scopes.empty()) text += Format("  -- scopes ({0}, within phases; not additive) --\n", scopes.size());
        for (auto& [label, ms] : scopes) text += Format("  {0}  {1,6:0} ms  ({2,5:0.0}%)\n", padded(label, width), ms, part(ms));
        if (!counters.empty()) text += Format("  -- counters ({0}) --\n", counters.size());
        for (auto& [label, value] : counters) text += Format("  {0}  {1,6}\n", padded(label, width), value);
        if (timings) {
            text += Format("  -- parallel handlers (init_batch wall={0} ms, serial equivalent={1} ms, saved={2} ms) --\n",
                           wall, serial, saved);
            std::vector<std::pair<std::string, Timing>> rows(timings->begin(), timings->end());
            auto end = [](auto& row) { return row.second.startMs + row.second.durationMs; };
            std::stable_sort(rows.begin(), rows.end(), [&](auto& a, auto& b) { return end(a) > end(b); });
            size_t longest = 0;
            for (auto& row : rows) longest = std::max(longest, row.first.size());
            for (auto& row : rows) {
                const int64_t ms = row.second.durationMs;
                text += Format("  {0}  {1,6} ms  end={2,6} ms  ({3,5:0.0}%)", padded(row.first, longest), ms, end(row), part(float(ms)));
                text += end(row) == end(rows.front()) ? "  <-- long pole\n" : "\n";
            }
        }
        text.pop_back();
        LogInfo(std::move(text));
    }
    LoadTimeReported(values);
}

}  // namespace game
