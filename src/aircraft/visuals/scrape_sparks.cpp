#include "aircraft/visuals/scrape_sparks.h"

#include "world/ground.h"

namespace game {

COMPONENT(ScrapeSparks)

void ScrapeSparks::OnContact(Collider& other, std::span<const Vec3> points, Vec3 relativeVelocity) {
    const auto& flies = other.node->layer == Layer::Land ? dust : sparks;
    if (!flies || points.empty() || glm::length(relativeVelocity) < 4) return;
    flies->node->SetPosition(points[size_t(Random::Shared().Range(0, int(points.size())))]);
    flies->Emit(4);
}

}  // namespace game
