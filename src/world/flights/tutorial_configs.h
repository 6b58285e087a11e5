#pragma once
#include "model/server.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

// How a training mission begins.
struct TutorialConfig {
    RW_FlightActivityType actvityType{};
    float m_actvityAirportTimeHour = 0;                // on the airport's clock: 12.5 is half past twelve
    float minutesOffset = 0;                           // from take-off, or from touchdown, to its start
    std::string departureAirportIcao, arrivalAirportIcao;
    std::string missionType;                           // the level's component
    int landingsPer10Mins = 0, takeoffPer10Mins = 0;   // of others at that airport
    int takeoffRunwayIndex = 0, landingRunwayIndex = 0;

    bool isLanding() const { return !RW_FlightActivityEnum::IsTakeoff(actvityType); }
    const std::string& activityAirportIcao() const { return isLanding() ? arrivalAirportIcao : departureAirportIcao; }
    DateTime actvityUtcTime() const;                   // on 1 June 2017
};

// The training missions, and what the player can do once he has passed them.
class TutorialConfigs {
public:
    INNER_ENUM(Tutorial, GEAR, TAKEOFF_COMPLETE, AIRBRAKE, TAKEOFF_ADVANCED, LANDING_ADVANCED, RIGHT_PANELS, LEFT_PANELS, LANDING_COMPLETE,
               WIND_INDICATOR, CHANGE_RUNWAY)
    INNER_ENUM(TutorialConfigType, Main, Charter)
    static inline TutorialConfigType Type = TutorialConfigType::Main;    // which career the checks are about

    static const TutorialConfig& GetTutorialConfig(int missionID);       // -2: steering by tilting
    static const TutorialConfig& GetTutorialConfig(const SkillData& skill);
    static bool CheckTutorial(Tutorial tutorial);                        // may the player use it? Nothing before the login
    static bool HasPassed(Tutorial tutorial);          // has he really learned it? The charter fleet knows all from its first day
    static bool HasLearned(Tutorial tutorial) { return !IServer::current || CheckTutorial(tutorial); }           // all, without a login
    static bool CheckActivityTutorial(const RW_FlightActivity* activity, Tutorial tutorial);         // is it the exam that teaches it?
    static bool IsJunior();                                              // fewer than three airports
};

}  // namespace game
