#pragma once
#include "engine/engine.h"

namespace game {

// Which values the autopilot holds, and at what. Metres, m/s, degrees.
class AircraftAutopilot {
public:
    float vsTarget = 0, spdTarget = 0, altTarget = 0, hdgTarget = 0;     // the altitude as instruments show it
    bool spdOn = false;

    bool vsOn() const { return m_vsOn; }
    bool altOn() const { return m_altOn; }
    bool hdgOn() const { return m_hdgOn; }
    void SetVsOn(bool on) { Set(m_vsOn, on); }
    void SetAltOn(bool on) { Set(m_altOn, on); }
    void SetHdgOn(bool on) { Set(m_hdgOn, on); }
    bool hasControl() const { return m_vsOn || m_altOn || m_hdgOn; }     // of the attitude
    void Disconnect();                                                   // all four, and nobody is told

    Event<> handedBack;                                                  // the pilot has the attitude again

private:
    void Set(bool& mode, bool on);
    bool m_vsOn = false, m_altOn = false, m_hdgOn = false;
};

}  // namespace game
