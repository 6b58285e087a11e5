#pragma once
#include "engine/engine.h"

namespace game {

// How far the middle of the next main road is, a byte for each place of the land's pattern. Any thread may ask.
class MainRoads {
public:
    static const MainRoads& Get();                     // read when first asked for
    float Away(Vec2 place) const;                      // metres, 127 at most; on the pattern
    std::shared_ptr<Texture> Picture() const;          // for shaders

private:
    static constexpr float Width = 30000;              // metres: then it repeats
    static constexpr float Middle = 128;               // the byte there; on one side of a road it is more by each metre, on the other less
    MainRoads();
    int m_side = 1;
    std::shared_ptr<const std::vector<uint8_t>> m_metres;
};

}  // namespace game
