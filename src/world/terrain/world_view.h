#pragma once
#include "world/terrain/world_flight.h"

namespace game {

// Shows the world without a flight: for pictures, tests and whoever works on it. Its node takes the airplane's place; what stands below it
// comes along, such as a camera and a model. With a speed it flies on.
class WorldView : public Component, public WorldFlight {
public:
    float latitude = 47, longitude = 11, altitude = 1000, heading = 0;   // degrees; metres above the sea
    std::string airport;                               // its place instead,
    Vec3 offset{0};                                    // and so many metres to the east, above its ground and to the north
    int year = 2026, month = 6, day = 21;
    float hour = 12;                                   // UTC
    std::string metar;                                 // "27010KT BKN030 -RA"; empty: clear
    float speed = 0;                                   // m/s
    FIELDS(latitude, longitude, altitude, heading, airport, offset, year, month, day, hour, metar, speed)

    Ref<Node> Aircraft() const override { return node; }
    float Speed() const override { return speed; }

protected:
    void OnCreate() override { Active = this; }
    void OnStart() override;
    void OnFixedUpdate() override;
};

}  // namespace game
