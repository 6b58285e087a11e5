#pragma once
#include "ui/update_every_base.h"

namespace game {

// Holds things of the scene at a runway or at a place on Earth, while the world moves below the airplane.
class RW_ReferencePoint : public UpdateEveryBase {
public:
    std::string ILS_ID_Target;                         // the runway end that it follows; empty: the place below
    Vec3 Offset{0}, AngleOffset{0};                    // metres along the world's axes; degrees
    float Latitude = 0, Longitude = 0, Altitude = 0, Orientation = 0;
    FIELDS(ILS_ID_Target, Offset, AngleOffset, Latitude, Longitude, Altitude, Orientation)

    // Each makes a node below the world's "Airs". None when there is no such runway.
    static Ref<Node> CreateLinkedToILS(const std::string& AirportIdent, int runwayIndex, bool reverse, Vec3 offset, Vec3 angleOffset,
                                       const std::string& _scope);
    static Ref<Node> CreateLinkedToILS(
        const std::string& AirportIdent, bool reverse, Vec3 offset, Vec3 angleOffset, const std::string& _scope) {
        return CreateLinkedToILS(AirportIdent, 0, reverse, offset, angleOffset, _scope);
    }
    static Ref<Node> CreateLinkedToILS(const std::string& AirportIdent, bool reverse, const std::string& _scope) {
        return CreateLinkedToILS(AirportIdent, 0, reverse, {0, 10, 0}, {-5, 180, 0}, _scope);
    }
    static Ref<Node> CreateLinkedToILS(const std::string& AirportIdent, const std::string& runway, Vec3 offset, Vec3 angleOffset,
                                       const std::string& _scope);       // "27L": any airport's
    static Ref<Node> CreateLinkedToILS(const std::string& AirportIdent, const std::string& runway, const std::string& _scope) {
        return CreateLinkedToILS(AirportIdent, runway, {0, 10, 0}, {-5, 180, 0}, _scope);
    }
    static Ref<Node> CreateLinkedToWorldPoint(float lat, float lon, float alt, float orientation, const std::string& _scope);

    void GoToPlace();                                  // keeps doing so by itself

protected:
    void UpdateEvery() override { GoToPlace(); }
};

}  // namespace game
