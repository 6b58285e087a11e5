#include "aircraft/visuals/scrape_sparks.h"

#include "app/quality.h"
#include "world/ground.h"

namespace game {

COMPONENT(ScrapeSparks)

void ScrapeSparks::OnContact(Collider& other, std::span<const Vec3> points, Vec3 relativeVelocity) {
    const auto& flies = other.node->layer == Layer::Land ? m_dust : m_sparks;
    const int level = QualityController::Current().particleLevel;
    constexpr float slides = 2;                        // m/s
    if (!flies || points.empty() || glm::length(relativeVelocity) <= slides || flies->Count() >= 50 * level) return;

    for (int i = 0; i < level; ++i) {
        flies->node->SetPosition(points[size_t(Random::Shared().Range(0, int(points.size())))]);
        flies->Emit(2);
    }
}

}  // namespace game
