#include "flight/ground/auto_level.h"

namespace game {

COMPONENT(AutoLevel)

void AutoLevel::Place() {
    const Vec3 at = node->Position();
    if (auto land = Physics::Raycast({at.x, 10'000, at.z}, {0, -1, 0}, 20'000, 1u << 15)) node->SetPosition({at.x, std::max(land->point.y, 0.f), at.z});
}

}  // namespace game
