#pragma once
#include "world/terrain/ground_manager.h"

namespace game {

class Airfield;
class IAirportLoader;
class RW_Airport;
class RW_ZoneHD;

// The surroundings of a hub: the airport with all that belongs to it, in metres of the zone's UTM grid. The world does not move here.
class RW_TerrainManagerHD : public GroundManager {
public:
    Ref<Node> HDTerrain, HDElements, CloudsTransform;  // what it makes stands below them
    FIELDS(HDTerrain, HDElements, CloudsTransform)

    std::string TerrainHDName;                         // the airport's ident
    float Latitude = 0, Longitude = 0;
    float m_per_deg_lat = 0, m_per_deg_lon = 0;
    std::shared_ptr<RW_Airport> airport;
    // null where the airport has a model of its own
    const Airfield* Field() const { return Loaded ? m_made.field.get() : nullptr; }

    void Prepare(const RW_Coordinate& around) override;
    bool Prepared() const override { return GroundManager::Prepared() && ElementsReady(); }
    void LoadWorld(Ref<IUpdateProgress> updateProgress) override;        // the world manager's CurrentZoneHD
    Task<> Leave() override;
    void Unload() override;
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude = 0) const override;
    RW_Coordinate CoordsFromWorldPosition(Vec3 position) const override;
    RW_Coordinate CoordsFromWorldPositionFixedForMap(Vec3 position) const;               // flat, for the map in flight

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnFixedUpdate() override;

private:
    Land::Frame MakeFrame() const override;
    bool ElementsReady() const override { return m_stands; }
    Task<> Build(bool beside);                         // all that stands there, unseen yet. `beside` a flight: a little in each frame
    Task<> Wake();
    Task<bool> MayGoOn(bool beside, int visit) const;  // once there is time to spare. False when nobody wants this airport any more
    void FinishElements() override;
    void Complete() override;
    float Progress(float done) const override { return 0.5f + 0.5f * done; }
    IAirportLoader* AirportLoader();
    static void Empty(const Ref<Node>& place) { if (place) place->Clear(); }

    std::shared_ptr<RW_ZoneHD> m_zone;
    struct Made {                                      // by rule; nothing where the airport has a model
        std::shared_ptr<const Airfield> field;
        std::string ways;                              // the template of its taxi network
    };
    Made m_made;
    std::function<Made()> m_make;
    std::optional<Task<Made>> m_making;
    int m_visit = 0;                                   // counts those who asked for an airport
    bool m_stands = false, m_sleeps = false;           // what is solid does
    Ref<Node> m_field;                                 // the airport's own node
    Ref<IAirportLoader> m_loader;
    Task<> m_loading;                                  // of its models
    Ref<Node> m_terrain, m_elements;                   // of its loader
};

}  // namespace game
