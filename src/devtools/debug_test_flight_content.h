#pragma once
#include "engine/ui_kit.h"
#include "devtools/test_flight.h"
#include "ui/ui_content.h"
#include "ui/widgets/ui_base_button.h"

namespace game {

// A flight with everything as a developer wants it, from inside the game. It comes back with what was set last.
//     ./play --page DebugTestFlightContent
class DebugTestFlightContent : public UIContent {
public:
    INNER_ENUM(TestType, TUTORIAL, REAL, TAKEOFF, TAKEOFF_COMPLETE, LANDING, LANDING_COMPLETE, FLIGHT_COMPLETE, CHALLENGE, RANDOM)
    struct Settings {
        TestType testType = TestType::LANDING;
        RW_ChallengeType challengeType = RW_ChallengeType::INVALID;
        bool simulation = false, contract = false;
        std::string tutorial, flight, airport = "EGLL", runway = "0", other = "LFPG", otherRunway = "0", aircraft = "A320", minutes = "5",
                                      skill;
        FIELDS(
            testType, challengeType, simulation, contract, tutorial, flight, airport, runway, other, otherRunway, aircraft, minutes, skill)
    };
    void ContentDidLoad() override;
    bool ContentBackNavigation() override { return Hide(), true; }

private:
    void EnableFields();                               // those that count for this kind
    Settings Read() const;
    void StartActivity();
    static std::shared_ptr<RW_FlightActivity> Make(const Settings& wanted);          // throws what is wrong with them
    Ref<Dropdown> m_testType, m_challengeType;
    Ref<Toggle> m_simulationMode, m_contractActivity;
    Ref<InputField> m_tutorialID, m_flightID, m_airportIcao, m_airportRwIdx, m_otherAirportIcao, m_otherAirportRwIdx, m_aircraft,
        m_landingMinutes, m_forceSkillID;
    Ref<UIBaseButton> m_startButton, m_backButton;
    FIELDS(m_testType, m_challengeType, m_simulationMode, m_contractActivity, m_tutorialID, m_flightID, m_airportIcao, m_airportRwIdx,
        m_otherAirportIcao, m_otherAirportRwIdx, m_aircraft, m_landingMinutes, m_forceSkillID, m_startButton, m_backButton)
};

}  // namespace game
