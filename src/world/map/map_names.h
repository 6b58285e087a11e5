#pragma once
#include "world/map/map_manager.h"

namespace game {

class PinBase;

// Gives the names on a map places where nothing else lies. Who comes first chooses first; where all is full, some go without.
class MapNames {
public:
    MapNames(const MapManager& map, std::span<const MapManager::Way> routes) : m_map(map), m_routes(routes) {}
    std::vector<Rect> Spread();                        // what is taken then, on the canvas: by names, by pins, by what covers the map

private:
    void TakeCovered();
    void TakePins();
    void TakeRouteEnds();
    void NameHubs();
    void NameRouteEnds();
    void NamePoints();
    void NameCities();

    void Take(Vec2 middle, Vec2 half) { m_taken.push_back({middle - half, middle + half}); }
    bool IsFree(const Rect& name) const;
    bool IsOffDots(const Rect& name) const;            // though it may lie on another name
    bool PutBeside(PinBase& view, float height, const std::function<bool(const Rect& name)>& hasRoom);

    const MapManager& m_map;
    const std::span<const MapManager::Way> m_routes;
    std::vector<Rect> m_taken;
    size_t m_dots = 0;                                 // the first so many of them are no names
    std::vector<Vec2> m_told;                          // where a hub or the end of a route has one: its airport says no second code
};

}  // namespace game
