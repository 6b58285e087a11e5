/*
 * Paints one square of the world's map into pixel bytes. Paint looks up shore and river distances
 * at the middle of each pixel, while Heights gives height and shading on a grid that may be
 * coarser and is blended in between. The caller's color function turns these four values into a
 * colour. Places and results are matched by index alone, so both must run in the same rows, from
 * the south.
 */
#include "world/terrain/land_picture.h"

#include "world/terrain/earth.h"
#include "world/terrain/world_map.h"

namespace game {

// Each the mean of those around it, the nearer the more: single peaks would only be grain.
static void Soften(std::vector<float>& heights, int wide) {
    // One pass along the rows and one along the columns together weigh 5 x 5 cells. The shares add
    // up to 1, so even ground keeps its height. The outer 2 cells on each side stay as they were.
    constexpr int reach = 2;
    constexpr float shares[] = {1 / 16.0f, 4 / 16.0f, 6 / 16.0f, 4 / 16.0f, 1 / 16.0f};
    for (int pass = 0; pass < 2; ++pass) {
        const std::vector<float> from = heights;
        const int next = pass ? wide : 1;
        for (int y = reach; y < wide - reach; ++y) {
            for (int x = reach; x < wide - reach; ++x) {
                float sum = 0;
                for (int k = -reach; k <= reach; ++k) sum += shares[k + reach] * from[size_t(y * wide + x + k * next)];
                heights[size_t(y * wide + x)] = sum;
            }
        }
    }
}

std::vector<LandPicture::Ground> LandPicture::Heights(float metres) const {
    // The slope looks 4 cells away, and Soften leaves the outer 2 untouched: 4 + 2 = 6.
    constexpr int around = 6;                          // more, for how the land rises at the edge
    const int few = Few(), known = few + 2 * around;
    const double cell = apart * step;
    std::vector<Vec2> places;
    places.reserve(size_t(known * known));
    for (int j = 0; j < known; ++j)
        for (int i = 0; i < known; ++i) places.push_back({west + (i - around - 0.5) * cell, south + (j - around - 0.5) * cell});

    std::vector<float> heights;
    heights.reserve(places.size());
    for (auto& spot : Earth::Get().At(places, known, metres * float(apart))) heights.push_back(std::max(spot.height, 0.0f));
    std::vector<float> soft = heights;
    Soften(soft, known);

    std::vector<Ground> ground;
    ground.reserve(size_t(few * few));
    for (int j = around; j < known - around; ++j) {
        for (int i = around; i < known - around; ++i) {
            // How steeply it rises towards the south-east: there it faces the light.
            auto rises = [&](int far) {
                auto height = [&](int east, int north) { return soft[size_t((j + north) * known + i + east)]; };
                // The gains to the east and to the south, each over 2 * far cells, become one
                // along the diagonal: 2.8 is about twice the root of 2. An even rise of 4% gives
                // 0.04 near and far, so slope is 0.06 and lit 0.06 / 0.11, about 0.55.
                return (height(far, 0) - height(-far, 0) - height(0, far) + height(0, -far)) / (2.8f * float(far * apart) * metres);
            };
            constexpr float steep = 0.05f;             // half as bright as any slope can be
            const float slope = 0.5f * rises(1) + rises(4);
            ground.push_back({heights[size_t(j * known + i)], slope / (std::abs(slope) + steep)});
        }
    }
    return ground;
}

std::vector<uint32_t> LandPicture::Paint(Color (*color)(const Spot&)) const {
    const double latitude = WorldMap::CalculateLatitudeFromPixel(south + step * wide / 2);
    // One scale serves the whole square, taken at its middle latitude: a step of 1 is about 2,446
    // m at the equator and half that at 60 degrees.
    const float metres = float(step / 16384 * 40'075'000 * std::cos(glm::radians(latitude)));            // a pixel

    std::vector<Shores::Place> places;
    places.reserve(size_t(wide * wide));
    for (int j = 0; j < wide; ++j)
        for (int i = 0; i < wide; ++i) places.push_back(Earth::PlaceOf(west + (i + 0.5) * step, south + (j + 0.5) * step));
    const auto water = Earth::Get().GetShores().Around(places, wide, metres, Shores::Tell::Distances);

    const auto ground = Heights(metres);
    const int few = Few();
    std::vector<uint32_t> picture;
    picture.reserve(places.size());
    for (int j = 0; j < wide; ++j) {
        for (int i = 0; i < wide; ++i) {
            // Heights are known in the middles of larger pixels.
            const float x = (float(i) + 0.5f) / float(apart) + 0.5f, y = (float(j) + 0.5f) / float(apart) + 0.5f;
            // The first ground point lies half a large pixel before the corner, hence the + 0.5
            // above. With wide 256 and apart 4, i = 0 gives x = 0.625 and i = 255 gives 64.375, so
            // from[1] reaches column 65, the last of Few's 66.
            const Ground* from = &ground[size_t(int(y) * few + int(x))];
            auto between = [&, u = x - std::floor(x), v = y - std::floor(y)](float Ground::* part) {
                return glm::mix(glm::mix(from[0].*part, from[1].*part, u), glm::mix(from[few].*part, from[few + 1].*part, u), v);
            };
            const Shores::Water& near = water[picture.size()];
            picture.push_back(color({near.away / metres, near.river / metres, between(&Ground::high), between(&Ground::lit)}).Bytes());
        }
    }
    return picture;
}

}  // namespace game
