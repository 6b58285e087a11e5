#include "foundation/jobs/global_timer.h"

#include "foundation/date_time_extensions.h"
#include "foundation/logger.h"

namespace game {

COMPONENT(GlobalTimer)

void GlobalTimer::OnStart() {
    Every(m_waitDuration, m_waitDuration, &GlobalTimer::Tick, Clock::Real);
    Tick();
}
Task<> GlobalTimer::InitServer() {
    std::optional<DateTime> answer;
    std::string problem = "nobody to ask";
    if (AskServerTime) try { answer = co_await AskServerTime(); } catch (const std::exception& e) { problem = e.what(); }
    if (!answer) LogWarning(this, "the server did not tell its time (" + problem + "), so the device's clock counts");
    SetUpTimer(answer.value_or(DateTime::UtcNow()));
}
void GlobalTimer::SetUpTimer(DateTime date) {
    m_serverTime = date;
    m_timeDelta = Time::real;
    m_serverTimestamp = ToTimeStamp(date);
    LogVerbose(this, Format("[GlobalTimer] ServerTime {0} | InGameTime {1}", m_serverTimestamp, CurrentTimeStamp()));
}

}  // namespace game
