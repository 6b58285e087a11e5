#pragma once
#include "world/flights/rw_contract.h"
#include "world/flights/user_slot_data.h"

namespace game {

// A contract that the player has accepted: some flights with one airplane, until its time is up.
class UserContractData : public Object, public ContractRecord, public RW_FlightlistData {
public:
    static inline Event<UserContractData&> ContractCompleted;            // its last flight was flown just now
    using Slots = std::vector<std::shared_ptr<UserSlotData>>;

    UserContractData(const RW_Contract& offer, int64_t startTS);         // accepted at this moment, seconds since 1970
    UserContractData(ContractRecord record, const Slots& playersSlots);  // as the server has it, with its flights among the player's slots

    const Slots& SlotActivities() const { return m_slotActivities; }
    const std::vector<std::string>& AirportOthersID() const { return m_others; }         // sorted
    std::shared_ptr<RW_Airport> AirportHub() const;
    std::shared_ptr<RW_Airport> AirportOther() const; // the first
    int64_t EndTS() const { return StartTS + Duration; }
    bool IsExpired() const;
    bool IsCompleted() const { return !GetActivitiesLeftCount(); }
    int GetActivitiesLeftCount() const;
    int GetActivitiesCompletedCount() const { return int(m_slotActivities.size()) - GetActivitiesLeftCount(); }
    std::vector<std::string> GetRouteIDs() const;     // airplane + hub + other, once each

    // What it pays at its end: with the player's bonuses, and as it would be with a premium account, and without one.
    bool IsPremiumReward() const { return RewardVCP > 0; }
    int TrueReward() const;
    int TruePaccReward() const;
    int TrueNonPaccReward() const;

private:
    int With(float accountFactor) const;
    void AddActivity(const std::shared_ptr<UserSlotData>& slot, float difficulty);
    void PlanAfterOthers(const std::shared_ptr<RW_Flight>& flight, RW_FlightActivityType type);
    void OnActivityCompleted(UserSlotData&) { if (IsCompleted()) ContractCompleted(*this); }
    std::vector<std::string> m_others;
    Slots m_slotActivities;
    DateTime m_ready;                                  // when its airplane can leave for the next flight, UTC
    std::shared_ptr<RW_Flight> m_left;                 // the last one, if he only takes off with it
};

}  // namespace game
