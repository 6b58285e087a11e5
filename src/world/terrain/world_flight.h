#pragma once
#include "engine/engine.h"

namespace game {

// The flight that goes on in the world, as far as land and weather have to know it. The level is one and puts itself into Active; it
// overrides what it has.
class WorldFlight {
public:
    static inline Ref<WorldFlight> Active;
    virtual ~WorldFlight() = default;

    virtual Ref<Node> Aircraft() const { return {}; }                    // the player's airplane
    virtual Ref<Node> CameraGroup() const { return {}; }
    virtual float Speed() const { return 0; }                            // of the airplane, m/s
    virtual float Altitude() const { return 0; }                         // above the ground, as the player reads it; metres
    virtual float LandingSpeed() const { return 0; }                     // of this type, m/s
    virtual float StableFlight() const { return 0; }                     // at which it keeps its height with these flaps, m/s
    virtual std::optional<float> PathHeight() const { return {}; }       // in the scene, of the path's nearest point; none off the path

    virtual void UpdateWindSetting(float wind, float direction) {}       // m/s; degrees from true north, where it blows to
    virtual void UpdateWindSetting(float wind, float direction, float gustDuration, float gustStrength) {}
    virtual void UpdateTemperature(float atSeaLevel) {}                  // degrees Celsius of the air around it, every two seconds

    // The world has moved below the airplane, which stands elsewhere in the scene now, as do the cameras and all below "Airs". Whatever
    // else keeps places in the scene moves along: the last samples of its position, ribbons, targets.
    virtual void WorldMoved(Vec3 delta) {}
    virtual void LoadWorldEnded() {}
    virtual void TerrainSDChanged() {}                                   // new land was joined to the old
    virtual void ResetReplay() {}                                        // a recording can't go back beyond such a move
    virtual Task<> LeaveTraffic() { return {}; }                         // another ground comes soon: whom nobody sees can go, one by one
    virtual void ResetTraffic() {}                                       // after LoadWorldEnded
};

}  // namespace game
