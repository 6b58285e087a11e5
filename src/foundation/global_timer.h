#pragma once
#include "foundation/singleton.h"

namespace game {

// The clock that everything shares with the server. It asks once, at login, and then follows the device's running time, so
// that setting the device's clock changes nothing.
class GlobalTimer : public SceneSingleton<GlobalTimer> {
public:
    Event<> OnTick;                                   // every second of real time

    double InGameTime() const { return Time::real - _timeDelta - _serverOffset; }        // seconds since the server was asked
    DateTime CurrentTime() const { return _serverTime.AddSeconds(InGameTime()); }
    int CurrentTimeStamp() const { return _serverTimestamp + RoundToInt(InGameTime()); }
    DateTime ServerTime() const { return _serverTime; }                  // as it was then
    int ServerTimestamp() const { return _serverTimestamp; }

    Task<> InitServer();
    static inline std::function<Task<DateTime>()> AskServerTime;         // set by the backend's client; UTC

protected:
    void OnStart() override;
private:
    void Tick() { OnTick(); }
    void SetUpTimer(DateTime date);

    float _waitDuration = 1;                          // seconds between two ticks
    int _serverOffset = 2;                            // seconds that this clock runs behind, to be late rather than early
    DateTime _serverTime{0, DateTime::Utc};
    int _serverTimestamp = 0;
    double _timeDelta = 0;
    FIELDS(_waitDuration, _serverOffset)
};

}  // namespace game
