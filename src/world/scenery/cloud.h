#pragma once
#include "engine/draw/swarm.h"
#include "engine/engine.h"

namespace game {

// Heaps of clouds that stand together: lumps that face the camera, flat below, each lit as far as the others let the sun through. No two
// look alike. Its node is the middle of its underside.
class Cloud : public Swarm {
public:
    float wide = 3600, tall = 0.75f;                   // metres across a large one; how high a heap is, for half its width
    FIELDS(wide, tall)

protected:
    void OnCreate() override;
    void Fill() override;

private:
    struct Lump { Vec3 at; float size, turn, which, lit, high; };        // lit: how much sun comes through; high: in its heap, 0 to 1
    void Grow();
    void LightUp(Vec3 toSun);
    void Arrange(Vec3 from, const Quat& turn);
    std::vector<Lump> m_lumps;                         // the largest first
    std::vector<uint16_t> m_order;
    std::vector<Mat4> m_squares;                       // as they are drawn, from its middle
    Vec3 m_litFrom{0}, m_seenFrom{0};                  // for which all that was worked out
    float m_reach = 0;                                 // from its middle, metres
};

}  // namespace game
