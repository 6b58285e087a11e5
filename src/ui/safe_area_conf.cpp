#include "ui/safe_area_conf.h"

namespace game::StaticConf {

static bool VeryWide() { return Screen::height > 0 && float(Screen::width) / Screen::height > SafeAreaConf::ASPECT_THRESHOLD; }
static float SafeWidth() { return std::min(Screen::safeArea.Width(), float(Screen::width)); }

Vec2 SafeAreaConf::GetSafeSize() {
    float width = float(Screen::width), height = float(Screen::height);
    return {VeryWide() && SafeWidth() == width ? width * CUSTOM_SAFE_SCALE : SafeWidth(), height};
}
Vec3 SafeAreaConf::GetSafeScale() {
    float safeHeight = Screen::safeArea.Height(), scale = safeHeight > 0 ? 2 - Screen::height / safeHeight : 1;
    if (VeryWide() && SafeWidth() == float(Screen::width) && safeHeight == float(Screen::height)) scale = CUSTOM_SAFE_SCALE;
    return {scale, scale, 1};
}

}  // namespace game::StaticConf
