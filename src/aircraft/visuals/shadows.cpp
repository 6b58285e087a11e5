#include "aircraft/visuals/shadows.h"
#include "engine/platform/graphics.h"
#include "aircraft/aircraft.h"
#include "engine/platform/graphics.h"
#include "world/ground.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(ShadowFollowPlane)
COMPONENT(CharacterShadow)

// ---- Under it ---------------------------------------------------------------------------------------------------------------------------
static constexpr float near = 50;                                        // metres

void ShadowFollowPlane::OnCreate() {
    m_renderer = node->Get<MeshRenderer>();
    m_scale = node->LocalScale();
    for (auto& material : m_renderer->materials) material = material->Copy();
}
void ShadowFollowPlane::Show(bool on) {
    m_renderer->visible = on;
    const bool rains = on && RW_WeatherSet::instance && RW_WeatherSet::instance->isRaining();
    if (!m_rainParticles || rains == m_rainParticles->Emitting()) return;
    if (rains) m_rainParticles->Play(); else m_rainParticles->Stop();
}
void ShadowFollowPlane::OnLateUpdate() {
    if (!Aircraft::Active || Aircraft::Active->Altitude >= near) return Show(false);
    const Node& aircraft = *Aircraft::Active->node;
    const Vec3 at = aircraft.Position(), euler = ToEuler(aircraft.Rotation());
    auto below = Physics::Raycast(at + Vec3(0, 5, 0), {0, -1, 0}, 60, OnLayers(Layer::Land));
    if (!below) return Show(false);
    node->SetRotation(FromEuler({0, euler.y, 0}));
    node->SetLocalScale({m_scale.x * std::clamp(std::abs(std::cos(Radians(euler.z))), 0.2f, 1.f), 1, m_scale.z});
    node->SetPosition(below->point + Vec3(0, 0.2f, 0) + node->Rotation() * m_Offset);
    m_renderer->materials.front()->SetFloat("_Fade", Clamp01((near - (at.y - below->point.y)) / near));
    Show(true);
}

// ---- In the sun -------------------------------------------------------------------------------------------------------------------------
static constexpr int side = 5;                                           // points along each side of the mesh

void CharacterShadow::OnCreate() {
    m_mesh = std::make_shared<Mesh>();
    for (int i = 0; i < side * side; ++i) m_mesh->vertices.push_back({.uv = Vec2(i % side, i / side) / float(side - 1)});
    for (uint32_t y = 0; y + 1 < side; ++y)
        for (uint32_t x = 0; x + 1 < side; ++x) {
            const uint32_t i = y * side + x;
            m_mesh->indices.insert(m_mesh->indices.end(), {i, i + side, i + side + 1, i, i + side + 1, i + 1});
        }
    m_renderer = node->Get<MeshRenderer>();
    m_renderer->mesh = m_mesh;
    for (auto& material : m_renderer->materials) material = material->Copy();
}
float CharacterShadow::Strength(Vec3 toSun) const {
    const float altitude = Aircraft::Active->Altitude, rises = Degrees(std::asin(toSun.y));
    return Clamp01(rises / 20) * Clamp01(1 - altitude / highest) * Clamp01(Sun::Current()->intensity);
}
void CharacterShadow::OnLateUpdate() {
    m_renderer->visible = false;
    auto sun = Sun::Current();
    auto camera = Camera::Main();
    if (!Aircraft::Active || Aircraft::Active->Altitude >= highest || !sun || !camera) return;
    const Vec3 light = sun->node->Forward();
    const float strength = Strength(-light);
    if (strength < 0.02f) return;

    const Mat4& place = Aircraft::Active->node->ToWorld();
    Vec3 middle(0);
    for (int i = 0; i < side * side; ++i) {
        auto& vertex = m_mesh->vertices[size_t(i)];
        const Vec3 part = place * Vec4((vertex.uv.x - 0.5f) * m_size, 0, (vertex.uv.y - 0.5f) * m_size, 1);
        auto hit = Physics::Raycast(part, light, 2000, OnLayers(Layer::Land));
        if (!hit) return;                                                // the light goes past the world's end
        vertex.position = hit->point + Vec3(0, 0.15f, 0);
        middle += vertex.position / float(side * side);
    }
    // The renderer's own shadows are there up to this far.
    const float own = sun->shadows ? std::min(sun->shadowDistance, Graphics::shadowDistance) : 0;
    const float beyond = Clamp01((glm::distance(camera->node->Position(), middle) - 0.85f * own) / (0.15f * own + 1));
    if (beyond == 0) return;
    node->SetPosition({0, 0, 0});
    m_mesh->Changed();
    m_renderer->materials.front()->SetFloat("_Fade", 0.55f * strength * beyond);
    m_renderer->visible = true;
}

}  // namespace game
