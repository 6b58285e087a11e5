#pragma once
#include "foundation/jobs/timer.h"
#include "world/flights/rw_contract.h"
#include "world/flights/user_slot_data.h"

namespace game {

// A hired pilot. He flies one airplane between a hub and another airport by himself, and what he earns waits there for the player.
class UserWorkerData : public Object, public WorkerRecord, public RW_FlightlistData {
public:
    explicit UserWorkerData(WorkerRecord record) { Update(std::move(record)); }
    void Activate(const RW_WorkerContract& offer, int64_t startTS);      // he takes off now
    void Update(WorkerRecord record);                 // as the server, or a call, has it now

    bool IsActive() const { return WorkerID != -1 && !AirportOtherID.empty(); }
    const std::shared_ptr<UserSlotData>& SlotActivity() const { return m_slotActivity; }             // his flight, for the map
    std::shared_ptr<RW_Airport> AirportHub() const;
    std::shared_ptr<RW_Airport> AirportOther() const;
    Timer activityTimer;                              // until he is there

    int TotalFlightDuration() const;                  // seconds, with the player's skills
    int64_t EndTS() const { return StartTS + TotalFlightDuration(); }
    bool IsCollectable() const;
    int GetSkipCost() const;                          // hard currency, to have him there now
    // with the player's bonuses; and as it would be with a premium account, and without one
    int AccumulatedReward() const;
    int AccumulatedPaccReward() const;
    int AccumulatedNonPaccReward() const;
    std::string GetRouteID() const { return AirplaneID + AirportHubID + AirportOtherID; }

private:
    void MakeFlight();
    std::shared_ptr<UserSlotData> m_slotActivity = std::make_shared<UserSlotData>();
};

}  // namespace game
