#pragma once
#include "model/player_records.h"
#include "world/flights/rw_flight_activity.h"

namespace game {

// A place on the player's board of flights: what flies there, when, and whether it has been flown. Those that the game makes for itself,
// such as a contract's, have ids below 1. Since when it can be flown its activity tells, and the time there the airports do: the offsets
// are for the server.
class UserSlotData : public SlotRecord {
public:
    static constexpr int INVALID_ID = -1;
    Event<UserSlotData&> ActivityCompleted;
    std::shared_ptr<RW_FlightActivity> Activity;       // made for it
    FIELDS(BASE(SlotRecord))

    bool isContractSlot() const { return !ContractID.empty(); }
    bool isRecharging() const;
    const std::string& DepartureAirport() const { return TakesOffHere() ? AirportID : OtherAirportID; }
    const std::string& ArrivalAirport() const { return TakesOffHere() ? OtherAirportID : AirportID; }

    void SetAsCompleted() { Completed = true, ActivityCompleted(*this); }
    void Clear();                                      // for another flight; airplane, dates and id stay
    static int LocalID(const std::string& flightID);
    static int LocalOffset(const RW_Airport& airport) { return RoundToInt(airport.Longitude / 15); }         // whole hours

    friend bool operator==(const UserSlotData& a, const UserSlotData& b) { return a.SlotID == b.SlotID; }
    std::string ToString() const;

private:
    bool TakesOffHere() const { return RW_FlightActivityEnum::IsTakeoff(ActivityType); }
};

}  // namespace game
