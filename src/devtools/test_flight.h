#pragma once
#include "world/flights/rw_flight_activity.h"

namespace game {

class RW_Weather;

// Any flight, told in a few words, without a career around it: "EGLL LFPG A320 landing 19:30 storm", or "M004 A320" for a training mission.
// "any 77 landing" is one drawn by lot, number 77; "EGLL nearest" goes no farther than it must. For people, pictures and tests.
struct TestFlight {
    std::string departure = "EGLL", arrival = "LFPG", airplane = "A320";             // the airports' ICAO codes; the type
    RW_FlightActivityType type = RW_FlightActivityType::TAKEOFF;
    RW_ChallengeType challenge = RW_ChallengeType::INVALID;
    // on the clock of the airport at which it begins; lands, where it does
    float hour = 12;
    std::string weather;                                                 // a word of Weathers(); empty: as the last reports have it
    std::string emergency;                                               // a skill's id; empty: none
    bool simulation = false;                                             // the hard flight
    bool tilting = false;                                                // the lesson in steering by tilting
    // a training mission, which knows its airports, hour and weather; -1: none
    int mission = -1;

    static std::string Help();
    std::string Words() const;                                           // that tell this flight
    // What is wrong with the words, in a line that helps; empty: nothing.
    std::string Read(std::string_view words) { return Read(words, 2); }
    std::string ReadPlace(std::string_view words);                       // of one hub: "EGLL 19:30 storm"

    std::shared_ptr<RW_FlightActivity> MakeActivity() const;
    Task<> Begin() const;                                                // opens the flight scene, with all that it needs
    static Task<> Begin(std::shared_ptr<RW_FlightActivity> activity);    // the same for one that there is already
    void LookAtPlace() const;                                            // opens the scene in which nobody flies

private:
    std::string Read(std::string_view words, size_t places);
    struct Open { bool type = true, airplane = true, hour = true, weather = true, emergency = false; };
    void Draw(uint64_t number, Open open, std::vector<std::string>& airports);
    DateTime Moment(const RW_Airport& at) const;                         // today, when the clocks there show the hour
    void MakeWeather() const;
};

}  // namespace game
