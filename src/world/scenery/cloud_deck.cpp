#include "world/scenery/cloud_deck.h"

#include "app/quality.h"
#include "world/scenery/clouds.h"
#include "world/terrain/earth.h"
#include "world/weather/rw_weather_set.h"

namespace game {

COMPONENT(CloudDeck)

constexpr float Heaps = 30000;                        // metres up to which a sky with few clouds has single ones

// From below it is flat: then a quarter of the rings will do.
static std::shared_ptr<Mesh> Rings(int rings, int around, float inner = 0, float first = 60) {
    constexpr float last = 260000;                    // metres
    auto mesh = std::make_shared<Mesh>();
    for (int r = 0; r <= rings; ++r) {
        float far = r ? first * std::pow(last / first, float(r - 1) / float(rings - 1)) : inner;
        for (int k = 0; k < around; ++k) {
            float angle = 2 * Pi * (float(k) + 0.5f * float(r & 1)) / float(around);
            mesh->vertices.push_back({{far * std::sin(angle), 0, far * std::cos(angle)}});
        }
    }
    for (int r = 0; r < rings; ++r) {
        for (int k = 0; k < around; ++k) {
            int a = r * around + k, b = r * around + (k + 1) % around, odd = r & 1;
            int c = a + around, d = b + around;
            // Every other ring is turned by half a step, so the triangles are even.
            for (int i : {a, odd ? d : c, b}) mesh->indices.push_back(uint32_t(i));
            if (odd) for (int i : {a, c, d}) mesh->indices.push_back(uint32_t(i));
            else for (int i : {b, c, d}) mesh->indices.push_back(uint32_t(i));
        }
    }
    mesh->Changed();
    mesh->boundsMin.y = -1200;                        // the shader lifts it
    mesh->boundsMax.y = 1200;
    return mesh;
}

void CloudDeck::OnCreate() {
    node->layer = Layer;
    Clouds::drift = Vec3(0);
    m_fine = Rings(96, 112);
    m_coarse = Rings(26, 36);
    m_far = Rings(24, 64, Heaps, Heaps * 1.1f);
    m_renderer = &node->GetOrAdd<MeshRenderer>();
    m_renderer->mesh = m_fine;
    m_renderer->castsShadow = false;
    for (auto* material : {&m_closed, &m_broken}) if (*material) *material = (*material)->Copy();
    Show(1, 1);
}

void CloudDeck::Show(float cover, float alpha) {
    m_cover = cover;
    float deep = 0;                                    // its valleys, where they stay well above the ground
    if (auto sky = Sky::Current(); sky && cover > 0.4f) {
        deep = InverseLerp(500, 2000, node->Position().y - Earth::Get().HeightAt(sky->latitude, sky->longitude));
    }
    for (auto& material : {m_closed, m_broken}) if (material) material->SetFloat("_Deep", deep);
    if (m_broken) m_broken->SetFloat("_Cover", cover);
    Fade(alpha);
}
void CloudDeck::Fade(float alpha) {
    m_alpha = alpha;
    m_renderer->visible = alpha > 0;
    if (m_broken) m_broken->SetColor("_TintColor", Color(1, 1, 1, alpha));
}

void CloudDeck::OnLateUpdate() {
    auto eye = Camera::Main();
    if (!eye) return;
    const Vec3 at = eye->node->Position();
    node->SetPosition({at.x, node->Position().y, at.z});
    const bool isBelow = at.y < node->Position().y + 240, isLow = QualityController::Current().qualitySettingsIndex == AndroidQuality::LOW;
    m_renderer->mesh = m_cover < 0.4f ? m_far : isBelow || isLow ? m_coarse : m_fine;
    // One sees through it where one flies into it, and while it comes and goes.
    const bool closed = m_cover > 0.99f && m_alpha >= 1 && std::abs(at.y - node->Position().y) > 1300;
    auto& material = closed ? m_closed : m_broken;
    if (m_renderer->materials.empty() || m_renderer->materials[0] != material) m_renderer->materials = {material};
    if (auto sky = Sky::Current()) {
        const float high = at.y - node->Position().y;
        const float deep = m_cover > 0.99f
            ? m_alpha * glm::smoothstep(-30.0f, 70.0f, high) * glm::smoothstep(Sky::CloudLayer + 80, Sky::CloudLayer - 60, high)
            : 0;
        sky->Surround(deep);
        m_renderer->visible = m_alpha > 0 && deep < 0.99f;               // who is in it sees nothing of it
        if (m_broken) m_broken->SetColor("_TintColor", Color(1, 1, 1, m_alpha * (1 - deep)));
    }
    if (auto weather = RW_WeatherSet::instance) Clouds::drift += weather->WindNow() * Time::dt;
    if (material) material->vectors["_Drift"] = Vec4(Clouds::drift, 0);
}

}  // namespace game
