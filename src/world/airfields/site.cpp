#include "world/airfields/site.h"

namespace game {

Color Site::Paint(Color color, Kind kind, float shade) {
    Color c = color * shade;
    c.a = kind == Plain ? 1 : kind == Glass ? 0.66f : 0.33f;
    return c;
}

// ---- Shapes -----------------------------------------------------------------------------------------------------------------------------
void Site::Face(std::span<const Vec3> points, Color tint, std::span<const Vec2> uvs) {
    const Vec3 normal = glm::cross(points[2] - points[0], points[1] - points[0]);
    if (glm::dot(normal, normal) < 1e-10f) return;
    uint32_t first = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const uint32_t v = Vertex(points[i], normal, tint, uvs.empty() ? Vec2(0) : uvs[i]);
        if (!i) first = v;
    }
    for (uint32_t i = 1; i + 1 < points.size(); ++i) Triangle("Facade", first, first + i, first + i + 1);
}
void Site::Wall(Vec2 a, Vec2 b, float low, float high, Color tint, float start) {
    const float end = start + glm::distance(a, b);
    Face({At(a, low), At(b, low), At(b, high), At(a, high)}, tint, {{start, low}, {end, low}, {end, high}, {start, high}});
}
void Site::House(std::span<const Vec2> corners, float low, float high, Color tint, Color roof) {
    float x = 0;
    std::vector<Vec3> top;
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec2 a = corners[i], b = corners[(i + 1) % corners.size()];
        Wall(a, b, low, high, tint, x);
        x += glm::distance(a, b);
        top.push_back(At(a, high));
    }
    Face(top, roof);
}
void Site::Block(Vec2 p, Vec2 way, float wide, float deep, float low, float high, Color tint, Color roof) {
    const Vec2 a = way * wide / 2.0f, b = Left(way) * deep / 2.0f, corners[] = {p - a - b, p + a - b, p + a + b, p - a + b};
    House(corners, low, high, tint, roof);
}
void Site::Pole(Vec2 p, float low, float high, float radius, Color tint, float top, int segments, float turn) {
    if (top < 0) top = radius;
    for (int k = 0; k < segments; ++k) {
        auto at = [&](int i) { const float to = turn + 2 * Pi * float(i) / float(segments); return Vec2(std::cos(to), std::sin(to)); };
        const Vec2 a = at(k), b = at(k + 1);
        const float x = float(k) * 2.5f;
        Face({At(p + a * radius, low), At(p + b * radius, low), At(p + b * top, high), At(p + a * top, high)}, tint,
            {{x, low}, {x + 2.5f, low}, {x + 2.5f, high}, {x, high}});
    }
}
void Site::Beam(Vec3 a, Vec3 b, float wide, float high, Color tint) {
    const Vec3 way = glm::normalize(b - a), side = glm::normalize(glm::cross(Vec3(0, 1, 0), way)) * (wide / 2), up = Vec3(0, high / 2, 0);
    const Vec3 corners[] = {-side - up, side - up, side + up, -side + up};
    for (int i = 0; i < 4; ++i) {
        const Vec3 p = corners[i], q = corners[(i + 1) % 4];
        Model::Flat("Facade", {a + p, a + q, b + q, b + p}, glm::normalize(p + q), tint);
    }
}

// ---- Halls ------------------------------------------------------------------------------------------------------------------------------
// The roof of a hall: x metres along its front, y towards the airplanes.
struct Site::Cover {
    using Roof = AirfieldStyle::Roof;
    Roof kind;
    float bay, rise, eaves, over, back;                // metres; it reaches from `over` before the front to `back` behind it
    std::vector<float> xs, ys;                         // where it bends
    int steps = 1;                                     // of xs in a bay

    Cover(const AirfieldStyle& style, float wide, float deep, float eaves, float more)
        : kind(style.roof), rise(style.rise * more), eaves(eaves), over(8 * more), back(deep + 5) {
        const int bays = std::max(1, RoundToInt(wide / style.bay));
        bay = wide / float(bays);
        steps = kind == Roof::Vaults || kind == Roof::Waves ? std::clamp(RoundToInt(bay / 11), 4, 8)
            : kind == Roof::Tents                           ? 4
            : kind == Roof::Gables                          ? 2
                                                            : 1;
        for (int i = 0; i <= bays * steps; ++i) xs.push_back(wide * (float(i) / float(bays * steps) - 0.5f));
        auto y = [&](float t) { return over - t * (over + back); };
        if (kind == Roof::Wing) ys = {y(0), y(0.1f), y(0.3f), y(0.48f), y(0.74f), y(1)};
        else if (kind == Roof::Arch) for (int i = 0; i <= 8; ++i) ys.push_back(y(float(i) / 8));
        else if (kind == Roof::Tents) for (int i = 0; i <= 4; ++i) ys.push_back(y(float(i) / 4));
        else if (kind == Roof::Waves) ys = {y(0), y(0.4f), y(1)};
        else ys = {y(0), y(1)};
    }
    float Thick() const { return kind == Roof::Slab ? std::max(rise, 1.0f) : 0.9f; }
    float High(float x, float y) const {
        const float t = (over - y) / (over + back), u = (x - xs.front()) / bay, part = u - std::floor(u), aside = std::abs(2 * part - 1);
        switch (kind) {
        case Roof::Slab: return eaves;
        case Roof::Arch: return eaves - 1 + rise * std::sin(Pi * Clamp01(t));
        case Roof::Vaults: return eaves + rise * std::sin(Pi * part);
        case Roof::Waves: return eaves + rise * (0.5f + 0.5f * std::cos(Pi * aside)) * (1 - 0.35f * std::abs(t - 0.4f));
        case Roof::Gables: return eaves + rise * (1 - aside);
        case Roof::Tents: return eaves + rise * std::pow(1 - std::max(aside, std::abs(2 * t - 1)), 1.5f);
        case Roof::Wing: break;
        }
        static constexpr Vec2 profile[] = {{0, -0.13f}, {0.1f, 0.12f}, {0.3f, 0.55f}, {0.48f, 1}, {0.74f, 0.82f}, {1, 0.3f}};
        size_t i = 0;
        while (i < 4 && t > profile[i + 1].x) ++i;
        return eaves + rise * glm::mix(profile[i].y, profile[i + 1].y, (t - profile[i].x) / (profile[i + 1].x - profile[i].x));
    }
    float Shade(size_t part, float x, float y) const {                   // of its paint, in one part of xs
        if (kind != Roof::Tents) return int(part) / steps % 2 ? 0.80f : 0.84f;
        return (part % 2 ? 0.70f : 0.80f) + 0.25f * (High(x, y) - eaves) / rise;                         // cloth in strips, brightest at the mast
    }
    Vec2 Slope(float x, float y) const {
        return Vec2(High(x + 0.05f, y) - High(x - 0.05f, y), High(x, y + 0.05f) - High(x, y - 0.05f)) * 10.0f;
    }
};

// A glass front under the roof of the country. Those that stand out are higher.
void Site::Hall(const Building& b) {
    const bool main = b.kind == Building::MainHall;
    const Vec2 along = b.way, out = Right(b.way), front = b.at + out * (b.deep / 2);
    const float half = b.wide / 2, deep = b.deep, base = 4.6f;
    const Cover roof(m_style, b.wide + 6, deep, main ? 19 : 13.5f, main ? 1.5f : 1);
    Roof(front, along, roof);

    auto spot = [&](Vec2 p) { return front + along * p.x + out * p.y; };
    auto wall = [&](Vec2 p, Vec2 q) {  // who goes from p to q has the outside at the right
        const float pTop = roof.High(p.x, p.y) + 0.2f, qTop = roof.High(q.x, q.y) + 0.2f,
                    x = glm::dot(p, glm::normalize(q - p)) + half + deep, end = x + glm::distance(p, q);
        Face({At(spot(p), base), At(spot(q), base), At(spot(q), qTop), At(spot(p), pTop)}, Paint(m_style.frame, Glass),
            {{x, base}, {end, base}, {end, qTop}, {x, pTop}});
    };
    for (size_t i = 0; i + 1 < roof.xs.size(); ++i) {
        const float x0 = std::clamp(roof.xs[i], -half, half), x1 = std::clamp(roof.xs[i + 1], -half, half);
        if (x0 < x1) wall({x0, 0}, {x1, 0}), wall({x1, -deep}, {x0, -deep});
    }
    for (size_t k = 0; k + 1 < roof.ys.size(); ++k) {
        const float y0 = std::clamp(roof.ys[k], -deep, 0.0f), y1 = std::clamp(roof.ys[k + 1], -deep, 0.0f);
        if (y0 > y1) wall({half, y0}, {half, y1}), wall({-half, y1}, {-half, y0});
    }
    const Vec2 corners[] = {spot({-half, 0}), spot({half, 0}), spot({half, -deep}), spot({-half, -deep})};
    for (int i = 0; i < 4; ++i) {
        const Vec2 p = corners[i], q = corners[(i + 1) % 4];
        const int parts = 1 + int(glm::distance(p, q) / 130);            // for the haze to change on
        for (int k = 0; k < parts; ++k)
            Wall(glm::mix(p, q, float(k) / float(parts)), glm::mix(p, q, float(k + 1) / float(parts)), 0, base,
                Paint(m_style.base, Windows), glm::distance(p, q) * float(k) / float(parts));
    }
    const int columns = std::max(1, RoundToInt(b.wide / 32));
    for (int k = 0; k <= columns; ++k) {               // they carry the roof's edge
        const float x = b.wide * (float(k) / float(columns) - 0.5f), y = b.Columns();
        Pole(spot({x, y}), 0, roof.High(x, y) + 0.2f, 0.35f, Paint(m_style.edge), 0.3f, 5);
    }
}

void Site::Roof(Vec2 front, Vec2 along, const Cover& roof) {
    const Vec2 out = Right(along);
    const float thick = roof.Thick();
    const Color edge = Paint(m_style.edge), under = Paint(m_style.edge, Plain, 0.86f);
    auto at = [&](float x, float y, float lift = 0) { return At(front + along * x + out * y, roof.High(x, y) + lift); };
    auto side = [&](Vec2 p, Vec2 q, Vec2 way) {
        Model::Flat("Facade", {at(p.x, p.y), at(q.x, q.y), at(q.x, q.y, thick), at(p.x, p.y, thick)}, At(way), edge);
    };
    for (size_t i = 0; i + 1 < roof.xs.size(); ++i) {
        const float x0 = roof.xs[i], x1 = roof.xs[i + 1];
        for (size_t k = 0; k + 1 < roof.ys.size(); ++k) {
            const float y0 = roof.ys[k], y1 = roof.ys[k + 1];
            const bool window = (roof.kind == Cover::Roof::Vaults && int(i) % roof.steps == roof.steps / 2) ||
                (roof.kind == Cover::Roof::Arch && k == 4);
            uint32_t corners[4];
            int n = 0;
            // Smooth where it swings; normals are those just inside, so edges stay sharp.
            for (auto [x, y] : {std::pair(x0, y0), {x1, y0}, {x1, y1}, {x0, y1}}) {
                const Vec2 slope = roof.Slope(glm::mix(x, (x0 + x1) / 2, 0.02f), glm::mix(y, (y0 + y1) / 2, 0.02f));
                corners[n++] = Vertex(at(x, y, thick), Vec3(0, 1, 0) - At(along * slope.x + out * slope.y),
                    Paint(m_style.top, window ? Glass : Plain, roof.Shade(i, x, y)), {x + 1000, y + 100});
            }
            Quad("Facade", corners[0], corners[1], corners[2], corners[3]);
        }
        side({x0, roof.over}, {x1, roof.over}, out), side({x0, -roof.back}, {x1, -roof.back}, -out);
        // airplanes see it from below
        Model::Flat("Facade", {at(x0, roof.over), at(x1, roof.over), at(x1, -1), at(x0, -1)}, {0, -1, 0}, under);
    }
    for (float x : {roof.xs.front(), roof.xs.back()})
        for (size_t k = 0; k + 1 < roof.ys.size(); ++k) side({x, roof.ys[k]}, {x, roof.ys[k + 1]}, along * x);
    if (roof.kind == Cover::Roof::Slab || roof.kind == Cover::Roof::Wing)
        for (float x = roof.xs.front() + 26; x < roof.xs.back() - 20; x += 46) {         // what makes the air inside
            const float y = -roof.back * 0.4f, high = roof.High(x, y);
            Block(front + along * x + out * y, along, 9, 4.5f, high - 1, high + thick + 2.2f, Paint("#C3CBD8"), Paint("#D5DCE7"));
        }
}

// ---- What else stands there -------------------------------------------------------------------------------------------------------------
Color Site::Office(size_t which, float shade) const {
    return Paint(m_style.offices[which % m_style.offices.size()], m_style.glass && which > 1 ? Glass : Windows, shade);
}

void Site::Buildings() {
    size_t hangars = 0, parks = 0, offices = 2;
    const Color roof = Paint(m_style.top, Plain, 0.72f);
    for (auto& b : m_plan.buildings) {
        switch (b.kind) {
        case Building::Hall: case Building::MainHall: Hall(b); break;
        case Building::Road: Road(b); break;
        case Building::CarPark: Block(b.at, b.way, b.wide, b.deep, 0, b.high, Office(parks++, 0.9f), Paint("#8E939C")); break;
        case Building::Depot: Depot(b, Paint(m_style.hangars[parks++ % m_style.hangars.size()], Plain, 0.96f)); break;
        case Building::Office:
            Block(b.at, b.way, b.wide, b.deep, 0, b.high, Office(offices++), roof);
            FlatRoof(b, roof);
            break;
        case Building::Tower: Tower(b.at, b.high); break;
        case Building::Tank: Tank(b); break;
        case Building::Hangar: Hangar(b, Paint(m_style.hangars[hangars++ % m_style.hangars.size()])); break;
        }
    }
    for (Vec2 mast : m_plan.masts) Mast(mast, 27);
    for (Vec2 stand : m_plan.stands) {                 // where bags come out
        const Vec2 p = stand - m_plan.along * 12.0f + m_plan.out * 0.08f;
        Wall(p - m_plan.along * 4.5f, p + m_plan.along * 4.5f, 0, 4.2f, Paint("#2A303B"));
    }
}

// An edge all around, and a smaller storey for what makes the air inside.
void Site::FlatRoof(const Building& b, Color tint) {
    Block(b.at, b.way, b.wide + 0.7f, b.deep + 0.7f, b.high - 0.8f, b.high + 0.5f, Paint(m_style.edge), tint);
    Block(b.at + b.way * (b.wide * 0.14f), b.way, b.wide * 0.42f, b.deep * 0.5f, b.high, b.high + 3.6f, Paint(m_style.edge, Plain, 0.8f), tint);
}

// Lorries come to both long sides: a row of doors over a dark foot, and windows below the roof.
void Site::Depot(const Building& b, Color tint) {
    const Color roof = Paint(m_style.top, Plain, 0.85f), foot = Paint(m_style.base, Plain, 0.8f);
    Block(b.at, b.way, b.wide, b.deep, 0, b.high, tint, roof);
    FlatRoof(b, roof);

    const int doors = std::max(1, int(b.wide / 12));
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 along = b.way * side, wall = b.at + Right(along) * (b.deep / 2);
        auto strip = [&](float middle, float wide, float low, float high, float before, Color paint) {
            const Vec2 at = wall + along * middle + Right(along) * before;
            Wall(at - along * (wide / 2), at + along * (wide / 2), low, high, paint);
        };
        strip(0, b.wide, 0, 1.3f, 0.1f, foot);
        strip(0, b.wide - 4, b.high - 3.6f, b.high - 1.9f, 0.1f, Paint(m_style.frame, Glass));
        for (int k = 0; k < doors; ++k) {
            const float middle = b.wide * ((float(k) + 0.5f) / float(doors) - 0.5f);
            const bool open = k % 4 == 2;
            strip(middle, 5.5f, 0, 5, 0.2f, Paint(open ? "#2A303B" : "#D3D9E0"));
        }
    }
}

void Site::Tank(const Building& b) {
    constexpr int sides = 12;
    Pole(b.at, 0, b.high, b.wide / 2, Paint("#D9DCDD"), -1, sides);
    std::vector<Vec3> top;
    for (int k = 0; k < sides; ++k) {
        const float turn = 2 * Pi * float(k) / float(sides);
        top.push_back(At(b.at + Vec2(std::cos(turn), std::sin(turn)) * (b.wide / 2), b.high));
    }
    Face(top, Paint("#C9CDCF"));
}

void Site::Road(const Building& b) {                   // on posts, to the floor where one departs
    const float low = b.high - 1;
    const int parts = 1 + int(b.wide / 100);
    for (int k = 0; k < parts; ++k) {
        const float wide = b.wide / float(parts);
        Beam(At(b.at + b.way * (float(k) * wide - b.wide / 2), low + 0.5f),
            At(b.at + b.way * (float(k + 1) * wide - b.wide / 2), low + 0.5f), b.deep, 1, Paint("#8F949D"));
    }
    for (int k = 0; k < int(b.wide / 36); ++k)
        Pole(b.at + b.way * (float(k) * 36 + 18 - b.wide / 2), 0, low, 0.7f, Paint("#A6ABB5"), -1, 5);
}

// What stands about at the gates: containers, cones, and people in bright vests.
void Site::Clutter() {
    static constexpr const char* boxes[] = {"#C9CED6", "#D7DBE0", "#9FB4C9", "#BFC3C6"};
    auto& chance = m_plan.random;
    const Vec2 along = m_plan.along, out = m_plan.out;
    for (Vec2 stand : m_plan.stands) {
        auto block = [&](float x, float y, float wide, float deep, float low, float high, Color tint) {
            Block(stand + along * x + out * y, along, wide, deep, low, high, tint, tint);
        };
        for (int k = chance.Range(0, 5); k-- > 0;)
            block(-23.5f + float(k % 2) * 1.9f, 9.2f + float(k / 2) * 2.2f, 1.6f, 1.9f, 0.2f, 1.8f, Paint(boxes[chance.Range(0, 4)]));
        if (chance.Value() < 0.5f) block(8.5f, 10.5f, 1.8f, 2.9f, 0.4f, 1.9f, Paint("#E9B93A"));             // power for who parks
        for (float x : {-19.5f, 19.5f}) Pole(stand + along * x + out * 50.0f, 0, 0.75f, 0.24f, Paint("#F0601E"), 0.05f, 4);
        for (int k = chance.Range(0, 3); k-- > 0;) {
            const float x = chance.Range(-14.0f, 12.0f), y = chance.Range(8.5f, 13.0f);
            block(x, y, 0.38f, 0.26f, 0, 0.85f, Paint("#27324E"));
            block(x, y, 0.52f, 0.3f, 0.85f, 1.5f, Paint(k ? "#F3E03A" : "#FF7A2A"));
            block(x, y, 0.22f, 0.24f, 1.52f, 1.78f, Paint(k ? "#E9ECF0" : "#8A5A40"));
        }
    }
}
void Site::Cars() {                                    // rows of them on the side of the town
    static constexpr const char* tints[] = {"#E9EDF3", "#C8CFDA", "#8D97A8", "#3A4358", "#2C4F8F", "#A33B34", "#D9DEE6", "#5C6679"};
    static constexpr float rows[] = {0, 6.2f, 18, 90.2f, 102};
    const AirfieldPlan& plan = m_plan;
    const float half = plan.half;
    for (float row : rows) {
        for (int k = 0; k < int(half * 2 / 2.9f); ++k) {
            const float x = float(k) * 2.9f - half, y = -118 - row;
            if (plan.random.Value() < 0.72f || k % 28 < 3) continue;
            bool built = false;
            for (auto [middle, wide] : {std::pair(-0.936f * half, 60.0f), {0.9f * half, 55.0f}, {0.0f, 44.0f}, {52.0f, 24.0f}})
                built |= std::abs(x - middle) < wide && std::abs(y + 150) < 46;
            if (built) continue;
            const Color tint = Paint(tints[plan.random.Range(0, 8)]);
            Block(plan.front + plan.along * x + plan.out * y, plan.along, 1.9f, 4.5f, 0.3f, 1.45f, tint, tint);
        }
    }
}

void Site::Tower(Vec2 p, float high) {
    Block(p, m_plan.along, 26, 20, 0, 9, Office(0), Paint(m_style.top, Plain, 0.72f));
    const int sides = m_style.sides;
    const float turn = std::atan2(m_plan.along.y, m_plan.along.x) + Pi / float(sides);
    const auto& rings = m_style.tower;
    for (size_t i = 0; i + 1 < rings.size(); ++i) {
        const Vec2 a = rings[i], b = rings[i + 1];
        const bool cab = a.x <= 5 && b.x >= 0;
        Pole(p, i ? high - a.x : 0, high - b.x, a.y, cab ? Paint(m_style.frame, Glass) : Paint(a.x > 0 ? m_style.shaft : m_style.edge), b.y,
            sides, turn);
    }
    const Vec2 top = rings.back();
    std::vector<Vec3> roof;
    for (int k = 0; k < sides; ++k)
        roof.push_back(
            At(p + Vec2(std::cos(turn + 2 * Pi * float(k) / float(sides)), std::sin(turn + 2 * Pi * float(k) / float(sides))) * top.y,
                high - top.x));
    Face(roof, Paint(m_style.edge));
    Pole(p, high - top.x, high + 9 - std::min(top.x, 0.0f), 0.25f, Paint("#D8453C"), 0.12f, 5);
}

void Site::Hangar(const Building& b, Color tint) {
    const float wide = b.wide, deep = b.deep, high = b.high;
    const Vec2 way = b.way, out = Right(way), p = b.at + out * (deep / 2);
    const auto kind = m_style.hangar;
    std::vector<Vec2> profile;
    auto add = [&](float t) {
        const float swings = kind == AirfieldStyle::Roof::Arch ? 0.72f + 0.28f * std::sin(Pi * t)
            : kind == AirfieldStyle::Roof::Gables              ? 0.72f + 0.28f * (1 - std::abs(2 * t - 1))
                                                               : 0.88f;
        profile.push_back({wide * (t - 0.5f), high * swings});
    };
    if (kind == AirfieldStyle::Roof::Arch) for (int i = 0; i <= 10; ++i) add(float(i) / 10);
    else for (float t : {0.0f, 0.09f, 0.5f, 0.91f, 1.0f}) add(t);
    const Color roof = Paint(m_style.top, Plain, 0.84f);
    for (size_t i = 0; i + 1 < profile.size(); ++i) {
        const Vec2 l = profile[i], r = profile[i + 1];
        const bool door = i && i + 2 < profile.size();
        for (float z : {0.0f, -deep}) {
            const Vec2 q0 = p + way * l.x + out * z, q1 = p + way * r.x + out * z;
            Model::Flat(
                "Facade", {At(q0), At(q1), At(q1, r.y), At(q0, l.y)}, At(z == 0 ? out : -out), z == 0 && door ? Paint("#C9D0DA") : tint);
            Model::Flat("Facade", {At(q0, l.y), At(q1, r.y), At(q1, r.y + 0.6f), At(q0, l.y + 0.6f)}, At(z == 0 ? out : -out), roof);
        }
        const Vec3 above = Vec3(0, 1, 0) * (r.x - l.x) - At(way) * (r.y - l.y);
        Model::Flat("Facade",
            {At(p + way * l.x, l.y + 0.6f), At(p + way * r.x, r.y + 0.6f), At(p + way * r.x - out * deep, r.y + 0.6f),
                At(p + way * l.x - out * deep, l.y + 0.6f)},
            above, roof);
    }
    Color side = tint;
    side.a = 0.33f;
    const Vec2 a = p - way * (wide / 2), e = p + way * (wide / 2);
    Wall(e, e - out * deep, 0, profile.back().y + 0.6f, side);
    Wall(a - out * deep, a, 0, profile.front().y + 0.6f, side);
    // The beam that the doors hang from.
    Wall(p - way * (wide * 0.41f) + out * 0.12f, p + way * (wide * 0.41f) + out * 0.12f, high * 0.62f, high * 0.68f, tint);
    for (int k = 1; k < 8; ++k) {
        const Vec2 at = p + way * (wide * (float(k) / 8 - 0.5f)) + out * 0.15f;
        Wall(at - way * 0.15f, at + way * 0.15f, 0, high * 0.62f, Paint("#8D9AB0"));
    }
}

void Site::Mast(Vec2 p, float high) {
    Pole(p, 0, high, 0.4f, Paint("#AEB7C5"), 0.2f, 6);
    Block(p, m_plan.along, 3.4f, 1.2f, high, high + 0.7f, Paint("#DDE3EC"), Paint("#DDE3EC"));
}

}  // namespace game
