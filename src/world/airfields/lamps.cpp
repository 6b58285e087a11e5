#include "world/airfields/lamps.h"

#include "world/airfields/ground.h"

namespace game {

static const Color kWarmLamp("#FFD9A0"), kWhiteLamp("#FFF3DC"), kGreenLamp("#35F08A"), kRedLamp("#FF3524"), kYellowLamp("#FFB43A"),
    kBlueLamp("#3F7CFF"), kFlashLamp("#E8F2FF");

struct Lamp {
    float size;                                        // of its glow, metres
    Color tint;
    float high = 0.25f;                                // metres above the ground
    float flashes = 1;                                 // when, as a part of each round; 1: it is steady
    float up = 0;                                      // degrees: white for who is higher, red for who is lower
};

// `way`: where it looks, for one that is seen from one side only.
static void AddLamp(Model& model, Vec2 at, const Lamp& lamp, std::optional<Vec2> way = {}) {
    const float aside = std::cos(Radians(lamp.up)), up = std::sin(Radians(lamp.up));
    const Vec3 look = way ? Vec3(way->x * aside, up, way->y * aside) : Vec3(0, 1, 0);
    model.Lamp(At(at, lamp.high), look * lamp.size, lamp.tint.WithAlpha(lamp.flashes));
}

static std::shared_ptr<Mesh> LampMesh(Model& lamps) {
    std::vector<std::string> used;
    return lamps.Make({"Light"}, used);
}

// ---- Runways ----------------------------------------------------------------------------------------------------------------------------
// What whoever lands in one direction sees: all of it looks at him.
struct LandingLamps {
    Model& model;
    const AirfieldPlan::Runway& runway;
    const AirfieldPlan::Way& end;
    const Vec2 ahead = end.way, left = Left(ahead), threshold = end.from + ahead * end.displaced;

    void Add(Vec2 at, const Lamp& lamp) { AddLamp(model, at, lamp, -ahead); }
    void Row(Vec2 from, Vec2 way, float first, float apart, int count, const Lamp& lamp) {
        for (int k = 0; k < count; ++k) Add(from + way * (first + apart * float(k)), lamp);
    }
    void MarkEnds();
    void MarkMiddle();
    void LeadDown();
    void TellGlidePath();
};

void LandingLamps::MarkEnds() {
    constexpr float apart = 2.8f;
    const int half = int(runway.width / 2 / apart);
    const Vec2 farEnd = end.from + ahead * (runway.length + 2);
    for (int x = -half; x <= half; ++x) {
        const Vec2 aside = left * (float(x) * apart);
        Add(threshold + aside - ahead * 2.0f, {1.2f, kGreenLamp});
        if (x % 2) Add(farEnd + aside, {1.1f, kRedLamp});
    }
}

// Red towards the end.
void LandingLamps::MarkMiddle() {
    const float length = runway.length - end.displaced;
    for (int s = 30; s < int(length); s += 30) {
        const float rest = length - float(s);
        const bool isRed = rest < 300 || (rest < 900 && s / 30 % 2);
        Add(threshold + ahead * float(s), {0.55f, isRed ? kRedLamp : kWhiteLamp});
    }
}

// Where one touches down, and the way there.
void LandingLamps::LeadDown() {
    for (int s = 30; s <= 900; s += 30) {
        const Vec2 on = threshold + ahead * float(s), before = threshold - ahead * float(s);
        const bool isBar = s % 150 == 0 && s < 900;
        for (Vec2 side : {-left, left}) {
            Row(on, side, 9, 1.5f, 3, {0.5f, kWhiteLamp});
            if (s <= 270) Row(before, side, 9, 1.5f, 3, {1.1f, kRedLamp});
            if (isBar) Row(before, side, 4.5f, 2.4f, 3 + s / 90, {1.4f, kWhiteLamp});
        }
        for (int k = -2; k <= 2; ++k)
            Add(before + left * (float(k) * 1.1f), {.size = 1.4f, .tint = kWhiteLamp, .high = float(s) * 0.004f});
        if (s > 300) Add(before, {.size = 3.4f, .tint = kFlashLamp, .flashes = float(s % 900) / 1000 * 0.95f});
    }
}

void LandingLamps::TellGlidePath() {
    const Vec2 beside = threshold + ahead * 340.0f;
    for (int k = 0; k < 4; ++k)
        Add(beside + left * (runway.width / 2 + 15 + 9 * float(k)), {.size = 2.1f, .tint = {}, .high = 0.9f, .up = 3.5f - float(k) / 3});
}

// One piece for each direction, of parallel runways, too: who sees them from behind draws none of it.
static std::vector<AirfieldPiece> RunwayLamps(const AirfieldPlan& plan) {
    struct Direction { Vec2 faces; Model lamps; };
    std::vector<Direction> directions;
    for (auto& runway : plan.runways) {
        for (auto& end : runway.ways) {
            auto same = std::ranges::find_if(directions, [&](auto& one) { return glm::dot(one.faces, -end.way) > 0.999f; });
            if (same == directions.end()) same = directions.insert(same, {-end.way, Model()});
            LandingLamps lamps{same->lamps, runway, end};
            lamps.MarkEnds();
            if (!runway.IsLarge()) continue;
            lamps.MarkMiddle();
            lamps.LeadDown();
            lamps.TellGlidePath();
        }
    }

    std::vector<AirfieldPiece> pieces;
    for (auto& [faces, lamps] : directions) pieces.push_back({"Lights", "Light", LampMesh(lamps), 0, faces});
    return pieces;
}

// ---- Around them ------------------------------------------------------------------------------------------------------------------------
static void AddTaxiwayLamps(Model& model, const AirfieldPlan& plan) {
    constexpr float apart = 28;
    for (auto& e : plan.edges) {
        if (e.kind == AirfieldPlan::StandKind) continue;
        const Vec2 a = plan.points[size_t(e.a)], b = plan.points[size_t(e.b)], way = glm::normalize(b - a);
        for (int k = 0; k <= int(glm::distance(a, b) / apart); ++k) {
            const Vec2 at = a + way * (float(k) * apart + 12);
            if (plan.OnRunway(at, 16) || glm::distance(at, b) < 20) continue;
            AddLamp(model, at, {0.60f, kGreenLamp});
            if (e.kind == AirfieldPlan::LaneKind) continue;
            for (Vec2 side : {-Left(way), Left(way)})
                AddLamp(model, at + side * (AirfieldPlan::Taxi / 2 + 2), {.size = 0.75f, .tint = kBlueLamp, .high = 0.4f});
        }
    }
}

// A red line, and at its ends two yellow ones that flash in turn.
static void AddHoldLamps(Model& model, const AirfieldPlan::Hold& hold) {
    const Vec2 left = Left(hold.way);
    for (int x = -5; x <= 5; ++x) AddLamp(model, hold.at + left * (float(x) * 2.2f), {0.5f, kRedLamp}, -hold.way);
    for (float x : {-1.0f, 1.0f})
        AddLamp(model, hold.at + left * (x * 15), {.size = 0.9f, .tint = kYellowLamp, .high = 0.8f, .flashes = x > 0 ? 0.65f : 0.3f},
            -hold.way);
}

// On the tower and the masts, along the streets on the town's side and between the buildings behind them.
static void AddTownLamps(Model& model, const AirfieldPlan& plan) {
    const float top = plan.towerHeight + 9.4f - std::min(plan.style.tower.back().x, 0.0f);
    AddLamp(model, plan.tower, {2.4f, kRedLamp, top});
    for (Vec2 mast : plan.masts)
        for (float k : {-1.2f, 0.0f, 1.2f}) AddLamp(model, mast + plan.along * k, {3.2f, plan.style.lamps, 27.4f});

    for (int k = -int(plan.half / 20); k <= int(plan.half / 20); ++k) {
        const Vec2 at = plan.front + plan.along * (float(k) * 30);
        AddLamp(model, at - plan.out * 92.0f, {1.1f, kWarmLamp, 14});
        AddLamp(model, at - plan.out * 200.0f, {1.1f, kWarmLamp, 9});
    }
    for (auto& yard : plan.yards) {
        const float apart = yard.deep > 200 ? 65 : std::max(50.0f, yard.deep - 16);
        for (float x = -yard.wide / 2 + 8; x < yard.wide / 2; x += 55)
            for (float y = -yard.deep / 2 + 8; y < yard.deep / 2 + 1; y += apart)
                AddLamp(model, yard.at + yard.way * x + Left(yard.way) * y, {1.1f, kWarmLamp, 9});
    }
}

std::vector<AirfieldPiece> AirfieldLamps::Make(const AirfieldPlan& plan) {
    std::vector<AirfieldPiece> pieces = RunwayLamps(plan);

    Model ways, town;
    AddTaxiwayLamps(ways, plan);
    for (auto& hold : plan.holds) AddHoldLamps(ways, hold);
    for (auto& square : ways.Squares("Light", 2500)) {
        square->Mix(3);                                // far away they run into each other, so fewer will do
        pieces.push_back({"Lights", "Light", square, 3500});
    }

    AddTownLamps(town, plan);
    pieces.push_back({.name = "Lights", .material = "Light", .mesh = LampMesh(town), .onlyAtNight = true});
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
