#pragma once
#include "flight/levels/level_live_base.h"

namespace game {

// What somebody sees who doesn't read instruments: how the airplane lies, and where the coloured bands and the runway lead.
class BeginnersEyes {
public:
    explicit BeginnersEyes(Level_LiveBase& level) : m_level(level) {}

    float Bank() const;                                // degrees, to the right
    float Pitch() const;                               // up
    float Nose() const;                                // where it points
    float Track() const;                               // where it flies: the wind pushes

    struct Way {
        float heading;                                 // degrees
        std::optional<float> climb;                    // m/s; none: nothing shows it
    };
    std::optional<float> WayToPoint() const;           // degrees: to the next one that has a pin
    Way WayThroughTheAir() const;                      // along the blue path, or to the runway that he sees
    std::optional<float> WayOnTheGround() const;       // degrees: to the gate's box, along the line, or along the runway
    std::optional<float> StopSigns() const;            // metres to them; 0: he is there, or past them
    std::optional<float> AirplaneAhead() const;        // metres to the next one in his way

    std::string Report() const;                        // for the diary, with all numbers

private:
    Aircraft& Plane() const { return *m_level.ActiveAircraft; }
    bool Lands() const { return bool(m_level.ComesDownAt()); }
    Ref<RW_ILS> Runway() const;                        // that he uses next
    std::optional<Way> BluePath() const;
    std::optional<float> RunwayAhead() const;
    Level_LiveBase& m_level;
};

}  // namespace game
