#pragma once
#include "foundation/scene/scene_object_pool.h"
#include "world/places/rw_waypoint.h"

namespace game {

// A place that a map may show. Its view is lent to it while it is in sight.
class MapPin : public RW_Coordinate {
public:
    INNER_ENUM(Type, GENERIC, CITY, AIRPORT, MANAGED_AIRPORT, CHARTER_AIRPORT)
    static constexpr const char *CITY_ID_PREFIX = "CITY__", *MANAGED_AIRPORT_ID_PREFIX = "MG_AIRP__";

    Type pinType = Type::GENERIC;
    std::string Id;                                    // unique on its map; also the name of its view
    float Angle = 0;                                   // of its main picture: clockwise from north, degrees
    float ZoomFrom = 0, ZoomTo = 0;                    // shown while the camera's size is below the first, and not below the second
    std::string Title, Description;
    std::string ResourceName;                          // its view, a template in rworld/pins
    std::shared_ptr<RW_Waypoint> Waypoint;             // what stands there for navigation; may be none
    bool ShowAlways = false;                           // also beyond the view

    Vec3 Position{0};                                  // on the canvas, as last worked out
    Ref<Node> PinSceneObject;                          // its view, while it has one

    MapPin() = default;
    virtual ~MapPin() = default;
    bool IsAirportOfPlayer() const { return pinType == Type::MANAGED_AIRPORT || pinType == Type::CHARTER_AIRPORT; }
    std::string ToString() const;                      // "[MapPin:EGLL Coordinate=(0.0, 51.5)]"
};
using MapPinRef = std::shared_ptr<MapPin>;

// The views of all pins, kept for the next ones: moving the map makes none.
class MapPinPool {
public:
    static constexpr int kDefaultMapPoolSize = 40;
    explicit MapPinPool(Ref<Node> pinsHolder) : m_pinsHolder(std::move(pinsHolder)) {}
    void PrewarmPools(std::initializer_list<const char*> resourceNames) { for (auto* name : resourceNames) GetOrCreatePool(name); }
    SceneObjectPool* GetOrCreatePool(const std::string& resourceName);   // null, and a log line once, without such a template
    Ref<Node> GetMapPinSceneObject(const std::string& resourceName);
    void ReleaseMapPinSceneObject(MapPin& pin);

private:
    Ref<Node> m_pinsHolder;
    std::map<std::string, std::unique_ptr<SceneObjectPool>> m_pools;
};

}  // namespace game
