#pragma once
#include "world/rw_main.h"
#include "world/airfields/taxi_network.h"
#include "flight/ground/taxiway_manager.h"
#include "flight/levels/level.h"
#include "flight/traffic/rw_other_airplane.h"
#include "world/navigation/rw_ils.h"

namespace game {

// The ways and runways of a real airport, without anything to see, and as many airplanes as one likes.
struct LiveAirport {
    explicit LiveAirport(const std::string& ident) : plan(Plan(ident)) {
        m_hub->Ident = ident;
        m_hub->IsManaged = true;
        LoadTemplate("Terrain01", TaxiNetwork::Template(plan, 0));
        ways = &Instantiate<TaxiwayManager>("Terrain01");
        for (auto& runway : plan.runways) for (auto& end : runway.ways) {
            Node& marker = Node::Make(end.ident, ways->node);
            marker.SetPosition(At(end.from));
            marker.SetRotation(FromEuler({0, Heading(end.way), 0}));
            auto& ils = marker.Add<RW_ILS>();
            ils.runwayIdent = end.ident;
            ils.runwayIndex = int(&runway - plan.runways.data());
            ils.ILS_ID = ident + "_" + std::to_string(ils.runwayIndex) + "_" + end.ident;
        }
        Node& node = Node::Make("Level");
        node.SetActive(false);
        Level::ActiveLevel = &node.Add<Level>();
        LoadTemplate("Other",
            R"({"name": "Other", "components": [{"type": "Body", "kinematic": true, "size": [34, 4, 38]}, {"type": "RW_OtherAirplane", "AirplaneModel": "@Model"}, {"type": "AircraftAgent"}],
                                  "children": [{"name": "Model"}, {"name": "door_target_left", "position": [-2, 3, 14]}, {"name": "door_target_right", "position": [2, 3, 14]}]})");
    }
    ~LiveAirport() {
        for (auto& other : Level::ActiveLevel->OtherAirplanes) if (other) other->node->DestroyNow();
        ways->node->DestroyNow();
        Level::ActiveLevel = nullptr;
    }
    static AirfieldPlan Plan(const std::string& ident) {
        const auto& airport = *Airfields::Find(ident);
        const double middle = airport.latitude, around = airport.longitude, wide = 111320 * std::cos(Radians(float(middle)));
        return {airport, [=](double latitude, double longitude) {
                    return Vec2(float((longitude - around) * wide), float((latitude - middle) * 111132));
                }};
    }
    std::shared_ptr<RW_Flight> Flight(RW_FlightState state, const std::string& runway) {
        auto flight = std::make_shared<RW_Flight>("X" + std::to_string(++m_made), "A320");
        flight->status = state;
        flight->assignedLandingRunway = flight->assignedTakeoffRunway = runway;
        flight->SetDepartureAirport(m_hub);
        flight->SetArrivalAirport(m_hub);
        return flight;
    }
    AircraftAgent& Airplane() {
        auto& airplane = Instantiate<RW_OtherAirplane>("Other");
        Level::ActiveLevel->OtherAirplanes.push_back(&airplane);
        return *airplane.node->Get<AircraftAgent>();
    }
    AirfieldPlan plan;
    Ref<TaxiwayManager> ways;
    float seconds = 0;                                 // the test's own clock
private:
    std::shared_ptr<RW_Airport> m_hub = std::make_shared<RW_Airport>();
    int m_made = 0;
};

}  // namespace game
