#include "ui/screen/safe_area_conf.h"

namespace game::StaticConf {

Vec2 SafeAreaConf::GetSafeSize() { return {std::min(Screen::Usable().Width(), float(Screen::width)), Screen::height}; }
Vec3 SafeAreaConf::GetSafeScale() {
    const float safeHeight = Screen::safeArea.Height();
    float scale = safeHeight > 0 ? 2 - float(Screen::height) / safeHeight : 1;
    if (scale == 1 && Screen::Usable() != Screen::safeArea) scale = Screen::Usable().Width() / float(Screen::width);
    return {scale, scale, 1};
}

}  // namespace game::StaticConf
