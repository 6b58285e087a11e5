#include "engine/core/time.h"
#include "engine/core/math.h"
#include "engine/core/type.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace engine {

static bool live = true;                              // the machine's clocks move ours; else whoever steps the world does

// Counts on while the machine sleeps, as the players' deadlines do.
static double SinceStart() {
    auto now = [] {
        timespec t;
        clock_gettime(CLOCK_BOOTTIME, &t);
        return double(t.tv_sec) + double(t.tv_nsec) * 1e-9;
    };
    static const double start = now();
    return now() - start;
}
ENGINE_AT_START((SinceStart(), true))
static DateTime MachineTime() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, DateTime::PerSecond>>;
    auto since1970 = std::chrono::system_clock::now().time_since_epoch();
    return {DateTime::Epoch + std::chrono::duration_cast<Ticks>(since1970).count(), DateTime::Utc};
}
double Time::Live() { return live ? SinceStart() : real; }

void Time::Begin() {
    live = false;
    dt = unscaledDt = smoothDt = 0;
    scale = 1;
    now = sinceLoad = real = 0;
    frame = 0;
    utc = MachineTime();
}
void Time::Advance(float seconds) {
    ++frame;
    unscaledDt = seconds;
    dt = seconds * scale;
    smoothDt = frame == 1 ? dt : Lerp(smoothDt, dt, 0.2f);
    now += dt;
    sinceLoad += dt;
    real += seconds;
    utc = utc.AddSeconds(seconds);
}
float Time::AdvanceWithMachine() {
    const double passed = live ? SinceStart() - real : step;
    live = true;
    // A long stop, of a debugger or a sleeping computer, is no flight time.
    const float seconds = float(std::clamp(passed, 0.0, 0.25));
    real = SinceStart() - seconds;
    utc = MachineTime().AddSeconds(-seconds);
    return seconds;
}

}  // namespace engine
