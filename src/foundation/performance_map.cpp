/*
 * Collects the lines in one static string and logs it whole at the end; Start has to come first,
 * as it empties the string and sets both times.
 */
#include "foundation/performance_map.h"

#include "engine/engine.h"

#include <chrono>

namespace game {

// Within a frame, too: Time::real stands still there.
static double ClockSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
void PerformanceMap::Start() {
    m_log.clear();
    m_startTime = m_lastTime = ClockSeconds();
}
void PerformanceMap::Log(std::string_view debug) {
    const double now = ClockSeconds();
    // Started at 10 s, last line at 10.25 s, now 10.3 s: that makes 300 and 50 ms.
    m_log += Format("\n{0:000000} {1:000000} - {2}", (now - m_startTime) * 1000, (now - m_lastTime) * 1000, debug);
    m_lastTime = now;
}
void PerformanceMap::End() {
    Log("End");
    LogInfo("Log Performance:" + m_log);
}

}  // namespace game
