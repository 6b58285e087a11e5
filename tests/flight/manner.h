#pragma once

namespace game {

// How somebody flies. All zero: like an airline's best captain.
struct Manner {
    const char* name = "";
    float aside = 0, above = 0;                        // metres that he stays off the path
    float rocks = 0, jerks = 0;                        // degrees of bank and pitch that he swings to and fro
    float sink = 0.8f;                                 // m/s at which he lets it touch down
    float reads = 8;                                   // seconds until he does what the tower has told him
    float looks = 0.25f;                               // seconds from one look at the instruments to the next: in between his hands go on
    bool isNew = false;                                // what breaks he leaves as it is, until somebody tells him what to do
    float rushes = 0;                                  // m/s at which he taxies into every bend, and turns too late. 0: with care
    bool skips = true;                                 // the cruise, as soon as he may
    // He moves the stick of a controller, taps the arrow keys, tilts what he holds, or has one finger or a mouse for stick and levers on
    // the screen.
    enum Hands { Stick, Keys, Phone, Finger, Mouse } hands = Stick;
    bool Points() const { return hands == Finger || hands == Mouse; }
    static Manner Beginner(Hands hands) {
        return {.name = "beginner", .aside = 40, .above = 20, .rocks = 12, .jerks = 4, .sink = 3,
                .looks = 0.5f, .isNew = true, .hands = hands};
    }
};

}  // namespace game
