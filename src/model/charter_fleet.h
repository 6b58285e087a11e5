#pragma once
#include "model/reward.h"

// The charter fleet, as the server tells about it: a second career with airplanes, licences and flights of its own.
// Moments are seconds since 1970, durations seconds.
namespace game {

ENUM(AirplaneStatus, Locked, Available, Purchased, Disabled, AirplaneCard, Cargo, CargoPurchased)
ENUM(CharterExamStatus, Locked, Available, Started, Passed, Purchased)
ENUM(CharterActivityType, Takeoff, TakeoffComplete, FlightComplete, Landing, LandingComplete, Challenge)
ENUM(CharterFlightStatus, Locked, Available, Started, Crashed, Landed)

struct AirplaneEnergyData {                           // the tank: it fills by itself, step by step
    int fuelAmount = 0, fuelCap = 0, rechargeAmount = 0, rechargeTime = 0;
    int fuelBarrelHC = 0;                             // hard currency for one missing unit
    int64_t nextRefillTimestamp = 0;                  // 0: it is full
    FIELDS(fuelAmount, fuelCap, rechargeAmount, rechargeTime, fuelBarrelHC, nextRefillTimestamp)
};
struct CharterFleetLicenseRewardsData {
    int type = 0, min = 0, max = 0;                   // a RewardType
    FIELDS(type, min, max)
};
struct CharterFleetLicenseData {
    CharterExamStatus examStatus = CharterExamStatus::Locked;
    std::string airplaneId, licenseCode, licenseId, skillId, required;
    int purchaseHC = 0, startSC = 0, waitTime = 0, skipWaitHC = 0, skipExamHC = 0;
    int tutoriaIId = 0;                               // its mission; the wire spells it so
    int fuelCost = 0;
    int64_t startedTimestamp = 0, waitTimestamp = 0, acquiredTimestamp = 0;          // the second: when the wait is over
    std::vector<CharterFleetLicenseRewardsData> rewardRanges;
    bool Acquired() const { return examStatus >= CharterExamStatus::Passed; }
    FIELDS(examStatus, airplaneId, licenseCode, licenseId, skillId, required, purchaseHC, startSC, waitTime, skipWaitHC, skipExamHC,
           tutoriaIId, fuelCost, startedTimestamp, waitTimestamp, acquiredTimestamp, rewardRanges)
};
struct AirplaneCardInfo {                             // cards that events hand out: enough of them are an airplane
    int cardCount = 0, cardCost = 0;
    std::string eventCode;
    std::optional<int64_t> endsAt;
    std::string itemId, airplaneId, parentCode;
    FIELDS(cardCount, cardCost, eventCode, endsAt, itemId, airplaneId, parentCode)
};
struct CharterFleetAirplanePurchaseOptionTitleData {
    std::string optionId, airplaneId;
    PurchaseType paymentType = PurchaseType::HC;
    int price = 0;
    std::vector<std::string> licenseCodes;            // that come with it
    std::vector<AirplaneCardInfo> cards;
    std::optional<int> cardCount;
    FIELDS(optionId, airplaneId, paymentType, price, licenseCodes, cards, cardCount)
};
struct CharterAirplaneData {
    AirplaneEnergyData energyState;
    AirplaneStatus status = AirplaneStatus::Locked;
    std::string airplaneId;
    float skipCooldownHC = 0;
    std::string airplaneName;
    int maxPassengers = 0, freeFlightCostMultiplier = 0, freeFlightPP = 0;
    std::vector<std::string> iataCodes;
    bool isCargo = false;
    int cargoCapacity = 0;
    std::vector<CharterFleetLicenseData> licenseData; // each needs the one before
    std::vector<CharterFleetAirplanePurchaseOptionTitleData> purchaseOptions;
    std::vector<AirplaneCardInfo> eventCards;
    FIELDS(energyState, status, airplaneId, skipCooldownHC, airplaneName, maxPassengers, freeFlightCostMultiplier, freeFlightPP, iataCodes,
           isCargo, cargoCapacity, licenseData, purchaseOptions, eventCards)
};
struct CharterFleetAirportData {
    std::string airportId, iataCode, airportName;
    float latitude = 0, longitude = 0, elevation = 0;
    int timeshift = 0;
    std::string continent, country, city;
    bool isImplemented = false, isInitial = false, isLocked = false;
    FIELDS(airportId, iataCode, airportName, latitude, longitude, elevation, timeshift, continent, country, city, isImplemented, isInitial,
        isLocked)
};
struct CharterFleetInitialData {
    OrderedMap<std::string, CharterAirplaneData> airplanes;
    OrderedMap<std::string, CharterFleetAirportData> airports;
    FIELDS(airplanes, airports)
};
struct CharterActivityData {
    int64_t generatedTimestamp = 0, refreshTimestamp = 0;                // the second: when it expires
    int64_t cooldownTimestamp = 0;                    // instead of flights: when there are new ones at this airport
    CharterActivityType activityType = CharterActivityType::Takeoff;
    std::string flightId, airplaneId, departureAirportId, destinationAirportId;
    std::string emergency;                            // what may happen, and how likely it is
    float emergencyRatio = 0;
    int64_t departureTimestamp = 0;
    int departureTimeshift = 0, arrivalTimeshift = 0;
    float flightDuration = 0;
    int fuelCost = 0;
    CharterFlightStatus status = CharterFlightStatus::Available;
    std::vector<Reward> rewards;
    int FuelToStart() const { return status == CharterFlightStatus::Started ? 0 : fuelCost; }            // who was interrupted has paid it
    FIELDS(generatedTimestamp, refreshTimestamp, cooldownTimestamp, activityType, flightId, airplaneId, departureAirportId,
        destinationAirportId, emergency, emergencyRatio, departureTimestamp, departureTimeshift, arrivalTimeshift, flightDuration, fuelCost,
        status, rewards)
};
struct CharterAirplaneReadOnlyData {                  // read-only "CharterFleetAirplanes", by airplane
    bool isReward = false;
    std::string airplaneId;
    int64_t acquiredTimestamp = 0;
    int fuelAmount = 0;
    FIELDS(isReward, airplaneId, acquiredTimestamp, fuelAmount)
};
struct CharterFleetStartFlightResponseData {
    AirplaneEnergyData AirplaneEnergy;
    CharterActivityData Flight;
    FIELDS(AirplaneEnergy, Flight)
};
struct CharterFleetEndFlightResponseData { CharterActivityData Flight; std::vector<Reward> Rewards; FIELDS(Flight, Rewards) };
struct CharterFleetLicenseCompletionResponseData {
    std::vector<CharterFleetLicenseData> Licenses;    // the airplane's whole chain
    std::vector<CharterActivityData> Flights;
    FIELDS(Licenses, Flights)
};

}  // namespace game
