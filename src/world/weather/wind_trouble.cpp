#include "world/weather/wind_trouble.h"

#include <algorithm>

namespace game {

const WindTrouble* WindTrouble::Find(std::string_view skill) {
    static constexpr WindTrouble all[] = {
        {"wind", 7, 2, 5, 0, 0}, {"windintense", 14, 3, 10, 0, 0}, {"windsevere", 21, 4, 20, 0, 0},
        {"turbulence", 7, 10, 20, 0.6f, 0.2f}, {"turbulenceintense", 14, 10, 30, 0.7f, 0.3f}, {"turbulencesevere", 20, 10, 40, 0.8f, 0.4f}};
    auto found = std::ranges::find(all, skill, &WindTrouble::skill);
    return found == std::end(all) ? nullptr : found;
}

}  // namespace game
