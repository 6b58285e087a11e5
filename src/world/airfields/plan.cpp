#include "world/airfields/plan.h"
#include "world/terrain/earth.h"
#include "world/terrain/world_map.h"

#include <set>

namespace game {

AirfieldPlan::AirfieldPlan(const Airfields::Airport& airport, const ToPlan& place)
    : ident(airport.ident), city(airport.city), style(AirfieldStyle::Of(airport.ident)), random(TextHash(ident.data(), ident.size())) {
    for (size_t row = 0; row < airport.runways.size(); ++row) order.push_back(int(row));
    std::stable_sort(
        order.begin(), order.end(), [&](int a, int b) { return airport.runways[size_t(a)].length > airport.runways[size_t(b)].length; });
    for (int row : order) {
        const auto& r = airport.runways[size_t(row)];
        const Vec2 a = place(r.ends[0].latitude, r.ends[0].longitude), b = place(r.ends[1].latitude, r.ends[1].longitude),
                   u = glm::normalize(b - a);
        runways.push_back({a, b, u, glm::distance(a, b), r.width, r.concrete,
            {{a, u, r.ends[0].ident, r.ends[0].displaced}, {b, -u, r.ends[1].ident, r.ends[1].displaced}}});
    }
    const Color land = Earth::Get()
                           .At(WorldMap::CalculatePixelFromLongitude(airport.longitude),
                               WorldMap::CalculatePixelFromLatitude(airport.latitude))
                           .tint;
    const Color bare = land.b > 0.6f ? Color(0.80f, 0.83f, 0.88f) : Color(0.70f, 0.57f, 0.42f);          // ice or sand
    meadow = Lerp(Color(0.447f, 0.525f, 0.267f), bare, glm::smoothstep(0.95f, 1.15f, land.r + land.g + land.b));
    if (land.b <= 0.6f) {                              // lush in the tropics and by the sea, straw where it seldom rains
        const float dry = land.r / std::max(land.g, 0.01f);
        meadow = Lerp(Lerp(meadow, {0.36f, 0.50f, 0.25f}, glm::smoothstep(0.92f, 0.70f, dry)), {0.60f, 0.53f, 0.32f},
            glm::smoothstep(0.98f, 1.22f, dry));
    }
    meadow = (meadow * 0.93f).WithAlpha(1);
    FindShores(airport, place);
    PlaceTerminal();
    LayTaxiways();
    FindHolds();
    FindCrossings();
    PlaceBuildings();
    std::vector<Vec2> needed = points;
    for (auto& r : runways) needed.push_back(r.a - r.u * 420.0f), needed.push_back(r.b + r.u * 420.0f);
    for (auto& b : buildings)
        for (float x : {-0.5f, 0.5f})
            for (float y : {-0.5f, 0.5f}) needed.push_back(b.at + b.way * (b.wide * x) + Left(b.way) * (b.deep * y));
    for (float x : {-1.0f, 1.0f}) needed.push_back(front + along * (x * (half + 60)) - out * 200.0f);
    outline = Hull(std::move(needed));
    PlaceTown();
    PlaceWindsocks();
    FindLandBetween();
    LayRoad();
    PlaceWorks();
}

static constexpr float kSquare = 200;                  // metres
void AirfieldPlan::FindShores(const Airfields::Airport& airport, const ToPlan& place) {
    constexpr double little = 0.01;                    // degrees: the grid is straight around an airport
    const Vec2 middle = place(airport.latitude, airport.longitude),
               east = (place(airport.latitude, airport.longitude + little) - middle) / float(little),
               north = (place(airport.latitude + little, airport.longitude) - middle) / float(little);
    const auto toDegrees = glm::inverse(glm::mat2(east, north));
    Vec2 low(1e6f), top(-1e6f);
    for (auto& r : runways)
        for (Vec2 p : {r.a, r.b}) {
            low = glm::min(low, p);
            top = glm::max(top, p);
        }
    m_corner = low - 2300.0f;
    const auto size = glm::ivec2((top - low + 4600.0f) / kSquare) + 2;
    m_wide = size.x;
    std::vector<Shores::Place> places;
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) {
            const Vec2 degrees = toDegrees * (m_corner + Vec2(float(x), float(y)) * kSquare - middle);
            places.push_back({airport.longitude + degrees.x, airport.latitude + degrees.y});
        }
    const auto all = Earth::Get().GetShores().Around(places, m_wide, 0, Shores::Tell::Distances);
    for (auto& water : all) m_dry.push_back(std::min(water.away, water.river));
    if (std::ranges::all_of(m_dry, [](float dry) { return dry > 300; })) m_dry.clear();
}
float AirfieldPlan::DryBefore(Vec2 p) const {
    if (m_dry.empty()) return 1000;
    const Vec2 at = glm::clamp((p - m_corner) / kSquare, Vec2(0), Vec2(float(m_wide - 1), float(int(m_dry.size()) / m_wide - 1)) - 0.001f),
               part = glm::fract(at);
    const size_t i = size_t(int(at.y) * m_wide + int(at.x)), above = i + size_t(m_wide);
    return glm::mix(glm::mix(m_dry[i], m_dry[i + 1], part.x), glm::mix(m_dry[above], m_dry[above + 1], part.x), part.y);
}
float AirfieldPlan::Dry(Vec2 p) const {
    const float before = DryBefore(p);
    return m_dry.empty() || outline.empty() ? before : std::max(before, Beach + Within(p, outline));
}
float AirfieldPlan::WonFromTheSea(Vec2 p) const { return glm::smoothstep(60.0f, -40.0f, DryBefore(p)); }

// As near to all runways as there is room, its front to the nearest long one.
void AirfieldPlan::PlaceTerminal() {
    float total = 0, best = std::numeric_limits<float>::max();
    for (auto& r : runways) total += r.length;
    int count = 5;
    const bool left = TextHash(ident.data(), ident.size()) & 1;
    for (int stands : {18, 14, 10, 7, 5}) {
        if (float(stands) > total / 420 + 3) continue;
        const float wide = float(stands) * Stand / 2 + 40;
        for (size_t m = 0; m < std::min<size_t>(3, runways.size()); ++m) {
            const Runway& r = runways[m];
            for (Vec2 way : {r.u, -r.u}) {
                for (int off = 420; off < 1900; off += 60) {
                    for (int s = -6; s <= 6; ++s) {
                        const Vec2 at = r.Middle() + r.u * (float(s) * r.length / 14) + Left(way) * float(off), facing = -Left(way);
                        Vec2 corners[6];
                        int n = 0;
                        for (float x : {-wide, 0.0f, wide}) for (float y : {Lane + 70, -260.0f}) corners[n++] = at + way * x + facing * y;
                        float cost = float(off) * 1.4f + (m ? 300.0f : 0.0f) + float(std::abs(s)) * 30;
                        // Equal places: it must be the same one in every mode of the world.
                        cost += ((way == r.u) == left ? 9.0f : 0.0f) + (s > 0 ? 4.0f : 0.0f);
                        // rather not into the sea
                        if (cost < best) for (Vec2 c : corners) cost += 130 * glm::smoothstep(200.0f, -200.0f, Dry(c));
                        for (size_t k = 0; k < runways.size() && cost < best; ++k) {
                            const Runway& other = runways[k];
                            if (k != m)
                                for (Vec2 c : corners)
                                    if (FarFrom(c, other.a - other.u * 500.0f, other.b + other.u * 500.0f) < 300) cost = best;
                            if (Crossing(corners[0], corners[5], other.a, other.b) || Crossing(corners[1], corners[4], other.a, other.b))
                                cost = best;
                            cost += FarFrom(at, other.a, other.b) * other.length / total;
                        }
                        if (cost >= best) continue;
                        best = cost;
                        count = stands;
                        main = int(m);
                        front = at;
                        along = way;
                        out = facing;
                    }
                }
            }
        }
        if (best < std::numeric_limits<float>::max()) break;
    }
    if (best == std::numeric_limits<float>::max()) {   // no room anywhere: beside the main one
        const Runway& r = runways[0];
        front = r.Middle() + Left(r.u) * 600.0f;
        along = r.u;
        out = -Left(r.u);
    }
    half = float(count) * Stand / 2;
    for (int i = 0; i < 2; ++i) lane[i] = front + out * Lane + along * (i ? half + 30 : -half - 30);
    for (int i = 0; i < count; ++i) stands.push_back(front + along * ((float(i) + 0.5f) * Stand - half));
}

static std::vector<Vec2> Samples(const std::vector<std::pair<Vec2, Vec2>>& lines) {
    std::vector<Vec2> all;
    for (auto [a, b] : lines) {
        const int n = std::max(1, RoundToInt(glm::distance(a, b) / 150));
        for (int i = 0; i <= n; ++i) all.push_back(glm::mix(a, b, float(i) / float(n)));
    }
    return all;
}
// Or over its car parks, with a wing.
bool AirfieldPlan::ThroughTerminal(Vec2 p, Vec2 q) const {
    return Building{Building::Hall, front - out * 114.0f, along, 2 * half + 300, 228, 0}.FarFrom(p, q) < 45;
}

// The shortest way from one of those to a new taxiway that crosses no runway and leads around the terminal.
std::vector<std::pair<Vec2, Vec2>> AirfieldPlan::Join(const std::vector<std::pair<Vec2, Vec2>>& joined, Vec2 a, Vec2 b) const {
    constexpr float far = std::numeric_limits<float>::max();
    auto cost = [&](Vec2 p, Vec2 q, float most = far) {
        float sum = glm::distance(p, q);
        if (sum >= most) return sum;
        for (auto& o : runways) if (Crossing(p, q, o.a, o.b)) sum += 700;
        return sum + (sum < most && ThroughTerminal(p, q) ? 5000.0f : 0.0f);
    };
    const auto here = Samples(joined), there = Samples({{a, b}});
    float best = far;
    std::vector<Vec2> way;
    for (Vec2 p : here)
        for (Vec2 q : there)
            if (const float sum = cost(p, q, best); sum < best) {
                best = sum;
                way = {p, q};
            }
    if (best >= 5000) {                                // around a corner, or two
        std::vector<Vec2> corners;
        for (float x : {-half - 260, half + 260}) for (float y : {Lane, -340.0f}) corners.push_back(front + along * x + out * y);
        auto nearest = [&](Vec2 corner, const std::vector<Vec2>& all) {
            std::pair<float, Vec2> found{far, {}};
            for (Vec2 p : all)
                if (const float sum = cost(p, corner, found.first) + (OnRunway(corner, 100) ? 2000.0f : 0.0f); sum < found.first)
                    found = {sum, p};
            return found;
        };
        for (size_t i = 0; i < corners.size(); ++i) {
            const auto [before, p] = nearest(corners[i], here);
            for (size_t k = 0; k < corners.size(); ++k) {
                const auto [after, q] = nearest(corners[k], there);
                if (const float sum = before + after + (i == k ? 0 : cost(corners[i], corners[k])); sum < best) {
                    best = sum;
                    way = {p, corners[i], q};
                    if (i != k) way.insert(way.begin() + 2, corners[k]);
                }
            }
        }
    }
    std::vector<std::pair<Vec2, Vec2>> links;
    for (size_t i = 0; i + 1 < way.size(); ++i) links.push_back({way[i], way[i + 1]});
    return links;
}

void AirfieldPlan::LayTaxiways() {
    std::vector<Line> lines{{lane[0], lane[1], LaneKind}};
    for (Vec2 p : stands) lines.push_back({p + out * Lane, p + out * Parked, StandKind});
    std::vector<std::pair<Vec2, Vec2>> joined{{lane[0], lane[1]}};
    std::vector<int> nearest(runways.size());
    for (size_t i = 0; i < nearest.size(); ++i) nearest[i] = int(i);
    auto far = [&](int i) { return FarFrom(front, runways[size_t(i)].a, runways[size_t(i)].b); };
    std::stable_sort(nearest.begin(), nearest.end(), [&](int a, int b) { return far(a) < far(b); });
    for (int i : nearest) {
        const Runway& r = runways[size_t(i)];
        const Vec2 n = Side(r.u, front - r.Middle()) > 0 ? Left(r.u) : Right(r.u);
        const Vec2 a = r.a + n * RunwayTaxi + r.u * 12.0f, b = r.b + n * RunwayTaxi - r.u * 12.0f;
        lines.push_back({a, b, Taxiway});
        std::vector<std::pair<Vec2, Vec2>> links;
        std::optional<std::pair<Vec2, Vec2>> back;     // for the other direction
        if (std::abs(glm::dot(r.u, along)) > 0.985f && glm::dot(n, out) < 0) {
            for (float x : {-half - 30, 0.0f, half + 30}) {                                              // straight out of the apron
                const Vec2 p = front + out * Lane + along * x;
                const float t = glm::dot(p - a, r.u) / glm::distance(a, b);
                if (t >= 0 && t <= 1) links.push_back({p, a + r.u * glm::dot(p - a, r.u)});
            }
        }
        const bool apron = !links.empty();
        if (!apron) links = Join(joined, a, b);
        if (!apron && links.size() == 1 && (back = Beside(links[0], joined, {a, b}))) {
            // the lane reaches a little farther
            if (FarFrom(back->first, lane[0], lane[1]) > 1 && FarFrom(links[0].first, lane[0], lane[1]) < 1)
                lines.push_back({links[0].first, back->first, LaneKind});
            links.push_back(*back);
        }
        joined.push_back({a, b});
        for (size_t k = 0; k < links.size(); ++k) {    // of three the middle one is for those who leave
            const Use use = back ? k ? In : Out : apron && links.size() == 3 && k == 1 ? Out : Both;
            lines.push_back({links[k].first, links[k].second, Link, use}), joined.push_back(links[k]);
        }
        for (float s : {15.0f, r.length - 15}) lines.push_back({r.At(s), r.At(s) + n * RunwayTaxi, Entry});
        const float reach = RunwayTaxi / 0.577f;       // exits leave at 30 degrees
        for (auto [s, way] : {std::pair(0.50f, 1.0f), {0.68f, 1.0f}, {0.50f, -1.0f}, {0.32f, -1.0f}}) {
            const float end = s * r.length + way * reach;
            if (r.length > 2000 && end > 60 && end < r.length - 60 && (s != 0.5f || r.length > 2600))
                lines.push_back({r.At(s * r.length), r.At(end) + n * RunwayTaxi, Exit});
        }
    }
    Weave(lines);
}

// Another link as far from it as two wide ones need; at the end of the apron the lane goes on to it.
std::optional<std::pair<Vec2, Vec2>> AirfieldPlan::Beside(
    const std::pair<Vec2, Vec2>& link, const std::vector<std::pair<Vec2, Vec2>>& joined, const std::pair<Vec2, Vec2>& taxiway) const {
    constexpr float apart = 115, least = 92;           // metres
    const auto [p, q] = link;
    auto crossed = [&](Vec2 a, Vec2 b) {
        return std::ranges::count_if(runways, [&](auto& r) { return Crossing(a, b, r.a, r.b).has_value(); });
    };
    std::optional<std::pair<Vec2, Vec2>> best;
    const Vec2 u = glm::normalize(taxiway.second - taxiway.first);
    for (auto [c, d] : joined) {
        if (FarFrom(p, c, d) > 1) continue;
        const bool isLane = c == lane[0] && d == lane[1];
        const Vec2 v = glm::normalize(d - c);
        for (float x : {-apart, apart})
            for (float y : {-apart, apart}) {
                const Vec2 from = p + v * x, to = q + u * y;
                if ((FarFrom(from, c, d) > 1 && !isLane) || FarFrom(to, taxiway.first, taxiway.second) > 1 || Crossing(from, to, p, q))
                    continue;
                if (std::min({FarFrom(from, p, q), FarFrom(to, p, q), FarFrom(p, from, to), FarFrom(q, from, to)}) < least) continue;
                if (ThroughTerminal(from, to) || crossed(from, to) > crossed(p, q) || OnRunway(from, 100) || OnRunway(to, 100)) continue;
                if (!best || glm::distance(from, to) < glm::distance(best->first, best->second)) best = {from, to};
            }
    }
    return best;
}

// Lines that cross share a point: the network that airplanes find their way in.
void AirfieldPlan::Weave(const std::vector<Line>& lines) {
    std::vector<std::vector<float>> cuts(lines.size(), {0, 1});
    for (size_t i = 0; i < lines.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            if (auto hit = Crossing(lines[i].a, lines[i].b, lines[j].a, lines[j].b))
                cuts[i].push_back(Clamp01(hit->x)), cuts[j].push_back(Clamp01(hit->y));
    auto point = [&](Vec2 p) {
        // two corners so close would be a zigzag
        for (size_t i = 0; i < points.size(); ++i) if (glm::distance(p, points[i]) < 34) return int(i);
        points.push_back(p);
        return int(points.size()) - 1;
    };
    // straight out, or wings would pass over the next stand
    for (const Line& line : lines) if (line.kind == StandKind) point(line.a);
    for (size_t i = 0; i < lines.size(); ++i) {
        std::sort(cuts[i].begin(), cuts[i].end());
        int last = -1;
        for (float t : cuts[i]) {
            const int p = point(glm::mix(lines[i].a, lines[i].b, t));
            if (last >= 0 && p != last &&
                std::none_of(edges.begin(), edges.end(), [&](Edge& e) { return (e.a == p && e.b == last) || (e.a == last && e.b == p); }))
                edges.push_back({last, p, lines[i].kind, lines[i].use});
            last = p;
        }
    }
}

void AirfieldPlan::FindHolds() {
    for (const Edge& e : edges) {
        if (e.kind == LaneKind || e.kind == StandKind) continue;
        for (size_t i = 0; i < runways.size(); ++i) {
            const Runway& r = runways[i];
            for (auto [p, q] : {std::pair(points[size_t(e.a)], points[size_t(e.b)]), {points[size_t(e.b)], points[size_t(e.a)]}}) {
                const float far = FarFrom(q, r.a, r.b);
                const Vec2 at = glm::mix(p, q, 90 / std::max(far, 90.0f));
                if (FarFrom(p, r.a, r.b) < r.width / 2 && far > 92 && !OnRunway(at, 20))
                    holds.push_back({at, glm::normalize(p - q), int(i), q == points[size_t(e.a)] ? e.a : e.b, {}});
            }
        }
    }
    for (auto& hold : holds) {
        auto along = [&](const Hold& other) { return glm::dot(other.at, runways[size_t(hold.runway)].u); };
        const auto before = std::ranges::count_if(
            holds, [&](auto& other) { return other.runway == hold.runway && along(other) < along(hold); });
        hold.name = "BCDEFHKMNT"[hold.runway % 10] + std::to_string(before + 1);
    }
}

// Between the apron and each end of the runway it faces, as far from all other ways as there is room.
void AirfieldPlan::FindCrossings() {
    const Runway& r = runways[size_t(main)];
    const Vec2 n = Side(r.u, front - r.Middle()) > 0 ? Left(r.u) : Right(r.u);
    const float apron = glm::dot(front - r.a, r.u);
    for (float side : {-1.0f, 1.0f}) {
        float best = 55;                               // metres: less room than that is none
        std::optional<CrossWay> found;
        for (float s = apron + side * (half + 150); s > 260 && s < r.length - 260; s += side * 20) {
            const Vec2 at = r.At(s) + n * RunwayTaxi, from = at - n * 72.0f, to = at + n * 100.0f;
            float room = 200;
            for (const Edge& e : edges) {
                const Vec2 a = points[size_t(e.a)], b = points[size_t(e.b)];
                // the taxiway itself
                if (FarFrom(at, a, b) < 3 && std::abs(glm::dot(glm::normalize(b - a), r.u)) > 0.999f) continue;
                for (Vec2 p : {from, at, to}) room = std::min(room, FarFrom(p, a, b));
                if (Crossing(from, to, a, b)) room = 0;
            }
            for (const Runway& other : runways)
                for (Vec2 p : {from, to})
                    if (&other != &r) room = std::min(room, FarFrom(p, other.a, other.b) - 60);
            if (room > best) {
                best = room;
                found = CrossWay{from, to, at, r.u};
            }
        }
        if (found) crossings.push_back(*found);
    }
}

// ---- Questions --------------------------------------------------------------------------------------------------------------------------
bool AirfieldPlan::OnRunway(Vec2 p, float margin) const {
    return std::any_of(runways.begin(), runways.end(), [&](auto& r) { return FarFrom(p, r.a, r.b) < r.width / 2 + margin; });
}
std::vector<int> AirfieldPlan::Neighbours(int point) const {
    std::vector<int> all;
    for (const Edge& e : edges) if (e.kind != StandKind && (e.a == point || e.b == point)) all.push_back(e.a + e.b - point);
    return all;
}
std::vector<AirfieldPlan::Bend> AirfieldPlan::Bends(int point) const {
    std::vector<Bend> bends;
    const Vec2 here = points[size_t(point)];
    std::vector<Vec2> ways;
    for (int other : Neighbours(point)) ways.push_back(points[size_t(other)] - here);
    for (auto& r : runways)                            // who has landed turns off it, also backwards
        if (FarFrom(here, r.a, r.b) < r.width / 2) ways.push_back(r.a - here), ways.push_back(r.b - here);
    std::erase_if(ways, [](Vec2 way) { return glm::length(way) < 1; });
    for (size_t a = 0; a < ways.size(); ++a) {
        for (size_t b = 0; b < a; ++b) {
            const Vec2 first = ways[a], second = ways[b];
            const Vec2 u = glm::normalize(first), v = glm::normalize(second);
            const float between = std::acos(std::clamp(glm::dot(u, v), -1.0f, 1.0f)), slope = std::tan(between / 2);
            if (Degrees(between) > 172 || Degrees(between) < 12) continue;
            const float reach = std::min({Bend::Radius / slope, glm::length(first), glm::length(second)}), radius = reach * slope;
            const Vec2 from = here + u * reach, center = here + glm::normalize(u + v) * std::hypot(reach, radius);
            bends.push_back({from, here + v * reach, center, from - center, std::copysign(Pi - between, v.x * u.y - v.y * u.x)});
        }
    }
    return bends;
}
int AirfieldPlan::Nearest(Vec2 p) const {
    int best = 0;
    for (size_t i = 1; i < points.size(); ++i) if (glm::distance(p, points[i]) < glm::distance(p, points[size_t(best)])) best = int(i);
    return best;
}
std::vector<int> AirfieldPlan::Ways(int start, Use use, Vec2 lane) const {
    constexpr float wrong = 2500;                      // metres that one would rather drive than meet others
    std::vector<float> far(points.size(), std::numeric_limits<float>::max());
    std::vector<int> before(points.size(), -1);
    std::vector<std::vector<std::pair<int, float>>> ways(points.size());
    for (const Edge& e : edges) {
        const Vec2 a = points[size_t(e.a)], b = points[size_t(e.b)];
        const float cost = glm::distance(a, b) + (OnRunway(a, 5) && OnRunway(b, 5) ? 400.0f : 0.0f);     // rather not along a runway
        const float others = e.use != Both && e.use != use ? wrong : 0, along = e.kind == LaneKind ? glm::dot(b - a, lane) : 0;
        ways[size_t(e.a)].push_back({e.b, cost + others + (along > 0 ? wrong : 0)}),
            ways[size_t(e.b)].push_back({e.a, cost + others + (along < 0 ? wrong : 0)});
    }
    std::set<std::pair<float, int>> open{{0.0f, start}};
    far[size_t(start)] = 0;
    while (!open.empty()) {
        const int i = open.begin()->second;
        open.erase(open.begin());
        for (auto [j, cost] : ways[size_t(i)]) {
            if (far[size_t(i)] + cost >= far[size_t(j)]) continue;
            open.erase({far[size_t(j)], j});
            far[size_t(j)] = far[size_t(i)] + cost;
            before[size_t(j)] = i;
            open.insert({far[size_t(j)], j});
        }
    }
    return before;
}

}  // namespace game
