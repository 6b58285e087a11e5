#include "flight/ground/auto_level.h"

#include "world/ground.h"

namespace game {

COMPONENT(AutoLevel)

void AutoLevel::Place() {
    const Vec3 at = node->Position();
    if (auto ground = Ground::At(at)) node->SetPosition({at.x, std::max(*ground, 0.f), at.z});
}

}  // namespace game
