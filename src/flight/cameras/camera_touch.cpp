#include "flight/cameras/camera_touch.h"

namespace game {

COMPONENT(CameraTouch)
COMPONENT(CameraCockpitTouch)

}  // namespace game
