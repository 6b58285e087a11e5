#include "flight/guidance/flight_path_ribbon.h"

#include "app/master.h"
#include "flight/levels/level.h"

namespace game {

COMPONENT(FlightPathRibbon)

void FlightPathRibbon::Show(std::vector<Vec3> points, int indexOffset, std::shared_ptr<RW_FlightActivity>) {
    _points = std::move(points), _indexOffset = indexOffset;
    IsActive = true;
    totalRun = 0;
    for (size_t i = 1; i < _points.size(); ++i) totalRun += glm::distance(_points[i - 1], _points[i]);
    CancelCalls();
    Every(0, 1, &FlightPathRibbon::Check);
}
void FlightPathRibbon::Hide() {
    IsActive = false;
    _points.clear();
    CancelCalls();
}
void FlightPathRibbon::AddOffset(Vec3 offset) { for (Vec3& point : _points) point += offset; }

void FlightPathRibbon::Check() {
    if (!IsActive || Master::GameState != eGameState::PLAYING || Master::Replay || !Level::ActiveLevel) return;
    const Vec3 at = Level::ActiveLevel->ActiveAircraft->node->Position();
    constexpr float limit = 600, advance = 400;
    float best = limit, run = 0;
    int found = -1;
    std::vector<float> lengths{0};
    for (int i = 0; i + 1 < int(_points.size()); ++i) {
        const Vec3 a = _points[size_t(i)], way = _points[size_t(i + 1)] - a;
        const float length = glm::length(way), t = length > 0 ? glm::clamp(glm::dot(at - a, way) / length, 0.f, length) : 0;
        const Vec3 near = length > 0 ? a + way * (t / length) : a;
        if (const float d = glm::distance(at, near); d < best) best = d, found = i, run = lengths.back() + t, nearestPointOnPath = near;
        lengths.push_back(lengths.back() + length);
    }
    onPath = found >= 0;
    const float left = _points.empty() ? 1e9f : glm::distance(at, _points.back());
    if (!onPath) { if (left < 2000) accomplished = true; return; }
    currentRun = run;
    for (int i = 0; i < int(lengths.size()); ++i) if (lengths[size_t(i)] < run + advance) nextPoint = i + 1 + _indexOffset;
    if (found == int(_points.size()) - 2 && left < 1000) accomplished = true;
}

}  // namespace game
