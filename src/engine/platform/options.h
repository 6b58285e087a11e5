#pragma once
#include "engine/core/math.h"

#include <span>
#include <string>
#include <vector>

namespace engine {

// What `./play` was asked for.
struct Options {
    struct Tap { Vec2 at; int frame; };               // pixels from the upper left corner of the picture
    struct Press { std::string key; int frame; };
    struct Shot { std::string file; int frame; };     // frame 0: the last one

    bool help = false, offscreen = false, verbose = false;
    int width = 0, height = 0;                        // 0: as large as it suits the screen
    int frames = 0;                                   // 0: until the player has enough
    std::string scene, page, home;
    std::vector<Tap> taps;
    std::vector<Press> keys;
    std::vector<Shot> pictures;

    std::string Read(std::span<const char* const> words);            // what is wrong with them, or nothing
    static const char* Help();
};

}  // namespace engine
