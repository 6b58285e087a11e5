#include "boot/boot_timer.h"

#include <numeric>

namespace game {

namespace {
struct StallWatch { float startedAt = 0, stallMs = 0, maxFrameMs = 0; int frames = 0; };

struct Records {
    std::vector<std::pair<std::string, float>> checkpoints;              // seconds since launch
    std::vector<std::pair<std::string, float>> scopes;                   // milliseconds
    std::vector<std::pair<std::string, int>> counters;
    std::map<std::string, float> openSpans;                              // when they began
    std::map<std::string, StallWatch> openStallWatches;
    std::optional<BootTimer::Timings> handlerTimings;
    int64_t handlerBatchWallMs = 0;
    bool reported = false;
};
Records& All() { static Records records; return records; }
ENGINE_AT_START((World::ended.Add(nullptr, [] { All() = {}; }), true))

float Now() { return float(Time::Live()); }

// Exists while a stall watch is open.
class FramePump : public Component {
public:
    static void Need() {
        if (_instance) return;
        Node& node = Node::Make("[BootTimer.FramePump]");
        node.KeepAcrossLoads();
        _instance = &node.Add<FramePump>();
    }
protected:
    void OnUpdate() override {
        auto& watches = All().openStallWatches;
        if (watches.empty() || All().reported) {
            _instance = nullptr;
            return node->Destroy();
        }
        for (auto& [label, watch] : watches) {
            float ms = Time::unscaledDt * 1000;
            if (!watch.frames) ms = std::min(ms, (Now() - watch.startedAt) * 1000);  // it began in the middle of this frame
            ++watch.frames;
            watch.stallMs += std::max(0.0f, ms - BootTimer::StallFrameBudgetMs);
            watch.maxFrameMs = std::max(watch.maxFrameMs, ms);
        }
    }
private:
    static inline Ref<FramePump> _instance;
};
COMPONENT(FramePump)
}  // namespace

BootTimer::Scoped::Scoped(std::string label) : _label(std::move(label)), _start(Now()) {}
BootTimer::Scoped::~Scoped() { RecordScope(_label, Now() - _start); }

void BootTimer::Checkpoint(const std::string& name) {
    auto& [checkpoints, scopes, counters, spans, watches, timings, wall, reported] = All();
    if (!reported && std::none_of(checkpoints.begin(), checkpoints.end(), [&](auto& c) { return c.first == name; })) checkpoints.emplace_back(name, Now());
}
void BootTimer::RecordScope(const std::string& label, float seconds) {
    if (All().reported) return;
    float ms = seconds * 1000;
    All().scopes.emplace_back(label, ms);
    if (ms >= SlowScopeWarnMs) LogWarning(Format("[BootTimer] slow boot scope '{0}': {1:0} ms", label, ms));
}
void BootTimer::RecordCounter(const std::string& label, int value) { if (!All().reported) All().counters.emplace_back(label, value); }
void BootTimer::BeginSpan(const std::string& label) { if (!All().reported) All().openSpans[label] = Now(); }
void BootTimer::EndSpan(const std::string& label) {
    if (auto span = All().openSpans.extract(label)) RecordScope(label, Now() - span.mapped());
}
void BootTimer::BeginStallWatch(const std::string& label) {
    if (All().reported) return;
    FramePump::Need();
    All().openStallWatches[label] = {.startedAt = Now()};
}
void BootTimer::EndStallWatch(const std::string& label) {
    auto watch = All().openStallWatches.extract(label);
    if (!watch) return;
    RecordScope(label + "_stall", watch.mapped().stallMs / 1000);
    RecordScope(label + "_maxframe", watch.mapped().maxFrameMs / 1000);
    RecordCounter(label + "_frames", watch.mapped().frames);
}
void BootTimer::SetHandlerTimings(Timings timings, int64_t batchWallMs) {
    All().handlerTimings = std::move(timings);
    All().handlerBatchWallMs = batchWallMs;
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
    auto& [checkpoints, scopes, counters, spans, watches, timings, wall, reported] = All();
    if (std::exchange(reported, true)) return;
    const float now = Now();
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

    if (App::Development()) {
        auto padded = [](std::string name, size_t to) { return name.append(to - std::min(to, name.size()), ' '); };
        auto part = [&](float ms) { return total < 1 ? 0 : ms * 100 / float(total); };
        std::string text = Format("[BootTimer] Time to main menu: {0} ms\n", total);
        text += Format("  -- phases ({0}, chronological; 'at' = ms since launch) --\n", phases.size());
        int at = 0;
        for (auto& [name, ms] : phases) {
            text += Format("  {0}  {1,6} ms  ({2,5:0.0}%)", padded(name, width), ms, part(float(ms))) + Format("  at {0,6} ms", at += ms);
            text += largest > 0 && ms == largest ? "  <-- largest phase\n" : "\n";
        }
        text += Format("  {0}  {1,6} ms  ({2,5:0.0}%)", padded("phases total", width), sum, part(float(sum))) + Format("  at {0,6} ms  ", total);
        text += sum == total ? "[reconciles exactly]\n" : Format("[MISMATCH {0:+#;-#;0} ms - checkpoint recorded out of order?]\n", sum - total);
        if (!scopes.empty()) text += Format("  -- scopes ({0}, within phases; not additive) --\n", scopes.size());
        for (auto& [label, ms] : scopes) text += Format("  {0}  {1,6:0} ms  ({2,5:0.0}%)\n", padded(label, width), ms, part(ms));
        if (!counters.empty()) text += Format("  -- counters ({0}) --\n", counters.size());
        for (auto& [label, value] : counters) text += Format("  {0}  {1,6}\n", padded(label, width), value);
        if (timings) {
            text += Format("  -- parallel handlers (init_batch wall={0} ms,", wall) + Format(" serial equivalent={0} ms,", serial) + Format(" saved={0} ms) --\n", saved);
            std::vector<std::pair<std::string, Timing>> rows(timings->begin(), timings->end());
            auto end = [](auto& row) { return row.second.startMs + row.second.durationMs; };
            std::stable_sort(rows.begin(), rows.end(), [&](auto& a, auto& b) { return end(a) > end(b); });
            size_t longest = 0;
            for (auto& row : rows) longest = std::max(longest, row.first.size());
            for (auto& row : rows) {
                text += Format("  {0}  {1,6} ms", padded(row.first, longest), row.second.durationMs) + Format("  end={0,6} ms  ({1,5:0.0}%)", end(row), part(float(row.second.durationMs)));
                text += end(row) == end(rows.front()) ? "  <-- long pole\n" : "\n";
            }
        }
        text.pop_back();
        LogInfo(std::move(text));
    }
    LoadTimeReported(values);
}

}  // namespace game
