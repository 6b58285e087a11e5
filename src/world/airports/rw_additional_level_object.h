#pragma once
#include "engine/engine.h"

namespace game {

// Something that a level wants to stand beside a runway: a vehicle, an obstacle. The level fills OfLevel.
struct RW_AdditionalLevelObject {
    std::string ident;                                 // of the airport
    bool reverse = false;                              // at the runway's other end
    Vec3 localPosition{0}, localEuler{0};              // seen from the threshold: metres, degrees
    std::string resourcePath;                          // its template
    bool noAntiZFighting = false;                      // stands below the airport's node, not below the runway's
    int runway = 0;                                    // index
    bool isPermanentElement = false;                   // made once, and stays while the world is loaded anew
    std::string id;                                    // its name; empty for none
    FIELDS(ident, reverse, localPosition, localEuler, resourcePath, noAntiZFighting, runway, isPermanentElement, id)

    static std::vector<RW_AdditionalLevelObject>& OfLevel() { static std::vector<RW_AdditionalLevelObject> all; return all; }
};

}  // namespace game
