#include "engine/draw/renderer.h"
#include "engine/platform/by_hand.h"
#include "engine/scene/world.h"
#include "engine/ui/ui.h"

namespace engine {

// The picture of a frame: what the cameras see, and the UI over it.
static void DrawFrame() {
    auto* renderer = Renderer::Get();
    if (!renderer || Renderer::unseen) return;
    renderer->Begin();
    renderer->DrawCameras();
    if (!withoutPages) UI::Draw();
}
FRAME_STAGE(Draw, DrawFrame)

}  // namespace engine
