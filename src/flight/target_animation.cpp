#include "flight/target_animation.h"

#include "aircraft/aircraft.h"

namespace game {

COMPONENT(TargetAnimation)

static std::optional<Vec3> WhereHeIs() { return Aircraft::Active ? std::optional(Aircraft::Active->node->Position()) : std::nullopt; }
ENGINE_AT_START((TargetAnimation::AircraftPosition = WhereHeIs, true))

// A texture's scale (x, y) and offset (z, w).
static Vec4& Placement(Material& material) { return material.vectors.try_emplace("_MainTex_ST", 1, 1, 0, 0).first->second; }

void TargetAnimation::OnCreate() {
    if (!node->Children().empty()) m_drawing = node->Children()[0]->Get<MeshRenderer>();
    if (m_drawing && m_drawing->materials.size() < 2) m_drawing = nullptr; // nothing to scroll
}
void TargetAnimation::OnUpdate() {
    auto aircraft = AircraftPosition ? AircraftPosition() : std::nullopt;
    if (!aircraft) return SetEnabled(false);
    if (m_drawing) {
        auto &first = Placement(*m_drawing->OwnMaterials()[0]), &second = Placement(*m_drawing->OwnMaterials()[1]);
        first.z += m_rotateVelocity * Time::dt;
        first.x = 1;
        first.y = 1 - first.w + m_scaleAmount * std::cos(float(Time::now) * m_scaleVelocity);
        second.z += m_rotateVelocity * Time::dt;
        second.w -= 5 * m_rotateVelocity * Time::dt;
    }
    float distance = std::clamp((glm::distance(node->Position(), *aircraft) - m_stopZoomDistance) / m_maxDistance, 0.001f, 1.0f);
    node->SetLocalScale(m_ScaleBase + m_ScaleIncrease * distance);
}

}  // namespace game
