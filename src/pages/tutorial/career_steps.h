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
    std::string m_AirplaneID = "S340", m_AirportID = "KJFK", m_TemplateID = "Generic";   // AirportID: the hub
    std::vector<std::string> m_OtherAirportIDs;
    bool m_ForceHubActivity = true;                    // its first flight begins or ends there
    float m_Action_TO = 0, m_Action_TOC = 0, m_Action_LD = 0, m_Action_LDC = 0;    // how often each kind comes
    float m_Action_FC = 0, m_Action_CLN = 0;
    ContractState m_contractState = ContractState::READY;
    bool m_completeStepWhenCreated = false, m_resetPrevious = false;     // there are no others then
    bool m_takesPlace = false;                         // of another one: there are as many as before, and this is the first
    FIELDS(m_AirplaneID, m_AirportID, m_TemplateID, m_OtherAirportIDs, m_ForceHubActivity, m_Action_TO, m_Action_TOC, m_Action_LD,
        m_Action_LDC, m_Action_FC, m_Action_CLN, m_contractState, m_completeStepWhenCreated, m_resetPrevious, m_takesPlace)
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
    std::string m_AirplaneID = "S340", m_FlightID, m_FlightNumber, m_CarrierID = "KAVRIN", m_AirportID = "NZAA", m_OtherAirportID = "YMML";
    RW_FlightActivityType m_ActivityType = RW_FlightActivityType::LANDING;
    int m_ExpireDateOffset = 10;                       // seconds
    int m_SlotID = 0;
    bool m_completeStepWhenCreated = false, m_refreshOnAdd = false, m_resetPrevious = false, m_overrideActivityState = false;
    RW_FlightActivityState m_overrideState = RW_FlightActivityState::PLAYABLE;
    FIELDS(m_AirplaneID, m_FlightID, m_FlightNumber, m_CarrierID, m_AirportID, m_OtherAirportID, m_ActivityType, m_ExpireDateOffset,
        m_SlotID,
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
