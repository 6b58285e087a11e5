#pragma once
#include "world/map/map_pin.h"

namespace game {

// Finds the pin that a tap means. Taps on the same spot go through those that lie close together, the nearest first.
class PinFixedGroup {
public:
    std::vector<MapPinRef> lists;
    MapPinRef nearAt(Vec2 place, float minDistance);                     // longitude, latitude; metres. Null: none is that near
private:
    int m_cicles = -1;                                                   // taps on this spot
    RW_Coordinate m_lastPoint{-180, -180};
    float m_lastGroupDistance = -1;
};

// The pins of a map that can be chosen. One group holds them all: there are few enough.
class PinFixedGroupManager {
public:
    void Add(MapPinRef pin) { m_group.lists.push_back(std::move(pin)); }
    MapPinRef nearAt(Vec2 place, float minDistance) { return m_group.nearAt(place, minDistance); }
private:
    PinFixedGroup m_group;
};

}  // namespace game
