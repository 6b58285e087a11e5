#pragma once
#include "pages/tutorial/tutorial_step.h"
#include "ui/ui_messages.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

// Steps that change what the game shows of the career. What they make up is known here alone: it is real once the player has accepted it,
// and gone when the lists are made anew.

// A contract that he can accept, the same one each time.
class TutorialStepAddFakeContract : public TutorialStep {
public:
    INNER_ENUM(ContractState, READY, ACCEPTED, COMPLETED, EXPIRED)
    void AddContract();
private:
    void OnExecute() override;
    std::string AirplaneID = "S340", AirportID = "KJFK", TemplateID = "Generic";         // AirportID: the hub
    std::vector<std::string> OtherAirportIDs;
    bool ForceHubActivity = true;                      // its first flight begins or ends there
    float Action_TO = 0, Action_TOC = 0, Action_LD = 0, Action_LDC = 0, Action_FC = 0, Action_CLN = 0;   // how often each kind comes
    ContractState m_contractState = ContractState::READY;
    bool m_completeStepWhenCreated = false, m_resetPrevious = false;     // there are no others then
    FIELDS(AirplaneID, AirportID, TemplateID, OtherAirportIDs, ForceHubActivity, Action_TO, Action_TOC, Action_LD, Action_LDC, Action_FC,
        Action_CLN, m_contractState, m_completeStepWhenCreated, m_resetPrevious)
};

class TutorialStepAddFakeCurrency : public TutorialStep {
    void OnExecute() override;
    int m_softCurrencyToAdd = 0;
    bool m_completeStepOnEnd = false;
    FIELDS(m_softCurrencyToAdd, m_completeStepOnEnd)
};

// A flight of the day that he could fly, or could if he had its licence.
class TutorialStepAddFakeFlight : public TutorialStep {
public:
    void AddFlight();
private:
    void OnExecute() override;
    std::string m_aircraftID = "S340", m_requiredLiceseID = "A1_L2", m_departure = "LIRF", m_arrival = "LIPX";
    RW_FlightActivityState m_activityState = RW_FlightActivityState::OBTAIN_LICENSE;
    double m_utcMinutesOffset = 13;                    // from now
    bool m_timeLanding = false;                        // lands then; else it takes off
    bool m_completeStepWhenCreated = false, m_refreshOnAdd = false;
    FIELDS(m_aircraftID, m_requiredLiceseID, m_departure, m_arrival, m_activityState, m_utcMinutesOffset, m_timeLanding,
        m_completeStepWhenCreated, m_refreshOnAdd)
};

// A place among his flights for other airlines.
class TutorialStepAddFakeSlot : public TutorialStep {
public:
    void AddFlight();
private:
    void OnExecute() override;
    std::string AirplaneID = "S340", FlightID, FlightNumber, CarrierID = "KAVRIN", AirportID = "NZAA", OtherAirportID = "YMML";
    RW_FlightActivityType ActivityType = RW_FlightActivityType::LANDING;
    int ExpireDateOffset = 10;                         // seconds
    int SlotID = 0;
    bool m_completeStepWhenCreated = false, m_refreshOnAdd = false, m_resetPrevious = false, m_overrideActivityState = false;
    RW_FlightActivityState m_overrideState = RW_FlightActivityState::PLAYABLE;
    FIELDS(AirplaneID, FlightID, FlightNumber, CarrierID, AirportID, OtherAirportID, ActivityType, ExpireDateOffset, SlotID,
        m_completeStepWhenCreated, m_refreshOnAdd, m_resetPrevious, m_overrideActivityState, m_overrideState)
};

class TutorialStepSelectAircraft : public TutorialStep {
    void OnExecute() override;
    std::string m_airplaneID = "S340";
    bool m_completeStepWhenSelected = false;
    FIELDS(m_airplaneID, m_completeStepWhenSelected)
};
class TutorialStepSelectAirport : public TutorialStep {
    void OnExecute() override;
    std::string m_airportID = "NZAA";                  // empty: none
    bool m_completeStepWhenSelected = false;
    FIELDS(m_airportID, m_completeStepWhenSelected)
};

// Passed, without its flight.
class TutorialStepUnlockLicense : public TutorialStep {
    void OnExecute() override;
    std::string m_licenceID;
    bool m_completeStepWhenUnlocked = true;
    FIELDS(m_licenceID, m_completeStepWhenUnlocked)
};

// The map opens as if he had never been there.
class TutorialStepClearMenuValues : public TutorialStep {
    void OnExecute() override;
    bool m_completeStepWhenUnlocked = true;
    FIELDS(m_completeStepWhenUnlocked)
};
class TutorialStepCancelNotification : public TutorialStep {
    void OnExecute() override;
    int m_notifIDToCancel = 0;
    FIELDS(m_notifIDToCancel)
};
class TutorialStepSocialLogin : public TutorialStep { void OnExecute() override; };      // asks whether he wants to link an account

// The last words, while the server hears that he knows his way. It ends once both are done.
class TutorialStepActivateUser : public TutorialStep {
    void OnExecute() override;
    void OnDestroy() override;
    Task<> Activate();
    void EndWithBoth();
    std::string m_dialogueKey;
    int m_characterID = 0;
    Dialogue::CharacterSide m_side = Dialogue::CharacterSide::RIGHT;
    FIELDS(m_dialogueKey, m_characterID, m_side)
    Ref<UIContent> m_dialoguesContent;
    bool m_activated = false, m_dialogueEnded = false;
};

}  // namespace game
