#pragma once
#include "foundation/singleton.h"
#include "model/activity.h"

#include <set>

namespace game {

class AirplaneData;
class RW_FlightActivity;
class UserSlotData;

// Finds flights for other airlines: one for each of the player's slots, at his airports and with his airplanes. RW_Main::ActivitiesList has
// them. The server hears of them before the next flight starts.
class GrindActivitiesManager : public Singleton<GrindActivitiesManager> {
public:
    using Activity = std::shared_ptr<RW_FlightActivity>;
    using Activities = std::vector<Activity>;
    Event<> SlotsUpdated;                              // the list is another one now

    void InitActivities();                             // for all slots; those whose flight has left get another
    void RefreshActivities();                          // only for those that have none
    bool ReplaceLate();                                // those that have left or recharged; whether there were any
    void AssignNewActivity(const Activity& activity, bool sendToPlayfab = true, bool changeAirport = true);    // another one in its place
    void SendActivities();
    static Activities SelectAirplaneAirportsActivities(const std::string& airplaneID, const std::string& airportID);
    void Dispose() { m_scheduledSlotsToAssign.clear(); }

private:
    friend class Singleton<GrindActivitiesManager>;
    GrindActivitiesManager();
    using Slot = std::shared_ptr<UserSlotData>;
    using Slots = std::vector<Slot>;
    using Airplanes = std::vector<std::shared_ptr<AirplaneData>>;

    void BeginWith(const Slots& slots);
    static void FillSlotsWithActivityType(const Slots& slots);
    std::map<int, GrindRewardType> GetRewardTypes(const Slots& slots);
    static Airplanes GetGrindAirplanes();
    static std::shared_ptr<AirplaneData> ChooseAirplane(GrindRewardType rewardType);
    Activity Recharging(const Slot& slot, GrindRewardType rewardType);
    Activity FillNew(const Slot& slot, GrindRewardType rewardType, std::set<std::string>& used, bool changeAirport = true);
    static Activity FillSlot(const Slot& slot, GrindRewardType rewardType, std::set<std::string>& used);
    void Schedule(const Slot& slot);
    void Publish(Activities activities);
    void StoreRecharging() const;

    Slots m_scheduledSlotsToAssign;                    // the server does not know yet what flies there
    std::map<int, GrindRewardType> m_rechargingSlotsType;                // what slots paid: they will again
    bool m_typesRead = false;
};

}  // namespace game
