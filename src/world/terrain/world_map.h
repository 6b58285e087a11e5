#pragma once
#include "engine/engine.h"

namespace game {

// The whole world as one picture, 16384 pixels around, in quadrants of 256 x 256. Its projection is Mercator's; x grows eastwards, y
// northwards, and the equator lies at y 5376.
struct WorldMap {
    static constexpr int Quadrant = 256, Columns = 64, Rows = 42;
    static constexpr float Height = 9809.596f, Datum = 1130;             // metres: the red channel's range, and how far below the sea it begins

    // Pixels from degrees and back.
    static float CalculatePixelFromLongitude(float longitude) { return (longitude + 180) / 360 * 16384; }
    static float CalculatePixelFromLatitude(float latitude);
    static float CalculateLongitudeFromPixel(float x, bool wrapped = true);              // not wrapped: it goes on beyond 180
    static float CalculateLatitudeFromPixel(float y);

    // Heights in red, water in green, people in blue; alpha, where the picture has one, is the rest of the height. Any thread.
    static std::shared_ptr<Texture> LoadQuadrant(int column, int row);   // the column goes around the world. Never null
};

}  // namespace game
