#pragma once
#include "engine/engine.h"

namespace game {

// The whole world as one picture, 16384 pixels around, in quadrants of 256 x 256. Its projection is Mercator's; x grows eastwards, y
// northwards, and the equator lies at y 5376. A pixel is 2.4 km wide there, so places on it are doubles.
struct WorldMap {
    static constexpr int Quadrant = 256, Columns = 64, Rows = 42;
    // metres: the red channel's range, and how far below the sea it begins
    static constexpr float Height = 9809.596f, Datum = 1130;

    // Pixels from degrees and back.
    static double CalculatePixelFromLongitude(double longitude) { return (longitude + 180) / 360 * 16384; }
    static double CalculatePixelFromLatitude(double latitude);
    static double CalculateLongitudeFromPixel(double x, bool wrapped = true);            // not wrapped: it goes on beyond 180
    static double CalculateLatitudeFromPixel(double y);
    // the same place, this side of the date line
    static double Near(double x, double other) { return x - 16384 * std::round((x - other) / 16384); }

    // Heights in red, water in green, people in blue; alpha, where the picture has one, is the rest of the height. Any thread.
    static std::shared_ptr<Texture> LoadQuadrant(int column, int row);   // the column goes around the world. Never null
};

}  // namespace game
