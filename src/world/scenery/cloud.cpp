#include "world/scenery/cloud.h"

#include "engine/draw/sky.h"
#include "world/scenery/cloud_deck.h"
#include "world/scenery/clouds.h"

#include <algorithm>
#include <numeric>
#include <span>

namespace game {

COMPONENT(Cloud, Swarm)

void Cloud::OnCreate() { node->layer = CloudDeck::Layer; }

void Cloud::Grow() {
    const Vec3 at = node->LocalPosition();             // where it stands says what it looks like
    Random chance(uint64_t(int64_t(at.x) * 7919 + int64_t(at.z) * 104729));
    auto next = [&](float a, float b) { return chance.Range(a, b); };
    auto heap = [&](Vec3 middle, float half, float top) {
        const int count = 8 + int(half / 60);
        const float turn = next(0, 2 * Pi);
        for (int i = 0; i < count; ++i) {
            const float out = std::sqrt((float(i) + 0.5f) / float(count)), angle = float(i) * 2.39996f + turn;
            const float up = std::sqrt(1 - out * out) * std::pow(next(0, 1), 0.7f),
                        size = half * glm::mix(0.66f, 0.44f, out) * glm::mix(1.0f, 0.72f, up) * next(0.8f, 1.2f);
            const Vec3 place = middle +
                Vec3(std::cos(angle) * out * half * 0.85f, up * top + size * 0.30f, std::sin(angle) * out * half * 0.85f);
            m_lumps.push_back({place, size, next(-0.35f, 0.35f), std::floor(next(0, 7.99f)), 1, up});
            m_reach = std::max(m_reach, glm::length(place) + size);
        }
    };
    const float dense = Clouds::Density(), along = next(0, Pi);
    // A large one that is longer than wide, and small ones that have just come or are about to go. Of all there are many small ones.
    const float all = wide * next(0.25f, 1) * next(0.5f, 1.5f) * (0.4f + 1.3f * dense);
    for (int k = 0; k < 1 + int(all / 700); ++k) {
        const float far = k ? std::sqrt(next(0, 1)) : 0, turn = next(0, 2 * Pi),
                    half = std::min(all, 3000.0f) * next(0.18f, 0.32f) * (1 - 0.45f * far);
        const Vec2 off = Vec2(std::cos(turn), 0.6f * std::sin(turn)) * (far * all * 0.5f);
        heap({off.x * std::cos(along) - off.y * std::sin(along), 0, off.x * std::sin(along) + off.y * std::cos(along)}, half,
            half * tall * next(0.6f, 1.9f) * (1.1f - 0.6f * far));
    }
    for (int k = int(next(0, 24 * dense)); k > 0; --k) {
        const float far = all * 0.6f + next(300, 5500), turn = next(0, 2 * Pi), half = next(90, 250) * next(1, 2.4f);
        heap({std::cos(turn) * far, next(-40, 60), std::sin(turn) * far}, half, half * tall * next(0.3f, 1.1f));
    }
    std::ranges::sort(m_lumps, std::greater(), &Lump::size);
    m_order.resize(m_lumps.size());
    std::iota(m_order.begin(), m_order.end(), uint16_t(0));
}

// What stands between a lump and the sun takes some of its light.
void Cloud::LightUp(Vec3 toSun) {
    m_litFrom = toSun;
    const std::span large(m_lumps.begin(), std::min<size_t>(m_lumps.size(), 60));       // small ones throw no shadow to speak of
    for (Lump& lump : m_lumps) {
        float thick = 0;
        for (const Lump& other : large) {
            const Vec3 way = other.at - lump.at;
            const float ahead = glm::dot(way, toSun);
            if (ahead < lump.size * 0.3f) continue;
            const float aside = glm::length(way - toSun * ahead) / other.size;
            if (aside < 1) thick += (1 - aside) * std::min(ahead / other.size, 1.0f);
        }
        lump.lit = std::exp(-0.55f * thick);
    }
}

// From the far side to the near one, as they are seen from there.
void Cloud::Arrange(Vec3 from, const Quat& turn) {
    m_seenFrom = from;
    std::ranges::sort(m_order, std::greater(), [&](uint16_t i) { const Vec3 off = m_lumps[i].at - from; return glm::dot(off, off); });
    // fewer and larger ones, far away
    const float share = std::clamp(9000 / glm::length(from), 0.35f, 1.0f), larger = 1 / std::sqrt(std::sqrt(share));
    const auto seen = uint16_t(share * float(m_lumps.size()));
    m_squares.clear();
    for (uint16_t i : m_order) {
        if (i >= seen) continue;
        const Lump& lump = m_lumps[i];
        m_squares.push_back({Vec4(turn * lump.at, lump.size * larger), Vec4(lump.turn, lump.which, lump.lit, lump.high), Vec4(0), Vec4(0)});
    }
}

void Cloud::Fill() {
    auto eye = Camera::Main();
    auto sky = Sky::Current();
    if (!eye || !sky || Clouds::None()) return;
    // The wind takes it along, and what leaves on one side comes back on the other.
    constexpr float around = 90000;                    // metres
    Vec3 way = eye->node->Position() - node->Position() - Clouds::drift;
    way -= Vec3(std::round(way.x / around), 0, std::round(way.z / around)) * around;
    const Vec3 middle = eye->node->Position() - way;
    const float far = glm::length(way);
    // gone in the haze, or behind
    if (far > 45000 + m_reach || (!m_lumps.empty() && glm::dot(way, eye->node->Forward()) > m_reach)) return;
    // A few in a frame: the others take their turns, when many come at once or the sun has moved.
    static uint64_t frame = 0;
    static int work = 0;
    if (std::exchange(frame, Time::frame) != Time::frame) work = 0;
    const bool busy = work >= 3 && Time::sinceLoad > 2;
    if (m_lumps.empty() && busy) return;
    if (m_lumps.empty()) Grow();
    const Quat turn = node->Rotation(), back = glm::inverse(turn);
    const Vec3 from = back * way, sun = back * sky->ToSun();
    const bool stale = m_litFrom == Vec3(0) || (glm::dot(sun, m_litFrom) < 0.998f && !busy);
    if (stale) ++work, LightUp(sun);
    if (stale || glm::distance(from, m_seenFrom) > 0.07f * far) Arrange(from, turn);
    if (far < m_reach) {                               // he may fly through it
        float deep = 0;
        for (const Lump& lump : m_lumps) deep += std::max(1 - glm::distance(from, lump.at) / (0.8f * lump.size), 0.0f);
        sky->Surround(std::min(deep, 0.9f));
    }
    for (Mat4 square : m_squares) {
        square[0] += Vec4(middle, 0);
        square[2].x = middle.y;
        Add(square, Vec3(square[0]), square[0].w * 1.5f);
    }
}

}  // namespace game
