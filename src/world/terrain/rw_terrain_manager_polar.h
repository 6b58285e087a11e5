#pragma once
#include "world/terrain/ground_manager.h"

namespace game {

// The ground around the poles, where the world's map ends. The pole is a point in the scene; distance and direction to it give the place.
class RW_TerrainManagerPolar : public GroundManager {
public:
    float TerrainWidth = 25000, TerrainHeight = 25000; // metres
    float LongitudeWidth = 0, LatitudeHeight = 0;      // metres by which the world moves

    void Prepare(const RW_Coordinate& around) override;
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude = 0) const override;
    RW_Coordinate CoordsFromWorldPosition(Vec3 position) const override;

protected:
    void OnUpdate() override;
    void OnFixedUpdate() override;

private:
    static constexpr float Degree = 111656;            // metres of latitude there
    void Complete() override;
    Land::Frame MakeFrame() const override;
    float Heading(Vec3 from) const;                    // of the pole, radians; in the south of the way from it
    void Shift(int east, int north);
    Ref<Node> m_clouds;
    Vec3 m_poloPosition{0};                            // of the pole in the scene
    float m_polarStartLongitude = 0;
    float m_pole = 90;
    double m_shifted = 0;
};

}  // namespace game
