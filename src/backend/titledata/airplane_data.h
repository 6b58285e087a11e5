#pragma once
#include "engine/engine.h"

namespace game {

class RW_Aircraft;

// An airplane that the player can own. Title data "Aerei", in the order of the career; the charter fleet makes more of them.
class AirplaneData {
public:
    std::string AirplaneID, AirplaneName;
    std::string AirplaneFamily;                       // codes that schedules use for it, with commas
    std::string Airports;                             // that it serves, with commas
    float PremiumMultiplier = 0;                      // of rewards, with a VIP cabin
    std::string PremiumProductId;
    float WorkerRevFactor = 0;                        // minutes after which a hired pilot earns 63 % of what he can
    float FreeFlightCostMultiplier = 0;
    FIELDS(
        AirplaneID, AirplaneName, AirplaneFamily, Airports, PremiumMultiplier, PremiumProductId, WorkerRevFactor, FreeFlightCostMultiplier)

    std::vector<std::string> AirportIds, AirplaneFamilyIds;
    int Index = 0;                                    // in the table; those of the charter fleet follow
    std::shared_ptr<RW_Aircraft> AircraftData;        // how it flies; none when the world has no such type
    static inline int currentIndex = 0;               // of the one that was made last

    void Init(int index);
    void InitCharter(int index, bool isLocked);       // a locked one has no AircraftData yet

    // For this player. Before the login it is locked, could be bought, and is not completed.
    bool IsAirplaneLocked() const;
    bool IsPurchasable() const;
    bool IsCompleted() const;                         // all its exams are passed

private:
    void InitIds();
};

}  // namespace game
