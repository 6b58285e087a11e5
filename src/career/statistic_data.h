#pragma once
#include "backend/rules.h"

namespace game {

// What the player has done: in all, with one airplane, or at one airport.
class StatisticData : public StatisticRecord {
public:
    StatisticData() = default;
    explicit StatisticData(StatisticRecord record) : StatisticRecord(std::move(record)) {}
    explicit StatisticData(const OrderedMap<std::string, int>& statistics) {         // the account's
        for (auto& [name, value] : statistics) if (int* counter = Rules::CounterOf(*this, name)) *counter = value;
    }
    int GetValueFromKey(const std::string& name) const {                 // 0 for what is not counted
        int* counter = Rules::CounterOf(const_cast<StatisticData&>(*this), name);
        return counter ? *counter : 0;
    }
    int TotLanding() const { return Landing + LandingComplete; }
    int TotTakeoff() const { return Takeoff + TakeoffComplete; }
    int TotActivities() const { return TotLanding() + TotTakeoff() + FlightComplete; }
};

}  // namespace game
