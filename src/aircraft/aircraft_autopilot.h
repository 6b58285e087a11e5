#pragma once
#include "engine/engine.h"

namespace game {

// Which values the autopilot holds, and at what. Metres, m/s, degrees.
class AircraftAutopilot {
public:
    float vsTarget = 0, spdTarget = 0, altTarget = 0, hdgTarget = 0;     // the altitude as instruments show it
    bool spdOn = false;

    bool vsOn() const { return _vsOn; }
    bool altOn() const { return _altOn; }
    bool hdgOn() const { return _hdgOn; }
    void SetVsOn(bool on) { Set(_vsOn, on); }
    void SetAltOn(bool on) { Set(_altOn, on); }
    void SetHdgOn(bool on) { Set(_hdgOn, on); }
    bool hasControl() const { return _vsOn || _altOn || _hdgOn; }        // of the attitude
    void Disconnect();                                                   // all four, and nobody is told

    Event<> handedBack;                                                  // the pilot has the attitude again

private:
    void Set(bool& mode, bool on);
    bool _vsOn = false, _altOn = false, _hdgOn = false;
};

}  // namespace game
