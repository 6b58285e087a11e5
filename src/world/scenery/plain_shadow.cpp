#include "world/scenery/plain_shadow.h"

namespace game {

COMPONENT(PlainShadow)

void PlainShadow::OnCreate() {
    for (auto& r : node->GetAllBelow<MeshRenderer>()) r->castsShadow = false;
    auto& shadow = Node::Make("Shadow", node).Add<MeshRenderer>();
    shadow.mesh = m_mesh;
    shadow.visible = false;
}

}  // namespace game
