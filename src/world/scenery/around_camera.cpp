#include "world/scenery/around_camera.h"

#include "engine/draw/camera.h"

namespace game {

COMPONENT(AroundCamera)

void AroundCamera::OnLateUpdate() { if (auto eye = Camera::Main()) node->SetPosition(eye->node->Position()); }

}  // namespace game
