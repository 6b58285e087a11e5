#pragma once
#include "world/terrain/ground_manager.h"
#include "world/terrain/rw_terrain_part.h"

namespace game {

// The ground between 75 degrees south and north: 3 x 3 tiles with the airplane over the middle one. When it leaves that, the tiles behind
// it go ahead of it, and the world moves back by a tile.
class RW_TerrainManager : public GroundManager {
public:
    float TerrainWidth = 30000, TerrainHeight = 30000; // metres
    int OffsetX = 0, OffsetY = 0;                      // tiles moved east and north since the world was loaded
    RW_Coordinate CenterCoordinate;                    // of the middle tile's middle
    std::array<std::array<Ref<RW_TerrainPart>, 3>, 3> terrainPart;       // by column and row: west first, north first

    void Prepare(const RW_Coordinate& around) override;
    void LoadWorld(Ref<IUpdateProgress> updateProgress) override;
    void Unload() override;
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude = 0) const override;
    RW_Coordinate CoordsFromWorldPosition(Vec3 position) const override;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;

private:
    Land::Frame MakeFrame() const override;
    void LoadStep(int step) override;
    void Complete() override;
    bool AllStands() const override {
        for (auto& column : terrainPart)
            for (auto& part : column)
                if (part->Builds()) return false;
        return true;
    }
    float Progress(float done) const override { return 0.3f + 0.7f * done; }
    void Shift(int east, int north);
    void setNeighbors();
    const RW_TerrainPart& Middle() const { return *terrainPart[1][1]; }
    double m_shifted = 0;                              // game time of the last shift
};

}  // namespace game
