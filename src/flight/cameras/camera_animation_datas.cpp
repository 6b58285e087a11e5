#include "flight/cameras/camera_animation_datas.h"

namespace game {

COMPONENT(CameraAnimationDatas)

}  // namespace game
