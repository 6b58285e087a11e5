// Builds a square of land on any thread: heights, what grows where, and shores.
#include "world/terrain/earth.h"
#include "world/terrain/land.h"

namespace game {

static constexpr float kEquator = 5376;                // pixels of the map, from its southern edge
static constexpr float kAirport = 6000;                // metres from its middle: woods and houses farther away stay

static float Metres(Vec2 pixel) { return 2446 / std::cosh((pixel.y - kEquator) / 2607.6f); }             // of a pixel of the map

// Towards the poles the sea is frozen.
static float Frozen(Vec2 pixel) { return std::max(glm::smoothstep(10600.0f, 10740.0f, pixel.y), glm::smoothstep(152.0f, 12.0f, pixel.y)); }

// At the pole itself, some fifty kilometres around it, a square sees too many meridians to ask for each place: it is as even as it really is.
static float AtPole(Vec2 pixel) {
    return glm::smoothstep(float(WorldMap::CalculatePixelFromLatitude(89.2)), float(WorldMap::CalculatePixelFromLatitude(89.5)),
        kEquator + std::abs(pixel.y - kEquator));
}
static bool IsNorth(Vec2 pixel) { return pixel.y > kEquator; }
static float HeightOfPole(Vec2 pixel) { return IsNorth(pixel) ? 0.0f : 2830.0f; }
static float WaterAtPole(Vec2 pixel) { return IsNorth(pixel) ? 1.0f : 0.0f; }

// A valley on both sides of each runway, below the three degrees of those who land. At its far end mountains may stand again.
float Land::Level::Under(Vec2 pixel, float metres, float high) const {
    constexpr float free = 4500, slope = 0.04f, end = 16000, wide = 1500;                                // metres, from the runway's middle
    for (const Way& one : ways) {
        const Vec2 off = (pixel - at - one.from) * metres;
        const float along = std::abs(glm::dot(off, one.way)), aside = std::abs(off.x * one.way.y - off.y * one.way.x);
        const float low = height + std::max(along - free, 0.0f) * slope;
        if (high <= low) continue;
        const float outside = std::max(glm::smoothstep(wide, 3 * wide, aside), glm::smoothstep(end, 1.5f * end, along));
        high = glm::mix(low, high, outside);
    }
    return high;
}
bool Land::Level::IsBelowPath(Vec2 pixel, float metres) const {
    constexpr float near = 7000, wide = 1000;          // metres, from the runway's middle
    return std::ranges::any_of(ways, [&](const Way& one) {
        const Vec2 off = (pixel - at - one.from) * metres;
        return std::abs(glm::dot(off, one.way)) < near && std::abs(off.x * one.way.y - off.y * one.way.x) < wide;
    });
}

// ---- Shores -----------------------------------------------------------------------------------------------------------------------------
// Looks at `fine` x `fine` places of a lattice of n x n points: with the point before each, and how far it lies between that and the next.
template <class Look> static void EachBetween(int n, int fine, Look&& look) {
    auto between = [&](int i) {
        const float at = float(i) / float(fine - 1) * float(n - 1);
        const int before = std::min(int(at), n - 2);
        return std::pair(before, at - float(before));
    };
    for (int j = 0; j < fine; ++j) {
        const auto [b, v] = between(j);
        for (int i = 0; i < fine; ++i) {
            const auto [a, u] = between(i);
            look(size_t(b * n + a), u, v);
        }
    }
}

// As they are known, so fine that they look right from the air. Airports that lie in the sea have an island of their own.
static std::vector<uint8_t> FindShores(const std::vector<Vec2>& pixels, float width, const std::vector<Land::Level>& levels) {
    constexpr int n = Terrain::Points, fine = 512;
    constexpr float shore = 1000;                      // metres on both sides of it that are told apart
    std::vector<Shores::Place> known, places;
    for (Vec2 p : pixels) known.push_back(Earth::PlaceOf(p.x, p.y));

    places.reserve(size_t(fine * fine));
    EachBetween(n, fine, [&](size_t k, float u, float v) {
        auto mix = [&](double Shores::Place::* of) {
            const double south = glm::mix(known[k].*of, known[k + 1].*of, double(u));
            const double north = glm::mix(known[k + n].*of, known[k + n + 1].*of, double(u));
            return glm::mix(south, north, double(v));
        };
        places.push_back({mix(&Shores::Place::longitude), mix(&Shores::Place::latitude)});
    });
    const auto water = Earth::Get().GetShores().Around(places, fine, width / fine, Shores::Tell::Distances);

    std::vector<uint8_t> shores;
    shores.reserve(water.size());
    EachBetween(n, fine, [&](size_t k, float u, float v) {
        const Vec2 pixel = glm::mix(glm::mix(pixels[k], pixels[k + 1], u), glm::mix(pixels[k + n], pixels[k + n + 1], u), v);
        const auto& here = water[shores.size()];
        float away = std::min(here.away, here.river);  // metres inland
        if (away < shore) {
            for (const Land::Level& level : levels) away = std::max(away, level.Ground((pixel - level.at) * Metres(pixel)));
        }
        const float wet = Clamp01(0.5f - away / (2 * shore));
        shores.push_back(uint8_t(glm::mix(wet, WaterAtPole(pixel), AtPole(pixel)) * 255 + 0.5f));
    });

    const bool allTheSame = std::ranges::all_of(shores, [&](uint8_t s) { return s == shores[0] && (s == 0 || s == 255); });
    if (allTheSame) shores.clear();
    return shores;
}

// ---- A square ---------------------------------------------------------------------------------------------------------------------------
struct LandBuilder {
    static constexpr int rim = Terrain::Rim, n = Terrain::Points, wide = n + 2 * rim;

    const Land::Job& job;
    const Land::Frame& frame;
    std::vector<Land::Level> levels = {};              // those in reach
    Terrain::Input in = {};
    std::vector<uint32_t> tints = {}, tilled = {};

    Land::Built Build();
    Vec2 PixelAt(int i, int j) const;
    void FindLevels();
    void AddPoint(Vec2 pixel, const Earth::Spot& spot, bool inside);
    void AddKinds(Vec2 pixel, const Earth::Spot& spot, float high, float water, float free);
    std::shared_ptr<Texture> Picture() const;
};

Land::Built Land::Build(const Job& job, const Frame& frame) { return LandBuilder{job, frame}.Build(); }

Land::Built LandBuilder::Build() {
    const bool near = job.width == Land::Size;
    in.width = job.width;
    in.place = job.from;
    in.pattern = frame.pattern;
    if (!near) in.fine = in.pieces = 1;
    FindLevels();

    std::vector<Vec2> places, inner;
    auto isInside = [](int i, int j) { return i >= 0 && j >= 0 && i < n && j < n; };
    for (int j = -rim; j < n + rim; ++j) {
        for (int i = -rim; i < n + rim; ++i) {
            places.push_back(PixelAt(i, j));
            if (isInside(i, j)) inner.push_back(places.back());
        }
    }

    const auto spots = Earth::Get().At(places, wide);
    for (int j = -rim; j < n + rim; ++j) {
        for (int i = -rim; i < n + rim; ++i) {
            const size_t k = size_t((j + rim) * wide + i + rim);
            AddPoint(places[k], spots[k], isInside(i, j));
        }
    }

    // Where shores aren't known the heights tell where land ends.
    if (Earth::Get().GetShores().Known()) in.shores = FindShores(inner, job.width, levels);
    else for (uint32_t kinds : in.ground) in.shores.push_back(uint8_t(kinds >> 24));

    Land::Built built{Terrain::Build(in), nullptr, Picture()};
    const int side = built.shape->side;
    if (near) built.solid = std::make_shared<HeightCollider::Map>(side, built.shape->heights, Land::Size / float(side - 1));
    return built;
}

// On the map. Between the corners it is straight, so neighbours see the same along their common edge.
Vec2 LandBuilder::PixelAt(int i, int j) const {
    const Vec2 p = Vec2(float(i), float(j)) / float(n - 1) * float(job.across - 1);
    const int a = std::clamp(int(std::floor(p.x)), 0, job.across - 2), b = std::clamp(int(std::floor(p.y)), 0, job.across - 2);
    const float u = p.x - float(a), v = p.y - float(b);
    auto corner = [&](int x, int y) { return job.corners[size_t((b + y) * job.across + a + x)]; };
    return glm::mix(glm::mix(corner(0, 0), corner(1, 0), u), glm::mix(corner(0, 1), corner(1, 1), u), v);
}

void LandBuilder::FindLevels() {
    constexpr float reach = 12;                        // pixels
    if (!frame.levels) return;
    const Vec2 low = PixelAt(-rim, -rim), top = PixelAt(n + rim, n + rim);
    for (const Land::Level& level : *frame.levels) {
        const Vec2 at(float(WorldMap::Near(level.at.x, low.x)), level.at.y);
        const bool inReach = at.x > low.x - reach && at.x < top.x + reach && at.y > low.y - reach && at.y < top.y + reach;
        if (inReach) levels.emplace_back(level).at = at;
    }
}

void LandBuilder::AddPoint(Vec2 pixel, const Earth::Spot& spot, bool inside) {
    const float metres = Metres(pixel), pole = AtPole(pixel);
    float high = spot.height, water = spot.water;
    float free = 0;                                    // 1: nobody lives or plants woods there, beside a runway
    for (const Land::Level& level : levels) {
        const Vec2 off = (pixel - level.at) * metres;
        if (water > 0) water = std::min(water, Clamp01(0.5f - level.Ground(off) / 2000));
        const bool near = job.width == Land::Size && glm::dot(off, off) < kAirport * kAirport;
        if (near) free = std::max(free, glm::smoothstep(-350.0f, 50.0f, level.Ground(off)));
        high = level.Under(pixel, metres, high);
    }
    high = glm::mix(high, HeightOfPole(pixel), pole);
    water = glm::mix(water, WaterAtPole(pixel), pole);
    if (inside) AddKinds(pixel, spot, high, water, free);

    // Level around an airport, and a little lower than its pavement.
    bool belowPath = false;
    for (const Land::Level& level : levels) {
        belowPath |= level.IsBelowPath(pixel, metres);
        const float far = glm::distance(pixel, level.at) * metres;
        if (far < 7000) high = glm::mix(level.height - 2, high, glm::smoothstep(4000.0f, 7000.0f, far));
    }
    in.heights.push_back(high);
    in.level.push_back(spot.table || belowPath || water > 0.45f);
}

// Woods grow high up, and wherever the Earth is dark green, also below snow; none where it is bright and yellow.
void LandBuilder::AddKinds(Vec2 pixel, const Earth::Spot& spot, float high, float water, float free) {
    const Color& tint = spot.tint;
    const float bright = tint.r + tint.g + tint.b;
    const float cold = glm::smoothstep(1.20f, 1.05f, tint.r / std::max(tint.b, 0.01f));
    const float wet = glm::smoothstep(1.18f, 1.05f, tint.r / std::max(tint.g, 0.01f));
    const float bare = glm::smoothstep(0.85f, 1.10f, bright) * (1 - cold);
    const float rock = InverseLerp(1700, 2100, high) * glm::smoothstep(0.80f, 1.0f, bright);             // high valleys can be green

    const float darkGreen = std::max(glm::smoothstep(0.50f, 0.30f, bright), 0.65f * cold * glm::smoothstep(1.5f, 1.2f, bright));
    const float highUp = InverseLerp(700, 1100, high) * (1 - 0.7f * bare) * wet;
    const float grows = std::max(highUp, darkGreen) * (1 - rock) * (1 - 0.45f * spot.tilled) - 0.4f * bare - 0.12f * (1 - wet);
    const float forest = glm::mix(grows, std::min(grows, -0.1f), free);

    // Nothing grows there: what the ice leaves free is rock.
    const float frozen = Frozen(pixel), ice = std::max(frozen * glm::smoothstep(0.35f, 0.5f, water), AtPole(pixel));
    const Color kinds((forest + 0.4f) / 1.4f * (1 - frozen), std::max(rock, frozen) * (1 - ice), spot.people * (1 - free) * (1 - frozen), water);
    in.ground.push_back(kinds.Bytes());
    tints.push_back(Lerp(tint, Color(0.93f, 0.95f, 1), ice).Bytes());
    tilled.push_back(uint32_t(128 + spot.tilled * (1 - frozen) * 127) << 24);
}

// What grows where, and beside it the land's colour: coarse triangles far away would lose towns, and end in seams.
std::shared_ptr<Texture> LandBuilder::Picture() const {
    std::vector<uint32_t> pixels;
    for (size_t j = 0; j < size_t(n); ++j) {
        for (size_t i = 0; i < size_t(n); ++i) pixels.push_back((in.ground[j * n + i] & 0xffffff) | tilled[j * n + i]);
        for (size_t i = 0; i < size_t(n); ++i) pixels.push_back(tints[j * n + i] | 0xff000000);
    }
    auto picture = Texture::Make(2 * n, n, Texture::NoMipmaps);
    picture->SetPixels(pixels);
    return picture;
}

}  // namespace game
