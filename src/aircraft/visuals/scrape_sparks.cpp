#include "aircraft/visuals/scrape_sparks.h"

namespace game {

COMPONENT(ScrapeSparks)

void ScrapeSparks::OnContact(Collider&, std::span<const Vec3> points, Vec3 relativeVelocity) {
    if (!sparks || points.empty() || glm::length(relativeVelocity) < 4) return;
    sparks->node->SetPosition(points[size_t(Random::Shared().Range(0, int(points.size())))]);
    sparks->Emit(4);
}

}  // namespace game
