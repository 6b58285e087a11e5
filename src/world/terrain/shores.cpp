#include "world/terrain/shores.h"

#include "world/terrain/earth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

namespace game {

static constexpr float kDegree = 111133;               // metres
static constexpr float kSteps = 2000;                  // of a degree

static uint16_t WidthOf(int about, bool river) { return uint16_t(river ? std::clamp(about, 1, 1000) : 0); }

// ---- Reading them -----------------------------------------------------------------------------------------------------------------------
Shores::Shores() : m_first(size_t(Columns) * Rows + 1) {
    m_known = Read("coasts", false);
    if (m_known) Read("atolls", false), Read("lakes", false);
    Read("rivers", true);
    Sort();
}

void Shores::Keep(glm::ivec2 from, glm::ivec2 to, int16_t level, bool river) {
    const glm::ivec2 way = to - from;
    m_levels.push_back(level);
    if (way != glm::ivec2(0) && std::max(std::abs(way.x), std::abs(way.y)) <= Line::Longest) {
        m_lines.push_back({from.x, from.y, way.x, way.y, river ? -1 : 0});
        return;
    }
    const Vec2 a = Vec2(from) / kSteps, b = Vec2(to) / kSteps;
    m_lines.push_back({int64_t(m_long.size()), 0, 0, 0, 0});
    m_long.push_back({a.x, a.y, b.x, b.y, level, WidthOf(level, river)});
}
Shores::Piece Shores::PieceAt(uint32_t i) const {
    const Line& line = m_lines[i];
    const glm::ivec2 from(int(line.x), int(line.y)), way(int(line.east), int(line.north));
    if (way == glm::ivec2(0)) return m_long[size_t(line.x)];

    const Vec2 a = Vec2(from) / kSteps, b = Vec2(from + way) / kSteps;
    return {a.x, a.y, b.x, b.y, m_levels[i], WidthOf(m_levels[i], line.river)};
}

// Lines in degrees, each with a number: as content/World/Earth/pack.py writes them.
bool Shores::Read(const char* name, bool river) {
    const auto bytes = Earth::ReadPacked(name);
    if (!bytes) return false;
    const char *at = bytes->data(), *end = at + bytes->size();
    auto take = [&](auto& value) {
        if (size_t(end - at) < sizeof value) return false;
        std::memcpy(&value, at, sizeof value);
        at += sizeof value;
        return true;
    };
    constexpr int degree = int(kSteps);
    int16_t about = 0;
    uint32_t points = 0;
    // most points take two bytes; growing by itself it would keep twice the room
    m_lines.reserve(m_lines.size() + bytes->size() / 2);
    m_levels.reserve(m_lines.capacity());
    while (take(about) && take(points)) {
        glm::ivec2 place(0), from(0);
        for (uint32_t i = 0; i < points; ++i) {
            for (int axis = 0; axis < 2; ++axis) {
                int8_t little = 0;
                int32_t far = 0;
                if (!take(little) || (little == -128 && !take(far))) return true;
                const int64_t sum = int64_t(place[axis]) + (little == -128 ? far : little);
                place[axis] = int(std::clamp<int64_t>(sum, axis ? -90 * degree : -180 * degree, axis ? 90 * degree : 180 * degree));
            }
            // over the date line: what is land and water south of here changes with it
            if (i > 0 && std::abs(place.x - from.x) > 180 * degree) {
                from.x = -from.x;
                if (!river) Keep({-180 * degree, -90 * degree}, {-180 * degree, from.y}, AsLand, false);
            }
            if (i > 0) Keep(from, place, about, river);
            from = place;
        }
    }
    return true;
}

void Shores::Sort() {
    // Each piece belongs to all cells that its box touches.
    auto cells = [&](const Piece& p, auto&& each) {
        auto column = [](float x) { return std::clamp(int((x + 180) * 4), 0, Columns - 1); };
        auto row = [](float y) { return std::clamp(int((y + 90) * 4), 0, Rows - 1); };
        for (int y = row(std::min(p.ay, p.by)); y <= row(std::max(p.ay, p.by)); ++y)
            for (int x = column(std::min(p.ax, p.bx)); x <= column(std::max(p.ax, p.bx)); ++x) each(size_t(y) * Columns + size_t(x));
    };
    // no shore: it only says what is land beyond the date line
    auto limit = [](const Piece& p) { return p.ax == -180 && p.bx == -180; };
    const uint32_t count = uint32_t(m_lines.size());
    for (uint32_t i = 0; i < count; ++i)
        if (const Piece p = PieceAt(i); !limit(p)) cells(p, [&](size_t cell) { ++m_first[cell + 1]; });
    for (size_t i = 1; i < m_first.size(); ++i) m_first[i] += m_first[i - 1];
    m_inCells.resize(m_first.back());
    std::vector<uint32_t> next = m_first;
    for (uint32_t i = 0; i < count; ++i)
        if (const Piece p = PieceAt(i); !limit(p)) cells(p, [&](size_t cell) { m_inCells[next[cell]++] = i; });

    // Along each row's southern edge land and water take turns at every shore.
    std::vector<std::vector<std::pair<float, int16_t>>> crossings(Rows);
    for (uint32_t i = 0; i < count; ++i) {
        const Piece p = PieceAt(i);
        if (p.wide) continue;
        const float low = std::min(p.ay, p.by), high = std::max(p.ay, p.by);
        for (int row = std::max(0, int(std::floor((low + 90) * 4))); row < Rows && float(row) / 4 - 90 < high; ++row) {
            const float y = float(row) / 4 - 90;
            if ((p.ay > y) != (p.by > y)) crossings[size_t(row)].push_back({p.ax + (y - p.ay) / (p.by - p.ay) * (p.bx - p.ax), p.level});
        }
    }
    std::vector<int16_t> corners;
    corners.reserve(size_t(Columns) * Rows);
    for (int row = 0; row < Rows; ++row) {
        auto& turns = crossings[size_t(row)];
        std::sort(turns.begin(), turns.end());
        size_t passed = 0;
        int16_t water = 0;
        for (int column = 0; column < Columns; ++column) {
            const float x = float(column) / 4 - 180;
            while (passed < turns.size() && turns[passed].first <= x) water = turns[passed++].second;
            corners.push_back(passed & 1 ? Dry : water);
        }
    }
    m_corners = Mosaic(corners, Columns);
}

static Vec2 StartOf(const auto& piece) { return {piece.ax, piece.ay}; }
static Vec2 EndOf(const auto& piece) { return {piece.bx, piece.by}; }
static Vec2 InMetres(Vec2 way, float shrink) { return way * Vec2(shrink, 1) * kDegree; }

// A line has few points, and rivers have no corners there. So each piece is a curve, which leaves and arrives as the line goes on: `leaves`
// and `arrives` are these ways, as long as the whole piece at even speed. Far from airports lines are known roughly, and wander between two
// of their points as chance has it, always the same way.
struct ShoreCurve { Vec2 leaves, arrives; float wanders; };
template<class P, class F> static void Bend(const P& p, const ShoreCurve& curve, float shortest, F&& each) {
    const float shrink = std::max(std::cos(Radians(p.ay)), 0.1f);
    const Vec2 way = EndOf(p) - StartOf(p), straight = InMetres(way, shrink);
    const float length = glm::length(straight);
    auto isFlat = [&](Vec2 leads) {
        const Vec2 to = InMetres(leads, shrink);
        return 0.15f * std::abs(to.x * straight.y - to.y * straight.x) < 8 * length;                     // 8 metres
    };
    if (length < shortest || (curve.wanders == 0 && isFlat(curve.leaves) && isFlat(curve.arrives))) return each(p);

    uint32_t n = uint32_t(int(p.ax * 90000)) * 374761393u + uint32_t(int(p.ay * 90000)) * 668265263u +
                 uint32_t(int(p.bx * 90000)) * 974634777u + uint32_t(int(p.by * 90000)) * 2246822519u;
    n = (n ^ n >> 13) * 1274126177u;
    const float by = (float((n ^ n >> 16) & 0xffff) / 65535 - 0.5f) * curve.wanders;
    const Vec2 middle = (StartOf(p) + EndOf(p)) / 2.0f + (curve.leaves - curve.arrives) / 8.0f + Vec2(-way.y / shrink, way.x * shrink) * by,
               there = way * 0.75f - (curve.leaves + curve.arrives) / 8.0f;
    P one = p, two = p;
    one.bx = two.ax = middle.x;
    one.by = two.ay = middle.y;
    Bend(one, {curve.leaves / 2.0f, there, curve.wanders}, shortest, each);
    Bend(two, {there, curve.arrives / 2.0f, curve.wanders}, shortest, each);
}
static bool Rough(float a) { return std::abs(a * 500 - std::round(a * 500)) < 0.05f; }                   // pack.py says so by its steps

// ---- Questions --------------------------------------------------------------------------------------------------------------------------
// The places are halved again and again; each part only looks at what can be nearest somewhere in it.
struct Shores::Survey {
    const std::vector<Place>& places;
    int wide;
    float step;
    Tell tell;
    std::vector<Water>& found;
    std::vector<Piece> pieces{};
    bool changed = false;                              // bends have put the place where it begins on the other side of a shore

    // How a line goes through the point between two of its pieces. Exact ones turn within a few hundred metres.
    static Vec2 Through(const Piece& p, const Piece& before, const Piece& after, bool rough) {
        const Vec2 own = EndOf(p) - StartOf(p);
        if (EndOf(before) != StartOf(after)) return own;                 // it begins or ends here

        const float shrink = Shrink({p.ax, p.ay}), length = glm::length(InMetres(own, shrink)),
                    turns = rough ? length : p.wide ? 1800 : 400;        // in so many metres
        auto even = [&](const Piece& piece) {
            const Vec2 all = EndOf(piece) - StartOf(piece);
            return all / std::max(glm::length(InMetres(all, shrink)), 1.0f);
        };
        const Vec2 way = even(before) + even(after);
        return way * (std::min(length, turns) / std::max(glm::length(InMetres(way, shrink)), 1e-3f));
    }
    // turn: degrees around the Earth, for those beyond the date line
    void Add(const Piece& p, const Piece& before, const Piece& after, Place begin, float turn) {
        const size_t first = pieces.size();
        const bool rough = Rough(p.ax) && Rough(p.ay) && Rough(p.bx) && Rough(p.by);
        const ShoreCurve curve{Through(p, before, p, rough), Through(p, p, after, rough), rough ? 0.5f : 0};
        Bend(p, curve, std::max(rough ? 500.0f : 200.0f, 4 * step), [&](const Piece& part) { pieces.push_back(part); });
        if (!p.wide && pieces.size() > first + 1) {
            begin.longitude -= turn;
            const Place below{begin.longitude, -91};
            changed ^= Crosses(p, below, begin);
            for (size_t i = first; i < pieces.size(); ++i) changed ^= Crosses(pieces[i], below, begin);
        }
        for (size_t i = first; i < pieces.size(); ++i) {
            pieces[i].ax += turn;
            pieces[i].bx += turn;
        }
    }

    static float Away(const Piece& p, const Place& at, float shrink) {   // metres
        const float ax = float(p.ax - at.longitude) * shrink, ay = float(p.ay - at.latitude), wx = (p.bx - p.ax) * shrink, wy = p.by - p.ay;
        const float length = wx * wx + wy * wy, t = length > 0 ? Clamp01(-(ax * wx + ay * wy) / length) : 0, x = ax + wx * t,
                    y = ay + wy * t;
        return std::sqrt(x * x + y * y) * kDegree;
    }
    float Edge(const Piece& p) const { return p.wide ? std::max(float(p.wide), 0.76f * step) : 0; }
    // On the way from one place to another, first to the east and then up, is land left or reached?
    static bool Crosses(const Piece& p, const Place& from, const Place& to) {
        bool odd = false;
        if ((p.ay > from.latitude) != (p.by > from.latitude)) {
            const double x = p.ax + (from.latitude - p.ay) / (double(p.by) - p.ay) * (double(p.bx) - p.ax);
            odd = (x > from.longitude) != (x > to.longitude);
        }
        if ((p.ax > to.longitude) != (p.bx > to.longitude)) {
            const double y = p.ay + (to.longitude - p.ax) / (double(p.bx) - p.ax) * (double(p.by) - p.ay);
            odd ^= (y > from.latitude) != (y > to.latitude);
        }
        return odd;
    }
    static float Shrink(const Place& at) { return std::max(std::cos(Radians(float(at.latitude))), 0.02f); }
    const Place& At(int i, int j) const { return places[size_t(j) * size_t(wide) + size_t(i)]; }

    // The places from `left` to before `right`, and up. `from` is land or not, and all that lies between it and them is among `near`.
    void Look(int left, int low, int right, int top, const std::vector<uint32_t>& near, const Place& from, bool land, float level) {
        const Place& middle = At((left + right) / 2, (low + top) / 2);
        for (uint32_t i : near) land ^= !pieces[i].wide && Crosses(pieces[i], from, middle);
        const float shrink = Shrink(middle);
        float around = 0, shore = 2 * Reach, river = 2 * Reach;
        for (auto [i, j] : {std::pair(left, low), {right - 1, low}, {left, top - 1}, {right - 1, top - 1}}) {
            const Place& corner = At(i, j);
            around = std::max(around,
                std::hypot(float(corner.longitude - middle.longitude) * shrink, float(corner.latitude - middle.latitude)) * kDegree * 1.1f +
                    10);
        }
        std::vector<float> away(near.size());
        for (size_t k = 0; k < near.size(); ++k) {
            const Piece& p = pieces[near[k]];
            away[k] = Away(p, middle, shrink) - Edge(p);
            if (p.wide) {
                river = std::min(river, away[k]);
            } else if (away[k] < shore) {
                shore = away[k];
                level = Level(p.level);
            }
        }
        if (std::min(shore, river) > Reach + around) {
            for (int j = low; j < top; ++j)
                for (int i = left; i < right; ++i) found[size_t(j * wide + i)] = {land ? Reach : -Reach, Reach, land ? 0 : level};
            return;
        }
        // the nearest one from anywhere in this part; levels come from others around it, too
        const float nearest = shore + 2 * around, levels = tell == Tell::All ? shore + around : 0;
        std::vector<uint32_t> kept;
        for (size_t k = 0; k < near.size(); ++k)
            if (away[k] <= (pieces[near[k]].wide ? river + 2 * around : nearest + levels)) kept.push_back(near[k]);
        if (right - left > 4 || top - low > 4) {
            const int x = (left + right + 1) / 2, y = (low + top + 1) / 2;
            for (auto [a, b] : {std::pair(left, x), {x, right}})
                for (auto [c, d] : {std::pair(low, y), {y, top}}) if (a < b && c < d) Look(a, c, b, d, kept, middle, land, level);
            return;
        }
        away.resize(kept.size());
        for (int j = low; j < top; ++j) {
            for (int i = left; i < right; ++i) {
                const Place& at = At(i, j);
                Water water;
                bool dry = land;
                for (size_t k = 0; k < kept.size(); ++k) {
                    const Piece& p = pieces[kept[k]];
                    away[k] = Away(p, at, shrink) - Edge(p);
                    if (p.wide) { water.river = std::min(water.river, away[k]); continue; }
                    water.away = std::min(water.away, away[k]);
                    dry ^= Crosses(p, middle, at);
                }
                if (tell == Tell::All) FindLevel(water, kept, away, dry ? 0 : level);
                if (!dry) water.away = -water.away;
                found[size_t(j * wide + i)] = water;
            }
        }
    }

    // Between two lakes of different height the one gives way to the other.
    void FindLevel(Water& water, const std::vector<uint32_t>& near, const std::vector<float>& away, float otherwise) const {
        const float reach = std::clamp(water.away, 1.0f, 1000.0f);
        float all = 0, sum = 0, flowing = 0;
        for (size_t k = 0; k < near.size(); ++k) {
            const Piece& p = pieces[near[k]];
            const float weight = p.wide ? 0 : Square(std::max(1 - (away[k] - water.away) / reach, 0.0f));
            all += weight;
            sum += weight * Level(p.level);
            flowing += p.level == AsLand ? weight : 0;
        }
        water.level = all > 0 ? sum / all : otherwise;
        water.flows = all > 0 ? flowing / all : 0;
    }
};

// The maps that the shores come from have stairs of some 90 m. Fine steps would show them.
static void Soften(std::vector<Shores::Water>& all, int wide) {
    const int high = int(all.size()) / wide;
    std::vector<float> away, across(all.size()), line(size_t(wide) + 6);
    away.reserve(all.size());
    for (auto& water : all) away.push_back(water.away);

    // Whole rows at once: several numbers fit into one step of the processor.
    using Seven = std::array<const float*, 7>;
    auto blend = [wide](const Seven& p, float* to) {
        for (int i = 0; i < wide; ++i)
            to[i] = ((p[0][i] + p[6][i]) + 6 * (p[1][i] + p[5][i]) + 15 * (p[2][i] + p[4][i]) + 20 * p[3][i]) / 64;
    };
    auto row = [wide](std::vector<float>& of, int j) { return &of[size_t(j) * size_t(wide)]; };
    Seven p;
    for (int round = 0; round < 2; ++round) {
        for (int j = 0; j < high; ++j) {
            for (int i = -3; i < wide + 3; ++i) line[size_t(i + 3)] = row(away, j)[std::clamp(i, 0, wide - 1)];
            for (size_t k = 0; k < 7; ++k) p[k] = &line[k];
            blend(p, row(across, j));
        }
        for (int j = 0; j < high; ++j) {
            for (int k = 0; k < 7; ++k) p[size_t(k)] = row(across, std::clamp(j + k - 3, 0, high - 1));
            blend(p, row(away, j));
        }
    }
    for (size_t i = 0; i < all.size(); ++i) all[i].away = away[i];
}

std::vector<Shores::Water> Shores::Around(const std::vector<Place>& places, int wide, float step, Tell tell) const {
    std::vector<Water> found(places.size());
    if (places.empty()) return found;
    Place low = places[0], high = places[0];
    for (const Place& p : places) {
        low = {std::min(low.longitude, p.longitude), std::min(low.latitude, p.latitude)};
        high = {std::max(high.longitude, p.longitude), std::max(high.latitude, p.latitude)};
    }
    const double margin = Reach / kDegree,
                 aside = margin / Survey::Shrink({0, std::min(std::max(std::abs(low.latitude), std::abs(high.latitude)) + margin, 88.0)});
    auto cell = [](double degrees) { return int(std::floor(degrees * 4)); };
    const int left = cell(low.longitude - aside + 180), right = std::min(cell(high.longitude + aside + 180), left + Columns - 1);
    const int bottom = std::max(cell(low.latitude - margin + 90), 0), top = std::min(cell(high.latitude + margin + 90), Rows - 1);
    Survey survey{places, wide, step, tell, found};
    // It begins in the corner of a cell of which is known whether it is land.
    const int rows = int(places.size()) / wide;
    const Place& middle = survey.At(wide / 2, rows / 2);
    const int column = cell(middle.longitude + 180), row = std::clamp(cell(middle.latitude + 90), 0, Rows - 1);
    const int16_t own = m_corners.At((column % Columns + Columns) % Columns, row);
    const Place begin{column / 4.0 - 180, row / 4.0 - 90};
    for (int y = bottom; y <= top; ++y) {
        for (int x = left; x <= right; ++x) {
            const int turns = x < 0 ? -1 : x / Columns;                  // beyond the date line
            const size_t in = size_t(y) * Columns + size_t(x - turns * Columns);
            for (uint32_t k = m_first[in]; k < m_first[in + 1]; ++k) {
                const Piece p = PieceAt(m_inCells[k]);
                // One that lies in several cells comes from the first of them.
                const int west = std::clamp(int((std::min(p.ax, p.bx) + 180) * 4), 0, Columns - 1) + turns * Columns,
                          south = int((std::min(p.ay, p.by) + 90) * 4);
                if (x <= std::max(west, left) && y <= std::max(south, bottom)) {
                    const uint32_t i = m_inCells[k], last = uint32_t(m_lines.size()) - 1;
                    survey.Add(p, PieceAt(i > 0 ? i - 1 : i), PieceAt(std::min(i + 1, last)), begin, 360 * float(turns));
                }
            }
        }
    }
    std::vector<uint32_t> all(survey.pieces.size());
    for (uint32_t i = 0; i < all.size(); ++i) all[i] = i;
    survey.Look(0, 0, wide, rows, all, begin, (own == Dry) != survey.changed, own == Dry ? 0 : Level(own));
    if (step > 0 && step < 90) Soften(found, wide);
    return found;
}

}  // namespace game
