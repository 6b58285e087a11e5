#pragma once
#include "engine/engine.h"

namespace game {

class RW_Aircraft;

// What title data and the embedded host must know of the world, which stands above them: the world fills these in when it has loaded.
// Without them an airport or an airplane type is simply unknown.
struct WorldLookup {
    struct Place {                                    // an airport
        std::string Ident, Iata, Name, Continent, Country, City;
        float Latitude = 0, Longitude = 0;            // degrees
        float Elevation = 0;                          // metres
        bool IsImplemented = false;                   // ready to be flown at
        int TimeShift() const { return RoundToInt(Longitude / 15); }     // hours from UTC
        float DistanceTo(const Place& other) const;   // metres, the shortest way around the Earth
    };
    static inline std::function<const Place*(const std::string& ident)> Airport;
    static inline std::function<std::vector<const Place*>()> Airports;
    // and it can land there
    static inline std::function<std::vector<const Place*>(const std::string& airplaneID, const std::string& from)> Reachable;
    static inline std::function<bool()> IsStormy;     // where the player flies now
    static inline std::string EndOfGameAirport = "*EOG";                 // the last hub: who reaches it has finished the career
    static inline std::function<std::shared_ptr<RW_Aircraft>(const std::string& id)> Aircraft;

    static const Place* Find(const std::string& ident) { return Airport ? Airport(ident) : nullptr; }
};

}  // namespace game
