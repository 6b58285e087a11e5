#pragma once
#include "devtools/test_flight.h"
#include "devtools/test_flight_weather.h"
#include "engine/ui_kit.h"
#include "model/career.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"
#include "world/navigation/rw_flight_plan.h"

namespace game {

// What a developer wants a test flight to be like.
struct DebugTestFlight {
    INNER_ENUM(TestType, TUTORIAL, REAL, TAKEOFF, TAKEOFF_COMPLETE, LANDING, LANDING_COMPLETE, FLIGHT_COMPLETE, CHALLENGE, RANDOM)
    bool simulationMode = false;
    TestType testType = TestType::LANDING;
    int tutorialID = 0;                               // the number of its mission
    RW_ChallengeType challengeType = RW_ChallengeType::INVALID;
    std::string realFlightID;                         // or its carrier and number
    std::string activityAirport = "EGLL";             // where it begins; the other: where it goes
    int activityAirportRunwayIdx = 0;
    std::string otherAirport = "LFPG";
    int otherAirportRunwayIdx = 0;
    std::string forceAircraft = "A320";
    float minutes = 5;                                // that a landing begins before it touches down
    std::string forceSkill;                           // the emergency
    std::optional<SkillClass> forceSkillClass;        // or any of that kind
    bool contractActivity = false;
    GrindRewardType testRewardType = GrindRewardType::SOFT;              // what it pays
    FIELDS(simulationMode, testType, tutorialID, challengeType, realFlightID, activityAirport, activityAirportRunwayIdx, otherAirport,
        otherAirportRunwayIdx, forceAircraft, minutes, forceSkill, forceSkillClass, contractActivity, testRewardType)
    void Clear();
};

// A flight with everything as a developer wants it, from inside the game. It comes back with what was set last.
//     ./play --page DebugTestFlightContent
class DebugTestFlightContent : public UIContent {
public:
    void ContentDidLoad() override;
    bool ContentBackNavigation() override { return Hide(), true; }

private:
    void ShowSettings();                               // in the fields
    void EnableFields();                               // those that count for this kind
    void Read();                                       // what the fields say now
    void PlanWay();                                    // between the two airports, or the real flight's
    void ShowWay();                                    // how long it is, over how many points, and what the stations at its ends report
    void ShowWeather();                                // in place of the form, and back
    void StartActivity();
    std::shared_ptr<RW_FlightActivity> Make() const;  // throws what is wrong with it
    DebugTestFlight m_debugTestFlight;
    RW_FlightPlan m_plan;                              // kept, too
    Ref<Label> m_way;
    Ref<Node> m_form;
    Ref<TestFlightWeather> m_weather;
    Ref<Dropdown> m_testType, m_challengeType, m_rewardType;
    Ref<Toggle> m_simulationMode, m_contractActivity;
    Ref<InputField> m_tutorialID, m_flightID, m_airportIcao, m_airportRwIdx, m_otherAirportIcao, m_otherAirportRwIdx, m_aircraft,
        m_landingMinutes, m_forceSkillID;
    Ref<UIBaseButton> m_startButton, m_backButton, m_clearButton, m_weatherButton;
    FIELDS(m_testType, m_challengeType, m_rewardType, m_simulationMode, m_contractActivity, m_tutorialID, m_flightID, m_airportIcao,
        m_airportRwIdx, m_otherAirportIcao, m_otherAirportRwIdx, m_aircraft, m_landingMinutes, m_forceSkillID, m_startButton, m_backButton,
        m_clearButton, m_weatherButton, m_way, m_form, m_weather)
};

}  // namespace game
