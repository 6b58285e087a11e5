#include "world/navigation/compass.h"

#include "world/terrain/rw_world_manager.h"

#include <array>

namespace game {

float TrueHeading(float inScene) {
    const auto world = RW_WorldManager::instance;
    return inScene - (world ? world->PoleHeading : 0);
}
float OnCompass(float trueHeading) {
    constexpr float same = 0.1f;                       // degrees of latitude or longitude: it changes slowly
    static RW_Coordinate near;
    static float variation = MagneticVariation(near);
    const auto world = RW_WorldManager::instance;
    const RW_Coordinate here = world && world->CurrentCoord ? *world->CurrentCoord : RW_Coordinate();
    if (std::abs(here.Latitude - near.Latitude) > same || std::abs(here.Longitude - near.Longitude) > same) {
        near = here;
        variation = MagneticVariation(near);
    }
    const float north = world && world->CurrentCoord ? variation : 0;
    return std::fmod(trueHeading - north + 720, 360.f);
}

// The Earth's field is that of a magnet which lies askew in it, and of smaller ones: degree, order, and how strong each is towards the
// meridian of Greenwich and a quarter turn east of it, in nanotesla. These are the first six degrees of the World Magnetic Model of 2020.
// They lead the needle to within two degrees wherever airliners land.
struct Harmonic { int degree, order; double g, h; };
static constexpr Harmonic kField[] = {
    {1, 0, -29404.5, 0}, {1, 1, -1450.7, 4652.9},
    {2, 0, -2500.0, 0}, {2, 1, 2982.0, -2991.6}, {2, 2, 1676.8, -734.8},
    {3, 0, 1363.9, 0}, {3, 1, -2381.0, -82.2}, {3, 2, 1236.2, 241.8}, {3, 3, 525.7, -542.9},
    {4, 0, 903.1, 0}, {4, 1, 809.4, 282.0}, {4, 2, 86.2, -158.4}, {4, 3, -309.4, 199.8}, {4, 4, 47.9, -350.1},
    {5, 0, -234.4, 0}, {5, 1, 363.1, 47.7}, {5, 2, 187.8, 208.4}, {5, 3, -140.7, -121.3}, {5, 4, -151.2, 32.2}, {5, 5, 13.7, 99.1},
    {6, 0, 65.9, 0}, {6, 1, 65.6, -19.1}, {6, 2, 73.0, 25.0}, {6, 3, -121.5, 52.7}, {6, 4, -36.2, -64.4}, {6, 5, 13.5, 9.0},
    {6, 6, -64.7, 68.1},
};
float MagneticVariation(const RW_Coordinate& at) {
    constexpr double pole = 89.9;                      // degrees: on it no way leads east
    const double south = glm::radians(90 - glm::clamp(double(at.Latitude), -pole, pole)), east = glm::radians(double(at.Longitude));
    const double c = std::cos(south), s = std::sin(south);
    struct Wave { double value = 0, slope = 0; };      // of a Legendre function, half normalised after Schmidt; southwards
    std::array<std::array<Wave, 7>, 7> waves{};        // by degree and order
    waves[0][0].value = 1;
    double northward = 0, eastward = 0;
    for (const auto& [n, m, g, h] : kField) {
        const auto N = size_t(n), M = size_t(m);
        Wave& wave = waves[N][M];
        if (n == m) {
            const Wave& last = waves[N - 1][M - 1];
            const double k = n > 1 ? std::sqrt(1 - 0.5 / n) : 1;
            wave = {k * s * last.value, k * (s * last.slope + c * last.value)};
        } else {
            const Wave &last = waves[N - 1][M], before = n > 1 ? waves[N - 2][M] : Wave{};
            const double k = std::sqrt(n * n - m * m), a = (2 * n - 1) / k, b = std::sqrt((n - 1) * (n - 1) - m * m) / k;
            wave = {a * c * last.value - b * before.value, a * (c * last.slope - s * last.value) - b * before.slope};
        }
        northward += (g * std::cos(m * east) + h * std::sin(m * east)) * wave.slope;
        eastward += m * (g * std::sin(m * east) - h * std::cos(m * east)) * wave.value / s;
    }
    return float(glm::degrees(std::atan2(eastward, northward)));
}

}  // namespace game
