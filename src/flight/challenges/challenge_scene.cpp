#include "flight/challenges/challenge_scene.h"

#include "aircraft/aircraft.h"
#include "flight/challenges/challenge_steps.h"

namespace game {

COMPONENT(ChallengerObjectTarget)
COMPONENT(HitPointPlaneScript)
COMPONENT(StopZoneDetector)

void HitPointPlaneScript::Init(float length, float width, std::shared_ptr<LevelStep_Challenge> step) {
    m_levelStep = std::move(step);
    if (m_colorPlaneTransform) m_colorPlaneTransform->SetLocalScale({width, 1, length});
}
void HitPointPlaneScript::OnStart() {
    auto arrow = m_arrowPlaneTransform ? m_arrowPlaneTransform->Get<MeshRenderer>() : Ref<MeshRenderer>();
    if (arrow && !arrow->OwnMaterials().empty()) m_arrowMaterial = arrow->OwnMaterials().front();
}
void HitPointPlaneScript::OnUpdate() {
    if (!m_levelStep || !m_arrowMaterial) return;
    auto found = m_arrowMaterial->colors.find("_Color");
    Color color = found == m_arrowMaterial->colors.end() ? Color() : found->second;
    color.a = Clamp01(m_levelStep->Result / 1000);
    m_arrowMaterial->SetColor("_Color", color);
}

static bool IsPlayer(const Collider& other) {
    return other.node->name == "FuseCollider" && other.node->GetAbove<Aircraft>() && other.node->GetAbove<Aircraft>() == Aircraft::Active;
}
void StopZoneDetector::OnTriggerEnter(Collider& other) {
    if (!IsPlayer(other)) return;
    currentZoneTag = m_zoneTag;
    zoneDetector = this;
    aircraftIsInside = true;
    Paint({0, 1, 0, 1});
}
void StopZoneDetector::OnTriggerExit(Collider& other) {
    if (!IsPlayer(other)) return;
    aircraftIsInside = false;
    Paint({1, 0, 0, 1});
}
// the next flight begins outside
void StopZoneDetector::OnDestroy() { if (!zoneDetector || zoneDetector == this) aircraftIsInside = false; }
void StopZoneDetector::SetVisible(bool visible) { for (auto& part : m_renderes) if (part) part->SetEnabled(visible); }
void StopZoneDetector::Paint(Color color) {
    for (auto& part : m_renderes)
        if (part)
            for (auto& material : part->OwnMaterials()) material->SetColor("_Color", color);
}

}  // namespace game
