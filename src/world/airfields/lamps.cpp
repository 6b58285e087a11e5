#include "world/airfields/lamps.h"

#include "world/airfields/ground.h"

namespace game {

std::vector<AirfieldPiece> AirfieldLamps::Make(const AirfieldPlan& p) {
    const Color warm("#FFD9A0"), white("#FFF3DC"), green("#35F08A"), red("#FF3524"), yellow("#FFB43A"), blue("#3F7CFF"), flash("#E8F2FF");
    std::vector<AirfieldPiece> pieces;
    std::vector<std::string> used;
    Model m;                                           // the piece in work
    // `way`: where it looks, for one that is seen from one side only. `up` in degrees. `beat`: when it flashes; 1 for a steady one.
    auto add = [&](Vec2 at, std::optional<Vec2> way, float size, Color tint, float high = 0.25f, float beat = 1, float up = 0) {
        const Vec3 look = way ? Vec3(way->x * std::cos(Radians(up)), std::sin(Radians(up)), way->y * std::cos(Radians(up))) * size
                              : Vec3(0, size, 0);
        tint.a = beat;
        m.Lamp(At(at, high), look, tint);
    };
    std::vector<std::pair<Vec2, Model>> ways;          // of the runways' lamps: parallel ones are one piece
    for (auto& r : p.runways) {
        const float half = r.width / 2;
        for (auto& w : r.ways) {
            auto same = std::ranges::find_if(ways, [&](auto& one) { return glm::dot(one.first, -w.way) > 0.999f; });
            if (same == ways.end()) same = ways.insert(same, {-w.way, Model()});
            std::swap(m, same->second);
            const Vec2 t = w.from + w.way * w.displaced, n = Left(w.way);
            const float rest = r.length - w.displaced;
            for (int x = -int(half / 2.8f); x <= int(half / 2.8f); ++x) {                                // both ends of the runway
                add(t + n * (float(x) * 2.8f) - w.way * 2.0f, -w.way, 1.2f, green);
                if (x % 2) add(w.from + w.way * (r.length + 2) + n * (float(x) * 2.8f), -w.way, 1.1f, red);
            }
            const bool large = r.IsLarge();
            for (int s = 30; large && s < int(rest); s += 30) {                                          // its middle, red towards the end
                const float left = rest - float(s);
                add(t + w.way * float(s), -w.way, 0.55f, left < 300 || (left < 900 && s / 30 % 2) ? red : white);
            }
            // where one touches down, and the way there
            for (int s = 30; large && s <= 900; s += 30) {
                const Vec2 on = t + w.way * float(s), before = t - w.way * float(s);
                for (float x : {-1.0f, 1.0f}) {
                    for (int k = 0; k < 3; ++k) add(on + n * (x * (9 + 1.5f * float(k))), -w.way, 0.5f, white);
                    if (s <= 270) for (int k = 0; k < 3; ++k) add(before + n * (x * (9 + 1.5f * float(k))), -w.way, 1.1f, red);
                    if (s % 150 == 0 && s < 900)
                        for (int k = 0; k < 3 + s / 90; ++k) add(before + n * (x * (4.5f + 2.4f * float(k))), -w.way, 1.4f, white);
                }
                for (int k = -2; k <= 2; ++k) add(before + n * (float(k) * 1.1f), -w.way, 1.4f, white, float(s) * 0.004f);
                if (s > 300) add(before, -w.way, 3.4f, flash, 0.25f, float(s % 900) / 1000 * 0.95f);
            }
            // The glide path.
            for (int k = 0; large && k < 4; ++k)
                add(t + w.way * 340.0f + n * (half + 15 + 9 * float(k)), -w.way, 2.1f, {}, 0.9f, 1, 3.5f - float(k) / 3);
            std::swap(m, same->second);
        }
    }
    for (auto& [faces, lamps] : ways) pieces.push_back({"Lights", "Light", lamps.Make({"Light"}, used), 0, faces});
    for (auto& e : p.edges) {
        if (e.kind == AirfieldPlan::StandKind) continue;
        const Vec2 a = p.points[size_t(e.a)], b = p.points[size_t(e.b)], u = glm::normalize(b - a);
        for (int k = 0; k <= int(glm::distance(a, b) / 28); ++k) {
            const Vec2 at = a + u * (float(k) * 28 + 12);
            if (p.OnRunway(at, 16) || glm::distance(at, b) < 20) continue;
            add(at, {}, 0.60f, green);
            if (e.kind != AirfieldPlan::LaneKind)
                for (float x : {-1.0f, 1.0f}) add(at + Left(u) * (x * (AirfieldPlan::Taxi / 2 + 2)), {}, 0.75f, blue, 0.4f);
        }
    }
    for (auto& hold : p.holds) {
        for (int x = -5; x <= 5; ++x) add(hold.at + Left(hold.way) * (float(x) * 2.2f), -hold.way, 0.5f, red);
        for (float x : {-1.0f, 1.0f}) add(hold.at + Left(hold.way) * (x * 15), -hold.way, 0.9f, yellow, 0.8f, x > 0 ? 0.65f : 0.3f);
    }
    for (auto& square : m.Squares("Light", 2500)) {
        square->Mix(3);                                // far away they run into each other, so fewer will do
        pieces.push_back({"Lights", "Light", square, 3500});
    }
    m = {};
    add(p.tower, {}, 2.4f, red, p.towerHeight + 9.4f - std::min(p.style.tower.back().x, 0.0f));
    for (Vec2 mast : p.masts) for (float k : {-1.2f, 0.0f, 1.2f}) add(mast + p.along * k, {}, 3.2f, p.style.lamps, 27.4f);
    for (int k = -int(p.half / 20); k <= int(p.half / 20); ++k) {                                        // the streets on the town's side
        add(p.front + p.along * (float(k) * 30) - p.out * 92.0f, {}, 1.1f, warm, 14);
        add(p.front + p.along * (float(k) * 30) - p.out * 200.0f, {}, 1.1f, warm, 9);
    }
    for (auto& yard : p.yards)                         // and behind them
        for (float x = -yard.wide / 2 + 8; x < yard.wide / 2; x += 55)
            for (float y = -yard.deep / 2 + 8; y<yard.deep / 2 + 1; y += yard.deep> 200 ? 65.0f : std::max(50.0f, yard.deep - 16))
                add(yard.at + yard.way * x + Left(yard.way) * y, {}, 1.1f, warm, 9);
    pieces.push_back({"Lights", "Light", m.Make({"Light"}, used), 0, Vec2(0), true});
    return pieces;
}

AirfieldLamps::Pool AirfieldLamps::Light(const AirfieldPlan& p) {
    constexpr int size = 256;
    const float wide = p.half * 2 + 560;
    std::vector<Vec3> light(size * size);
    auto place = [&](int x, int y) { return p.front + (Vec2(float(x), float(y)) + 0.5f) / float(size) * wide - wide / 2; };
    auto linear = [](std::string_view color) { const Color c(color); return glm::pow(Vec3(c.r, c.g, c.b), Vec3(2.2f)); };
    auto pool = [&](Vec2 at, float high, float power, Vec3 tint) {      // nothing is left of it 12 times as far away as it is high
        const Vec2 middle = ((at - p.front) / wide + 0.5f) * float(size), reach = Vec2(high * 12 / wide * float(size));
        const glm::ivec2 low = glm::max(glm::ivec2(middle - reach), 0), top = glm::min(glm::ivec2(middle + reach) + 1, size);
        for (int y = low.y; y < top.y; ++y) {
            for (int x = low.x; x < top.x; ++x) {
                const Vec2 way = place(x, y) - at;
                const float near = high * high / (glm::dot(way, way) + high * high);
                light[size_t(y * size + x)] += tint * std::max(0.0f, power * near * std::sqrt(std::sqrt(near)) - 0.001f);
            }
        }
    };
    const Vec3 masts = glm::pow(Vec3(p.style.lamps.r, p.style.lamps.g, p.style.lamps.b), Vec3(2.2f));
    for (Vec2 mast : p.masts) {
        pool(mast + p.out * 34.0f, 30, 0.85f, masts);
        pool(mast + p.out * 100.0f, 26, 0.40f, masts);  // its highest lamps look as far as the lane
    }
    for (int k = -int(p.half / 20); k <= int(p.half / 20); ++k)
        for (float y : {92.0f, 200.0f}) pool(p.front + p.along * (float(k) * 30) - p.out * y, 9, 0.35f, linear("#FFCF8C"));
    const Vec3 halls = linear("#FFD9A0");
    std::vector<uint32_t> pixels;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const Vec2 at = place(x, y) - p.front;
            const float over = glm::dot(at, p.out), along = std::abs(glm::dot(at, p.along));
            const float spill = (over > 0 ? std::exp(-over / 24) : std::exp(over / 30) * 0.4f) * Clamp01((p.half + 20 - along) / 20);
            const float fade = Clamp01((1 - std::max(std::abs(at.x), std::abs(at.y)) * 2 / wide) * 12);
            const Vec3 shown = glm::pow(
                glm::clamp((light[size_t(y * size + x)] + halls * (spill * 0.42f)) * fade, 0.0f, 1.0f), Vec3(1 / 2.2f));
            pixels.push_back(Color(shown.x, shown.y, shown.z).Bytes());
        }
    }
    auto picture = Texture::Make(size, size);
    picture->SetPixels(pixels);
    return {picture, p.front, wide};
}

// A sign for whoever comes along `way`. `size`: of one beside a taxiway 1.
static void Board(Model& m, Vec2 p, Vec2 way, std::string_view words, Color back, Color ink, float feet = 0.35f, float size = 1) {
    const float high = 1.15f, wide = 0.62f * float(words.size()) + 0.5f;
    auto at = [&](float x, float y, float near = 0) { return At(p + Right(way) * (x * size) - way * near, feet + y * size); };
    m.Flat("Sign", {at(-wide / 2, 0), at(wide / 2, 0), at(wide / 2, high), at(-wide / 2, high)}, At(-way), back);
    if (size == 1) {                                   // its back, on two legs
        const Color grey(0.56f, 0.58f, 0.61f);
        auto behind = [&](float left, float right, float low, float top) {
            m.Flat("Sign", {at(right, low, -0.2f), at(left, low, -0.2f), at(left, top, -0.2f), at(right, top, -0.2f)}, At(way), grey);
        };
        behind(-wide / 2, wide / 2, 0, high);
        for (float x : {-wide / 3, wide / 3}) behind(x - 0.06f, x + 0.06f, -feet, 0);
    }
    for (size_t k = 0; k < words.size(); ++k) {
        for (auto& line : Letter(words[k])) {
            for (size_t i = 0; i + 1 < line.size(); ++i) {
                auto spot = [&](Vec2 q) {
                    return Vec2((float(k) - float(words.size() - 1) / 2) * 0.62f + (q.x - 0.5f) * 0.40f, 0.22f + q.y * 0.72f);
                };
                const Vec2 a = spot(line[i]), b = spot(line[i + 1]), end = glm::normalize(b - a) * 0.05f,
                           side = Left(glm::normalize(b - a)) * 0.055f;
                Vec3 corners[4];
                int n = 0;
                for (Vec2 c : {a - end + side, b + end + side, b + end - side, a - end - side}) corners[n++] = at(c.x, c.y, 0.03f * size);
                m.Flat("Sign", corners, At(-way), ink);
            }
        }
    }
}
// In letters that a sign has: "São Paulo" is "SAO PAULO".
static std::string Capitals(std::string_view text) {
    static constexpr std::string_view plain = "AAAAAAACEEEEIIIIDNOOOOO*OUUUUYTS";                       // for what 0xC3 begins
    std::string words;
    for (size_t i = 0; i < text.size(); ++i) {
        const auto c = uint8_t(text[i]);
        if (c < 0x80) words += char(std::toupper(c));
        else if (c == 0xC3 && i + 1 < text.size()) words += plain[uint8_t(text[++i]) & 31];
        else if (c == 0xC5 && i + 1 < text.size() && (uint8_t(text[++i]) | 1) == 0x9F) words += 'S';
    }
    return words;
}

Model AirfieldSigns(const AirfieldPlan& plan) {
    Model m;
    const Color yellow(0.94f, 0.72f, 0.16f), black(0.05f, 0.05f, 0.06f);
    for (auto& hold : plan.holds) {
        auto& r = plan.runways[size_t(hold.runway)];
        const bool first = glm::distance(hold.at, r.a) < glm::distance(hold.at, r.b);
        const Vec2 q = hold.at + Left(hold.way) * (AirfieldPlan::Taxi / 2 + 9);                          // at the left, where captains sit
        Board(m, q, hold.way, r.ways[first ? 0 : 1].ident + '-' + r.ways[first ? 1 : 0].ident, Color(0.78f, 0.10f, 0.09f), {});
        Board(m, q - Left(hold.way) * 4.4f, hold.way, hold.name, black, yellow);
    }
    // what one reads before a point when one comes from another: where the ways to runways begin
    std::map<std::pair<int, int>, std::string> turns;
    for (auto& hold : plan.holds)
        for (int from : plan.Neighbours(hold.from)) {
            const Vec2 way = plan.points[size_t(hold.from)] - plan.points[size_t(from)];
            const float side = Side(glm::normalize(way), hold.way);
            if (glm::length(way) < 130 || std::abs(side) < 0.2f || plan.OnRunway(plan.points[size_t(from)], 30)) continue;
            auto& words = turns[{hold.from, from}];
            if (side > 0) words = '<' + hold.name + (words.empty() ? "" : " ") + words;
            else words += (words.empty() ? "" : " ") + hold.name + '>';
        }
    for (auto& [where, words] : turns) {
        const Vec2 at = plan.points[size_t(where.first)], way = glm::normalize(at - plan.points[size_t(where.second)]),
                   p = at - way * 62.0f + Left(way) * (AirfieldPlan::Taxi / 2 + 10);
        auto free = [&](auto& e) { return FarFrom(p, plan.points[size_t(e.a)], plan.points[size_t(e.b)]) > AirfieldPlan::Taxi / 2 + 8; };
        if (std::ranges::all_of(plan.edges, free) && !plan.OnRunway(p, 60)) Board(m, p, way, words, yellow, black);
    }
    for (size_t i = 0; i < plan.stands.size(); ++i)    // on the wall, where pilots look while they park
        Board(m, plan.stands[i] + plan.out * 0.7f, -plan.out, std::to_string(i + 1), black, Color(0.98f, 0.80f, 0.22f), 6.2f, 1.9f);
    for (auto& hall : plan.buildings)
        if (const std::string words = Capitals(plan.city); hall.kind == AirfieldPlan::Building::MainHall && !words.empty())
            Board(m, hall.at + plan.out * (hall.deep / 2 + hall.Columns() + 0.5f), -plan.out, words, Color(0.06f, 0.09f, 0.16f), {}, 12.6f,
                std::min(4.2f, hall.wide * 0.8f / (0.62f * float(words.size()) + 0.5f)));
    return m;
}

}  // namespace game
