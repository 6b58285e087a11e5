#pragma once
#include "foundation/feature_manager.h"
#include "foundation/singleton.h"
#include "model/activity.h"

namespace game {

class RW_Airport;
class RW_FlightActivity;

// A flight of the player's own choice, for pilot points: from one of his hubs, on one of his routes, with an airplane of the charter fleet
// or, with the flight pass, any of his. Whatever can be chosen can be flown.
class FreeFlightManager : public Singleton<FreeFlightManager> {
public:
    using Airport = std::shared_ptr<RW_Airport>;
    using Type = RW_FlightActivityType;
    struct Choice {
        std::string airplane;
        Airport hub, other;
        Type type = Type::TAKEOFF;
    };
    static bool IsActive() { return FeatureManager::IsFreeFlightEnabled; }

    static std::vector<std::string> Airplanes();
    static std::vector<Airport> Hubs(const std::string& airplane);
    static std::vector<Airport> Destinations(const std::string& airplane, const RW_Airport& hub);
    static std::vector<Type> Kinds(const RW_Airport& destination);       // that he has learned
    static std::string NameOf(Type type);
    static bool EndsAtHub(const Choice& choice);       // he lands where there is more to see
    static int Cost(const std::string& airplane);      // pilot points
    static int Experience(Type type);                  // for the flight pass

    static std::shared_ptr<RW_FlightActivity> Compose(const Choice& choice);
    // The server takes the points; it refuses who has too few.
    static void StartFreeFlight(const RW_FlightActivity& activity, Callback<> started, Callback<> failed);
    static void EndFreeFlight(const RW_FlightActivity& activity, bool crashed, bool isPerfect);
};

}  // namespace game
