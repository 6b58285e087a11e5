#pragma once

namespace game {

// How somebody flies. All zero: like an airline's best captain.
struct Manner {
    const char* name = "";
    float aside = 0, above = 0;                        // metres that he stays off the path
    float rocks = 0, jerks = 0;                        // degrees of bank and pitch that he swings to and fro
    float sink = 0.8f;                                 // m/s at which he lets it touch down
    float reads = 8;                                   // seconds until he does what the tower has told him
};

}  // namespace game
