#include "cockpit/screen/displays.h"

#include "cockpit/flown.h"
#include "engine/ui_kit.h"

namespace game {

COMPONENT(DisplayIdentifier)
COMPONENT(DisplayRuntimeRemapping)
COMPONENT(GoesDark)

void DisplayIdentifier::OnCreate() {
    auto camera = node->Get<Camera>();
    if (!camera) return;
    camera->target = mapping[DisplayName] = RenderTexture::Make(int(pixels.x), int(pixels.y));
    if (!material) return;
    if (auto still = material->textures.find("_MainTex"); still != material->textures.end()) m_still = still->second;
    material->SetTexture("_MainTex", camera->target);
}
void DisplayIdentifier::OnDestroy() {
    if (material && m_still) material->SetTexture("_MainTex", m_still);
    mapping.erase(DisplayName);
}

void DisplayRuntimeRemapping::OnStart() {
    auto picture = DisplayIdentifier::mapping.find(DisplayName);
    auto mesh = node->Get<MeshRenderer>();
    if (picture != DisplayIdentifier::mapping.end() && mesh && !mesh->materials.empty()) mesh->materials[0]->SetTexture("_MainTex", picture->second);
}

// ---- Blackout --------------------------------------------------------------------------------------------------------------------------------------------
static Ref<Aircraft> s_dark;                          // whose electricity has failed

void GoesDark::OnCreate() { if (auto plane = FlownAircraft()) plane->damageManager.cockpitBlackout.Add(this, &GoesDark::Darken); }
void GoesDark::OnEnable() { if (s_dark && s_dark == FlownAircraft()) Darken(); }
void GoesDark::Darken() {
    s_dark = FlownAircraft();
    if (auto group = node->Get<CanvasGroup>()) group->SetAlpha(0), group->SetInteractable(false);
}

}  // namespace game
