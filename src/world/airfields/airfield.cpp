/*
 * Turns an airport's plan into meshes for ground, buildings, trees, lamps, signs and cars, and
 * into a list of named things with places and directions. It also gathers the strips on which
 * nothing may grow. The constructor does all of this, and later readers find it finished. Beside
 * it, small scene components enter themselves in static lists while enabled, so that static
 * searches can find them. Many places are drawn at random one after another, so an additional draw
 * shifts what follows it.
 */
#include "world/airfields/airfield.h"

#include "world/airfields/ground.h"
#include "world/airfields/site.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(Clearing)
COMPONENT(ControlTower)
COMPONENT(Windsocks)

std::vector<Clearing::Strip> Clearing::All() {
    std::vector<Strip> strips;
    for (Clearing* c : all_) {
        // Takes a point through the node's full transform and drops the height, as strips are
        // flat.
        auto at = [&](float x, float z) { const Vec3 p = Vec3(c->node->ToWorld() * Vec4(x, 0, z, 1)); return Vec2(p.x, p.z); };
        // Ends with the shorter list: a line without a width is left out.
        for (size_t i = 0; i < c->lines.size() && i < c->widths.size(); ++i)
            strips.push_back({at(c->lines[i].x, c->lines[i].y), at(c->lines[i].z, c->lines[i].w), c->widths[i]});
    }
    return strips;
}

ControlTower* ControlTower::Nearest(Vec3 to, float metres) {
    ControlTower* best = nullptr;
    for (auto* tower : all_)
        if (const float far = glm::distance(tower->node->Position(), to); far < metres) {
            // The limit shrinks to the best distance so far. From 500 m, towers at 300, 400 and
            // 200 m are taken, passed over and taken.
            metres = far;
            best = tower;
        }
    return best;
}
Vec3 ControlTower::Gallery(Vec3 towards) const {
    constexpr float around = 11;                       // metres
    const Vec3 top = node->Position(), way = towards - top;
    // The tiny push along z keeps normalize from a zero vector when the target is straight above
    // or below. A target 30 m along x and 40 m along z gives 6.6 and 8.8 m, at the height of the
    // top.
    return top + glm::normalize(Vec3(way.x, 0, way.z) + Vec3(0, 0, 1e-3f)) * around;
}

void Windsocks::OnUpdate() {
    auto set = RW_WeatherSet::instance;
    if (!set) return;
    const Vec2 wind(set->WindNow().x, set->WindNow().z);
    // Before the material is there, the wind is taken whole, so the socks don't start from calm.
    // Later each frame closes a part of the gap, 1.4 % at 0.02 s, and the clamp keeps a long frame
    // from overshooting.
    m_wind = m_cloth ? m_wind + (wind - m_wind) * Clamp01(Time::dt * 0.7f) : wind;
    if (!m_cloth) m_cloth = Resources::Load<Material>("Materials/Airport/Windsock");
    const float force = glm::length(m_wind);
    // In a near calm the direction would jump about or divide by zero, so a fixed one stands in.
    const Vec2 to = force > 0.1f ? m_wind / force : Vec2(0, 1);
    if (m_cloth) m_cloth->vectors["_Wind"] = {to.x, 0, to.y, force};
}

// Along the streets and between the buildings, for the shader "tree": the normal is half its size and whether it is mirrored.
static std::shared_ptr<Mesh> Trees(const AirfieldPlan& plan) {
    auto mesh = std::make_shared<Mesh>();
    // Seeded by counts from the plan, so the same plan grows the same trees: 20 stands and 300
    // edges give 920.
    Random chance(plan.stands.size() * 31 + plan.edges.size());
    auto grow = [&](Vec2 p) {
        // Refused before anything is drawn, so such a place uses up no random numbers.
        if (plan.Room(p, p) < 7 || plan.Dry(p) < 60) return;
        const bool needles = chance.Value() < plan.style.needles;
        // Kinds 0 to 5 have leaves, 6 and 7 needles. The factors stay just below 6 and 2 so that
        // even a draw of 1 cannot reach the next number.
        const float size = chance.Range(3.5f, 6.5f), shade = chance.Value(),
                    which = std::floor(needles ? 6 + 1.99f * chance.Value() : 5.99f * chance.Value());
        Color tint = needles ? Lerp(Color(0.19f, 0.30f, 0.19f), Color(0.26f, 0.38f, 0.22f), shade)
                             : Lerp(Color(0.27f, 0.38f, 0.17f), Color(0.42f, 0.50f, 0.22f), shade);
        // Alpha carries the kind as the middle of an eighth: 5 becomes 0.6875, which rounding to a
        // byte cannot push into a neighbour's range.
        const uint32_t first = uint32_t(mesh->vertices.size()), color = tint.WithAlpha((which + 0.5f) / 8).Bytes();
        const float mirrored = chance.Value();
        // All four corners lie at the foot of the tree and differ only in uv; the size in the
        // normal is what spreads them.
        for (Vec2 uv : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) mesh->vertices.push_back({At(p), {size, mirrored, 0}, uv, color});
        for (uint32_t k : {0u, 1u, 2u, 0u, 2u, 3u}) mesh->indices.push_back(first + k);
    };
    for (float y : {102.0f, 130.0f, 197.0f})
        for (float x = -plan.half - 40; x < plan.half + 40; x += chance.Range(14.0f, 40.0f))
            grow(plan.front + plan.along * x - plan.out * y);
    // A number of tries, not of trees: a half length of 300 gives 100, and refused places are not
    // replaced.
    for (int k = 0; k < int(plan.half / 3); ++k) {
        const Vec2 p = plan.front + plan.along * chance.Range(-plan.half - 170, plan.half + 170) -
            plan.out * chance.Range(236.0f, plan.depth + 20);
        // Measures in the yard's own directions, with 3 m to spare: a yard 40 m wide keeps trees
        // 23 m from its middle line.
        auto paved = [&](auto& yard) {
            return std::abs(glm::dot(p - yard.at, yard.way)) < yard.wide / 2 + 3 &&
                   std::abs(Side(yard.way, p - yard.at)) < yard.deep / 2 + 3;
        };
        auto rolls = [&](auto& edge) { return FarFrom(p, plan.points[size_t(edge.a)], plan.points[size_t(edge.b)]) < 60; };
        if (std::ranges::none_of(plan.yards, paved) && std::ranges::none_of(plan.edges, rolls) && !plan.OnRunway(p, 150)) grow(p);
    }
    mesh->parts = {{0, uint32_t(mesh->indices.size())}};
    mesh->Changed();
    // The vertices are only the feet, so the bounds need room for the crowns, or trees at the edge
    // of the view would vanish too early.
    mesh->boundsMin -= Vec3(10, 1, 10);
    mesh->boundsMax += Vec3(10, 20, 10);
    mesh->keepsCopy = false;
    return mesh;
}

// ---- Building ---------------------------------------------------------------------------------------------------------------------------
Airfield::Airfield(const Airfields::Airport& airport, const AirfieldPlan::ToPlan& place) :
    plan(airport, place), elevation(airport.elevation) {
    m_ground.name = "Ground";
    AirfieldGround ground(plan);
    auto small = [&](const char* name, const char* material, const Model& model, const char* part, float reach, float wide = 2500) {
        for (auto& square : model.Squares(part, wide)) m_pieces.push_back({name, material, square, reach});
    };
    // This assigns the list, so it must come before the calls of small(), which append to it.
    m_pieces = AirfieldLamps::Make(plan);
    small("Lines", "Marks", ground.model, "Lines", 1500);
    small("Signs", "Sign", AirfieldSigns(plan), "Sign", 1200);
    m_pieces.push_back({"Trees", "World/Trees", Trees(plan), 2500});
    // No tree or house on the meadows, and where airplanes go beyond them. Grass covers it all: else painted roofs would show.
    for (auto& c : ground.covers) m_clear.push_back({c.a, c.b, c.wide});
    auto hidden = [&](Vec2 p) {
        // Counts only what lies at least 30 m inside a cover: with 200 m of width, up to 70 m from
        // its line.
        return std::ranges::any_of(ground.covers, [&](auto& c) { return FarFrom(p, c.a, c.b) < c.wide / 2 - 30; });
    };
    for (auto& e : plan.edges) {
        const Vec2 a = plan.points[size_t(e.a)], b = plan.points[size_t(e.b)];
        // Both ends and the middle stand for the whole edge. If one of them is not well covered,
        // the edge gets a strip of its own.
        if (e.kind != AirfieldPlan::StandKind && !(hidden(a) && hidden(b) && hidden((a + b) / 2.0f))) m_clear.push_back({a, b, 130});
    }
    m_ground.mesh = ground.model.Make(AirfieldGround::Materials, m_ground.materials);
    // Cars have a model of their own so that they can be cut into squares of 500 m, while the
    // buildings stay one mesh.
    Site site(plan), cars(plan);
    site.Buildings();
    cars.Cars();
    cars.Clutter();
    small("Cars", "Facade", cars, "Facade", 500, 500);       // the terminal hides those that are farther away
    m_buildings.name = "Buildings";
    m_buildings.mesh = site.Make({"Facade"}, m_buildings.materials);
    m_pool = AirfieldLamps::Light(plan);
    AddThings();
}

// What stands about between the airplanes. Up to 20 m from the wall they have only their noses there, and 17 m beside the middle only high
// wings.
void Airfield::AddThings() {
    const Vec2 out = plan.out, along = plan.along;
    auto& random = plan.random;
    auto chance = [&](float a, float b) { return random.Range(a, b); };
    auto either = [&] { return random.Value() < 0.5f ? 1.0f : -1.0f; };
    for (Vec2 p : plan.stands) {
        m_things.push_back({"JetBridge", p, out});
        // Of all stands about 45 % get a train lying along the front and 30 % one that points to
        // or from it, farther out. The small crosswise part turns each by up to 3 degrees.
        if (random.Value() < 0.75f) {
            if (random.Value() < 0.6f)
                m_things.push_back(
                    {"Train", p + out * chance(14.4f, 17.5f) + along * chance(14, 15.3f), along * either() + out * chance(-0.05f, 0.05f)});
            else
                m_things.push_back(
                    {"Train", p + out * chance(25, 31) + along * chance(19.5f, 21.5f), out * either() + along * chance(-0.05f, 0.05f)});
        }
        // On the other side of the stand from the trains, so both fit at once.
        if (random.Value() < 0.4f)
            m_things.push_back({random.Value() < 0.5f ? "Tanker" : "Caterer", p + out * chance(23, 27) - along * chance(18.8f, 21),
                out * either() + along * chance(-0.06f, 0.06f)});
        if (random.Value() < 0.3f) m_things.push_back({"Tug", p + out * 5.3f + along * chance(6, 12), out});
        if (random.Value() < 0.4f)
            m_things.push_back({random.Value() < 0.5f ? "Parked1" : "Parked2", p + out * AirfieldPlan::Parked, -out});
    }
    m_things.push_back({"CameraTower", plan.tower, out, plan.towerHeight - 2});
    if (std::ranges::any_of(plan.runways, &AirfieldPlan::Runway::IsLarge)) m_things.push_back({"Radar", plan.tower + along * 9.8f, out, 9});
    for (auto& runway : plan.runways)
        for (auto& end : runway.ways) {                // beside where airplanes touch down, and where they come towards one
            auto beside = [&](float metres, float aside) { return end.from + end.way * metres + Left(end.way) * aside; };
            m_things.push_back({"CameraRunway", beside(end.displaced + 420, 120), end.way, 3});
            // Stays 100 m short of the far end: a runway of 1000 m puts this camera at 900 m, not
            // 1200. It looks back against the landing direction.
            const float ahead = std::min(end.displaced + 1200, runway.length - 100);
            m_things.push_back({"CameraApproach", beside(ahead, runway.width / 2 + 20), -end.way, 3});
            if (!runway.IsLarge()) m_things.push_back({"WayLights", beside(end.displaced, 0), -end.way});
        }
    for (Vec2 p : plan.windsocks) m_things.push_back({"Windsock", p, out});
    // Four buses a quarter of the row apart, from a random start: with 10 stands and a start at 7
    // they come to stands 7, 9, 2 and 4. The remainder wraps past the last stand.
    const size_t stands = plan.stands.size(), first = size_t(random.Range(0, int(stands)));
    for (size_t k = 0; k < 4; ++k)
        m_things.push_back({"Bus", plan.stands[(first + k * stands / 4) % stands] + along * 25.0f + out * 6.0f, along * either()});
}

std::vector<std::shared_ptr<Asset>> Airfield::Meshes() const {
    // The list shares ownership, so meshes stay alive while the caller holds it.
    std::vector<std::shared_ptr<Asset>> all{m_ground.mesh, m_buildings.mesh};
    for (auto& piece : m_pieces) all.push_back(piece.mesh);
    return all;
}

}  // namespace game
