#include "flight/levels/park_target_script.h"

namespace game {

COMPONENT(ParkTargetScript)

void ParkTargetScript::Init(Vec3 position, float positionTolerance, Vec3 direction) {
    node->SetPosition(position);
    m_positionTolerance = positionTolerance;
    const Vec3 at = m_mesh->LocalPosition();
    m_mesh->SetLocalScale({2 * positionTolerance, CYLINDER_HEIGHT, 2 * positionTolerance});
    m_mesh->SetLocalPosition({at.x, CYLINDER_HEIGHT + POSITION_HEIGHT_OFFSET, at.z});
    node->SetRotation(FromEuler({0, Degrees(std::atan2(direction.x, direction.z)), 0}));
    SetReached(false);
}
void ParkTargetScript::SetReached(bool reached) {
    auto paint = [](const Ref<MeshRenderer>& renderer, Color color) {
        if (renderer)
            for (auto& material : renderer->materials) material->SetColor("_Color", color);
    };
    paint(m_base, reached ? m_baseGreen : m_baseYellow);
    paint(m_walls, reached ? m_wallsGreen : m_wallsYellow);
}
void ParkTargetScript::DisableBox() { if (m_box) m_box->SetActive(false); }
void ParkTargetScript::EnableBox() { if (m_box) m_box->SetActive(true); }

}  // namespace game
