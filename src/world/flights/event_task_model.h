#pragma once
#include "model/activity.h"
#include "model/events.h"
#include "world/weather/rw_weather.h"

namespace game {

struct TaskAllowedPlane { std::string AirplaneCode; int NeededUpgrade = 0; };

// What a live event asks of a flight.
class EventTaskModel {
public:
    EventTaskModel() = default;
    EventTaskModel(const EventTaskData& data, int64_t score);
    std::shared_ptr<RW_Weather> GetWeather() const;
    float WindToExpect() const;                        // m/s; what this pilot meets at first, or what is sure to come up

    int64_t Id = 0;
    int AvailablePoints = 0, Cost = 0;                 // points to win; service points that it takes from the airplane
    std::string Description;                           // a text key
    RW_FlightActivityType TaskType = RW_FlightActivityType::TAKEOFF;
    std::string StartAirportId, EndAirportId;          // IATA codes
    game::DifficultyLevel DifficultyLevel{};
    std::string EmergencyCondition;                    // what goes wrong, and how likely that is: "enginestop"
    float EmergencyProbability = 0;
    std::string WeatherCondition;                      // what the weather brings otherwise; empty: nothing
    float DayTime = 0;                                 // seconds after midnight
    BonusConditionData BonusCondition;
    std::vector<TaskAllowedPlane> AllowedPlanes;       // empty: all of the event
    std::shared_ptr<TaskCargoData> Cargo;              // none: an ordinary flight
    int64_t CurrentScore = 0;                          // the player's best; 0: not flown yet

    RW_WeatherType WeatherType = RW_WeatherType::Clear;
    RW_CloudType CloudType = RW_CloudType::None;
    float Wind = 0, WindDirection = 0, CloudBase = 0;  // m/s, degrees, metres
    int Temperature = 0;                               // degrees Celsius

    const TaskAllowedPlane* FindPlane(const std::string& airplane) const;            // null: not with this one

private:
    void CastWeather(const std::string& value);
};

}  // namespace game
