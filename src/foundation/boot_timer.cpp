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
namespace {
// What the records come to.
struct BootSummary {
    int total = 0, batch = 0;                                            // milliseconds: in all, and of the first batch
    int sum = 0, largest = 0;                                            // of the phases
    std::vector<std::pair<std::string, int>> phases;                     // in their order
    int64_t serial = 0, saved = 0;                                       // what the handlers would have taken one after another
    explicit BootSummary(const BootRecords& records);
};

BootSummary::BootSummary(const BootRecords& records) {
    const float now = BootTime();
    total = RoundToInt(now * 1000);

    float before = 0;
    auto add = [&](const std::string& name, float time) {
        phases.emplace_back(name, std::max(0, RoundToInt((time - before) * 1000)));
        before = time;
    };
    for (auto& [name, time] : records.checkpoints) add(name, time);
    add("scene_to_menu", now);

    for (auto& [name, ms] : phases) {
        sum += ms;
        largest = std::max(largest, ms);
        if (name == "init_batch") batch = ms;
    }
    if (!records.handlerTimings) return;
    for (auto& [name, t] : *records.handlerTimings) serial += t.durationMs;
    saved = std::max<int64_t>(0, serial - records.handlerBatchWallMs);
}

BootTimer::Values ToValues(const BootRecords& records, const BootSummary& s) {
    BootTimer::Values values;
    auto set = [&](std::string key, int64_t value) { values[key] = std::to_string(value); };
    set("load_time_ms", s.total);
    set("init_batch_ms", s.batch);
    for (auto& [name, ms] : s.phases) set("step_" + BootTimer::SanitizeKey(name) + "_ms", ms);
    for (auto& [label, ms] : records.scopes) set("scope_" + BootTimer::SanitizeKey(label) + "_ms", RoundToInt(ms));
    for (auto& [label, value] : records.counters) set("count_" + BootTimer::SanitizeKey(label), value);
    if (records.handlerTimings) {
        for (auto& [name, t] : *records.handlerTimings) {
            set("handler_" + BootTimer::SanitizeKey(name) + "_ms", t.durationMs);
            set("handler_" + BootTimer::SanitizeKey(name) + "_end_ms", t.startMs + t.durationMs);
        }
        set("handler_batch_wall_ms", records.handlerBatchWallMs);
        set("handler_serial_total_ms", s.serial);
        set("handler_parallelism_savings_ms", s.saved);
    }
    set("steps_total_ms", s.sum);
    set("steps_reconcile_delta_ms", s.sum - s.total);
    return values;
}

// Columns of one width, so that times can be compared at a glance.
std::string ToText(const BootRecords& records, const BootSummary& s) {
    auto padded = [](std::string name, size_t to) { return name.append(to - std::min(to, name.size()), ' '); };
    auto part = [&](float ms) { return s.total < 1 ? 0 : ms * 100 / float(s.total); };
    size_t width = std::string("phases total").size();
    for (auto& phase : s.phases) width = std::max(width, phase.first.size());
    for (auto& scope : records.scopes) width = std::max(width, scope.first.size());
    for (auto& counter : records.counters) width = std::max(width, counter.first.size());

    std::string text = Format("[BootTimer] Time to main menu: {0} ms\n", s.total);
    text += Format("  -- phases ({0}, chronological; 'at' = ms since launch) --\n", s.phases.size());
    int at = 0;
    for (auto& [name, ms] : s.phases) {
        text += Format("  {0}  {1,6} ms  ({2,5:0.0}%)  at {3,6} ms", padded(name, width), ms, part(float(ms)), at += ms);
        text += s.largest > 0 && ms == s.largest ? "  <-- largest phase\n" : "\n";
    }
    text += Format("  {0}  {1,6} ms  ({2,5:0.0}%)  at {3,6} ms  ", padded("phases total", width), s.sum, part(float(s.sum)), s.total);
    text += s.sum == s.total ? "[reconciles exactly]\n"
                             : Format("[MISMATCH {0:+#;-#;0} ms - checkpoint recorded out of order?]\n", s.sum - s.total);

    if (!records.scopes.empty()) text += Format("  -- scopes ({0}, within phases; not additive) --\n", records.scopes.size());
    for (auto& [label, ms] : records.scopes) text += Format("  {0}  {1,6:0} ms  ({2,5:0.0}%)\n", padded(label, width), ms, part(ms));
    if (!records.counters.empty()) text += Format("  -- counters ({0}) --\n", records.counters.size());
    for (auto& [label, value] : records.counters) text += Format("  {0}  {1,6}\n", padded(label, width), value);
    if (!records.handlerTimings) return text;

    text += Format("  -- parallel handlers (init_batch wall={0} ms, serial equivalent={1} ms, saved={2} ms) --\n",
                   records.handlerBatchWallMs, s.serial, s.saved);
    std::vector<std::pair<std::string, BootTimer::Timing>> rows(records.handlerTimings->begin(), records.handlerTimings->end());
    auto end = [](auto& row) { return row.second.startMs + row.second.durationMs; };
    std::stable_sort(rows.begin(), rows.end(), [&](auto& a, auto& b) { return end(a) > end(b); });
    size_t longest = 0;
    for (auto& row : rows) longest = std::max(longest, row.first.size());
    for (auto& row : rows) {
        const int64_t ms = row.second.durationMs;
        text += Format("  {0}  {1,6} ms  end={2,6} ms  ({3,5:0.0}%)", padded(row.first, longest), ms, end(row), part(float(ms)));
        text += end(row) == end(rows.front()) ? "  <-- long pole\n" : "\n";
    }
    return text;
}
}  // namespace

void BootTimer::ReportMainMenuReady() {
    auto& records = Recorded();
    if (std::exchange(records.reported, true)) return;
    std::stable_sort(records.scopes.begin(), records.scopes.end(), [](auto& a, auto& b) { return a.second > b.second; });

    const BootSummary summary(records);
    if (App::Development() || verboseLog) {
        std::string text = ToText(records, summary);
        text.pop_back();                               // the log ends its lines itself
        LogInfo(std::move(text));
    }
    LoadTimeReported(ToValues(records, summary));
}

}  // namespace game
