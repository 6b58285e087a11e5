#pragma once
#include "app/loading/i_update_progress.h"
#include "world/airports/rw_zone_hd.h"
#include "world/terrain/rw_world_part.h"
#include "world/terrain/world_flight.h"
#include "world/terrain/world_map.h"

namespace game {

class GroundManager;
class IAirplaneLoader;
class RW_Airport;
class RW_Flight;
class RW_FlightPoint;
class RW_ILS;
class RW_TerrainManager;
class RW_TerrainManagerHD;
class RW_TerrainManagerPolar;
class RW_Weather;

ENUM(RW_TerrainMode, None, Standard, Polar, HD)

// The root of the 3D world. It decides what shows the ground (tiles that stream, tiles of the polar regions, or the surroundings of a hub),
// turns places on Earth into places in the scene and back, and keeps the airplane near the scene's origin by moving all else.
class RW_WorldManager : public Component {
public:
    static inline Ref<RW_WorldManager> instance;
    // Shows the loading page. Set by whoever has one; the world reports to it, and a completed load starts or resumes the flight.
    static inline std::function<Ref<IUpdateProgress>()> ShowLoading;
    static inline Event<> Starting;                    // a scene with a world begins: what the boot would have made must be there

    std::shared_ptr<Texture> settings;                 // a pixel for each quadrant: red is its texture set, green its area
    Ref<Node> Airs;                                    // below it is all that follows the world's moves: targets, other airplanes
    Ref<RW_TerrainManager> TerrainManager;
    Ref<RW_TerrainManagerPolar> TerrainManagerPolar;
    Ref<RW_TerrainManagerHD> TerrainManagerHD;
    std::shared_ptr<Material> HaloMaterial;            // of runway lights
    std::string LoadingMenuView = "LoadingTerrain";    // empty: no load shows the loading page. Those that flying on brings never do
    FIELDS(settings, Airs, TerrainManager, TerrainManagerPolar, TerrainManagerHD, HaloMaterial, LoadingMenuView)

    Event<> OnLoadWorldEnded;
    RW_TerrainMode TerrainMode = RW_TerrainMode::None;
    std::shared_ptr<RW_Coordinate> CurrentCoord;       // of the airplane, kept up to date. Null before the first load
    std::shared_ptr<RW_WorldPart> CurrentWorldPart;    // that it is over; may be null
    int QuadroX = 0, QuadroY = 0;                      // the south-western one of the four quadrants
    float MapCenterLongitude = 0, MapCenterLatitude = 0;                 // where they meet; the pole in the polar mode
    RW_Coordinate BottomLeftCoordinate, TopRightCoordinate;
    float LatitudeMapExt = 0;                          // metres from south to north
    int PxAbsQuadroStartX = 0, PxAbsQuadroStartY = 0;  // their corner on the map
    float PoleHeading = 0;                             // degrees to take from a heading in the scene; 0 outside the polar mode

    std::vector<Ref<Node>> InstantiatedElements;
    std::vector<std::shared_ptr<RW_Airport>> Airports, LoadedAirports;   // of the four quadrants; those that stand in the scene
    std::vector<std::shared_ptr<RW_Waypoint>> Elements, Waypoints;       // shown in the air; of the four quadrants
    std::vector<std::shared_ptr<RW_WorldPart>> WorldParts;
    std::vector<std::shared_ptr<RW_Weather>> Weathers;                   // of stations in the four quadrants
    std::shared_ptr<RW_ZoneHD> CurrentZoneHD;

    void LoadWorld(float Latitude, float Longitude);
    void LoadWorld();                                  // around CurrentCoord
    void LoadWorldEnded();                             // called by the mode that has loaded
    // The map's four quadrants around the airplane, 512 x 512: red is the height, green water, blue how densely people live. Made when
    // first asked for.
    const std::shared_ptr<Texture>& World();
    void BuildBlock();                                 // the four quadrants around CurrentCoord, and what lies in them
    Ref<GroundManager> Manager() const;                // of the present mode; none before the first load
    bool IsLoading() const;
    bool Polar() const { return TerrainMode == RW_TerrainMode::Polar; }

    // Metres in the scene, x east and z north. Without an altitude y is 0.
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude) const;
    Vec3 WorldPositionFromCoords(float Latitude, float Longitude, float Altitude) const;
    Vec3 WorldPositionFromCoords(const RW_Coordinate& coord) const { return WorldPositionFromCoords(coord.Latitude, coord.Longitude); }
    Vec3 WorldPositionFromCoords(const RW_Coordinate& coord, float Altitude) const {
        return WorldPositionFromCoords(coord.Latitude, coord.Longitude, Altitude);
    }
    std::optional<RW_Coordinate> CoordsFromWorldPosition(Vec3 position) const;           // none before the first load

    float LatitudeHeight() const;                      // metres, of the present quadrant or polar tile
    float LongitudeWidth() const;
    int CurrentTextureSet() const { return CurrentWorldPart ? CurrentWorldPart->TextureSet : -1; }
    void RefreshTerrainsSizeAndTextureSet();           // which quadrant the airplane is over now

    void MoveWorldAirsDelta(Vec3 delta);               // the airplane and all that moves, not the ground
    void MoveWorldAirsDelta(Vec2 delta) { MoveWorldAirsDelta(Vec3(delta.x, 0, delta.y)); }

    // Things in the air, from a template, below Airs. A waypoint stands so many metres above the ground.
    Node& AddAirElement(const RW_Coordinate& coordinate, float altitude, const std::string& ID, const std::string& resourceName);
    Node& AddAirElement(Vec3 position, const std::string& ID, const std::string& resourceName);
    void AddAirElement(const std::shared_ptr<RW_Waypoint>& element, const std::string& resourceName, bool isVisibleInRadar, float altitude);
    // An airplane. `beside`: see IAirplaneLoader.
    Task<Ref<Node>> AddAirElementAsync(
        RW_Coordinate coordinate, float altitude, std::string flightId, std::string aircraftId, bool beside = false);
    void RemoveElement(std::string_view name);         // all of that name, in any case
    void RemoveElement(const Ref<Node>& element);
    IAirplaneLoader* AirplaneLoader();                 // null where there is none

    static bool isOverSea(Vec3 pos);

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnFixedUpdate() override;

private:
    Ref<GroundManager> Manager(RW_TerrainMode mode) const;
    void Enter(RW_TerrainMode mode);                   // leaves the one before, and loads this one
    std::shared_ptr<RW_ZoneHD> FindZone() const;       // that CurrentCoord lies in
    void Turn(Node& aircraft, float angle);            // radians
    void Change();                                     // in flight: to the mode that suits the place, once its land is there
    std::shared_ptr<Texture> m_world;
    Ref<IAirplaneLoader> m_airplaneLoader;
    Ref<GroundManager> m_next;                         // builds its land now, to take over
    std::vector<Task<>> m_leaving;                     // what goes beforehand
    bool m_quiet = false;                              // nobody shall notice this load
    float m_north = 0;                                 // where north lay in the scene before it, radians
};

// Does that airport stand in the scene? None does without a world.
bool IsLoaded(const std::string& icao);
bool IsLoaded(const std::shared_ptr<RW_Airport>& airport);

// Where a flight passes that point, in the scene.
Vec3 PlaceOf(const RW_FlightPoint& point);

// A runway's end in the scene; none while its airport isn't there. The last two are those that a flight was given.
Ref<RW_ILS> RunwayAt(const std::shared_ptr<RW_Airport>& airport, const std::string& runway);
Ref<RW_ILS> RunwayToTakeOff(const RW_Flight& flight);
Ref<RW_ILS> RunwayToLand(const RW_Flight& flight);

}  // namespace game
