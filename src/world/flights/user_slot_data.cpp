/*
 * Keeps a slot's state: whether it is recharging, how it is emptied for reuse, and the ids of
 * slots made locally.
 */
#include "world/flights/user_slot_data.h"

#include "foundation/date_time_extensions.h"
#include "world/rw_main.h"

namespace game {

// A finish date of 0 means that no recharge is running.
bool UserSlotData::isRecharging() const { return RefreshFinishDate && ToTimeStamp(RW_Main::TimeUtc) < RefreshFinishDate; }

void UserSlotData::Clear() {
    SlotRecord empty;
    empty.AirplaneID = std::move(AirplaneID);
    empty.ExpireDate = ExpireDate;
    empty.Duration = Duration;
    empty.RefreshFinishDate = RefreshFinishDate;
    empty.SlotID = SlotID;
    // Assigns the record part only, so listeners of ActivityCompleted stay subscribed.
    static_cast<SlotRecord&>(*this) = std::move(empty);
    Activity.reset();
}

int UserSlotData::LocalID(const std::string& flightID) {
    const int hash = int(TextHash(flightID.data(), flightID.size()));
    // Positive hashes are negated, 7 becoming -7, so no id is above 0.
    return hash > 0 ? -hash : hash;
}

std::string UserSlotData::ToString() const {
    return AirportID + " " + AirplaneID + " " + Name(ActivityType) + " " + FlightID + " " + std::to_string(ExpireDate) + " " + ContractID;
}

}  // namespace game
