#include "world/map/map_utils.h"

namespace game {

float MapUtils::ReformAngle(float Angle) {
    float turned = std::clamp(Angle - std::floor(Angle / 360) * 360, 0.f, 360.f);
    return turned > 180 ? turned - 360 : turned;
}

const char* MapUtils::GetWorldArea(std::string_view WorldAreaCode) {
    static constexpr const char* areas[] = {"Artic", "Pacific Ocean", "Antartica", "Atlantic Oceano ", "Indian Ocean", "America", "Europe",
                                            "Asia", "Australia", "Africa"};
    return WorldAreaCode.size() == 1 && WorldAreaCode[0] >= '0' && WorldAreaCode[0] <= '9' ? areas[WorldAreaCode[0] - '0'] : "";
}

float MapUtils::LerpLongitude(float lon1, float lon2, float step) {
    if (lon1 > 100 && lon2 < -100) lon2 += 360;
    else if (lon2 > 100 && lon1 < -100) lon2 -= 360;
    return lon1 + (lon2 - lon1) * Clamp01(step);
}

}  // namespace game
