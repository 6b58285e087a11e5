#pragma once
#include "world/terrain/land.h"

namespace game {

// The runways of the world, from content/Airports/runways.csv. Everything else of an airport is laid out by rule from them.
struct Airfields {
    struct End { std::string ident; double latitude = 0, longitude = 0; float displaced = 0; };          // metres before the threshold
    struct Runway { End ends[2]; float length = 0, width = 0; bool concrete = false; };                  // metres
    struct Airport {
        std::string ident;
        std::vector<Runway> runways;
        double latitude = 0, longitude = 0;            // the middle of the runways' ends
        float elevation = 0;                           // metres
        std::string city;                              // "São Paulo"; empty where nobody says
    };

    static const Airport* Find(std::string_view ident);                  // null for one without runways
    // metres that one has who begins to roll there; 0 where there is none
    static float LengthFrom(std::string_view ident, std::string_view end);
    static const std::vector<Airport>& All();
    // a table like it; a bad row is skipped with a warning
    static std::vector<Airport> Read(std::string_view text, const std::string& file);
    static std::shared_ptr<const std::vector<Land::Level>> Levels();     // where the ground is level
};

}  // namespace game
