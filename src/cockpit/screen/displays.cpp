#include "cockpit/screen/displays.h"

#include "aircraft/systems/damages_manager.h"
#include "cockpit/flown.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(DisplayIdentifier)
COMPONENT(DisplayRuntimeRemapping)
COMPONENT(GoesDark)

void DisplayIdentifier::OnCreate() {
    auto camera = node->Get<Camera>();
    if (!camera) return;
    camera->target = mapping[m_DisplayName] = RenderTexture::Make(int(m_pixels.x), int(m_pixels.y));
    if (!m_material) return;
    if (auto still = m_material->textures.find("_MainTex"); still != m_material->textures.end()) m_still = still->second;
    m_material->SetTexture("_MainTex", camera->target);
}
void DisplayIdentifier::OnDestroy() {
    if (m_material && m_still) m_material->SetTexture("_MainTex", m_still);
    mapping.erase(m_DisplayName);
}

void DisplayRuntimeRemapping::OnStart() {
    auto picture = DisplayIdentifier::mapping.find(m_DisplayName);
    auto mesh = node->Get<MeshRenderer>();
    if (picture != DisplayIdentifier::mapping.end() && mesh && !mesh->materials.empty())
        mesh->materials[0]->SetTexture("_MainTex", picture->second);
}

// ---- Blackout ---------------------------------------------------------------------------------------------------------------------------
static Ref<Aircraft> s_dark;                          // whose electricity has failed

void GoesDark::OnCreate() { if (auto plane = FlownAircraft()) plane->damageManager.cockpitBlackout.Add(this, &GoesDark::Fail); }
void GoesDark::OnEnable() { if (s_dark && s_dark == FlownAircraft()) Darken(); }

void GoesDark::Darken() {
    if (auto group = node->Get<CanvasGroup>()) group->SetInteractable(false);
    if (!m_glass) m_glass = &Instantiate("UI/Cockpit/Dark", node);
    m_glass->SetActive(true);
}
void GoesDark::Fail() {
    s_dark = FlownAircraft();
    Darken();
    if (node->Active()) StartRoutine(Flicker());
}
Routine GoesDark::Flicker() {
    for (float seconds : {0.06f, 0.1f, 0.05f, 0.16f, 0.04f, 0.3f, 0.03f}) {
        m_glass->SetActive(!m_glass->ActiveSelf());
        co_await Seconds(seconds);
    }
    m_glass->SetActive(true);
}

}  // namespace game
