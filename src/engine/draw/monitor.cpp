/*
 * Gives the camera on its node a texture to draw into, and hands that texture to one material of
 * the screen.
 */
#include "engine/draw/monitor.h"

#include <algorithm>

namespace engine {

COMPONENT(Monitor)

void Monitor::OnCreate() {
    auto camera = node->Get<Camera>();
    if (!camera) return;
    camera->target = RenderTexture::Make(int(pixels.x), int(pixels.y));
    // A `part` beyond the last material takes the last.
    if (screen && !screen->materials.empty())
        screen->OwnMaterials()[std::min(size_t(part), screen->materials.size() - 1)]->SetTexture(value, camera->target);
}

}  // namespace engine
