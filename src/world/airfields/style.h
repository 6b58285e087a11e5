#pragma once
#include "engine/engine.h"

namespace game {

// How one part of the world builds its airports: a row of content/Airports/Styles.json. Metres.
struct AirfieldStyle {
    INNER_ENUM(Roof, Wing, Slab, Arch, Vaults, Waves, Gables, Tents)
    std::string name;
    std::string places;                                // what the idents of its airports begin with; the longest that fits counts
    Roof roof = Roof::Wing;
    float bay = 48, rise = 4.5f;                       // of the roof: how wide what repeats along it is, how high it swings
    // its edge; between panes; below them
    Color top{0.93f, 0.95f, 0.97f}, edge{0.85f, 0.88f, 0.94f}, frame{0.79f, 0.83f, 0.89f}, base{0.39f, 0.42f, 0.48f};
    int sides = 12;                                    // of the tower,
    std::vector<Vec2> tower;                           // and its outline: metres below the roof of its cab, radius. All glass from 5 to 0
    float tall = 1;                                    // towers are so much higher than elsewhere
    Color shaft{0.90f, 0.92f, 0.95f};
    Roof hangar = Roof::Arch;
    std::vector<Color> hangars;
    std::vector<Color> offices;                        // car parks, offices, the hotel
    float town = 1;                                    // so much higher than elsewhere
    bool glass = false;                                // their fronts are
    float needles = 0.1f;                              // share of its trees that have some
    Color lamps{1, 0.87f, 0.69f};                      // on the masts of the apron
    Color apron{0.93f, 0.94f, 0.95f};
    Color tiles{0.65f, 0.35f, 0.25f}, walls{0.90f, 0.86f, 0.79f};        // of the houses in the towns around; tiles: their usual roof
    float pitch = 0.75f;                               // how steep that is; 0: flat
    FIELDS(name, places, roof, bay, rise, top, edge, frame, base, sides, tower, tall, shaft, hangar, hangars, offices, town, glass, needles,
        lamps, apron, tiles, walls, pitch)

    static const AirfieldStyle& Of(std::string_view ident);              // of an airport
    static const AirfieldStyle& Near(float latitude, float longitude);   // of the nearest one: that of the country, as a rule
    static const std::vector<AirfieldStyle>& All();
};

}  // namespace game
