#pragma once
#include "foundation/singleton.h"

namespace game {

// The clock that everything shares with the server. It asks once, at login, and then follows the device's running time, so
// that setting the device's clock changes nothing.
class GlobalTimer : public SceneSingleton<GlobalTimer> {
public:
    Event<> OnTick;                                   // every second of real time

    double InGameTime() const { return Time::real - m_timeDelta - m_serverOffset; }        // seconds since the server was asked
    DateTime CurrentTime() const { return m_serverTime.AddSeconds(InGameTime()); }
    int64_t CurrentTimeStamp() const { return m_serverTimestamp + RoundToInt(InGameTime()); }
    DateTime ServerTime() const { return m_serverTime; }                  // as it was then
    int64_t ServerTimestamp() const { return m_serverTimestamp; }

    Task<> InitServer();
    static inline std::function<Task<DateTime>()> AskServerTime;         // set by the backend's client; UTC

protected:
    void OnStart() override;
private:
    void Tick() { OnTick(); }
    void SetUpTimer(DateTime date);

    float m_waitDuration = 1;                          // seconds between two ticks
    int m_serverOffset = 2;                            // seconds that this clock runs behind, to be late rather than early
    DateTime m_serverTime{0, DateTime::Utc};
    int64_t m_serverTimestamp = 0;
    double m_timeDelta = 0;
    FIELDS(m_waitDuration, m_serverOffset)
};

}  // namespace game
