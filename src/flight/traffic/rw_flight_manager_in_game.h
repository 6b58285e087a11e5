#pragma once
#include "engine/engine.h"

namespace game {

class RW_Flight;

// Brings the flights of the day into the scene: those that come to or leave the airport around which the player flies.
class RW_FlightManagerInGame : public Component {
public:
    static inline Ref<RW_FlightManagerInGame> instance;

    Task<> Leave();                                                      // the player does: whom he doesn't see goes, one by one
    void Reset();                                                        // the world was loaded anew: all go, and others come
    Task<> RefreshActiveFlights();                                       // one look at all of them
    void RemoveOtherAirplaneInArea(Vec3 position, float range);          // metres. They don't come back before the next reset
    void ClearPlayersWay();                                              // of all who would come towards him: before he sees them

protected:
    void OnCreate() override { instance = this; }

private:
    Task<> LoadAirplanes();
    void Refresh() { RefreshActiveFlights(); }
    static bool IsNear(const RW_Flight& flight);
    static bool IsLate(RW_Flight& flight);                               // it should have left by now, and still has to
    // who comes to land is late enough not to meet others on the runway
    static void FindSlot(RW_Flight& flight);
    static bool LeavesGate(const std::shared_ptr<RW_Flight>& flight);    // an airplane that stands there flies it
    void MakeRoomAtGates();
    double m_leftEarly = -1e6;                                           // when the last one did
    float m_refreshActiveInterval = 5;                                   // seconds
    bool m_firstTime = true;
    std::unordered_map<std::string, float> m_spans;                      // metres, of each type that was made so far
    int m_pass = 0;                                                      // a look that began before the last reset ends quietly
    FIELDS(m_refreshActiveInterval)
};

}  // namespace game
