#include "world/map/map_around.h"

namespace game {

static constexpr Vec2 kSquares{64, 42};                // of the whole map
static constexpr int kWide = 6138, kHigh = 4028;       // its pixels: see content/World/worldmap.py
static constexpr int kThird = kWide / 3;

static std::shared_ptr<const MapAround> latest;
ENGINE_AT_START((World::ended.Add(nullptr, [] { latest = nullptr; }), true))

static Vec2 MiddleOf(int quadroX, int quadroY) { return Vec2(quadroX + 1, quadroY + 1) / kSquares; }

// The game's own copy of a picture, gone after its use: that of Resources would come to the graphics card, too.
static std::shared_ptr<Texture> Picture(const char* path) {
    const auto file = Files::Read(Resources::File(path, "png"));
    return file ? Texture::Decode(*file, path) : nullptr;
}

static std::vector<uint32_t> Cut(int left, int low) {
    const auto shores = Picture("World/WorldMap"), lamps = Picture("World/WorldMapLights");
    if (!shores || !lamps) return {};

    const auto all = shores->Pixels();
    std::vector<uint32_t> pixels;
    pixels.reserve(size_t(MapAround::Side) * MapAround::Side);
    for (int y = low; y < low + MapAround::Side; ++y) {
        const int row = std::clamp(y, 0, kHigh - 1);
        for (int x = left; x < left + MapAround::Side; ++x) {
            const int column = (x % kWide + kWide) % kWide, third = column / kThird;
            const uint32_t shore = all[size_t(row * shores->Width() + column % kThird + 1)] >> (8 * third) & 255;
            const float lamp = lamps->Sample((float(column) + 0.5f) / kWide, (float(row) + 0.5f) / kHigh).r;
            pixels.push_back(shore | uint32_t(lamp * 255 + 0.5f) << 8 | 0xff000000);
        }
    }
    return pixels;
}

bool MapAround::Shows(Vec2 middle) const {
    const Vec2 from = middle - 1.0f / kSquares - Vec2(area), to = from + 2.0f / kSquares;
    return from.x >= 0 && from.y >= 0 && to.x <= area.z && to.y <= area.w;
}

std::shared_ptr<const MapAround> MapAround::Ready(int quadroX, int quadroY) {
    return latest && latest->Shows(MiddleOf(quadroX, quadroY)) ? latest : nullptr;
}

Task<> MapAround::Read(int quadroX, int quadroY) {
    if (Ready(quadroX, quadroY)) co_return;
    const Vec2 middle = MiddleOf(quadroX, quadroY) * Vec2(kWide, kHigh);
    const int left = RoundToInt(middle.x) - Side / 2, low = RoundToInt(middle.y) - Side / 2;
    const auto pixels = co_await InBackground([left, low] { return Cut(left, low); });
    if (pixels.empty()) co_return;

    auto around = std::make_shared<MapAround>();
    around->area = {float(left) / kWide, float(low) / kHigh, float(Side) / kWide, float(Side) / kHigh};
    around->picture = Texture::Make(Side, Side);
    around->picture->name = "MapAround";
    around->picture->SetPixels(pixels);
    co_await Resources::Prepare({around->picture});
    latest = around;
}

}  // namespace game
