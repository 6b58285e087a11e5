#include "cockpit/map/pin_fixed_group.h"

namespace game {

MapPinRef PinFixedGroup::nearAt(Vec2 place, float minDistance) {
    const RW_Coordinate here(place.x, place.y);
    const float together = std::max(minDistance * 0.8f, 5.f);
    if (here - m_lastPoint > together || together != m_lastGroupDistance) m_cicles = -1;
    m_lastPoint = here;
    m_lastGroupDistance = together;

    std::vector<std::pair<float, MapPinRef>> found;
    float reach = minDistance;
    for (auto& pin : lists) {
        const float distance = *pin - here;
        if (distance > reach) continue;
        if (reach > together) found.clear();
        found.emplace_back(distance, pin);
        reach = std::max(together, distance);
    }
    ++m_cicles;
    if (found.empty()) return {};
    std::ranges::stable_sort(found, {}, [](auto& f) { return f.first; });
    return found[size_t(m_cicles) % found.size()].second;
}

}  // namespace game
