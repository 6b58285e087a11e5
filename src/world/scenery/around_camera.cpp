/*
 * Keeps its node where the main camera is and, if meant for the night only, shows or hides its
 * mesh.
 */
#include "world/scenery/around_camera.h"

#include "engine/draw/sky.h"
#include "world/scenery/cloud_deck.h"

namespace game {

COMPONENT(AroundCamera)

void AroundCamera::OnCreate() { node->layer = CloudDeck::Layer; }        // puddles do not mirror it

void AroundCamera::OnLateUpdate() {
    if (auto eye = Camera::Main()) node->SetPosition(eye->node->Position());
    auto sky = Sky::Current();
    auto shown = m_onlyAtNight && sky ? node->Get<MeshRenderer>() : Ref<MeshRenderer>();
    // Sun at -4 and clouds 0.5 show it; sun at -2 hides it.
    if (shown) shown->visible = sky->SunHeight() < -3 && sky->clouds < 0.98f;
}

}  // namespace game
