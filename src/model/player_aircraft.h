#pragma once
#include "engine/engine.h"

namespace game {

// The player's airplane in flight, for those who stand below it: land, sky and navigation. Its StateManager and the level keep it up to
// date. Metres and m/s.
struct PlayerAircraft {
    static inline Ref<Node> node;                                        // none outside a flight
    static inline Vec3 position{0}, eulerAngles{0};                      // in the last physics step
    static inline float altitude = 0;                                    // above the ground, as the player reads it
    static inline float speed = 0;
    static inline float landingSpeed = 0, stableFlight = 0;              // of this type; at which it flies level with these flaps
    static inline std::optional<float> pathHeight;                       // of the path's nearest point in the scene, while he flies along it
};

}  // namespace game
