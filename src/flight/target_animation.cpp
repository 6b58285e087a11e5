#include "flight/target_animation.h"

#include "aircraft/aircraft.h"

namespace game {

COMPONENT(TargetAnimation)

static std::optional<Vec3> WhereHeIs() { return Aircraft::Active ? std::optional(Aircraft::Active->node->Position()) : std::nullopt; }
ENGINE_AT_START((TargetAnimation::AircraftPosition = WhereHeIs, true))

// A texture's scale (x, y) and offset (z, w).
static Vec4& Placement(Material& material) { return material.vectors.try_emplace("_MainTex_ST", 1, 1, 0, 0).first->second; }

void TargetAnimation::OnCreate() {
    if (!node->Children().empty()) drawing = node->Children()[0]->Get<MeshRenderer>();
    if (drawing && drawing->materials.size() < 2) drawing = nullptr;     // nothing to scroll
}
void TargetAnimation::OnUpdate() {
    auto aircraft = AircraftPosition ? AircraftPosition() : std::nullopt;
    if (!aircraft) return SetEnabled(false);
    if (drawing) {
        auto &first = Placement(*drawing->OwnMaterials()[0]), &second = Placement(*drawing->OwnMaterials()[1]);
        first.z += rotateVelocity * Time::dt;
        first.x = 1;
        first.y = 1 - first.w + scaleAmount * std::cos(float(Time::now) * scaleVelocity);
        second.z += rotateVelocity * Time::dt;
        second.w -= 5 * rotateVelocity * Time::dt;
    }
    float distance = std::clamp((glm::distance(node->Position(), *aircraft) - stopZoomDistance) / maxDistance, 0.001f, 1.0f);
    node->SetLocalScale(ScaleBase + ScaleIncrease * distance);
}

}  // namespace game
