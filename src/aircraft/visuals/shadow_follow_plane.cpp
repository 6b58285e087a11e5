#include "aircraft/visuals/shadow_follow_plane.h"
#include "aircraft/aircraft.h"

namespace game {

COMPONENT(ShadowFollowPlane)

static constexpr float highest = 50;                                     // metres, from which it throws one

void ShadowFollowPlane::OnCreate() {
    renderer = node->Get<MeshRenderer>();
    scale = node->LocalScale();
}
void ShadowFollowPlane::Hide() { renderer->visible = false; }

void ShadowFollowPlane::OnLateUpdate() {
    if (!Aircraft::Active || Aircraft::Active->Altitude >= highest) return Hide();
    const Node& aircraft = *Aircraft::Active->node;
    const Vec3 at = aircraft.Position(), euler = ToEuler(aircraft.Rotation());
    auto ground = Physics::Raycast(at + Vec3(0, 5, 0), {0, -1, 0}, 60, 1 << 15);
    if (!ground) return Hide();
    node->SetRotation(FromEuler({0, euler.y, 0}));
    node->SetLocalScale({scale.x * std::clamp(std::abs(std::cos(Radians(euler.z))), 0.2f, 1.f), 1, scale.z});
    node->SetPosition(ground->point + Vec3(0, 0.2f, 0) + node->Rotation() * Offset);
    renderer->visible = true;
    renderer->materials.front()->SetFloat("_Fade", Clamp01((highest - (at.y - ground->point.y)) / highest));
}

}  // namespace game
