#pragma once
#include <string>
#include <string_view>

namespace game {

// Where a longer piece of work spends its time: one entry in the log, with a line for each step. For one at a time.
//     PerformanceMap::Start();
//     ... PerformanceMap::Log("weather");                    ms since the start, ms since the line before, and what was done
//     ... PerformanceMap::End();
class PerformanceMap {
public:
    static void Start();
    static void Log(std::string_view debug);
    static void End();
private:
    static inline double m_startTime = 0, m_lastTime = 0;                // real seconds
    static inline std::string m_log;
};

}  // namespace game
