#pragma once

namespace game {

// What stands around the airplane.
struct WorldCheats {
    static constexpr const char* GROUP_ID = "World";
    static int Trees();                                                  // that stand now
    static void GrowAnew();
};

}  // namespace game
